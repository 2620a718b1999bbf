/*
 * Builds the object trees of the preview dialogs. `BuildPreview` makes what all of them share: the
 * frame, the stage with the item, the plates for the count and for a locked item, and the arrows.
 * `BuildSkinPreview` adds the shards, the progress plate and the confirm button for dice and
 * tokens, and the token dialog adds its row of coloured tokens on top of that. Each step uses
 * references stored by the one before, so the order of the calls is fixed. Which plate is visible
 * is decided later, by the state of the item.
 */
#include "core/localisation/localize_text.h"
#include "platform/scene/particles.h"
#include "screens/collections/collection_item.h"
#include "screens/collections/collection_item_key_preview_dialog.h"
#include "screens/collections/collection_item_preview_dialog.h"
#include "screens/shop/shop_parts.h"

namespace ludo {
namespace {

constexpr Vec2 PreviewStageSize{740, 700}, PreviewPlateSize{740, 190};
// The plates begin 24 below the stage, at 104 + 700 + 24 = 828.
constexpr float PreviewStageTop = 104, PreviewPlateTop = PreviewStageTop + PreviewStageSize.y + 24;
// 828 + 190 + 64 = 1082, which leaves a margin of 64 under the plates. The confirm button is
// placed from this height too, so it follows when the stage or the plates change size.
constexpr float PreviewHeight = PreviewPlateTop + PreviewPlateSize.y + 64;

// The texts below the stage; one of them is shown at a time.
SceneObject& PreviewPlate(SceneObject& panel, std::string name) {
  // The plates all get the same place and size, so a plate left active by mistake would lie over
  // or under another.
  SceneObject& plate = theme::Hang(theme::Box(panel, std::move(name)), PreviewPlateSize, {0, PreviewPlateTop});
  theme::Backing(plate, "ui/panel_inset");
  return plate;
}

Label& PreviewPlateCaption(SceneObject& plate, std::string_view text) {
  return theme::Hang(theme::Shrinking(theme::Text(plate, "Caption", text, 40)), {680, 60}, {0, 18});
}

}  // namespace

void ACollectionPreviewDialog::BuildPreview(SceneObject& object, std::string_view amountKey) {
  using namespace theme;
  using collections::ByRarity, collections::RarityLook;
  // Filled once here, so that turning to another item needs only a lookup by its rarity.
  backgrounds = ByRarity(&RarityLook::card);
  ribbons = ByRarity(&RarityLook::ribbon);
  titleTextColoredGraphic = ByRarity(&RarityLook::title);
  rarityTextColoredGraphic = ByRarity(&RarityLook::word);
  rarityTextOutlineColoredGraphic = ByRarity(&RarityLook::wordOutline);

  const DialogFrame frame = Dialog(object, {860, PreviewHeight});
  container = frame.container;
  itemPreviewPanel = frame.panel;
  itemTitle = frame.title;
  // Relies on the dialog frame having a child with the name "Ribbon" that carries an image.
  ribbon = *frame.panel.Find("Ribbon")->Get<Image>();
  // Needs `itemPreviewPanel`, which was set just above.
  BuildStage();

  infoContainer = PreviewPlate(frame.panel, "Info");
  infoText = PreviewPlateCaption(*infoContainer, "");
  Localized(*infoText, amountKey);
  // `BuildSkinPreview` finds this row by its name "Amount" to put a shard next to the count, so
  // the two names have to match.
  SceneObject& amount = Hang(Row(*infoContainer, "Amount", {}, 12), {680, 96}, {0, 76}).Object();
  shardsAmount = Heading(amount, "Count", "", 68);
  // The label is as wide as its number, so the row stays tight whether it reads one digit or four.
  FitWidth(shardsAmount->Object());

  lockedContainer = PreviewPlate(frame.panel, "Locked");
  Localized(PreviewPlateCaption(*lockedContainer, ""), "playToUnlock");
  Hang(Picture(*lockedContainer, "Lock", "ui/lock"), {96, 96}, {0, 78});

  const auto arrow = [&](std::string name, std::string_view glyph, float x) -> Button& {
    // At 412 from the middle a button of 124 reaches out to 474, while half the panel is 430 wide.
    // The arrows therefore stand out 44 over its sides and keep clear of the stage's middle.
    return Hang(RoundButton(frame.panel, std::move(name), Tone::Gold, glyph, 124), {124, 124}, {x, 390});
  };
  leftScrollButton = arrow("Previous", "arrow_left", -412);
  rightScrollButton = arrow("Next", "arrow_right", 412);
  closeButton = CloseButton(frame.panel);
  rectTransforms = {frame.panel, ribbon->Object(), leftScrollButton->Object(), rightScrollButton->Object(), closeButton->Object()};
}

void ACollectionPreviewDialog::BuildStage() {
  using namespace theme;
  // The parts go in from back to front: frame, rays, plinth, item, the word for the rarity and
  // finally the front effects.
  stage = Hang(Box(*itemPreviewPanel, "Stage"), PreviewStageSize, {0, PreviewStageTop});
  backgroundFrame = Backing(*stage, "cards/common");
  fXRays = shop::Halo(*stage, 620, colors::White.WithAlpha(0.8F), {0, 350});
  Hang(Picture(*stage, "Plinth", "showcase/plinth"), {440, 130}, {0, 506});
  // As on the cards, the outer box holds the position and the inner one is animated.
  SceneObject& holder = Box(Hang(Box(*stage, "Place"), {400, 400}, {0, 154}), "Holder");
  itemImage = Icon(holder, "Item", "icons/collection", 390);
  Animate(holder, "collections/hover");
  itemType = Hang(Heading(*stage, "Rarity", "", 56), {600, 84}, {0, 40});

  // Added last, so that the effects play in front of the item. They share a parent and can be
  // switched off together.
  fXFrontContainer = Box(*stage, "Front");
  fXFrontCommon = BuildEffect(*fXFrontContainer, "collections/front_common");
  fXFrontRare = BuildEffect(*fXFrontContainer, "collections/front_rare");
  fXFrontEpic = BuildEffect(*fXFrontContainer, "collections/front_epic");
}

void CollectionItemPreviewDialog::BuildSkinPreview(SceneObject& object) {
  using namespace theme;
  using collections::ByRarity, collections::RarityLook;
  // Has to be the first step, because the lines below hang their parts on `infoContainer`, `stage`
  // and `itemPreviewPanel`.
  BuildPreview(object, "!!SPARE_SHARDS");
  progressBarImages = ByRarity(&RarityLook::fill);
  shardImages = ByRarity(&RarityLook::shard);
  shardIcon = Icon(*infoContainer->Find("Amount"), "Shard", "cards/shard_common", 88);
  // The object of the same icon is kept as well: `shardIcon` is for changing the sprite,
  // `shardsIcon` for hiding it.
  shardsIcon = shardIcon->Object();
  fXClaim = BuildEffect(*stage, "collections/claim");
  // The cards use the same effect. It is enlarged here because the stage is 740 wide and a card
  // only 316.
  fXClaim->SetLocalScale(1.6F);
  fXClaim->SetActive(false);
  // Comes after the caption and the count, so it lies over them with a background of its own and
  // they need not be hidden.
  givenPlate = Backing(*infoContainer, "ui/panel_inset").Object();
  PreviewPlateCaption(*givenPlate, CollectionItem::AcquiredText);
  Hang(Picture(*givenPlate, "Check", "ui/check"), {96, 96}, {0, 78});

  progressContainer = PreviewPlate(*itemPreviewPanel, "Gathering");
  progressContainerText = PreviewPlateCaption(*progressContainer, "");
  const collections::ShardBar bar = collections::BuildShardBar(*progressContainer, {560, 64});
  // Moved 14 to the right, which evens out the shard standing over the left end of the bar.
  progressBar = Hang(bar.slider, {560, 64}, {14, 90});
  progressBarFillImage = bar.fill;
  progressBarShardImage = bar.shard;
  progressText = bar.text;

  // The button sits on the frame's lower edge, so that no gap is left while it is hidden.
  confirmButton = Hang(TextButton(*itemPreviewPanel, "Confirm", Tone::Green), {480, 140}, {0, PreviewHeight - 56});
  // `BuildPreview` assigns the whole list, so an entry added before that call would be lost.
  rectTransforms.emplace_back(confirmButton->Object());
}

CollectionDiceItemPreviewDialog& CollectionDiceItemPreviewDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "DicePreview");
  return object.Add<CollectionDiceItemPreviewDialog>([&](CollectionDiceItemPreviewDialog& dialog) { dialog.BuildSkinPreview(object); });
}

CollectionTokenItemPreviewDialog& CollectionTokenItemPreviewDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "TokenPreview");
  return object.Add<CollectionTokenItemPreviewDialog>([&](CollectionTokenItemPreviewDialog& dialog) {
    dialog.BuildSkinPreview(object);
    // The places mirror each other, with the inner pair 68 lower than the outer one.
    // `InitItemView` puts layer 0 of the skin on the first place, layer 1 on the second and so on,
    // so this order decides which colour stands where.
    for (const Vec2 place : {Vec2{-278, 420}, Vec2{-186, 488}, Vec2{186, 488}, Vec2{278, 420}})
      dialog.tokenSkinLayers.emplace_back(theme::Hang(theme::Icon(*dialog.stage, "Layer", "tokens/red"), {120, 168}, place));
  });
}

CollectionItemKeyPreviewDialog& CollectionItemKeyPreviewDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "KeyPreview");
  // A key is neither gathered nor claimed, so the shared part is enough and no confirm button is
  // built.
  return object.Add<CollectionItemKeyPreviewDialog>(
      [&](CollectionItemKeyPreviewDialog& dialog) { dialog.BuildPreview(object, "!!YOU_HAVE"); });
}

}  // namespace ludo
