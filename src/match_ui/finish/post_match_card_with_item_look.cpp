/*
 * Builds the objects of a reward card and stores them in the component's fields. A card holds a
 * container and the container holds a face, all of one size, and the visible parts are added to
 * the face: first the gold light and the background, then the reward, the bonus face, the label
 * and the effects. Parts that only some cards need start hidden, and the component switches them
 * on. A table supplies the sprites and glare colours for each rarity.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "data/enums/items.h"
#include "match_ui/finish/post_match_card_with_item.h"
#include "platform/draw/sprite_library.h"

namespace ludo {
namespace {

constexpr Vec2 CardSize{270, 360};

// `name` is the ending of two sprite names: "rare" gives "cards/rare" and "cards/shard_rare".
struct RarityLook {
  Rarity rarity;
  const char* name;
  Color glare;
};
// Fills the maps that InitCollectionItem reads. Only its lookup of the background has a fallback,
// so a new rarity needs a row here.
constexpr RarityLook Rarities[] = {{Rarity::Common, "common", Color::Hex(0xDCE8FF)},
                                   {Rarity::Uncommon, "uncommon", Color::Hex(0x8BF29A)},
                                   {Rarity::Rare, "rare", Color::Hex(0x7CC4FF)},
                                   {Rarity::Epic, "epic", Color::Hex(0xD9A0FF)},
                                   {Rarity::Legendary, "legendary", Color::Hex(0xFFD04A)}};

// The coin is only the first sprite. The image stays hidden until ShowIcon switches it on for a
// reward.
Image& Fitted(SceneObject& parent, std::string name, float size, Vec2 at) {
  Image& image = theme::Icon(parent, std::move(name), "icons/coin", size);
  image.Object().Rect().SetAnchoredPosition(at);
  image.Object().SetActive(false);
  return image;
}

// A glare that covers the whole card in one colour at the moment in which the card appears.
Image& Glare(SceneObject& parent, std::string name, Blend blend) {
  // Both glares use this tintable picture and differ in how they blend. Their colour comes later,
  // from the rarity or from the bonus card's own values.
  Image& glare = theme::Picture(parent, std::move(name), "ui/card_tint");
  glare.look.blend = blend;
  glare.Object().Rect().Stretch();
  return glare;
}

// Three parts of the card are built from "cards/present", so each gets a name of its own.
SceneObject& HiddenEffect(SceneObject& parent, std::string name, std::string_view effect) {
  SceneObject& object = BuildEffect(parent, effect);
  object.SetName(std::move(name));
  object.SetActive(false);
  return object;
}

SceneObject& BuildGoldBack(SceneObject& face) {
  SceneObject& back = theme::Box(face, "GoldBack");
  // Larger than the card of 270 by 360, so the glow reaches 145 past each side and 140 past the
  // top and bottom.
  lights::Glow(back, Color::Hex(0xFFC83A).WithAlpha(0.85F), {560, 640});
  lights::Rays(back, Color::Hex(0xFFE27A).WithAlpha(0.8F), 620);
  return back;
}

// The face that hides a bonus until its video has been watched.
void BuildAdFace(SceneObject& face, PostMatchCardWithItem& card) {
  SceneObject& elements = theme::Fill(face, "AdElements");
  SceneObject& prize = theme::Fill(elements, "PrizeBackground");
  theme::Backing(prize, "cards/epic");
  theme::Picture(prize, "Gift", "ui/gift", {150, 150}).Object().Rect().SetAnchoredPosition({0, 52});
  SceneObject& icon = theme::Box(elements, "AdIcon", {200, 84});
  icon.Rect().Place({0.5F, 0}, {200, 84}, {0, 34});
  // The green button is only a picture and lets taps through. The Button itself belongs to
  // `elements`, which fills the card, so the whole face can react and not just this strip.
  theme::Backing(icon, "ui/button_green").takesTaps = false;
  theme::Picture(icon, "Video", "ui/glyph_play", {40, 40}).Object().Rect().Place({0, 0.5F}, {40, 40}, {24, 4});
  Label& free = theme::Shrinking(theme::Heading(icon, "Free", "", 34));
  free.Object().Rect().Stretch({68, 18, 8, 16});
  Localized(free, "!!FREE");
  Button& button = elements.Add<Button>();
  elements.SetActive(false);
  card.adElements = elements;
  card.getPrizeBackground = prize;
  card.adIcon = icon;
  card.adButton = button;
}

SceneObject& BuildNewLabel(SceneObject& face) {
  SceneObject& newLabel = theme::Box(face, "New", {156, 60});
  // Tied to the card's corner and moved 26 and 18 from it, so that the label overlaps the edge.
  newLabel.Rect().Place({1, 1}, {156, 60}, {26, 18});
  newLabel.SetLocalRotation(-8);
  theme::Backing(newLabel, "ui/badge_wide").takesTaps = false;
  Label& fresh = theme::Shrinking(theme::Heading(newLabel, "Text", "", 34));
  fresh.Object().Rect().Stretch({14, 14, 4, 6});
  Localized(fresh, "!!NEW");
  newLabel.SetActive(false);
  return newLabel;
}

void BuildCardEffects(SceneObject& face, PostMatchCardWithItem& card) {
  card.cardFullGlareAlpha = Glare(face, "GlareAlpha", Blend::Normal);
  card.cardFullGlareAdd = Glare(face, "GlareAdd", Blend::Additive);
  card.fXCardPerimeter = lights::Frame(face, "Perimeter", Color::Hex(0xFFF3B0), 12).Object();
  card.fXCardIdleGoldFront = HiddenEffect(face, "GoldFront", "cards/gold");
  card.fXCardIdleSilverFront = HiddenEffect(face, "SilverFront", "cards/silver");
  // The effect must contain children with the four names below, since each result of Find is used
  // at once. Only this explosion takes the colours of the rarity.
  SceneObject& present = HiddenEffect(face, "PresentExplosion", "cards/present");
  card.cardPresentExplosion = present;
  card.stars = present.Find("stars")->Get<ParticleSystem>();
  card.glareSquare = present.Find("glareSquare")->Get<ParticleSystem>();
  card.glareRectAdd = present.Find("glareRectAdd")->Get<ParticleSystem>();
  card.glareRectAlpha = present.Find("glareRectAlpha")->Get<ParticleSystem>();
  // The same effect as the first explosion, but its systems are not stored, so it keeps the
  // colours it was built with. That is also true of the landing effect.
  card.cardSummaryExplosion = HiddenEffect(face, "SummaryExplosion", "cards/present");
  card.bonusCardLandingFX = HiddenEffect(face, "LandingEffect", "cards/present");
}

}  // namespace

PostMatchCardWithItem& PostMatchCardWithItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "RewardCard", CardSize);
  SceneObject& container = theme::Box(object, "Container", CardSize);
  SceneObject& face = theme::Box(container, "Face", CardSize);
  return object.Add<PostMatchCardWithItem>([&](PostMatchCardWithItem& card) {
    card.container = container;
    // Added before the background, so that the light lies behind the card.
    card.fXCardIdleGoldBack = BuildGoldBack(face);
    card.background = theme::Backing(face, "cards/common");

    // The reward and its count are separate groups beside the background, so that InitAdCard can
    // hide them while the bonus face stays visible.
    SceneObject& items = theme::Fill(face, "CardItems");
    // One image for each case: coins, gems and experience use the first, keys the second, and
    // shards the third together with the small one at the lower right.
    card.rewardImage = Fitted(items, "RewardImage", 172, {0, 36});
    card.CollectionRewardImage = Fitted(items, "CollectionImage", 186, {0, 36});
    card.ShardRewardImage = Fitted(items, "ShardItemImage", 178, {0, 42});
    card.shardImage = Fitted(items, "Shard", 92, {80, -34});
    SceneObject& count = theme::Fill(face, "CountItems");
    card.cardItems = items;
    card.countItems = count;
    Label& number = theme::Shrinking(theme::Heading(count, "Count", "", 62));
    number.Object().Rect().Place({0.5F, 0}, {204, 88}, {0, 32});
    card.RewardCount = number;

    BuildAdFace(face, card);
    card.newLabel = BuildNewLabel(face);
    BuildCardEffects(face, card);

    for (const RarityLook& look : Rarities) {
      card.backgrounds[look.rarity] = PackagedSprite("cards/" + std::string(look.name));
      card.shardImages[look.rarity] = PackagedSprite("cards/shard_" + std::string(look.name));
      // Both glares take the same colour, and only their blending sets them apart.
      card.fullGlareAlphaColors[look.rarity] = look.glare;
      card.fullGlareAddColors[look.rarity] = look.glare;
    }
    card.bonusCardFullGlareAlphaColor = card.bonusCardFullGlareAddColor = Color::Hex(0xF0C8FF);
    // The clips move the face and not the container, so they don't disturb the flight of the
    // container. OnCreate attaches its event handlers to this same object.
    card.cardContainerAnimator = theme::Animate(face, "cards/reward");
  });
}

}  // namespace ludo
