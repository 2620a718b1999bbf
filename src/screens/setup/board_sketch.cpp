/*
 * Draws a small board and a row of signs from the current choice of rules. Build creates every
 * picture once, for all rules and all four arms, and Show afterwards only moves them, swaps
 * sprites and switches them on or off. The entries of `signs` have the same indices as
 * CustomRules() and the `chosen` values, so all three must stay in step. Places on the board are
 * given for one arm in units of tiles, and OnArm turns them to the others.
 */
#include "screens/setup/board_sketch.h"

#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "core/theme/pop_in.h"
#include "data/records/match_start.h"
#include "platform/draw/sprite_library.h"
#include "screens/setup/custom_rules.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

constexpr size_t ArmsCount = 4;
constexpr float BoardSide = 400, SignSide = 104;

// Takes a place on the board's first arm, which points down, and turns it to another arm.
Vec2 OnArm(size_t arm, Vec2 place) {
  // `place` counts y outwards from the middle, while y on the screen grows upwards, hence the
  // minus. Each pass of the loop is a clockwise quarter turn: {1, 5} becomes {1, -5} on arm 0,
  // {-5, -1} on arm 1, {-1, 5} on arm 2 and {5, 1} on arm 3.
  Vec2 turned{place.x, -place.y};
  for (; arm > 0; arm--) turned = {turned.y, -turned.x};
  return turned;
}

// The index of a picture in the result is its arm. The pictures have no place yet, because that
// depends on the length of the track; Show sets it.
std::vector<Ref<SceneObject>> AddToArms(SceneObject& board, const std::string& name, std::string_view sprite, float size) {
  std::vector<Ref<SceneObject>> pictures;
  for (size_t arm = 0; arm < ArmsCount; arm++) {
    SceneObject& picture = theme::Icon(board, name, sprite, size).Object();
    picture.Add<PopIn>();
    pictures.emplace_back(picture);
  }
  return pictures;
}

}  // namespace

BoardSketch& BoardSketch::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Sketch", {928, Height});
  return object.Add<BoardSketch>([&](BoardSketch& sketch) {
    sketch.panel = setup_look::Panel(object, "ui/card_tint");
    // BuildBoard has to come first: it fills `signs`, which BuildSigns then goes through.
    sketch.BuildBoard(object);
    sketch.BuildSigns(object);
  });
}

void BoardSketch::BuildBoard(SceneObject& parent) {
  SceneObject& board = theme::Box(parent, "Board");
  board.Rect().Place({0, 0.5F}, {BoardSide, BoardSide}, {24, 2});
  longBoard = theme::Picture(board, "Long", "rules/board", {BoardSide, BoardSide}).Object();
  shortBoard = theme::Picture(board, "Short", "rules/board_short", {BoardSide, BoardSide}).Object();
  stars = AddToArms(board, "Star", "ui/star_full", 34);
  // The order of the colours fixes their arms: red below, green left, yellow above and blue right.
  for (const char* color : {"red", "green", "yellow", "blue"}) {
    SceneObject& seat = theme::Icon(board, "Seat", std::string("tokens/") + color, 96).Object();
    seat.Add<PopIn>();
    seats.emplace_back(seat);
  }
  // Every rule gets an entry, even without tiles, to keep the indices equal to those of
  // CustomRules(). A tile at {0, 0} means that the rule has no place on the board.
  for (const CustomRule& rule : CustomRules())
    signs.push_back({rule.tile == Vec2{} ? std::vector<Ref<SceneObject>>{} : AddToArms(board, "Tile", rule.picture, 50)});
}

