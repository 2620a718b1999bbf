/*
 * Builds the object tree of the friends screen and fills the view's references to the parts that
 * change later. Build makes a page of fixed width and, while the component is being added, calls
 * the private builders. Counters and tabs hang at fixed distances from the top; the rest goes into
 * a board whose column stacks its parts. ShowQuotas and LayOutInvitation rearrange this tree
 * afterwards, so they need the builders to have run.
 */
#include "accounts/dialogs/account_look.h"
#include "accounts/social_data.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "lobby/navigation/navigation_bar.h"
#include "screens/friends/social_friends_view.h"

namespace ludo {
namespace {

// FriendsQuotasHeight is the whole strip that the counters take: 80 for the fields and 24 of space
// below them.
constexpr float FriendsPageWidth = 1000, FriendsTabsTop = 164, FriendsTabHeight = 108, FriendsQuotasHeight = 104;

// A part of the board, placed below those before it. Without a fixed height, it takes the height that the others leave.
SceneObject& BoardPart(SceneObject& board, std::string name, std::optional<float> height = {}) {
  SceneObject& part = theme::Box(board, std::move(name));
  part.Add<LayoutElement>([&](LayoutElement& element) {
    element.SetMin({-1, height.value_or(0)});
    element.SetPreferred({-1, height.value_or(0)});
    // Minimum and preferred height are equal, so a fixed part isn't squeezed when the board is
    // short. This test asks whether a height was given, not whether it is above 0: the invitation
    // passes 0 and stays fixed until LayOutInvitation sets its real height.
    element.SetFlexible({-1, height ? 0.0F : 1.0F});
  });
  return part;
}

struct QuotaCounter {
  SceneObject& icon;
  Label& amount;
};

QuotaCounter BuildQuotaCounter(SceneObject& row, std::string name, std::string_view key) {
  SceneObject& field = theme::Picture(row, std::move(name), "ui/panel_inset_dark", {470, 80}).Object();
  Label& title = Localized(theme::Shrinking(theme::Text(field, "Title", "", 34)), key);
  title.color = theme::Paper;
  // The insets are left, right, top and bottom. 92 keeps clear of the icon, which reaches 80 into
  // the field, and 170 leaves room for the amount.
  title.Object().Rect().Stretch({92, 170, 0, 2});
  Label& amount = theme::Heading(field, "Amount", "", 38);
  amount.Object().Rect().Place({1, 0.5F}, {160, 70}, {-12, 2});
  SceneObject& icon = theme::Box(field, "Icon");
  icon.Rect().Place({0, 0.5F}, {88, 88}, {-8, 2});
  return {icon, amount};
}

// Both faces carry their own title, because the chosen one differs in size, colour and place. The
// toggle shows the face that fits its state.
Toggle& FriendsTab(SceneObject& row, std::string name, std::string_view key, ToggleGroup& group) {
  SceneObject& tab = theme::Box(row, std::move(name), {440, FriendsTabHeight});
  SceneObject& off = theme::Fill(tab, "Off");
  theme::Backing(off, "ui/tab_off");
  Localized(theme::Shrinking(theme::Heading(off, "Title", "", 40)), key).Object().Rect().Stretch({24, 24, 14, 4});
  SceneObject& on = theme::Fill(tab, "On");
  theme::Backing(on, "ui/tab_on");
  Label& chosen = Localized(theme::Shrinking(theme::Heading(on, "Title", "", 44)), key);
  chosen.color = theme::Ink;
  chosen.SetOutline(0, theme::Outline);
  chosen.SetShadowColor(colors::Clear);
  chosen.Object().Rect().Stretch({24, 24, 8, 4});
  return tab.Add<Toggle>([&](Toggle& toggle) {
    toggle.onMark = on;
    toggle.offMark = off;
    toggle.pressedScale = 1;
    toggle.SetGroup(&group);
  });
}

// Three faces around a present, shown while the list is empty.
SceneObject& Gathering(SceneObject& parent, std::string_view present) {
  SceneObject& picture = theme::Box(parent, "Gathering", {640, 400});
  theme::Picture(picture, "Light", "ui/glow_tint", {760, 560}).color = theme::Gold.WithAlpha(0.45F);
  // The name serves both as the object's name and as the picture's file name. The avatar takes 88%
  // of the size: at 200 it is 176 wide, so the frame reaches 12 past it on each side.
  const auto face = [&](std::string name, float size, Vec2 place, Color color) {
    Image& avatar = theme::Picture(picture, name, "avatars/" + name, {size * 0.88F, size * 0.88F});
    avatar.cornerRadius = size / 2;
    avatar.Object().Rect().SetAnchoredPosition(place);
    theme::Picture(avatar.Object(), "Frame", "ui/avatar_frame_tint", {size, size}).color = color;
  };
  face("kofi", 200, {-200, -10}, theme::Green);
  face("leila", 200, {200, -10}, theme::Blue);
  face("amina", 250, {0, 64}, theme::Red);
  SceneObject& gift = theme::Picture(picture, "Present", present, {170, 170}).Object();
  gift.Rect().SetAnchoredPosition({0, -106});
  theme::Animate(picture, "accounts/gathering");
  return picture;
}

}  // namespace

SocialFriendsView& SocialFriendsView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SocialFriendsView");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Backing(container, "board/background");
  SceneObject& safe = theme::SafeFill(container);
  SceneObject& page = theme::Box(safe, "Page");
  // Both horizontal anchors are in the middle, so the width stays 1000 whatever the width of the
  // safe area. The height follows the safe area, less the navigation bar and 40 more at the
  // bottom.
  page.Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
  page.Rect().SetOffsets({-FriendsPageWidth / 2, NavigationBar::Height + 40}, {FriendsPageWidth / 2, 0});
  Localized(theme::PageTitle(page), "!!FRIENDS");

