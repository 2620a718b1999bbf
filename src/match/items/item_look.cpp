/*
 * Builds the effect objects of the board's items in code and fills the tables from which they
 * later choose colours and particles. The Add functions attach an effect to an item at once, but
 * store its burst, flight and label as templates, which are built when the item is taken. Lists of
 * particles are indexed by enum value, while colour tables are searched by type. The names of
 * effects and of their particle systems must therefore match the assets, and the order of the
 * lists must match the enums.
 */
#include "match/items/item_look.h"

#include "core/theme/theme.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "match/board/board_look.h"

namespace ludo::item_look {
namespace {

// --- colours ---

// Each kind of item has three tones, from which all its colour tables are made.
struct Tones {
  Color light, main, deep;
  // The values are assigned by position, so their order must follow the fields of
  // ItemExplosionColors.
  ItemExplosionColors Explosion() const { return {light, main, main, deep, light}; }
};
constexpr Tones Gold{Color::Hex(0xFFF3B0), Color::Hex(0xFFB81C), Color::Hex(0xFF8A14)};
constexpr Tones Ice{Color::Hex(0xD8FBFF), Color::Hex(0x34D3EA), Color::Hex(0x1C9CE8)};
constexpr Tones Violet{Color::Hex(0xEBDCFF), Color::Hex(0xA472FF), Color::Hex(0x6F3BE0)};
constexpr Tones Leaf{Color::Hex(0xDDF8D4), Color::Hex(0x5CDB6A), Color::Hex(0x2BB24C)};
constexpr Tones Ember{Color::Hex(0xFFE2C2), Color::Hex(0xFF8A24), Color::Hex(0xF2552C)};
constexpr Tones Silver{Color::Hex(0xFFFFFF), Color::Hex(0xBFD4F8), Color::Hex(0x7F9FE0)};
constexpr Tones Carnival{Color::Hex(0xFFE96F), Color::Hex(0xFF5C9E), Color::Hex(0x22C7D6)};

// None shares its tones with Collection, just as PictureOnBoard gives it the icon of Collection.
constexpr std::pair<RewardType, Tones> rewardTones[] = {{RewardType::Coin, Gold},  {RewardType::Gem, Ice},
                                                        {RewardType::Exp, Violet}, {RewardType::Collection, Leaf},
                                                        {RewardType::None, Leaf},  {RewardType::EventCurrency, Ember}};
constexpr std::pair<EObjectiveType, Tones> objectiveTones[] = {{EObjectiveType::LeaderBoardReward, Carnival},
                                                               {EObjectiveType::None, Silver}};

// The label's colours for each stake. They match the stakes' chests: wood, copper, silver, gold, royal.
std::vector<BoardRewardItemMultiplierColorData> StakeColors() {
  const auto stake = [](int multiplier, uint32_t text, uint32_t outline, uint32_t glow) {
    return BoardRewardItemMultiplierColorData{multiplier, Color::Hex(text), Color::Hex(outline), Color::Hex(glow)};
  };
  return {stake(1, 0xFFFFFF, 0x22307A, 0x7DB8FF), stake(2, 0xFFD9B0, 0x9A3F12, 0xFF9A4C), stake(3, 0xE4F3FF, 0x1F55C4, 0x72BEFF),
          stake(5, 0xFFE46B, 0xA84E00, 0xFFB81C), stake(10, 0xFFE9FF, 0x7A1FC9, 0xE06BFF)};
}

// --- particles ---

EffectTemplate Particles(std::string name) {
  // Nothing is built here. The returned template holds its own copy of the full name, such as
  // "items/trail_coin" for "trail_coin", and builds the effect each time it is instantiated.
  return {[name = "items/" + name](SceneObject& parent) -> SceneObject& { return BuildEffect(parent, name); }};
}

std::vector<EffectTemplate> ByReward(const std::string& kind) {
  std::vector<EffectTemplate> effects;
  // The position in this list is the value of the RewardType, so a new reward needs its name at
  // the matching place. The repeated name lets the values 3 and 4 share one effect.
  for (const char* reward : {"coin", "gem", "exp", "collection", "collection", "event"}) effects.push_back(Particles(kind + "_" + reward));
  return effects;
}

// Here too the position counts: value 0 of the EObjectiveType gets the race's particles and value
// 1 the event's.
std::vector<EffectTemplate> ByObjective(const std::string& kind) { return {Particles(kind + "_race"), Particles(kind + "_event")}; }

// Unlike the two lists above, these pairs carry their type and are searched by it, so their order
// is free.
std::vector<BoardBonusItemEffectPair> ByBonus(const std::string& kind) {
  return {{BoardBonusType::SilverDice, Particles(kind + "_silver_die")}, {BoardBonusType::Rocket, Particles(kind + "_rocket")}};
}

// The effect must contain an object of this name that has a ParticleSystem.
ParticleSystem& SystemOf(SceneObject& effect, std::string_view name) { return *effect.Find(name)->Get<ParticleSystem>(); }

// --- the burst ---

template <class Explosion>
Explosion& BuildExplosion(SceneObject& parent, std::string_view effect) {
  SceneObject& object = BuildEffect(parent, effect);
  // All four systems have to be bound, because ItemExplosion::Burst recolours each of them when it
  // finds colours.
  return object.Add<Explosion>([&](Explosion& explosion) {
    explosion.main = SystemOf(object, "main");
    explosion.dotFlash = SystemOf(object, "dot_flash");
    explosion.stars = SystemOf(object, "stars");
    explosion.bigStar = SystemOf(object, "big_star");
  });
}

BoardRewardItemExplosion& BuildRewardExplosion(SceneObject& parent) {
  auto& explosion = BuildExplosion<BoardRewardItemExplosion>(parent, "items/explosion");
  // The tones come before the type, because the record derives from ItemExplosionColors and its
  // base part is filled first.
  for (const auto& [type, tones] : rewardTones) explosion.rewardsColorsMap.push_back({tones.Explosion(), type});
  explosion.bonusesColorsMap = {{Silver.Explosion(), BoardBonusType::SilverDice}};
  // The rocket is left out of the colour table on purpose: BoardRewardItemExplosion adds a bonus's
  // own particles only if it finds no colours for it.
  explosion.bonusesExplosions = {{BoardBonusType::Rocket, Particles("explosion_rocket")}};
  return explosion;
}

LBGameBoardItemExplosion& BuildRaceExplosion(SceneObject& parent) {
  auto& explosion = BuildExplosion<LBGameBoardItemExplosion>(parent, "items/explosion_race");
  for (const auto& [type, tones] : objectiveTones) explosion.colorsMap.push_back({tones.Explosion(), type});
  return explosion;
}

// --- the flight ---

Image& AddIcon(SceneObject& parent, std::string name, float size) {
  // The coin is only the first picture. ItemFly::Begin and ItemReceived::SetIcon replace it with
  // that of the item.
  Image& icon = theme::Icon(parent, std::move(name), "icons/coin", size);
  return icon;
}

template <class Fly>
Fly& BuildFly(SceneObject& parent, Flight flight) {
  const bool isBonus = flight == Flight::OwnBonus || flight == Flight::OpponentBonus;
  SceneObject& object = theme::Box(parent, "ItemFly");
  Fly& fly = object.Add<Fly>();
  fly.trailHolder = theme::Box(object, "Trail");
  SceneObject& body = theme::Box(object, "Body");
  fly.accentHolder = theme::Box(body, "Accent");
  // The accent's particles are placed in this holder at launch, but stay hidden until
  // ShowAccentAfterDelay switches it on. For a bonus it stays off, because its Init does not start
  // that routine.
  fly.accentHolder->SetActive(false);
  // The user's own items are drawn larger than those of opponents.
  fly.icon = AddIcon(body, "Icon", flight == Flight::Own || flight == Flight::OwnBonus ? 100 : 84);
  if (isBonus) {
    fly.flyUpDistance = 96;
    fly.receivedEffectOffset = 0;  // no swing upwards, because a bonus first backs away from its target
    fly.moveUpDuration = 0.34F;
    // Still longer than the rise: the item backs away for 0.34 seconds, rests briefly and leaves
    // at 0.42.
    fly.moveTargetDelay = 0.42F;
  }
  // A reward taken by an opponent only rises, which takes 0.44 seconds, so it can go early. An
  // opponent's bonus keeps the full lifetime, because it does fly to its target.
  if (flight == Flight::Opponent) fly.lifetime = 1.1F;
  theme::Animate(object, isBonus ? "board/bonus_fly" : flight == Flight::Own ? "board/item_fly" : "board/item_fly_away");
  return fly;
}

// The flight kind is copied into the template, since the object is built long after this call.
Template<LBGameBoardItemFly> RaceFly(Flight flight) {
  return {[flight](SceneObject& parent) -> LBGameBoardItemFly& {
    auto& fly = BuildFly<LBGameBoardItemFly>(parent, flight);
    fly.trails = ByObjective("trail");
    fly.accents = ByObjective("accent");
    return fly;
  }};
}

// --- the label: its icon stands on the object's place ---

template <class Received>
Received& BuildLabel(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "ItemReceived");
  Received& label = object.Add<Received>();
  SceneObject& light = BuildEffect(object, "items/received");
  // The light is shifted to the right, because the label extends from the icon at 0 to the number
  // beside it.
  light.SetLocalPosition({60, 0});
  label.bigRays = SystemOf(light, "rays");
  label.circleFlash = SystemOf(light, "flash");
  label.backDotGlow = SystemOf(light, "glow");

