/*
 * Builds the objects of a `CollectionItem` and hands it the references. The outer cell carries the
 * component and the button, while the pictures and texts sit on an inner face with an animator of
 * its own, which leaves the cell to the layout of the grid. Parts are added from back to front:
 * background, picture with its locked veil, title, foot and marks. Names, counts and the pictures
 * of the item's rarity are filled in later, so the sprites given here are only a start.
 */
#include "core/theme/theme.h"
#include "platform/scene/particles.h"
#include "screens/collections/collection_item.h"

namespace ludo {

CollectionItem& CollectionItem::Build(SceneObject& parent) {
  using collections::ByRarity, collections::RarityLook;
  SceneObject& cell = theme::Box(parent, "CollectionItem", Size);
  SceneObject& face = theme::Box(cell, "Face", Size);
  return cell.Add<CollectionItem>([&](CollectionItem& item) {
    // These maps cover all rarities, so the card can pick its pictures by the rarity of whatever
    // item it is given.
    item.backgrounds = ByRarity(&RarityLook::card);
    item.progressBarImages = ByRarity(&RarityLook::fill);
    item.shardImages = ByRarity(&RarityLook::shard);
    item.background = theme::Backing(face, "cards/common");
    item.BuildPicture(face);
    item.title = theme::Hang(theme::Shrinking(theme::Text(face, "Title", "", 36)), {244, 56}, {0, 34});
    item.BuildFoot(face);
    item.BuildMarks(face);
    item.collectionItemAnimator = theme::Animate(face, "collections/cell");
    item.button = cell.Add<Button>();
  });
}

void CollectionItem::BuildPicture(SceneObject& face) {
  using namespace theme;
  Hang(Picture(face, "Rays", "ui/rays_tint"), {270, 270}, {0, 58}).color = colors::White.WithAlpha(0.55F);
  Hang(Picture(face, "Light", "ui/glow_tint"), {280, 280}, {0, 52}).color = colors::White.WithAlpha(0.7F);
  Hang(Picture(face, "Plinth", "showcase/plinth"), {224, 66}, {0, 246});
  // `Place` fixes the position and the inner `Holder` carries the animator, so an animation that
  // writes the holder's transform cannot undo the layout.
  SceneObject& holder = Box(Hang(Box(face, "Place"), {184, 184}, {0, 96}), "Holder");
  icon = Icon(holder, "Icon", "icons/collection", 184);
  iconAnimator = Animate(holder, "collections/icon");

  // The veil and the lock share one parent, so a single switch shows or hides both. The parent is
  // added after the icon, which it covers, and before the title and the foot, which stay clear.
  lockedContainer = Fill(face, "Locked");
  Image& veil = Picture(*lockedContainer, "Veil", "ui/card_tint");
  veil.color = NightTop.WithAlpha(0.5F);
  veil.Object().Rect().Stretch({2, 2, 2, 2});
  Hang(Picture(*lockedContainer, "Lock", "ui/lock"), {104, 104}, {70, 200});
}

// The foot shows one of three things: a word, the shards, or the button.
void CollectionItem::BuildFoot(SceneObject& face) {
  using namespace theme;
  descriptionContainer = Hang(Box(face, "Description"), {244, 58}, {0, 322});
  // Taps on the track are left to the button of the card.
  Backing(*descriptionContainer, "ui/progress_track").takesTaps = false;
  description = Shrinking(Heading(*descriptionContainer, "Text", "", 34));
  description->Object().Rect().Stretch({10, 10, 0, 2});
  unlockText = Hang(Heading(face, "UnlockText", "", 28), {244, 40}, {0, 284});

  const collections::ShardBar bar = collections::BuildShardBar(face, {226, 54});
  progressBar = Hang(bar.slider, {226, 54}, {4, 324});
  progressBarFillImage = bar.fill;
  progressBarShardImage = bar.shard;
  progressBarText = bar.text;

  // The button spans 304 to 400 of the card's height of 424. That is over the word at 322 to 380
  // and the bar at 324 to 378, so neither may be active together with it.
  claim = Hang(TextButton(face, "ClaimItem", Tone::Green, ClaimText, {252, 96}), {252, 96}, {0, 304});
}

void CollectionItem::BuildMarks(SceneObject& face) {
  using namespace theme;
  fXBorderHighlight = Fill(face, "BorderHighlight");
  Picture(*fXBorderHighlight, "Upper", "fx/spark_tint", {72, 72}).Object().Rect().SetAnchoredPosition({-134, 188});
  Picture(*fXBorderHighlight, "Lower", "fx/spark_tint", {56, 56}).Object().Rect().SetAnchoredPosition({142, -60});
  Animate(*fXBorderHighlight, "collections/border");

  additionalShardsContainer = Hang(Box(face, "SpareShards"), {128, 48}, {66, 262});
  Backing(*additionalShardsContainer, "ui/progress_track").takesTaps = false;
  additionalShardsCountText = Shrinking(Heading(*additionalShardsContainer, "Count", "", 30));
  // Keeps 36 free on the left for the shard, which is larger than the track and hangs over that
  // edge.
  additionalShardsCountText->Object().Rect().Stretch({36, 10, 0, 2});
  additionalShardsIcon = Icon(*additionalShardsContainer, "Shard", "cards/shard_common");
  additionalShardsIcon->Object().Rect().Place({0, 0.5F}, {60, 60}, {-18, 2});

  checkmarkContainer = Hang(Picture(face, "Checkmark", "ui/check"), {88, 88}, {88, 222}).Object();
  notificationIcon = collections::BuildNewMark(face);
  fXClaim = BuildEffect(face, "collections/claim");
  // Starts hidden, because the effect belongs to the moment of a claim and not to the building of
  // the card.
  fXClaim->SetActive(false);
}

}  // namespace ludo
