#pragma once

#include "core/ui/popup.h"
#include "match_ui/hints/goal_item.h"
#include "platform/base/ordered_map.h"

namespace ludo {

// Explains the game mode of the running match; the information button opens it. It always shows the lines with which it was opened first.
class InGameHintPopUp : public APopup {
 public:
  struct InGameHintPopUpParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    OrderedMap<std::string, std::string> Hints;  // each line's text, with the address of its picture
  };
  static InGameHintPopUpParameters ConstructParameters(Vec2 position, bool isWorldPosition, OrderedMap<std::string, std::string> hints);
  static InGameHintPopUp& Build(SceneObject& parent);

  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  void InitHints();

  Ref<SceneObject> hintPanel;  // the part that grows when the popup opens and shrinks when it closes
  Ref<SceneObject> hintContinerParent;
  Template<GoalItem> goalItemTemplate;

  OrderedMap<std::string, std::string> hints;
  bool hintInited = false;
  std::vector<Ref<GoalItem>> goalItems;
};

}  // namespace ludo