  SceneObject& body = theme::Box(object, "Body");
  label.icon = AddIcon(body, "Icon", 88);
  // This second icon lies on the first with the same size and gets the same sprite from SetIcon.
  // Blended additively, it brightens the picture below.
  label.iconAdditive = AddIcon(label.icon->Object(), "Light", 88);
  label.iconAdditive->look.blend = Blend::Additive;
  label.text = theme::Shrinking(theme::Heading(theme::Box(body, "Value"), "Text", "", 64), 40);
  // Anchored on the left, the number grows away from the icon when a longer total replaces the
  // first amount.
  label.text->SetAnchor(TextAnchor::MiddleLeft);
  label.text->Object().Parent()->Rect().SetAnchoredPosition({90, 0});
  label.text->Object().Rect().Place({0, 0.5F}, {260, 110}, {6, 0});
  // These colours belong to the plain amount. Those of the stake follow with the multiplied total.
  label.defaultTextColor = colors::White;
  label.defaultOutlineColor = theme::Outline;
  label.colorsMap = StakeColors();
  theme::Animate(object, "board/item_received");
  return label;
}

// --- on the tile ---

template <class Effect>
Effect& AddItemEffect(SceneObject& item, ItemFloating& icon, std::string_view particles) {
  SceneObject& idle = BuildEffect(item, particles);
  // The base class needs these three references: PlayIdleAnimation sets the animator's phase, and
  // SetColors recolours both systems.
  return item.Add<Effect>([&](Effect& effect) {
    effect.animator = icon;
    effect.main = SystemOf(idle, "main");
    effect.glow = SystemOf(idle, "glow");
    // Both systems share one layer, so the BoardOrder values below decide what covers what.
    effect.main->settings.layer = effect.glow->settings.layer = SortingLayer::Background;
    effect.glow->settings.order = BoardOrder::ItemGlow;
    effect.main->settings.order = BoardOrder::ItemSparkles;
  });
}

}  // namespace

