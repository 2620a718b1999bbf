#pragma once

#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"

namespace ludo {

// Lets the player choose one of several texts from a list that opens on a tap, in front of everything else. A tap outside only closes it.
class Dropdown : public Selectable {
 public:
  // Raised with the index inside the setter, once for each real change.
  Event<int> onValueChanged;

  // Shows the chosen text.
  Ref<Label> caption;
  // Shown while the list is open; hidden as authored.
  Ref<SceneObject> list;
  // Where the items go: an object below `list`, usually with a vertical layout.
  Ref<SceneObject> items;
  // One item; its text goes into the first label below it.
  Template<Button> itemTemplate;

  const std::vector<std::string>& Options() const { return options; }
  // Keeps the chosen index as far as there are options.
  void SetOptions(std::vector<std::string> texts);
  int Value() const { return value; }
  void SetValue(int index);
  // Empty when there are no options.
  std::string SelectedText() const;

  void Open();
  void Close();
  bool IsOpen() const { return blocker != nullptr; }

  void OnCreate() override;
  // The back key closes the list.
  void OnUpdate() override;
  void OnDisable() override;

 protected:
  void Tapped(const PointerEvent&) override { Open(); }

 private:
  std::vector<std::string> options;
  int value = 0;
  Ref<SceneObject> blocker;  // takes the taps outside while the list is open
};

}  // namespace ludo
