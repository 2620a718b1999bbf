/*
 * Builds the panel's tree of objects in code and hands its widgets to the fields of
 * PlayerPanelBase. BuildPanel does this for the normal and the tutorial panel alike: it makes the
 * frame with its two bands, and one helper for each part fills them. PlayerPanelBase::OnCreate
 * uses many of these fields without testing them, so they must be filled in the callback that is
 * given to Add. Everything is laid out for the lower left corner, and the flips in PlayerPanelBase
 * start from the anchors, pivots and positions chosen here.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "data/records/tutorial_data.h"
#include "match_ui/dice/dice_look.h"
#include "match_ui/hud/player_avatar_scroll.h"
#include "match_ui/hud/player_panel.h"
#include "match_ui/hud/player_panel_tutorial.h"
#include "platform/draw/sprite_library.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/mask.h"
#include "tutorial/actionable_object.h"

namespace ludo {
namespace {

constexpr float AvatarSize = 164, AvatarFaceSize = 144;
constexpr Vec2 SideSlot{320, 100};  // the place below the dice, for the reroll button or the button that stops autoplay
constexpr float AvatarIndent = 22;  // room for the ring and its light between face and screen edge

// The text on a button of the side slot. It takes two lines in languages that need them.
Label& SlotText(SceneObject& parent, std::string_view key, const Edges& margins) {
  using namespace theme;
  Label& label = Shrinking(Heading(parent, "Text", "", 36));
  // Change a copy of the present style, so that the heading's other settings stay as they are.
  TextStyle style = label.Style();
  style.wrap = style.balance = true;
  style.lineSpacing = 0.8F;
  label.SetStyle(style);
  label.Object().Rect().Stretch(margins);
  Localized(label, key);
  return label;
}

SceneObject& BuildFaceScroll(SceneObject& face) {
  using namespace theme;
  SceneObject& window = Box(face, "AvatarScroll", {AvatarFaceSize, AvatarFaceSize});
  // Half the side as radius makes the window a circle that matches the round face.
  window.Add<Mask>().cornerRadius = AvatarFaceSize / 2;
  RawImage& strip = Box(window, "Faces", {AvatarFaceSize, AvatarFaceSize}).Add<RawImage>();
  // The strip lies over the face and must not catch the taps meant for the avatar's button.
  strip.takesTaps = false;
  strip.texture = PlayerAvatarScroll::Faces();
  // Shows a square piece over the full width of the strip, so that the faces aren't distorted. A
  // texture 100 wide and 1000 high gives 0.1, a tenth of its height.
  strip.uv = {0, 0, 1, strip.texture->Size().x / strip.texture->Size().y};
  window.Add<PlayerAvatarScroll>().avatar = strip;
  // Hidden until ScrollAvatars switches it on.
  window.SetActive(false);
  return window;
}

// The parts are made from back to front: light, timer ring, shadow, face, roulette, veil, frame
// and marks. A part that is moved within this order may cover another or disappear behind it.
void BuildAvatar(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& object = Box(parent, "Avatar");
  object.Rect().Place({0, 0.5F}, {AvatarSize, AvatarSize});
  SceneObject& body = Box(object, "Body", {AvatarSize, AvatarSize});
  // The light around the face, shown while the seat has the turn.
  SceneObject& turn = Box(body, "Turn", {AvatarSize, AvatarSize});
  // The light is 360 wide, much more than the avatar with its 164, and would otherwise catch taps
  // meant for its neighbours.
  turn.Add<CanvasGroup>().takesTaps = false;
  Image& light = Picture(turn, "Light", "fx/glow_tint", {360, 360});
  Image& halo = Picture(turn, "Halo", "fx/ring_tint", {248, 248});
  light.look.blend = halo.look.blend = Blend::Additive;
  Picture(turn, "RingBack", "ui/turn_ring_back", {202, 202});
  Image& ring = Picture(body, "Timer", "ui/turn_ring_tint", {198, 198});
  // The filled part runs anticlockwise from the top, so when the amount falls, the gap grows
  // clockwise like the path of a clock's hand. At 0.75 the quarter between twelve and three
  // o'clock is empty.
  ring.look = {.form = PictureForm::Filled, .fillMethod = FillMethod::Radial360, .fillOrigin = FillOrigin::Top, .fillClockwise = false};
  Picture(body, "Shadow", "ui/shadow_round", {200, 200}).Object().Rect().SetAnchoredPosition({0, -6});

  Image& picture = Face(body, "Face", AvatarFaceSize);
  // The button sits on the avatar object, which has no picture of its own, so the face has to
  // catch the taps for it.
  picture.takesTaps = true;
  SceneObject& scroll = BuildFaceScroll(body);

  SceneObject& left = Box(body, "Left", {AvatarFaceSize, AvatarFaceSize});
  Image& veil = Picture(left, "Veil", "fx/dot_tint", {AvatarFaceSize, AvatarFaceSize});
  // A plain area takes the place of the dot; the radius below cuts it to the same circle as the
  // face, and the colour lets about a quarter of the face show through.
  veil.SetSprite(Image::Plain());
  veil.cornerRadius = AvatarFaceSize / 2;
  veil.color = Color{0.05F, 0.07F, 0.2F, 0.74F};
  Label& leftText = Shrinking(Heading(left, "Text", "", 32));
  leftText.Object().Rect().SetSize({AvatarFaceSize - 12, 60});

  Image& frame = Picture(body, "Frame", "board/avatar_frame_red", {166, 166});
  // Makes a small round sign at a corner of the body, given as an anchor: {1, 0} is the lower
  // right, {1, 1} the upper right.
  const auto mark = [&](const char* name, const char* button, const char* glyph, Vec2 corner) -> SceneObject& {
    SceneObject& round = Picture(body, name, button, {56, 56}).Object();
    round.Rect().Place(corner, {56, 56}, {4, 0});
    Picture(round, "Glyph", glyph, {36, 36});
    return round;
  };
  SceneObject& mute = mark("Muted", "ui/round_button_red", "ui/glyph_sound_off", {1, 0});
  SceneObject& away = mark("Away", "ui/round_button_purple", "ui/glyph_away", {1, 1});

  panel.playerAvatarButton = object.Add<Button>();
  panel.playerAvatarScrollContiner = scroll;
  panel.avatarAnimator = Animate(object, "match/avatar");
  panel.avatarBounceAnimator = Animate(object, "match/avatar_bounce");
  panel.playerAvatar = object.Add<PlayerAvatar>([&](PlayerAvatar& avatar) {
    avatar.playerAvatar = picture;
    avatar.avatarFrame = frame;
    avatar.turnTimerCircle = ring;
    avatar.leftContainer = left;
    avatar.leftText = leftText;
    avatar.muteIndicator = mute;
    avatar.awayIndicator = away;
    avatar.playerDistinctiveColorItems = {light, halo};
  });
}

// The crown of a seat that has finished, and the number of its place on a disc. The player's picture stays visible.
void BuildPlace(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& place = Box(parent, "Place");
  place.Rect().Place({0, 0.5F}, {AvatarSize, AvatarSize});
  auto build = [&](const std::string& name, const char* disc, const char* crown) -> SceneObject& {
    SceneObject& one = Box(place, name, {AvatarSize, AvatarSize});
    // Only the three metals have a crown; the default indicator passes null and gets just the
    // disc.
    if (crown) {
      SceneObject& top = Box(one, "Crown");
      top.Rect().SetAnchoredPosition({-44, 62});
      // The tilt belongs to the picture and the animation to the box around it, so that neither
      // overwrites the other.
      Picture(top, "Picture", crown, {92, 92}).Object().SetLocalRotation(20);
      Animate(top, "match/crown");
    }
    SceneObject& medal = Picture(one, "Disc", disc, {84, 84}).Object();
    medal.Rect().SetAnchoredPosition({58, -46});
    Label& number = Heading(medal, "Number", "", 50);
    number.Object().Rect().Place({0.5F, 0.5F}, {84, 76}, {0, 2});
    Animate(one, "match/place");
    return one;
  };
  // The order counts, because FinishedGame looks up place - 1: place 1 must find gold, place 2
  // silver and place 3 bronze. Indicators and texts are added in pairs, so both lists have the
  // same index for a place.
  for (const char* metal : {"gold", "silver", "bronze"}) {
    SceneObject& one =
        build(std::string("Place_") + metal, (std::string("ui/place_disc_") + metal).c_str(), (std::string("ui/crown_") + metal).c_str());
    panel.playerPlaceIndicators.push_back(one);
    panel.playerPlaceTexts.push_back(one.GetInChildren<Label>());
  }
  panel.defaultPlaceIndicator = build("Place_other", "ui/place_disc_plain", nullptr);
  panel.defaultPlaceText = panel.defaultPlaceIndicator->GetInChildren<Label>();
  panel.playerPlaceContainer = place;
}

// Makes a row that fills its parent. Rows with the same parent therefore lie on top of each other,
// not one below the other.
HorizontalLayoutGroup& Line(SceneObject& parent, std::string name, float spacing) {
  using namespace theme;
  HorizontalLayoutGroup& line = Box(parent, std::move(name)).Add<HorizontalLayoutGroup>();
  line.Object().Rect().Stretch();
  line.SetSpacing(spacing);
  line.SetChildAlignment(TextAnchor::MiddleLeft);
  return line;
}

// The button with which the user takes the seat back from the automatic player. It shows a robot.
Button& BuildAutoplay(SceneObject& parent) {
  using namespace theme;
  const Vec2 pointedAt = SideSlot - Vec2{28, 0};  // narrower than the button, so that the arrow beside it doesn't cover the name
  SceneObject& slot = Box(parent, "Autoplay");
  slot.Rect().Place({1, 0.5F}, pointedAt, {pointedAt.x / 2, 0});
  // The button is larger than its slot, 320 against 292. The slot is what the state indicator gets
  // as the container, while the button itself takes the taps.
  SceneObject& object = Box(slot, "TakeOver", SideSlot);
  Backing(object, "ui/button_gold");
  Image& robot = Picture(object, "Robot", "avatars/robot", {60, 60});
  robot.cornerRadius = 30;
  robot.Object().Rect().Place({0, 0.5F}, {60, 60}, {18, 4});
  SlotText(object, "!!STOP_AUTO_PLAY", {84, 16, 4, 12});
  Animate(object, "match/autoplay");
  return object.Add<Button>();
}

// A text that is outlined like a heading, but narrower. It shrinks until it fits on one line.
Label& PlainText(SceneObject& parent, std::string name, float size) {
  using namespace theme;
  Label& label = Text(parent, std::move(name), "", size);
  TextStyle style = label.Style();
  // Wrapping must be off, or a long text would break into a second line instead of getting
  // smaller.
  style.wrap = false;
  style.color = colors::White;
  style.outline = 3;
  style.outlineColor = Outline;
  label.SetStyle(style);
  label.color = colors::White;
  return Shrinking(label);
}

// Name plate, rolled values and penalty cross share one area, and the button against autoplay is
// added beside them. PlayerStateIndicator gets them all as separate parts and can show each by
// itself.
void BuildStateLine(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& object = Fill(parent, "State");
  HorizontalLayoutGroup& info = Line(object, "Info", 12);
  constexpr Vec2 plateSize{252, 66};
  Image& plate = Picture(info.Object(), "Name", "ui/card_tint", plateSize);
  plate.look.borderScale = 0.6F;
  Label& name = Shrinking(PlainText(plate.Object(), "Text", 38), 16);
  name.Object().Rect().Stretch({14, 14, 2, 7});

  // The rolled values take the place of the plate with the name.
  HorizontalLayoutGroup& results = Line(object, "Results", 4);
  // Replaces the full stretch from Line with the size of the name plate, so that the tray covers
  // the same area.
  results.Object().Rect().Place({0, 0.5F}, plateSize);
  results.SetChildAlignment(TextAnchor::MiddleCenter);
  Image& tray = Backing(results.Object(), "ui/card_tint");
  tray.look.borderScale = 0.6F;
  tray.takesTaps = false;
  // The tray is a child of the row, which would otherwise line it up with the rolled values as if
  // it were one of them.
  KeepOutOfLayout(tray.Object());
  HorizontalLayoutGroup& cross = Line(object, "Penalty", 0);
  // Centres the cross over the name plate: 90 + 72 + 90 is 252, the width of the plate. Change
  // these numbers together.
  cross.SetPadding({90, 90, 0, 0});
  // The row places the outer box and the animation works on the sign inside it, so the two don't
  // fight over one object.
  Animate(Picture(Box(cross.Object(), "Cross", {72, 72}), "Sign", "ui/glyph_close", {84, 84}).Object(), "match/penalty_cross");
  cross.Object().GetInChildren<Image>()->color = Color::Hex(0xFF4A3D);
  Button& takeOver = BuildAutoplay(object);

  panel.playerStateIndicator = object.Add<PlayerStateIndicator>([&](PlayerStateIndicator& state) {
    state.playerInfoGrid = info;
    state.playerAutoPlayContainer = takeOver.Object().Parent();
    state.playerName = name;
    state.playerAutoPlayButton = takeOver;
    state.diceResultsGrid = results;
    state.penaltyCrossSignGrid = cross;
    state.diceResultTemplate = {BuildDiceResult};
    state.playerDistinctiveColorItems = {plate, tray};
  });
}

void AddRerollShine(SceneObject& face) {
  using namespace theme;
  SceneObject& window = Box(face, "Window");
  // The shine is 120 high and the window only 100 - 8 - 14 = 78, so the mask cuts it off and keeps
  // it within the button's face.
  window.Rect().Stretch({8, 8, 8, 14});
  window.Add<Mask>().cornerRadius = 30;
  Image& shine = Picture(window, "Shine", "fx/shine_tint", {60, 120});
  shine.color = colors::White.WithAlpha(0.5F);
  Animate(face, "match/reroll_open");
}

// No tutorial explains the reroll, so its button says at all times what it is and that it costs gems. Returns the number.
Label& BuildRerollPrice(SceneObject& price) {
  using namespace theme;
  Label& caption = PlainText(price, "Caption", 30);
  caption.Object().Rect().Stretch({84, 24, 6, 54});
  Localized(caption, "!!REROLL");
  Label& amount = Shrinking(Heading(price, "Amount", "", 36));
  // Aligned to the right, the number stays next to the gem however many digits it has. In a button
  // 320 wide its area ends at 320 - 136 = 184, and the gem begins at 320 - 88 - 42 = 190.
  amount.SetAnchor(TextAnchor::MiddleRight);
  amount.Object().Rect().Stretch({84, 136, 38, 10});
  Picture(price, "Gem", "icons/gem", {42, 42}).Object().Rect().Place({1, 0}, {42, 42}, {-88, 14});
  return amount;
}

// Stacks all states of the button in one place and leaves the choice between them to
// PlayerDiceReroll. The glow is made first and outside the button, so it lies behind it and isn't
// part of what the button shows.
void BuildReroll(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& object = Box(parent, "Reroll");
  object.Rect().Place({1, 0}, SideSlot, {SideSlot.x / 2, 0});
  Image& glow = Picture(object, "Glow", "fx/glow_tint", {480, 240});
  glow.look.blend = Blend::Additive;
  glow.color = Color::Hex(0xFF5A3D);
  SceneObject& button = Box(object, "Button", SideSlot);

  // The button's looks: while it waits for an offer, while a reroll can be bought, and while the player has too few gems.
  auto face = [&](const char* name, const char* backing) -> SceneObject& {
    // The looks have the same size and the same symbol in the same spot, so nothing jumps when one
    // replaces another.
    SceneObject& one = Box(button, name, SideSlot);
    Backing(one, backing);
    Picture(one, "Symbol", "ui/glyph_reroll", {52, 52}).Object().Rect().Place({0, 0.5F}, {52, 52}, {26, 4});
    return one;
  };
  SceneObject& idle = face("Idle", "ui/toast");
  SceneObject& poor = face("TooDear", "ui/button_grey");
  SceneObject& active = face("Active", "ui/button_green");
  AddRerollShine(active);

  Image& ring = Picture(button, "Timer", "ui/turn_ring_tint", {76, 76});
  // Ring and symbol have the same centre: 14 + 76 / 2 and 26 + 52 / 2 are both 52. If one moves,
  // the other must follow.
  ring.Object().Rect().Place({0, 0.5F}, {76, 76}, {14, 4});
  ring.look = {.form = PictureForm::Filled, .fillMethod = FillMethod::Radial360, .fillOrigin = FillOrigin::Top, .fillClockwise = false};
  ring.color = Gold;

  // Price and offer look alike, but each has its own label for the amount. Both labels go to
  // PlayerDiceReroll, since a number set on one doesn't appear on the other.
  SceneObject& price = Fill(button, "Price");
  Label& amount = BuildRerollPrice(price);
  SceneObject& offer = Fill(button, "Offer");
  Label& openAmount = BuildRerollPrice(offer);

  panel.playerDiceReroll = object.Add<PlayerDiceReroll>([&](PlayerDiceReroll& reroll) {
    reroll.diceRerollButton = button.Add<Button>([](Button& one) {
      // The three looks already show the button's state, so it doesn't dim as well.
      one.dimsWhenDisabled = false;
      one.soundsByItself = true;
    });
    reroll.diceRerollBg = button;
    reroll.tutorialKey = tutorial_targets::Reroll;
    reroll.diceRerollDisabledContainer = poor;
    reroll.diceRerollTimer = ring;
    reroll.diceRerollPrice = amount;
    reroll.openRerollPrice = openAmount;
    reroll.diceRerollPriceContainer = price;
    reroll.diceRerollText = offer;
    reroll.rerollIcon = idle;
    reroll.rerollIconActive = active;
    reroll.rerollBackIdleFX = glow.Object();
    reroll.rerollButtonAnimator = Animate(object, "match/reroll");
  });
}

void BuildGoldenDice(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& object = Box(parent, "GoldenDice");
  // Starts just right of the avatar, which ends at 22 + 164 = 186, while this panel begins at 22 +
  // 170 = 192.
  object.Rect().Place({0, 1}, {112, 56}, {AvatarIndent + 170, 0});
  Backing(object, "ui/toast").look.borderScale = 0.6F;
  Picture(object, "Die", "dice/golden_6", {56, 56}).Object().Rect().Place({0, 0.5F}, {56, 56}, {2, 0});
  panel.goldenDiceCountText = Heading(object, "Count", "", 32);
  panel.goldenDiceCountText->Object().Rect().Stretch({54, 6, 0, 0});
  panel.goldenDicePanel = object;
}

// Builds the marks and the switch that only testers see.
void BuildDebugAids(SceneObject& parent, PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& log = Box(parent, "RubberBanding", {150, 44});
  // Must match RubberBandingLogContainerVerticalFlipOffset, with which FlipVertically moves the
  // log to 90, the same distance on the other side.
  log.Rect().SetLocalPosition({0, -90});
  auto mark = [&](const char* name, const char* glyph, float x) -> SceneObject& {
    SceneObject& object = Picture(log, name, glyph, {32, 32}).Object();
    object.Rect().SetAnchoredPosition({x, 0});
    return object;
  };
  panel.rubberBandingLogContainer = log;
  panel.rubberBandingValue = Heading(log, "Value", "", 28);
  // At 0 the strike lies across the number; the other marks stand to its left and right.
  panel.rubberBandingValueStrike = mark("Strike", "ui/glyph_minus", 0);
  panel.rubberBandingLeaderIcon = mark("Leader", "ui/crown_gold", -76);
  panel.rubberBandingActiveMark = mark("Active", "ui/glyph_arrow_up", 64);
  panel.reverseRubberBandingActiveMark = mark("ReverseActive", "ui/glyph_arrow_down", 92);
  panel.winToggle = Switch(parent, "WinToggle");
  panel.winToggle->Object().SetLocalScale(0.5F);
  // The switch is its own container, so hiding it takes nothing else along. OnCreate hides both
  // the log and the switch until they are asked for.
  panel.winToggleContainer = panel.winToggle->Object();
}

// The panel hangs below the lower left corner of the board: first avatar and dice, then the state line with the reroll offer. For the upper
// corners the two bands change places.
void BuildPanel(PlayerPanelBase& panel) {
  using namespace theme;
  SceneObject& object = panel.Object();
  object.Rect().SetSize({494, 300});
  // The pivot is the upper left corner, so the panel hangs down from the point that
  // UpdatePanelPosition works out. The flips mirror this pivot for the other corners.
  object.Rect().SetPivot({0, 1});
  SceneObject& main = Box(object, "Main");
  main.Rect().SetAnchors({0, 0.34F}, {1, 1});
  SceneObject& top = Box(object, "StateLine");
  top.Rect().SetAnchors({0, 0}, {1, 0.33F});
  // Offsets count from the anchors, so they are set after them. The main band is 22 narrower on
  // each side, 450 instead of 494; the state line keeps the full width.
  main.Rect().SetOffsets({AvatarIndent, 0}, {-AvatarIndent, 0});
  top.Rect().SetOffsets({}, {});

  panel.playerPanelContainer = object;
  panel.mainPanel = main;
  panel.playerTopContainer = top;
  // The extra 0.045 moves the panel away from the board's edge by 4.5 percent of half the board.
  panel.boardSizeCoef = {1, 1.045F};
  // Both strips lie in the same band, and PlayerDiceContainer chooses the one in use.
  panel.enemyPlayerDiceContainer = BuildDiceStrip(main, DiceStripKind::Watched);
  panel.ownerPlayerDiceContainer = BuildDiceStrip(main, DiceStripKind::Rolled);
  BuildAvatar(main, panel);
  BuildPlace(main, panel);
  BuildStateLine(top, panel);
  // The reroll button hangs on the panel and not on the state line, so it doesn't change places
  // with that band. FlipVertically has to flip it separately.
  BuildReroll(object, panel);
  BuildGoldenDice(object, panel);
  BuildDebugAids(object, panel);
  SceneObject& bubble = Box(object, "BubblePoint", {});
  bubble.Rect().SetAnchors({0, 1}, {0, 1});
  // 22 + 164 / 2 is 104, the middle of the avatar, so bubbles point at the face. FlipHorizontally
  // anchors this point to the right edge and reverses the sign of its x.
  bubble.Rect().SetAnchoredPosition({AvatarIndent + AvatarSize / 2, -4});
  panel.bubbleMessagePositioner = bubble;
}

}  // namespace

PlayerPanel& PlayerPanel::Build(SceneObject& parent) {
  using namespace theme;
  return Box(parent, "PlayerPanel").Add<PlayerPanel>([](PlayerPanel& panel) {
    BuildPanel(panel);
    // The dice strip exists only once BuildPanel has run, so the target for the tutorial's
    // highlight must be added after it.
    SceneObject& tray = *panel.ownerPlayerDiceContainer->diceContainer;
    tray.Add<UIHighlightActionableObject>([&](UIHighlightActionableObject& target) {
      target.key = tutorial_targets::RollDice;
      target.images = {tray};
    });
  });
}

PlayerPanelTutorial& PlayerPanelTutorial::Build(SceneObject& parent) {
  using namespace theme;
  return Box(parent, "PlayerPanel").Add<PlayerPanelTutorial>([](PlayerPanelTutorial& panel) {
    BuildPanel(panel);
    // BuildPanel has to come first here too, since it makes the pictures that are replaced. This
    // panel has the same layout as the normal one but starts with a packaged face and frame.
    panel.playerAvatar->playerAvatar->SetSprite(PackagedSprite("avatars/kofi"));
    panel.playerAvatar->avatarFrame->SetSprite(PackagedSprite("board/avatar_frame_green"));
    panel.bubbleOffset = 34;
    panel.playerPanelTutorialBubbleTemplate = {&PlayerPanelTutorialBubble::Build};
  });
}

}  // namespace ludo
