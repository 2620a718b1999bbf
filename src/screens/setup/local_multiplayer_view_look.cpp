/*
 * Builds the scene objects of the set-up view for matches without a stake, and fills the Ref
 * fields that the view and its items work with. LocalMultiplayerView::Build makes the page from
 * top to bottom: the mode pickers, a table if there is room, then a lower box with two panels and
 * the start button. The friends panel and the bots panel fill the same box, so they are meant to
 * be shown one at a time. Seats are built here at once, whereas underlines and bot counts have
 * templates and are made later. Sizes and offsets depend on each other, so a change to one often
 * needs a change to its neighbours.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "core/theme/pop_in.h"
#include "platform/draw/sprite_library.h"
#include "platform/text/shown_text.h"
#include "screens/loading/title_picture.h"
#include "screens/setup/local_multiplayer_view.h"
#include "screens/setup/setup_look.h"

namespace ludo {

// The lines below the digits of a room's code: the width of the whole row, and the gap between two lines.
static constexpr float UnderlinesWidth = 620, UnderlineGap = 22;
// The panels take 660 from the top and the start button 176 from the bottom. The 104 left between
// them hold the start note, which lies 24 to 84 below its panel.
static constexpr float LowerHeight = 940;

// On a tall screen, a table with players fills the space between the pickers and the panels. The online set-up has its chest there.
static void AddTable(SceneObject& body) {
  constexpr float pickersHeight = 630, smallest = 360, largest = 560;
  // A body 1920 high leaves 350, which is below the smallest size, so no table is added. At 2000
  // the table gets 430, and at 2200 the 630 left are capped at 560.
  const float room = body.Rect().Size().y - pickersHeight - LowerHeight;
  if (room < smallest) return;
  const float height = std::min(room, largest);
  SceneObject& stage = theme::Box(body, "Table", {1080, height});
  lights::Glow(stage, theme::Gold.WithAlpha(0.4F), {1000, height * 1.3F});
  SceneObject& table = theme::Box(stage, "Board");
  table.Rect().SetAnchoredPosition({0, -height * 0.1F});
  // The table is scaled as a whole to suit the stage: a height of 390 gives a scale of 0.5, and
  // the largest height, 560, about 0.72.
  table.SetLocalScale(height / 780);
  BuildTitleTable(table);
}

// A note between a panel and the start button that says what the button creates.
static void AddStartNote(SceneObject& panel, std::string_view key) {
  Label& note = Localized(theme::Shrinking(theme::Heading(panel, "StartNote", "", 34)), key);
  // The negative offset puts the note outside the panel, under its lower edge. As a child of the
  // panel it still appears and disappears with it.
  note.Object().Rect().Place({0.5F, 0}, {940, 60}, {0, -84});
}

// Makes one card for a number of bots. The passive and the active background lie on the same card,
// so that a choice can be shown by switching between them.
BotCountItem& BotCountItem::Build(SceneObject& parent) {
  SceneObject& card = theme::Box(parent, "BotCount", {256, 170});
  return card.Add<BotCountItem>([&](BotCountItem& item) {
    item.passiveBackground = theme::Backing(card, "ui/button_blue").Object();
    item.activeBackground = setup_look::ActiveCard(card);
    item.number = theme::Heading(card, "Number", "", 84);
    item.selectedNumberPosition = {0, 30};
    item.playersLabel = Localized(theme::Shrinking(theme::Heading(card, "Players", "", 36)), "!!PLAYERS").Object();
    item.playersLabel->Rect().Place({0.5F, 0}, {216, 56}, {0, 18});
    item.toggle = setup_look::Choice(card);
  });
}

// Makes one seat: a framed avatar at the top and a name field with a pencil at the bottom. The
// frame starts out red, and the sprites of the four colours are kept so that it can be changed
// later.
StaticBotItem& StaticBotItem::Build(SceneObject& parent) {
  SceneObject& seat = theme::Box(parent, "Seat", {222, 300});
  return seat.Add<StaticBotItem>([&](StaticBotItem& item) {
    item.graphics = seat.Add<CanvasGroup>();
    item.avatarFrame = theme::Picture(seat, "Frame", "board/avatar_frame_red");
    item.avatarFrame->Object().Rect().Place({0.5F, 1}, {196, 196});
    item.avatar = theme::Picture(seat, "Avatar", "ui/avatar_placeholder");
    // Half of the side of 172, which makes the picture a circle. The offset of 12 below centres it
    // in the frame, since 196 - 172 leaves 12 on each side.
    item.avatar->cornerRadius = 86;
    item.avatar->Object().Rect().Place({0.5F, 1}, {172, 172}, {0, -12});
    // The avatar is created after the frame but has to lie behind it, so that the frame covers its
    // edge.
    item.avatar->Object().SetAsFirstSibling();
    // The colours are in the order of the seats: the first bot sits opposite the player.
    for (const char* color : {"red", "yellow", "green", "blue"})
      item.avatarFrames.push_back(PackagedSprite(std::string("board/avatar_frame_") + color));

    InputField& name = theme::Field(seat, "Name");
    name.Object().Rect().Place({0.5F, 0}, {222, 88});
    name.characterLimit = 16;  // as for the player's own name. A stored match with a much longer name couldn't be loaded again.
    name.accepts = &IsInFonts;
    name.dimsWhenDisabled = false;
    name.label->SetFontSize(32);
    name.label->SetAnchor(TextAnchor::MiddleCenter);
    name.label->Object().Rect().Stretch({6, 6, 8, 8});  // wide enough for "Passenger_888", the name that new players get
    theme::OneLine(*name.label);
    item.nameInput = name;
    item.nameInputTrigger = name.Object().Add<EventTrigger>();
    Image& pencil = theme::Picture(name.Object(), "Pencil", "ui/round_button_blue");
    // The pencil sticks out over the corner of the field, so it has to take taps itself.
    pencil.takesTaps = true;
    pencil.Object().Rect().Place({1, 1}, {60, 60}, {4, 42});
    theme::Picture(pencil.Object(), "Glyph", "ui/glyph_pencil", {36, 36});
    item.pencilIcon = pencil.Object();
  });
}

// Creates the view on an object that fills the parent. The fields are set inside the function
// given to Add, where the private build methods can use the new view.
LocalMultiplayerView& LocalMultiplayerView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LocalMultiplayerView");
  const setup_look::Page page = setup_look::Page::Build(object);
  return object.Add<LocalMultiplayerView>([&](LocalMultiplayerView& view) {
    view.BuildModePickers(page);
    // Comes between the pickers and the lower box, so that the table is also between them among
    // the children of the body.
    AddTable(page.body);
    SceneObject& lower = theme::Box(page.body, "Lower", {1080, LowerHeight});
    SceneObject& panels = theme::Box(lower, "Panels").Rect().Place({0.5F, 1}, {992, 660}).Object();
    view.BuildFriendsPanel(theme::Fill(panels, "FriendsPanel"));
    view.BuildBotsPanel(theme::Fill(panels, "BotsPanel"));
    view.BuildStartButton(theme::Box(lower, "Entry").Rect().Place({0.5F, 0}, {1080, 176}).Object());
    view.startButtonEffects->playReactAnimationOnStart = true;
    view.startButtonText->SetText("Create");
  });
}

// Builds the panel for a room's code: heading, code field with paste button, error line and join
// button. The heading, the error and the button's caption start without text.
void LocalMultiplayerView::BuildFriendsPanel(SceneObject& panel) {
  friendsPanel = panel;
  panel.Add<PopIn>();
  setup_look::Panel(panel, "ui/panel_dark");
  AddStartNote(panel, "!!CREATE_ROOM_NOTE");
  roomCodeHeading = theme::Shrinking(theme::Heading(panel, "Heading", "", 58));
  roomCodeHeading->Object().Rect().Place({0.5F, 1}, {860, 100}, {0, -46});

  roomCodeInput = theme::Field(panel, "RoomCode");
  // The field reaches from -420 to 260 and the paste button from 288 to 420, so the pair is
  // centred with a gap of 28. Both have their middle 258 below the panel's top.
  roomCodeInput->Object().Rect().Place({0.5F, 1}, {680, 164}, {-80, -176});
  // Turns away characters other than digits as they are entered.
  roomCodeInput->accepts = &InputField::IsDigit;
  roomCodeInput->label->SetFontSize(108);
  roomCodeInput->label->SetAnchor(TextAnchor::MiddleCenter);
  // The row is empty at first. Its lines depend on the length of a code, and FitUnderlines then
  // sizes them to the row.
  underlineRow = theme::Row(roomCodeInput->Object(), "Underlines", {}, UnderlineGap).Object();
  underlineRow->Rect().Place({0.5F, 0}, {UnderlinesWidth, 12}, {0, 36});
  pasteButton = theme::RoundButton(panel, "Paste", Tone::Blue, "paste");
  pasteButton->Object().Rect().Place({0.5F, 1}, {132, 132}, {354, -192});
  pasteButton->Object().Find("Glyph")->Rect().SetSize({74, 74});

  roomCodeError = theme::Shrinking(theme::Text(panel, "RoomCodeError", "", 40));
  roomCodeError->color = Color::Hex(0xFF9A8F);
  // Fits between the field, which ends 340 below the panel's top, and the join button, which
  // starts at 446. The error line takes 356 to 426.
  roomCodeError->Object().Rect().Place({0.5F, 1}, {860, 70}, {0, -356});

  joinButton = theme::TextButton(panel, "Join", Tone::Gold);
  joinButton->Object().Rect().Place({0.5F, 0}, {460, 148}, {0, 66});
  joinButtonText = theme::Caption(*joinButton);
  joinButtonText->SetFontSize(60);
  // The image is kept because its sprite changes with the button's state. The two sprites and the
  // two outline colours below are the pairs for that.
  joinButtonBackground = joinButton->Object().GetInChildren<Image>();
  joinActiveImage = PackagedSprite("ui/button_gold");
  joinPassiveImage = PackagedSprite("ui/button_grey");
  activeOutlineColor = Color::Hex(0x7A3C00);
  inactiveOutlineColor = Color::Hex(0x4A5168);
}

// Makes one line for the template. The radius is half of the height, which rounds the ends.
SceneObject& LocalMultiplayerView::BuildUnderline(SceneObject& parent) {
  Image& line = theme::Paint(theme::Box(parent, "Underline", {72, 12}));
  line.cornerRadius = 6;
  line.color = theme::InkSoft.WithAlpha(0.5F);
  return line.Object();
}

// The configuration says how many digits a code has.
void LocalMultiplayerView::FitUnderlines() {
  // With n lines there are n - 1 gaps, so n * (width + gap) equals the row's width plus one gap.
  // Eight digits give 642 / 8 - 22 = 58.25. Six would give 85, which the limit below cuts to 72.
  const float width = (UnderlinesWidth + UnderlineGap) / static_cast<float>(roomCodeUnderlines.size()) - UnderlineGap;
  for (const auto& line : roomCodeUnderlines) line->Rect().SetSize({std::min(width, 72.F), 12});
}

// Builds the panel for a match against bots, with the choice of their number above the four seats.
void LocalMultiplayerView::BuildBotsPanel(SceneObject& panel) {
  constexpr int seatCount = 4;
  botsPanel = panel;
  panel.Add<PopIn>();
  setup_look::Panel(panel, "ui/panel_dark");
  AddStartNote(panel, "!!CREATE_BOTS_NOTE");
  // Three cards of 256 with two gaps of 36 take 840 of the 920.
  SceneObject& counts = theme::Row(panel, "BotCounts", {}, 36).Object();
  counts.Rect().Place({0.5F, 1}, {920, 170}, {0, -58});
  // The group sits on the row itself, so that the toggles of the cards made later can join it and
  // exclude each other.
  botCountGroup = counts.Add<ToggleGroup>();
  SceneObject& seats = theme::Row(panel, "Seats", {}, 10).Object();
  // Four seats of 222 with three gaps of 10 take 918 of the 940.
  seats.Rect().Place({0.5F, 0}, {940, 300}, {0, 66});
  for (int seat = 1; seat <= seatCount; seat++) {
    // The position in this list is the seat's number less one, so the seats have to be added in
    // order.
    staticBotItems.push_back(StaticBotItem::Build(seats));
    staticBotItems.back()->Object().SetName("Seat" + std::to_string(seat));
  }
}

}  // namespace ludo