  return object.Add<SocialFriendsView>([&](SocialFriendsView& view) {
    view.viewContainer = container;
    view.buttonClose = theme::BackButton(safe, "Close");
    view.BuildQuotas(page);

    view.people = theme::Fill(page, "People");
    SceneObject& panel = theme::Box(*view.people, "Panel");
    // The panel starts 102 below the top of the tabs, which are 108 high. They overlap by 6, so no
    // gap shows between them.
    panel.Rect().Stretch({0, 0, FriendsTabHeight - 6, 0});
    theme::Backing(panel, "ui/panel");
    view.BuildTabs(*view.people);
    SceneObject& board = theme::Fill(panel, "Board");
    board.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
      column.SetPadding({28, 28, 32, 36});
      column.SetSpacing(20);
      column.SetControlledSizes(Sides::Both);
      column.SetExpanded(Sides::Width);
    });
    // The column shows its parts from top to bottom in the order of these calls. The popup is
    // built on the page instead, since the column would otherwise place it like a part of the
    // board.
    view.BuildList(board);
    view.BuildLoginOffer(board);
    view.BuildInvitation(board);
    view.BuildSendPopup(page);
  });
}

// Without the counters, the tabs and the board move up into the free strip: the top inset falls
// from 268 to 164.
void SocialFriendsView::ShowQuotas(bool show) {
  quotas->SetActive(show);
  people->Rect().Stretch({0, 0, FriendsTabsTop + (show ? FriendsQuotasHeight : 0), 0});
}

void SocialFriendsView::BuildQuotas(SceneObject& page) {
  quotas = theme::Row(page, "Quotas", {}, 44).Object();
  quotas->Rect().Place({0.5F, 1}, {FriendsPageWidth, 80}, {0, -FriendsTabsTop});
  const QuotaCounter sent = BuildQuotaCounter(*quotas, "Sent", "!!SENT");
  theme::Picture(sent.icon, "Plane", "ui/glyph_send", {64, 64}).Object().Rect().SetAnchoredPosition({16, 0});
  textSendAmount = sent.amount;
  const QuotaCounter received = BuildQuotaCounter(*quotas, "Received", "!!RECEIVED");
  theme::Picture(received.icon, "Gift", "ui/gift", {88, 88});
  textReceiveAmount = received.amount;
}

