#include "match/board/board_way.h"

#include <cmath>

#include "match/board/board_look.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

constexpr float appearSeconds = 1.6F, waveTilesPerSecond = 14;

// The middles of the tiles from the start tile in the lower arm to its home, in tiles from the middle of the board.
std::vector<Vec2> WayOfLowerSeat(int legTilesCount) {
  const auto leg = static_cast<float>(legTilesCount);
  std::vector<Vec2> arm;  // a quarter of the track: up the lower arm, out along the left arm, around its end
  for (float y = -leg - 1; y < -1; y++) arm.emplace_back(-1, y);
  for (float x = -2; x > -leg - 2; x--) arm.emplace_back(x, -1);
  arm.emplace_back(-leg - 1, 0);

  std::vector<Vec2> way;
  for (int quarter = 0; quarter < 4; quarter++)
    for (Vec2& place : arm) {
      way.push_back(place);
      place = {place.y, -place.x};
    }
  way.erase(way.begin());  // the track's first place lies before the start tile
  for (float y = -leg; y < 0; y++) way.emplace_back(0, y);
  return way;
}

}  // namespace

BoardWay& BoardWay::Build(SceneObject& parent, int legTilesCount) {
  SceneObject& object = parent.AddChild("BoardWay");
  object.SetActive(false);
  return object.Add<BoardWay>([&](BoardWay& way) { way.places = WayOfLowerSeat(legTilesCount); });
}

void BoardWay::OnEnable() { since = Time::ScaledMicros(); }

void BoardWay::Draw(DrawContext& context) {
  static const SpritePtr arrow = PackagedSprite("board/path_arrow");
  const float age = static_cast<float>(Time::ScaledMicros() - since) / 1e6F;
  const auto count = static_cast<float>(places.size());
  const DrawList::SortingScope sorting(context.list);
  context.list.SetSorting(SortingLayer::Background, BoardOrder::Hint);
  const Affine toScreen = context.ToScreen(Object());
  for (size_t i = 0; i + 1 < places.size(); i++) {
    const auto index = static_cast<float>(i);
    const float shown = Clamp01((age / appearSeconds * count - index) / 3);
    if (shown <= 0) break;
    const float behindWave = std::fmod(age * waveTilesPerSecond - index + count, count), swell = Clamp01(1 - behindWave / 5);
    const Vec2 step = places[i + 1] - places[i];
    const float scale = shown * (0.8F + 0.4F * swell) / Sprite::UnitsPerWorldUnit;
    const Affine place = Affine::From(places[i], std::atan2(step.y, step.x) * 57.29578F - 90, {scale, scale});
    context.list.Picture(toScreen * place, *arrow, colors::White.WithAlpha(context.alpha * shown));
  }
}

}  // namespace ludo