// One template serves rewards and bonuses. The Init that is called later decides whether trails
// and accents or bonusTrails are read.
Template<BoardRewardItemFly> RewardFly(Flight flight) {
  return {[flight](SceneObject& parent) -> BoardRewardItemFly& {
    auto& fly = BuildFly<BoardRewardItemFly>(parent, flight);
    fly.trails = ByReward("trail");
    fly.accents = ByReward("accent");
    fly.bonusTrails = ByBonus("trail");
    return fly;
  }};
}

Template<BoardRewardItemReceived> RewardLabel() { return {BuildLabel<BoardRewardItemReceived>}; }

std::vector<EffectTemplate> RewardArrivals() { return ByReward("arrival"); }

BoardRewardItemEffect& AddRewardEffect(SceneObject& item, ItemFloating& icon) {
  auto& effect = AddItemEffect<BoardRewardItemEffect>(item, icon, "items/idle");
  effect.removalExplosion = {BuildRewardExplosion};
  effect.ownerFly = RewardFly(Flight::Own);
  effect.opponentFly = RewardFly(Flight::Opponent);
  effect.receivedEffect = RewardLabel();
  effect.receivedExplosions = RewardArrivals();
  // Sparkles and glow are matched to the burst by using the same tones. The values are again
  // assigned by position, here with the type first.
  for (const auto& [type, tones] : rewardTones) effect.colorsMap.push_back({type, tones.main, tones.deep, tones.main});
  return effect;
}

// The label, the arrival list and the colour table stay empty, because the bonus version of Init
// and the bonus flight do not read them. The item must therefore be initialised with a
// BoardBonusType.
BoardRewardItemEffect& AddBonusEffect(SceneObject& item, ItemFloating& icon) {
  auto& effect = AddItemEffect<BoardRewardItemEffect>(item, icon, "items/idle_bonus");
  effect.removalExplosion = {BuildRewardExplosion};
  effect.ownerFly = RewardFly(Flight::OwnBonus);
  effect.opponentFly = RewardFly(Flight::OpponentBonus);
  effect.bonusExplosions = ByBonus("arrival");
  return effect;
}

LBGameBoardItemEffect& AddRaceEffect(SceneObject& item, ItemFloating& icon) {
  auto& effect = AddItemEffect<LBGameBoardItemEffect>(item, icon, "items/idle_race");
  effect.removalExplosion = {BuildRaceExplosion};
  effect.ownerFly = RaceFly(Flight::Own);
  effect.opponentFly = RaceFly(Flight::Opponent);
  effect.receivedEffect = {BuildLabel<LBGameBoardItemReceived>};
  effect.receivedExplosions = ByObjective("arrival");
  // A race's row takes light, main and deep, where a reward's row takes main, deep and main.
  for (const auto& [type, tones] : objectiveTones) effect.colorsMap.push_back({type, tones.light, tones.main, tones.deep});
  return effect;
}

}  // namespace ludo::item_look
