#pragma once

#include "core/ui/popup.h"
#include "engine/state/match_enums.h"
#include "platform/base/ordered_map.h"

namespace ludo {

// The bubble over a token of the user that tells by a picture why the hinted move is good.
class BoardBubbleHintPopUp : public APopup {
 public:
  struct BubbleHintPopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    ludo::EHintType EHintType = ludo::EHintType::NoHint;
  };
  static BubbleHintPopupParameters ConstructParameters(Vec2 worldPosition, ludo::EHintType eHintType);
  static BoardBubbleHintPopUp& Build(SceneObject& parent);

  float showScale = 0.3F;      // seconds in which it grows
  Ref<SceneObject> hintPanel;  // what grows
  OrderedMap<EHintType, Ref<SceneObject>> hintIcons;

  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  void SetIconState(bool active);

  EHintType eHintType = EHintType::NoHint;
  Ref<SceneObject> icon;
};

}  // namespace ludo
