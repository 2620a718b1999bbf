#include "app/theme/theme.h"
#include "match_ui/hints/board_bubble_hint_popup.h"

namespace ludo {

// It stands on its arrow's tip, which is the point that it is about, and grows out of it.
BoardBubbleHintPopUp& BoardBubbleHintPopUp::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "BoardBubbleHintPopUp");
  object.Rect().Stretch();
  SceneObject& container = theme::Box(object, "Container", {150, 176});
  container.Rect().SetPivot({0.5F, 0});
  SceneObject& panel = theme::Box(container, "Panel", {150, 176});
  panel.Rect().SetPivot({0.5F, 0});
  panel.Rect().SetAnchors({0.5F, 0}, {0.5F, 0});
  panel.Rect().SetAnchoredPosition({0, 0});

  Image& bubble = theme::Picture(panel, "Bubble", "ui/speech", {150, 146});
  bubble.Object().Rect().SetPivot({0.5F, 0});
  bubble.Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 0});
  bubble.Object().Rect().SetAnchoredPosition({0, 30});
  Image& arrow = theme::Picture(panel, "Arrow", "ui/speech_arrow");
  arrow.Object().Rect().SetPivot({0.5F, 0});
  arrow.Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 0});
  arrow.Object().Rect().SetAnchoredPosition({0, 0});

  return object.Add<BoardBubbleHintPopUp>([&](BoardBubbleHintPopUp& popup) {
    popup.popupContainer = container;
    popup.unhideableTransforms = {panel};
    popup.another = {&BoardBubbleHintPopUp::Build};
    popup.hintPanel = panel;
    const std::pair<ludo::EHintType, const char*> pictures[] = {
        {EHintType::Capture, "capture"}, {EHintType::SafeSpot, "safe"}, {EHintType::SilverDice, "silver_die"}, {EHintType::GoHome, "home"}};
    for (const auto& [type, picture] : pictures) {
      Image& icon = theme::Picture(bubble.Object(), picture, std::string("hints/") + picture, {100, 100});
      icon.preserveAspect = true;
      icon.Object().SetActive(false);
      popup.hintIcons[type] = icon.Object();
    }
  });
}

}  // namespace ludo