void SocialFriendsView::BuildTabs(SceneObject& page) {
  SceneObject& tabs = theme::Row(page, "Tabs", {}, 12).Object();
  tabs.Rect().Place({0.5F, 1}, {FriendsPageWidth, FriendsTabHeight});
  ToggleGroup& group = tabs.Add<ToggleGroup>();
  facebookTab = FriendsTab(tabs, "FriendsTab", "!!FRIENDS", group);
  // Matches the initial value of currentTab. It is set silently so that no tab change is handled
  // while the screen is still being built.
  facebookTab->SetOnSilently(true);
  referralTab = FriendsTab(tabs, "ReferralTab", "!!INVITED", group);
  // The badge hangs on the toggle's own object and not on one of its two faces, so it can show
  // whether or not the tab is chosen.
  referralNotify = theme::Picture(referralTab->Object(), "Badge", "ui/badge").Object();
  referralNotify->Rect().Place({1, 1}, {56, 56}, {6, 10});
  referralNotify->Add<PopIn>();
  theme::Heading(*referralNotify, "Mark", "!", 32);
}

void SocialFriendsView::BuildList(SceneObject& board) {
  searchBoxContainer = BoardPart(board, "SearchBar", 100);
  searchBox = theme::Field(*searchBoxContainer, "Search");
  searchBox->Object().Rect().Stretch();
  Image& lens = theme::Picture(searchBox->Object(), "Lens", "ui/glyph_search");
  lens.color = theme::InkSoft;
  lens.Object().Rect().Place({0, 0.5F}, {56, 56}, {28, 0});
  // Typed text and hint need the same insets, or the text would jump at the first letter. The left
  // inset of 100 clears the lens, which ends at 28 + 56 = 84.
  for (const auto& line : {searchBox->label, searchBox->placeholder}) line->Object().Rect().Stretch({100, 32, 8, 8});
  searchBox->characterLimit = 32;
  Localized(*searchBox->placeholder, "!!SEARCH");

  scrollerObj = BoardPart(board, "People");
  theme::Backing(*scrollerObj, "ui/panel_inset");
  scroller = theme::List(*scrollerObj, "List");
  scroller->Object().Rect().Stretch({14, 14, 10, 8});
  itemNoteContainer = theme::Column(*scrollerObj, "Nobody", {860, 620}, 84).Object();
  gathering = Gathering(*itemNoteContainer, "ui/gift");
  gathering->SetLocalScale(1.3F);
  itemNote = theme::Shrinking(theme::Text(*itemNoteContainer, "Note", "", 44));
  itemNote->color = theme::InkSoft;
  itemNote->Object().Rect().SetSize({760, 130});
  retryBtn = theme::TextButton(*itemNoteContainer, "Retry", Tone::Green);
  Localized(theme::Caption(*retryBtn), LocalizeConstant::RETRY);
  Image& circle = account_look::Circle(*itemNoteContainer, 160);
  circle.color = theme::Blue;
  waiting = circle.Object();
}

void SocialFriendsView::BuildLoginOffer(SceneObject& board) {
  // Takes the free height, as the list area does. If both were active, they would share it, so
  // only one of them should be shown at a time.
  emptyObj = BoardPart(board, "LoginOffer");
  theme::Backing(*emptyObj, "ui/panel_inset");
  SceneObject& column = theme::Column(*emptyObj, "Column", {860, 900}, 44).Object();
  column.SetLocalScale(1.2F);
  Gathering(column, "shop/coins_2");
  Label& message = Localized(theme::Shrinking(theme::Text(column, "Message", "", 48)), LocalizeConst::SOCIALMESSAGE);
  message.Object().Rect().SetSize({780, 170});
  loginBtn = theme::TextButton(column, "LogIn", Tone::Green, "", {520, 140});
  Localized(theme::Caption(*loginBtn), LocalizeConst::LOGIN);
  account_look::ShowBinding(*loginBtn, ESocialType::FACEBOOK_SIGNIN);
}