void BoardSketch::BuildSigns(SceneObject& parent) {
  light = lights::Glow(parent, colors::White.WithAlpha(0.5F), {480, 400});
  // Fills the space to the right of the board. Both anchors lie on the parent's top edge, so
  // `fromTop` and `height` are measured downwards, and the width follows the parent.
  const auto place = [](auto& widget, float height, float fromTop) -> auto& {
    widget.Object().Rect().SetAnchors({0, 1}, {1, 1});
    widget.Object().Rect().SetOffsets({BoardSide + 48, -fromTop - height}, {-24, -fromTop});
    return widget;
  };
  place(*light, 400, 24);
  place(Localized(theme::OneLine(theme::Heading(parent, "Title", "", 52)), "!!YOUR_GAME"), 76, 26);
  Label& note = Localized(theme::Shrinking(theme::Text(parent, "NoPrize", "", 34)), "!!NO_PRIZE");
  note.color = Color::Hex(0xFFE08A);
  note.SetOutline(3, theme::Outline);
  place(note, 84, Height - 84 - 28);
  Label& hint = Localized(theme::Shrinking(theme::Text(parent, "Invitation", "", 40)), "!!INVENT_A_GAME");
  hint.color = colors::White;
  hint.SetOutline(3, theme::Outline);
  invitation = place(hint, 200, 112).Object();

  GridLayoutGroup& grid = theme::Box(parent, "Signs").Add<GridLayoutGroup>();
  grid.SetCellSize({SignSide, SignSide});
  grid.SetSpacing({12, 8});
  grid.SetChildAlignment(TextAnchor::MiddleCenter);
  place(grid, 220, 108);
  for (size_t i = 0; i < signs.size(); i++) {
    // Rules with tiles are shown on the board itself. Their `picture` stays null, which Show uses
    // to tell the two kinds apart.
    if (!signs[i].tiles.empty()) continue;
    SceneObject& sign = theme::Box(grid.Object(), "Sign");
    sign.Add<PopIn>();
    signs[i].picture = theme::Icon(sign, "Picture", CustomRules()[i].picture, SignSide);
    signs[i].number = theme::Heading(sign, "Number", "", 44);
    signs[i].number->Object().Rect().Place({1, 0}, {60, 56}, {6, -6});
  }
}

// `chosen` needs an entry for every rule, and for a rule with options it must be a valid index
// into them.
void BoardSketch::Show(const LudoGameLogicSetup& rules, const std::vector<int>& chosen, int playersCount) {
  longBoard->SetActive(!rules.BoardIsShort());
  shortBoard->SetActive(rules.BoardIsShort());
  // The board is two legs and the three tiles of the middle across. Legs of 6 tiles give 400 / (2
  // * 6 + 4) = 25 units for each tile.
  const float legTiles = static_cast<float>(rules.legTilesCount), tile = BoardSide / (2 * legTiles + 4);  // plus half a tile at each edge
  const auto put = [&](SceneObject& picture, size_t arm, Vec2 place, bool isShown) {
    picture.Rect().SetAnchoredPosition(OnArm(arm, place) * tile);
    picture.SetActive(isShown);
  };
  // Two players sit opposite each other.
  constexpr size_t order[] = {0, 2, 1, 3};
  // The centre of a corner: half of the middle, 1.5 tiles, plus half a leg. With legs of 6 tiles
  // that is 4.5.
  const float yard = legTiles / 2 + 1.5F;
  for (size_t i = 0; i < ArmsCount; i++) {
    put(*stars[i], i, {1, legTiles - 1}, !rules.noSafeSpots);
    // Seats fill in the sequence of `order`, so two players take arms 0 and 2, and a third takes
    // arm 1.
    put(*seats[order[i]], order[i], {-yard, yard}, static_cast<int>(i) < playersCount);
  }
  bool hasSigns = false;
  for (size_t i = 0; i < signs.size(); i++) {
    const CustomRule& rule = CustomRules()[i];
    const Sign& sign = signs[i];
    // A y of 0 lands 2 tiles from the centre, on the first tile of the leg. With legs of 6 tiles,
    // 0.35 gives 2 + 0.35 * 4.6 = 3.61.
    const Vec2 place{rule.tile.x, Lerp(2, legTiles + 0.6F, rule.tile.y)};
    // One arm for each chosen tile: a value of 2 shows it on arms 0 and 1.
    for (size_t arm = 0; arm < sign.tiles.size(); arm++) put(*sign.tiles[arm], arm, place, static_cast<int>(arm) < chosen[i]);
    if (!sign.picture) continue;
    // The parent is the box that holds both the picture and the number, so they appear and vanish
    // together.
    sign.picture->Object().Parent()->SetActive(chosen[i] > 0);
    hasSigns |= chosen[i] > 0;
    if (!rule.options.empty()) sign.picture->SetSprite(PackagedSprite(rule.options[static_cast<size_t>(chosen[i])].picture));
    sign.number->SetText(rule.type == SettingItemType::input ? std::to_string(chosen[i]) : "");
  }
  // The invitation lies in the same space as the signs. Special tiles alone don't hide it, since
  // they add no sign.
  invitation->SetActive(!hasSigns);
}

}  // namespace ludo
