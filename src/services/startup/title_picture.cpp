/*
 * Builds the title from one box that holds the rays, four tokens, the die and the game's name.
 */
#include "services/startup/title_picture.h"

#include "core/theme/theme.h"

namespace ludo {

void BuildTitlePicture(SceneObject& canvas) {
  // Everything below is a child of this box and placed relative to it, so moving the box moves the
  // whole picture.
  SceneObject& title = theme::Box(canvas, "Title", {900, 700});
  title.Rect().Place({0.5F, 0.5F}, {900, 700}, {0, 160});
  theme::Picture(title, "Light", "ui/rays_tint", {1100, 1100}).color = Color{1, 0.85F, 0.4F, 0.25F};
  // The tokens mirror each other in pairs: x -330 with turn 14 faces x 330 with turn -14. Changing
  // one side alone breaks the symmetry.
  struct {
    const char* token;
    Vec2 place;
    float turn;
  } const tokens[] = {{"collection/token_penguin_blue", {-330, -120}, 14},
                      {"collection/token_lion_yellow", {-150, -170}, 5},
                      {"collection/token_parrot_red", {150, -170}, -5},
                      {"collection/token_elephant_green", {330, -120}, -14}};
  for (const auto& token : tokens) {
    SceneObject& picture = theme::Picture(title, token.token, token.token, {200, 280}).Object();
    picture.Rect().Place({0.5F, 0.5F}, {200, 280}, token.place);
    picture.SetLocalRotation(token.turn);
  }
  theme::Picture(title, "Die", "dice/white_6", {190, 190}).Object().Rect().Place({0.5F, 0.5F}, {190, 190}, {0, -230});
  theme::Heading(title, "Name", "LUDO", 230).Object().Rect().Place({0.5F, 0.5F}, {900, 300}, {0, 150});
}

}  // namespace ludo
