/*
 * Lays out one row of the race's list and fills the lists that the row later looks up by rank.
 * Widgets that exclude each other, such as the medals and the plain disc or the two kinds of
 * chest, are all built at the same spot, and the row's update methods switch between them. The
 * order of building matters as well, because later widgets lie over earlier ones.
 */
#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "lobby/race/slot_view_item.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/particles.h"

namespace ludo {

// Places the centre of a widget at the distance `x` from the left end of the row.
static void PlaceInRow(Component& widget, float x, Vec2 size) { widget.Object().Rect().Place({0, 0.5F}, size, {x - size.x / 2, 3}); }

SlotViewItem& SlotViewItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Row", Size);
  SceneObject& card = theme::Box(row, "Card");
  card.Rect().Stretch({8, 8, 5, 5});
  return row.Add<SlotViewItem>([&](SlotViewItem& item) {
    item.userMark = lights::Frame(card, "Own", Color::Hex(0x8CFF7A), 12).Object();
    item.bgView = theme::Backing(card, "ui/card");
    const SpritePtr plain = PackagedSprite("ui/card_tint");
    // In order of rank, starting with rank 1. The second and third share one pale sprite and
    // differ by tint, while white leaves a sprite's own colours as they are.
    item.bgViews = {{PackagedSprite("ui/card_selected"), colors::White}, {plain, Color::Hex(0xDCE8FF)}, {plain, Color::Hex(0xFFD9B8)}};
    item.bgDefaultView = {PackagedSprite("ui/card"), colors::White};
    item.bgUserView = {plain, Color::Hex(0xB4F59A)};

    // Must run upwards from 1, because SetRank takes a medal's position in the list as its rank.
    for (int rank = 1; rank <= 3; rank++) {
      Image& medal = theme::Picture(card, "Medal", "ui/medal_" + std::to_string(rank));
      PlaceInRow(medal, 70, {112, 112});
      item.ranksObjects.push_back(medal.Object());
    }
    Image& disc = theme::Picture(card, "Rank", "ui/place_disc_plain");
    PlaceInRow(disc, 70, {84, 84});
    item.rankDefaultObject = disc.Object();
    // A child of the disc, so the number disappears together with it when a medal is shown.
    item.rankText = theme::Heading(disc.Object(), "Number", "", 38);

    item.avatarImg = theme::Picture(card, "Avatar", "ui/avatar_placeholder");
    item.avatarImg->cornerRadius = 47;
    PlaceInRow(*item.avatarImg, 186, {94, 94});
    PlaceInRow(theme::Picture(card, "AvatarFrame", "ui/avatar_frame_tint"), 186, {106, 106});
    item.playerName = theme::Shrinking(theme::Text(card, "Name", "", 42));
    item.playerName->SetAnchor(TextAnchor::MiddleLeft);
    // A centre at 406 and a width of 300 cover 256 to 556. The avatar's frame ends at 186 + 53 =
    // 239 and the chest picture begins at 614 - 56 = 558, so a wider name would run into the
    // chest.
    PlaceInRow(*item.playerName, 406, {300, 104});

    item.BuildPrize(card);

    // Covers 714 to 878. The item, centred at 722, overlaps its left end on purpose of layout, and
    // the score is centred at 816 to keep clear of most of it.
    PlaceInRow(theme::Picture(card, "Plate", "ui/panel_inset_dark"), 796, {164, 74});
    item.itemImage = theme::Picture(card, "Item", "race/drone_race");
    PlaceInRow(*item.itemImage, 722, {88, 88});
    item.score = theme::Shrinking(theme::Heading(card, "Score", "", 40));
    PlaceInRow(*item.score, 816, {106, 66});
    item.rankUpEffect = BuildEffect(card, "race/rank_up");
  });
}

void SlotViewItem::BuildPrize(SceneObject& card) {
  chestImage = theme::Icon(card, "ChestPicture", "chests/wooden_closed");
  PlaceInRow(*chestImage, 614, {112, 112});
  chestSkeletonGraphic = theme::Box(card, "Chest").Add<Skeleton>([](Skeleton& chest) { chest.SetData("chest"); });
  // With the size 0 nothing is subtracted for half the width, so this sets the anchor and x = 614.
  // The next line keeps that anchor and raises the chest from 3 to 8.
  PlaceInRow(*chestSkeletonGraphic, 614, {0, 0});
  chestSkeletonGraphic->Object().Rect().SetAnchoredPosition({614, 8});
  chestSkeletonGraphic->Object().SetLocalScale(0.36F);
  // One name more than there are medals: rank 4 has the plain disc but still its own entry here,
  // and later ranks with a prize share that last skin.
  rankedChestSkinNames = {"royal", "golden", "silver", "copper"};
}

}  // namespace ludo
