#include "match_ui/finish/end_buttons.h"

#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

Button& AddButton(SceneObject& parent, std::string name, Tone tone, std::string_view key, Vec2 size) {
  Button& button = theme::TextButton(parent, std::move(name), tone, "", size);
  Localized(theme::Caption(button), key);
  return button;
}

}  // namespace

EndButtons EndButtons::Build(SceneObject& parent) {
  SceneObject& bar = theme::Box(theme::Fill(parent, "ButtonArea"), "EndButtons");
  bar.Rect().SetAnchors({0, 0}, {1, 0});
  bar.Rect().SetPivot({0.5F, 0});
  bar.Rect().SetSizeDelta({0, 170});
  bar.Rect().SetAnchoredPosition({0, 100});

  Button& single = AddButton(bar, "ContinueCTA", Tone::Gold, "continue", {520, 150});
  single.Object().Add<PopIn>();
  SceneObject& pair = theme::Box(bar, "Pair", {980, 170});
  pair.Add<PopIn>();
  Button& goOn = AddButton(pair, "Continue", Tone::Blue, "continue", {440, 160});
  goOn.Object().Rect().Place({0, 0.5F}, {440, 160}, {10, 0});
  Button& playAgain = AddButton(pair, "PlayAgain", Tone::Green, "!!PLAY_AGAIN", {480, 160});
  playAgain.Object().Rect().Place({1, 0.5F}, {480, 160}, {-10, 0});
  theme::Caption(playAgain).Object().Rect().Stretch({28, 28, 8, 62});
  Label& price = theme::Shrinking(theme::Heading(playAgain.Object(), "Price", "", 34));
  price.Object().Rect().Stretch({28, 28, 92, 22});
  return {single, pair, goOn, playAgain, price};
}

}  // namespace ludo
