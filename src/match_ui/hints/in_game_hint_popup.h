#pragma once

#include "core/ui/popup.h"
#include "match_ui/hints/goal_item.h"
#include "platform/base/ordered_map.h"

namespace ludo {

// Explains the game mode of the running match; the information button opens it. It keeps the lines it was first shown with.
class InGameHintPopUp : public APopup {
 public:
  struct InGameHintPopUpParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    OrderedMap<std::string, std::string> Hints;  // text to the picture's address
  };
  static InGameHintPopUpParameters ConstructParameters(Vec2 position, bool isWorldPosition, OrderedMap<std::string, std::string> hints);
  static InGameHintPopUp& Build(SceneObject& parent);

  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  void InitHints();

  Ref<SceneObject> hintPanel;  // grows and shrinks
  Ref<SceneObject> hintContinerParent;
  Template<GoalItem> goalItemTemplate;

  OrderedMap<std::string, std::string> hints;
  bool hintInited = false;
  std::vector<Ref<GoalItem>> goalItems;
};

}  // namespace ludo
