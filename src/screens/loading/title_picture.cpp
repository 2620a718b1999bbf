#include "screens/loading/title_picture.h"

#include <cmath>
#include <numbers>

#include "core/theme/theme.h"
#include "platform/loop/time.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// A phase from 0 to 1 that depends only on the app's clock. So the picture of the second scene goes on exactly where the first one stopped.
float PhaseOf(double period, double lag) { return static_cast<float>(std::fmod(Time::UnscaledNow() / period + 1 - lag, 1)); }

// Lets its object jump once in each period and rest in between.
struct TitleHop : Component {
  float height = 0, lag = 0;
  Vec2 rest;

  void OnCreate() override {
    rest = Object().LocalPosition();
    OnUpdate();
  }
  void OnUpdate() override {
    const float flight = std::min(PhaseOf(2, lag) * 4, 1.0F);
    Object().SetLocalPosition(rest + Vec2{0, height * 4 * flight * (1 - flight)});
  }
};

// Turns its object round and round, or to and fro.
struct TitleTurn : Component {
  float period = 1, swing = 0;  // a swing of 0 turns the object all the way round

  void OnCreate() override { OnUpdate(); }
  void OnUpdate() override {
    const float phase = PhaseOf(period, 0);
    Object().SetLocalRotation(swing == 0 ? -360 * phase : swing * std::sin(2 * std::numbers::pi_v<float> * phase));
  }
};

Image& PictureAt(SceneObject& parent, std::string_view sprite, Vec2 size, Vec2 place) {
  Image& picture = theme::Picture(parent, std::string(sprite.substr(sprite.find('/') + 1)), sprite, size);
  picture.Object().Rect().Place({0.5F, 0.5F}, size, place);
  return picture;
}

// A box whose middle stands at a share of the screen's height, as the things in the background do.
SceneObject& BoxAtHeight(SceneObject& canvas, std::string name, float share) {
  SceneObject& box = theme::Box(canvas, std::move(name));
  box.Rect().Place({0.5F, share}, {0, 0});
  return box;
}

void Hop(Image& picture, float height, float lag) {
  picture.Object().Add<TitleHop>([&](TitleHop& hop) {
    hop.height = height;
    hop.lag = lag;
  });
}

void BuildTitleWorld(SceneObject& canvas) {
  // The picture is never narrower than the screen, whatever the screen's shape.
  const Vec2 screen = canvas.Rect().Size();
  Image& backgroundImage = PictureAt(canvas, "start/world", {0, std::max(screen.y, screen.x * 1.2F)}, {});
  Util::AlignBackgroundSprite(backgroundImage, backgroundImage.Object().Rect());
}

void BuildTitleLogo(SceneObject& canvas) {
  SceneObject& logo = BoxAtHeight(canvas, "Logo", 0.745F);
  Image& rays = PictureAt(logo, "ui/rays_tint", {1400, 1400}, {});
  rays.color = Color{1, 0.85F, 0.5F, 0.22F};
  rays.Object().Add<TitleTurn>([](TitleTurn& turn) { turn.period = 60; });
  SceneObject& ribbon = PictureAt(logo, "ui/panel_title_gold", {660, 128}, {0, -205}).Object();
  theme::Heading(ribbon, "Name", "ZUMVEK", 62).Object().Rect().Stretch({60, 60, 0, 22});
  PictureAt(logo, "ui/crown_gold_large", {230, 200}, {0, 225}).preserveAspect = true;
  struct {
    const char* sprite;
    Vec2 place;
    float turn;
  } const letters[] = {{"start/letter_l", {-335, -12}, 8},
                       {"start/letter_u", {-122, 12}, 3},
                       {"start/letter_d", {116, 12}, -3},
                       {"start/letter_o", {342, -12}, -8}};
  float lag = 0.5F;
  for (const auto& letter : letters) {
    Image& picture = PictureAt(logo, letter.sprite, {260, 320}, letter.place);
    picture.Object().SetLocalRotation(letter.turn);
    Hop(picture, 16, lag += 0.05F);
  }
}

}  // namespace

void BuildTitleTable(SceneObject& table) {
  PictureAt(table, "start/board", {1040, 590}, {});
  // The tokens from the back to the front: each is drawn over those before it.
  struct {
    const char* sprite;
    Vec2 foot;
    float size, lag;
  } const tokens[] = {{"collection/token_elephant_green", {-60, 172}, 1.05F, 0.25F},
                      {"collection/token_penguin_blue", {-300, 55}, 1.25F, 0},
                      {"collection/token_lion_yellow", {300, 55}, 1.25F, 0.5F},
                      {"collection/token_parrot_red", {0, -105}, 1.35F, 0.75F}};
  for (const auto& token : tokens) {
    PictureAt(table, "ui/shadow_round", Vec2{170, 70} * token.size, token.foot - Vec2{0, 18});
    Hop(PictureAt(table, token.sprite, Vec2{160, 224} * token.size, token.foot + Vec2{0, 70 * token.size}), 56, token.lag);
  }
  Image& die = PictureAt(table, "dice/white_6", {150, 150}, {150, 370});
  die.Object().Add<TitleTurn>([](TitleTurn& turn) {
    turn.period = 2;
    turn.swing = 22;
  });
}

void BuildTitlePicture(SceneObject& canvas) {
  BuildTitleWorld(canvas);
  BuildTitleLogo(canvas);
  BuildTitleTable(BoxAtHeight(canvas, "Table", 0.3F));
}

}  // namespace ludo
