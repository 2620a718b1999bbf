/*
 * Builds the cards whose behaviour is in PlayerModeItem, GameModeItemEffects and GameModeItem.
 * Each card gets the pictures for all the types of its kind, and Init later leaves the one for its
 * own mode visible. The tables of looks are therefore read by the number of the enum value, and
 * their order must match the enums. Parts built later lie over earlier ones, which is how the lock
 * covers the card.
 */
#include "core/theme/lights.h"
#include "platform/scene/particles.h"
#include "screens/setup/mode_items.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

// The picture, the animation clip for it and the colour of the sparks for one player mode.
struct PlayerModeLook {
  const char *picture, *clip;
  Color sparks;
};

// In the order of PlayerModeType.
constexpr PlayerModeLook PlayerModeLooks[] = {
    {"modes/two_players", "setup/duel", theme::Red},   {"modes/four_players", "setup/hop", theme::Blue},
    {"modes/teams", "setup/hop", theme::Green},        {"modes/friends", "setup/wave", Color::Hex(0xF5599F)},
    {"modes/bots", "setup/nod", Color::Hex(0x34D3EA)}, {"modes/local", "setup/wave", theme::Gold}};
// In the order of GameModeType. Each name serves for both the picture and the clip, so both must
// exist under it.
constexpr const char* GameModeNames[] = {"quick", "classic", "zumvek"};

// A padlock above the level that unlocks the mode. Returns the label for the level.
Label& AddModeLock(SceneObject& parent, float y) {
  // The caller's y is the middle of the pair: for 40 the padlock is at 58 and the tag at -8. The
  // tag overlaps the padlock's lower edge by 7.
  theme::Picture(parent, "Picture", "ui/lock", {96, 96}).Object().Rect().SetAnchoredPosition({0, y + 18});
  SceneObject& tag = theme::Picture(parent, "Tag", "ui/progress_track", {176, 50}).Object();
  tag.Rect().SetAnchoredPosition({0, y - 48});
  Label& level = theme::Shrinking(theme::Heading(tag, "Level", "", 30), 22);
  level.color = theme::Gold;
  level.Object().Rect().Stretch({8, 8, 0, 2});
  return level;
}

}  // namespace

// Makes the card with its two backgrounds, the pictures, the name and the lock. The backgrounds
// come first, so that the rest lies on top of them.
PlayerModeItem& PlayerModeItem::Build(SceneObject& parent) {
  SceneObject& card = theme::Box(parent, "PlayerMode", Size);
  return card.Add<PlayerModeItem>([&](PlayerModeItem& item) {
    theme::Shadow(card, {24, 24, 12, 36});
    item.passiveBackground = theme::Backing(card, "ui/button_blue").Object();
    item.activeBackground = setup_look::ActiveCard(card);
    SceneObject& stage = theme::Box(card, "Stage");
    stage.Rect().SetAnchoredPosition({0, 34});
    item.pointingEffect = lights::Rays(stage, colors::White.WithAlpha(0.4F), 270);
    // Adds to both lists in each round, so that one index, the type's number, finds the picture
    // and its effect.
    for (const PlayerModeLook& look : PlayerModeLooks) {
      item.imageHolders.push_back(setup_look::Resting(theme::Picture(stage, "Picture", look.picture, {166, 166}).Object(), look.clip));
      SceneObject& effect = BuildEffect(stage, "setup/player_mode");
      // The effect file is shared by the modes, and its stars get the mode's own colour here. The
      // file must keep a child with this name.
      effect.Find("stars")->Get<ParticleSystem>()->SetStartColor(look.sparks, colors::White);
      item.activationEffects.push_back(effect);
    }
    item.nameText = theme::Shrinking(theme::Heading(card, "Name", "", 50));
    item.nameText->Object().Rect().Place({0.5F, 0}, {350, 76}, {0, 18});

    SceneObject& lock = theme::Fill(card, "Lock");
    // Half transparent, so the locked card shows through darkened. It is built after the picture
    // and the name in order to cover them.
    theme::Backing(lock, "ui/button_blue").color = Color::Hex(0x1A2352, 0.62F);
    item.unlockLevel = AddModeLock(lock, 40);
    item.lockMark = lock;
    item.toggle = setup_look::Choice(card);
  });
}

// Makes the look for one type, with frames for both states, the picture, and the lock with its
// pale copy of the picture.
GameModeItemEffects& GameModeItemEffects::Build(SceneObject& parent, GameModeType type) {
  constexpr Vec2 picturePlace{0, 24};
  const std::string name = GameModeNames[static_cast<size_t>(type)];
  SceneObject& card = theme::Fill(parent, "Look");
  return card.Add<GameModeItemEffects>([&](GameModeItemEffects& effects) {
    effects.ModeType = type;
    effects.PassiveFrame = theme::Backing(card, "ui/panel_inset").Object();
    effects.PassiveName = theme::Shrinking(theme::Text(*effects.PassiveFrame, "PassiveName", "", 36));
    effects.PassiveName->color = theme::InkSoft;
    effects.PassiveName->Object().Rect().Place({0.5F, 0}, {200, 54}, {0, 8});
    effects.ActiveFrame = setup_look::ActiveCard(card);
    // For "classic" the picture is "modes/classic" and the clip below is "setup/classic".
    effects.ModeImage = theme::Icon(card, "Picture", "modes/" + name, 156);
    effects.ModeImage->Object().Rect().SetAnchoredPosition(picturePlace);
    effects.ModeImageAnimator = setup_look::Resting(effects.ModeImage->Object(), "setup/" + name);
    SceneObject& lock = theme::Fill(card, "Lock");
    // The whole lock moves up with the picture, so the shape in it covers the same place without
    // an offset of its own. AddModeLock is given 0 for the same reason.
    lock.Rect().SetAnchoredPosition(picturePlace);
    effects.LockedShape = theme::Icon(lock, "Shape", "modes/" + name, 156);
    effects.LockedShape->color = Color::Hex(0x8A7A66, 0.3F);
    effects.UnlockLevel = AddModeLock(lock, 0);
    effects.LockContainer = lock;
    effects.toggle = setup_look::Choice(card);
  });
}

GameModeItem& GameModeItem::Build(SceneObject& parent) {
  SceneObject& cell = theme::Box(parent, "GameMode", Size);
  return cell.Add<GameModeItem>([&](GameModeItem& item) {
    // The position in the list has to equal the type's number, since Effects() uses it as the
    // index.
    for (size_t type = 0; type < std::size(GameModeNames); type++)
      item.modeEffects.push_back(GameModeItemEffects::Build(cell, static_cast<GameModeType>(type)));
    // Belongs to the cell and not to a look, so the three looks share one label for the selected
    // state. Their passive names are separate.
    item.nameText = theme::Shrinking(theme::Heading(cell, "Name", "", 44));
    item.nameText->Object().Rect().Place({0.5F, 0}, {214, 66}, {0, 8});
    item.activationEffect = BuildEffect(theme::Box(cell, "Effect"), "setup/game_mode");
  });
}

}  // namespace ludo
