#pragma once

#include "core/ui/popup.h"
#include "platform/base/ordered_map.h"
#include "platform/ui/button.h"

namespace ludo {

enum class EHintType;

// A bubble over one of the user's tokens. Its picture says why the move of this token is a good one.
class BoardBubbleHintPopUp : public APopup {
 public:
  struct BubbleHintPopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    ludo::EHintType EHintType{};
    Callback<void()> OnTap;
  };
  static BubbleHintPopupParameters ConstructParameters(Vec2 worldPosition, EHintType eHintType, Callback<void()> onTap = nullptr);
  static BoardBubbleHintPopUp& Build(SceneObject& parent);

  void SetParameters(const APopupParameters& parameters) override;
  // Never calls `onHide`.
  void Show(Callback<void()> onHide) override;
  void Hide() override;
  // Shows or hides the picture of the present hint.
  void SetIconState(bool active);

 private:
  float showScale = 0.3F, hideScale = 0.2F;  // seconds that growing and shrinking take
  Ref<SceneObject> hintPanel;
  Ref<Button> button;  // the whole bubble
  OrderedMap<EHintType, Ref<SceneObject>> hintIcons;

  EHintType eHintType{};
  Ref<SceneObject> icon;
};

}  // namespace ludo
