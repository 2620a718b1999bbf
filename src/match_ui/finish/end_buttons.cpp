/*
 * Lays out the Continue button and the pair of buttons that can take its place. Both variants are
 * built at once and the single button covers the same spot as Continue in the pair, so the caller
 * must show one of them at a time and fill in the price.
 */
#include "match_ui/finish/end_buttons.h"

#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"

namespace ludo {
namespace {

Button& AddButton(SceneObject& parent, std::string name, Tone tone, std::string_view key, Vec2 size) {
  Button& button = theme::TextButton(parent, std::move(name), tone, "", size);
  Localized(theme::Caption(button), key);
  return button;
}

}  // namespace

EndButtons EndButtons::Build(SceneObject& area) {
  constexpr Vec2 size{560, 142};
  constexpr float gap = 16;
  SceneObject& bar = theme::Box(area, "EndButtons");
  // The height is 2 * 142 + 16 = 300; Play again starts at 158 and so ends exactly at the bar's
  // upper edge.
  bar.Rect().Place({0.5F, 0}, {size.x, 2 * size.y + gap}, {0, 80});
  const auto atTheFoot = [&](Button& button) { button.Object().Rect().Place({0.5F, 0}, size); };

  Button& single = AddButton(bar, "ContinueCTA", Tone::Gold, "continue", size);
  atTheFoot(single);
  single.Object().Add<PopIn>();
  // Continue is always at the same place. Play again costs coins, so it lies above, where players don't tap out of habit.
  SceneObject& pair = theme::Fill(bar, "Pair");
  pair.Add<PopIn>();
  Button& goOn = AddButton(pair, "Continue", Tone::Blue, "continue", size);
  atTheFoot(goOn);
  Button& playAgain = AddButton(pair, "PlayAgain", Tone::Green, "!!PLAY_AGAIN", size);
  playAgain.Object().Rect().Place({0.5F, 0}, size, {0, size.y + gap});
  // The caption keeps 142 - 6 - 60 = 76 units of height and the price 142 - 86 - 20 = 36, so the
  // two texts don't overlap.
  theme::Caption(playAgain).Object().Rect().Stretch({28, 28, 6, 60});
  Label& price = theme::Shrinking(theme::Heading(playAgain.Object(), "Price", "", 34));
  price.Object().Rect().Stretch({28, 28, 86, 20});
  return {bar, single, pair, goOn, playAgain, price};
}

}  // namespace ludo
