/*
 * Builds the bubble, its arrow and a hidden picture for each of four hint types. The button sits
 * on the panel that holds them all, so one tap action serves the whole bubble. The container has
 * no size, and the panel's offset counts from there.
 */
#include "core/theme/theme.h"
#include "data/enums/match.h"
#include "match_ui/hints/board_bubble_hint_popup.h"

namespace ludo {

BoardBubbleHintPopUp& BoardBubbleHintPopUp::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "BoardBubbleHintPopUp");
  SceneObject& container = theme::Box(object, "Container", {0, 0});
  // The bubble stands on the token and grows out of it.
  SceneObject& panel = theme::Box(container, "Panel", {138, 170});
  // With the pivot at the middle of the lower edge, scaling moves the upper edge and the sides,
  // while the tip of the bubble stays in place.
  panel.Rect().SetPivot({0.5F, 0});
  panel.Rect().SetAnchoredPosition({0, 40});  // leaves room for the token, which bounces while the player can choose it
  // `Show` animates towards 1 from the present scale, so the panel must start at 0.
  panel.SetLocalScale(0);
  Image& bubble = theme::Picture(panel, "Bubble", "ui/speech");
  bubble.Object().Rect().Stretch({0, 0, 0, 26});
  bubble.takesTaps = true;
  Image& arrow = theme::Picture(panel, "Arrow", "ui/speech_arrow");
  arrow.Object().Rect().Place({0.5F, 0}, arrow.Sprite()->size, {0, -4});
  return object.Add<BoardBubbleHintPopUp>([&](BoardBubbleHintPopUp& popup) {
    popup.popupContainer = container;
    popup.hintPanel = panel;
    popup.button = panel.Add<Button>([](Button& button) { button.soundsByItself = true; });
    constexpr std::pair<ludo::EHintType, const char*> pictures[] = {{EHintType::Capture, "hints/capture"},
                                                                    {EHintType::SafeSpot, "hints/safe"},
                                                                    {EHintType::SilverDice, "hints/silver_die"},
                                                                    {EHintType::GoHome, "hints/home"}};
    for (const auto& [type, picture] : pictures) {
      Image& icon = theme::Picture(panel, std::string(EnumName(type)), picture, {100, 100});
      icon.Object().Rect().SetAnchoredPosition({0, 20});
      // All pictures lie on the same spot, so they start hidden and `Show` switches on the one for
      // its type. A further type needs a row in `pictures` to have one.
      icon.Object().SetActive(false);
      popup.hintIcons[type] = icon.Object();
    }
  });
}

}  // namespace ludo
