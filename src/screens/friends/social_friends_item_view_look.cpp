/*
 * Builds the objects of a friends row and puts them into the fields that the row's other methods
 * fill and switch. Build makes the card, portrait and name, then BuildButtons adds the buttons,
 * the status picture and the point for the send popup. Sprites that get swapped later are
 * remembered here too.
 */
#include "accounts/dialogs/account_look.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "platform/draw/sprite_library.h"
#include "screens/friends/social_friends_item_view.h"

namespace ludo {

SocialFriendsItemView& SocialFriendsItemView::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, TemplateName, {940, Height});
  SceneObject& card = theme::Fill(object, "Card");
  card.Rect().Stretch({0, 0, 6, 6});
  theme::Backing(card, "ui/card");
  // The buttons must be in their fields before OnCreate runs, since it adds listeners to them.
  return object.Add<SocialFriendsItemView>([&](SocialFriendsItemView& item) {
    item.claimBg = theme::Backing(card, "ui/card_selected").Object();
    const auto portrait = account_look::Portrait::Build(card, 124);
    portrait.object.Rect().Place({0, 0.5F}, {124, 124}, {26, 4});
    item.avatar = portrait.avatar;
    item.level = portrait.level;
    item.displayName = theme::Shrinking(theme::Text(card, "Name", "", 44));
    item.displayName->SetAnchor(TextAnchor::MiddleLeft);
    // On a card 940 wide this leaves 940 - 188 - 400 = 352 for the name, so longer names shrink.
    item.displayName->Object().Rect().Stretch({188, 400, 24, 30});
    item.BuildButtons(card);
  });
}

void SocialFriendsItemView::BuildButtons(SceneObject& card) {
  const auto sprite = [](std::string_view id) { return PackagedSprite(id); };
  HorizontalLayoutGroup& row = theme::Row(card, "Buttons", {}, 16);
  row.SetChildAlignment(TextAnchor::MiddleRight);
  // The buttons are packed to the right, ending 156 from the card's edge. The line and the reward
  // button take 4 + 16 + 220 = 240, so they reach 396, just short of the name at 400.
  row.Object().Rect().Place({1, 0.5F}, {400, 120}, {-156, 3});
  Image& separator = theme::Paint(theme::Box(row.Object(), "Line", {4, 96}), theme::Ink.WithAlpha(0.14F));
  line = separator.Object();

  buttonClaimedGift = theme::TextButton(row.Object(), "Collect", Tone::Gold, "", {150, 108});
  // The grey face already shows that the button is disabled.
  buttonClaimedGift->dimsWhenDisabled = false;
  claimGiftImage = buttonClaimedGift->Object().GetInChildren<Image>();
  // Must be read before ShowGiftButton first swaps the sprite, as this is where the normal face is
  // kept.
  iconClaimGift = claimGiftImage->Sprite();
  iconMaxClaimGift = sprite("ui/button_grey");
  SceneObject& gift = theme::Picture(buttonClaimedGift->Object(), "Gift", "ui/gift", {92, 92}).Object();
  gift.Rect().SetAnchoredPosition({0, 8});
  theme::Animate(gift, "accounts/gift_wiggle");
  // Asks for the row's current data at each call, because the cell may show another person by
  // then. Before the first UpdateUI there is none.
  account_look::ShowWaiting(*buttonClaimedGift, gift, [this] { return data && data->SocialData->IsCollecting; }).color = theme::Outline;
  objectLimitedClaimed = theme::Picture(buttonClaimedGift->Object(), "Limit", "ui/badge_wide").Object();
  objectLimitedClaimed->Rect().Place({1, 1}, {76, 52}, {14, 14});
  textLimitClaimed = theme::Heading(*objectLimitedClaimed, "Number", "", 28);

  buttonClaimedReferral = theme::TextButton(row.Object(), "Claim", Tone::Green, "", {220, 104});
  Label& claim = Localized(theme::Caption(*buttonClaimedReferral), LocalizeConstant::CLAIM);
  account_look::ShowWaiting(*buttonClaimedReferral, claim.Object(), [this] { return data && data->SocialData->IsClaiming; });

  // Either this button or the status picture stands at the end of the row, depending on the tab.
  inviteBtn = theme::RoundButton(card, "Send", Tone::Blue, "send", 108);
  inviteBtn->Object().Rect().Place({1, 0.5F}, {108, 108}, {-28, 3});
  account_look::ShowWaiting(*inviteBtn, *inviteBtn->Object().Find("Glyph"), [this] { return data && data->SocialData->IsSending; });
  statusImg = theme::Picture(card, "Status", "ui/clock");
  // Shares its centre with the send button, 82 from the right edge: 36 + 92 / 2 here, 28 + 108 / 2
  // there.
  statusImg->Object().Rect().Place({1, 0.5F}, {92, 92}, {-36, 3});
  waitIcon = statusImg->Sprite();
  claimNowIcon = sprite("icons/coin_bag");
  claimedIcon = sprite("ui/check");
  rootButtonSend = theme::Box(card, "SendPopupPoint");
  rootButtonSend->Rect().Place({1, 0.5F}, {0, 0}, {-140, 3});
}

}  // namespace ludo