void SocialFriendsView::BuildInvitation(SceneObject& board) {
  inviteObj = BoardPart(board, "Invitation", 0);
  theme::Backing(*inviteObj, "ui/card_selected");
  theme::Picture(*inviteObj, "Coins", "shop/coins_2");
  inviteNote = theme::Shrinking(theme::Text(*inviteObj, "Note", "", 46));
  inviteNote->SetAnchor(TextAnchor::MiddleLeft);
  inviteBtn = theme::TextButton(*inviteObj, "Invite", Tone::Green);
  Localized(theme::Caption(*inviteBtn), "!!INVITE");
}

void SocialFriendsView::LayOutInvitation(bool isAllThereIsToDo) {
  const float height = isAllThereIsToDo ? 420 : 220;
  LayoutElement& element = *inviteObj->Get<LayoutElement>();
  element.SetMin({-1, height});
  element.SetPreferred({-1, height});
  // The coins are found by the name that BuildInvitation gave them, so a new name must be changed
  // in both places.
  RectTransform &coins = inviteObj->Find("Coins")->Rect(), &note = inviteNote->Object().Rect(), &button = inviteBtn->Object().Rect();
  if (isAllThereIsToDo) {
    coins.Place({0, 1}, {210, 210}, {36, -14});
    note.Stretch({270, 40, 24, 200});
    button.Place({0.5F, 0}, {640, 148}, {0, 38});
  } else {
    // Here the button stands beside the note. It takes 28 + 270 = 298 from the right, so the
    // note's inset of 310 leaves a gap of 12.
    coins.Place({0, 0.5F}, {170, 170}, {16, 4});
    note.Stretch({200, 310, 20, 24});
    button.Place({1, 0.5F}, {270, 120}, {-28, 2});
  }
}

// A speech bubble that points at the row's button from the left.
void SocialFriendsView::BuildSendPopup(SceneObject& page) {
  // The object has no size, so its position is a single point to put at the row's button. The
  // bubble's right edge stays 28 to the left of it.
  objectSendGift = theme::Box(page, "SendGift", {0, 0});
  objectSendGift->Add<PopIn>();
  SceneObject& bubble = theme::Box(*objectSendGift, "Bubble");
  bubble.Rect().Place({1, 0.5F}, {400, 168}, {-28, 0});
  theme::Shadow(bubble, {24, 24, 14, 34});
  theme::Backing(bubble, "ui/tooltip_dark");
  SceneObject& arrow = theme::Picture(bubble, "Arrow", "ui/tooltip_dark_arrow").Object();
  arrow.Rect().SetAnchoredPosition({212, 0});
  arrow.SetLocalRotation(90);

  btnSendGift = theme::TextButton(bubble, "Confirm", Tone::Green, "", {352, 124});
  btnSendGift->dimsWhenDisabled = false;
  // Pictures added to the face are hidden together with it. Those added to the button itself, such
  // as the coin icon, are not.
  sendGiftFace = btnSendGift->Object().GetInChildren<Image>()->Object();
  textSendGift = theme::Caption(*btnSendGift);
  // With the amount alone, the button would look as if sending a gift cost something.
  theme::Picture(*sendGiftFace, "Gift", "ui/gift").Object().Rect().Place({1, 0.5F}, {76, 76}, {-26, 6});
  SceneObject& verb = theme::Picture(*sendGiftFace, "Verb", "ui/badge_wide").Object().Rect().Place({0.5F, 1}, {170, 52}, {0, 38}).Object();
  Localized(theme::Shrinking(theme::Heading(verb, "Text", "", 30)), "send").Object().Rect().Stretch({14, 14, 0, 4});
  iconGift = theme::Picture(btnSendGift->Object(), "Icon", "icons/coin");
  iconGift->Object().Rect().Place({0, 0.5F}, {76, 76}, {30, 4});
  TextStyle style = textSendGift->Style();
  style.wrap = true;
  style.lineSpacing = 0.85F;
  textSendGift->SetStyle(style);
  textSendGift->Object().Rect().Stretch({12, 12, -8, 0});
  colorTextBtnSendActive = colors::White;
  colorTextBtnSendDisable = theme::Paper;
}

}  // namespace ludo
