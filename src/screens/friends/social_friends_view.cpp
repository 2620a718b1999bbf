/*
 * Runs the friends screen with its two tabs, Facebook friends and invited players, and the gifts
 * and rewards exchanged with them. The people belong to SocialHandleManager; UpdateData filters
 * them into rows for the recycling list, and UpdateUI then decides from those rows which panels to
 * show. CreateView draws what is known at once, fetches, and draws again. Requests outlast what
 * began them, so code that runs after a wait checks whether the view still exists or is showing.
 */
#include "screens/friends/social_friends_view.h"

#include <algorithm>

#include "accounts/deferred_deep_linking_manager.h"
#include "accounts/social_handle_manager.h"
#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/no_internet.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/scene/particles.h"
#include "screens/settings/social_login.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

static SocialHandleManager& Accounts() { return *SocialHandleManager::Instance(); }

// Doesn't require the manager to exist: once it is gone this returns false, so that the waits on
// it end instead of hanging.
static bool IsSynchronizing() {
  const SocialHandleManager* accounts = SocialHandleManager::InstanceIfAny();
  return accounts && accounts->SyncStatus() == EFriendSyncStatus::Synchronizing;
}

// Whether the player has logged in. Without a network, the log-in of an earlier run can't be checked, and counts.
static bool IsLinked() {
  ISocialService* facebook = Accounts().GetProviders(ESocialType::FACEBOOK_SIGNIN);
  // If there is no provider, this is false and the saved binding isn't read, so the sync status
  // alone decides.
  const bool isUnchecked = facebook && facebook->InitStatus() != EInitStatus::Initialized;
  return SocialHandleManager::IsSocialSynced(ESocialType::FACEBOOK_SIGNIN) ||
         (isUnchecked && facebook->BindingStatus() == EBindState::Binded);
}

static std::string ReferralOffer() {
  const auto& config = DataManager::Instance()->configData->referralConfigData;
  if (!config) return {};
  std::string rewards;
  // Joins the rewards with " & ". Two rewards of 50 and 2 give "50 As & 2 Bs", where A and B are
  // the names of their types.
  for (const auto& reward : config->rewardData)
    rewards += (rewards.empty() ? "" : " & ") + FormatText("{0} {1}s", {std::to_string(reward->rewardValue), EnumName(reward->rewardType)});
  return FormatText(LocalizationService::ReferralNote, {rewards, std::to_string(config->level)});
}

void SocialFriendsView::OnCreate() {
  AView::OnCreate();
  scroller->SetSource(this);
  buttonClose->onClick.Add({this, [this] { Hide(true); }});
  loginBtn->onClick.Add({this, &SocialFriendsView::LoginButtonClicked});
  inviteBtn->onClick.Add({this, &SocialFriendsView::InviteButtonClicked});
  retryBtn->onClick.Add({this, &SocialFriendsView::Retry});
  btnSendGift->onClick.Add({this, &SocialFriendsView::OnClickSendFriendGift});
  facebookTab->onValueChanged.Add({this, [this](bool value) { OnToggleChanged(ESocialFriendTab::Facebook, value); }});
  referralTab->onValueChanged.Add({this, [this](bool value) { OnToggleChanged(ESocialFriendTab::Referral, value); }});
  searchBox->onValueChanged.Add({this, &SocialFriendsView::OnSearchTextChanged});
  // Must come before UpdateTextLimit, which works out the used amounts from these limits.
  if (const auto config = SocialHandleManager::GiftConfig()) {
    totalLimitSendGift = config->giftPerDay;
    totalLimitCollectGift = config->giftCollectPerDay;
  }
  UpdateTextLimit();
  Accounts().onQuotasChanged.Add({this, [this] {
                                    UpdateTextLimit();
                                    if (IsShowing()) CreateView(false).RunWithoutAwait();  // each day has its own gifts
                                  }});
  // If the view was opened before the device had a network, the friends appear with this event.
  Accounts().onPeopleChanged.Add({this, [this] {
                                    if (IsShowing()) UpdatePeople();
                                  }});
}

void SocialFriendsView::Show(Callback<void()> onHide) {
  AView::Show(std::move(onHide));
  NavigationBar::Instance()->Show(*this);
  // Runs side by side with CheckReferralData. Neither is awaited, so the screen opens at once with
  // the people already known.
  CreateView(true).RunWithoutAwait();
  CheckReferralData().RunWithoutAwait();
  scroller->onScrolled.AddOnce({this, &SocialFriendsView::ScrollerScrolling});
}

void SocialFriendsView::Hide(bool showPrevouse) {
  AView::Hide(showPrevouse);
  // The popup keeps the person it was opened for, so it mustn't still be open when the screen is
  // shown again.
  DeactivePopupSendGift();
  scroller->onScrolled.Remove({this, &SocialFriendsView::ScrollerScrolling});
}

// --- the list ---

void SocialFriendsView::OnToggleChanged(ESocialFriendTab tab, bool value) {
  // The toggle that is switched off reports too, with false. Ignoring it, and a repeat of the
  // current tab, keeps a change of tabs to one fetch.
  if (value && tab != currentTab) {
    currentTab = tab;
    CreateView(true).RunWithoutAwait();
  }
  DeactivePopupSendGift();
}

void SocialFriendsView::OnSearchTextChanged(const std::string& text) {
  if (text == filterText) return;
  filterText = text;
  // Filters the people already known and asks for no new ones. The list goes back to its start,
  // because its old position means nothing among other rows.
  UpdateData(true);
}

Task<> SocialFriendsView::CreateView(bool reload) {
  // Counted before the first UpdateData, so that UpdateNote can show the waiting sign. It is a
  // number and not a flag because fetches overlap: if a tab change starts a second one, the end of
  // the first leaves 1, and the sign stays.
  fetches++;
  // Shows the known friends first. Otherwise the people of the other tab would stay on the screen until a slow answer arrives.
  UpdateData(reload);
  UpdateUI();
  const std::vector<Task<>> fetch = {SyncData()};
  co_await Util::TaskWhenAll(fetch);
  // Lowered before UpdatePeople, so that a list still unknown now counts as failed and gets the
  // retry button.
  fetches--;
  if (!IsDestroyed() && SocialHandleManager::InstanceIfAny()) UpdatePeople();
}

void SocialFriendsView::UpdatePeople() {
  // Keeps the scroll position, as the player may be reading the list when an answer comes.
  // UpdateUI must follow, since it looks at the rows made here.
  UpdateData(false);
  UpdateUI();
  // An open popup may no longer be right, for example when the friend has collected the last gift
  // meanwhile.
  if (objectSendGift->IsActiveSelf()) SetupPopupSendGift();
}

void SocialFriendsView::Retry() {
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  CreateView(false).RunWithoutAwait();
}

Task<> SocialFriendsView::SyncData() {
  // The tab is remembered because the player can change it during the waits below; this fetch
  // still belongs to the tab that began it.
  const ESocialFriendTab tab = currentTab;
  // If a synchronization was already running, waiting for its end has brought the friends, and a
  // second one isn't started. Invited players are asked for in either case.
  const bool wasSynchronizing = IsSynchronizing();
  co_await Util::WaitUntil([] { return !IsSynchronizing(); });
  if (IsDestroyed()) co_return;
  co_await Accounts().FetchLate();  // Otherwise the list would show a reward as collected that the player hasn't received.
  if (IsDestroyed()) co_return;
  if (tab == ESocialFriendTab::Referral)
    co_await Accounts().GetReferralFriend();
  else if (!wasSynchronizing)
    co_await Accounts().SyncFriends();
}

Task<> SocialFriendsView::CheckReferralData() {
  referralNotify->SetActive(false);
  co_await Util::WaitUntil([] { return !IsSynchronizing(); });
  if (IsDestroyed()) co_return;
  // Counts the invited players whose CanClaimed is set.
  const auto count = static_cast<int>(std::ranges::count_if(
      Accounts().SocialUserData(), [](const auto& entry) { return entry.second->IsReferralUser && entry.second->CanClaimed; }));
  // Also lights up when the count has dropped to zero since last time. With 2 stored and 0 now,
  // the mark shows once; then 0 is stored, and the next check leaves it off.
  referralNotify->SetActive(count > 0 || count != PreferenceManager::GetReferralFriends());
  PreferenceManager::SetReferralFriends(count);
}

bool SocialFriendsView::IsListed(const SocialData& person) const {
  // The search tells upper from lower case and finds the text anywhere in the name. An empty text
  // matches every name.
  const auto matches = [this](const std::string& name) { return name.find(filterText) != name.npos; };
  const bool isFoundOnFacebook = person.FBUser && matches(person.FBUser->SocialDisplayName);
  if (currentTab == ESocialFriendTab::Facebook) return isFoundOnFacebook;
  // The test for an empty filter is needed for invited players without either record, who have no
  // name to match and would otherwise never be listed.
  return person.IsReferralUser && (filterText.empty() || isFoundOnFacebook || (person.LudoUser && matches(person.LudoUser->Name)));
}

void SocialFriendsView::UpdateData(bool reload) {
  // Rows are shared, so one that is held by the popup or a running request outlives this. The list
  // must be reloaded afterwards, because its cells are looked up by their index in friendsData.
  friendsData.clear();
  for (const auto& [userId, person] : Accounts().SocialUserData())
    if (IsListed(*person)) friendsData.push_back(CreateNewSocialFriendViewData(person, currentTab));
  if (reload) {
    DeactivePopupSendGift();
    scroller->Reload();
  } else {
    scroller->ReloadKeepingPosition();
  }
  UpdateNote();
}

SocialFriendsView::Row SocialFriendsView::CreateNewSocialFriendViewData(std::shared_ptr<SocialData> data, ESocialFriendTab tab) {
  // The row shares the person with the manager instead of copying it, so a refreshed cell shows
  // the newest state. The tab is stored so that the cell can redraw itself without asking the
  // view.
  return std::make_shared<SocialFriendViewData>(SocialFriendViewData{.SocialData = std::move(data),
                                                                     .OnTouch = {this, &SocialFriendsView::OnFriendTouch},
                                                                     .OnClaimedGift = {this, &SocialFriendsView::OnClaimedFriendGift},
                                                                     .OnClaimedReferral = {this, &SocialFriendsView::OnClaimedReferralGift},
                                                                     .CurrentSocialFriendTab = tab});
}

ListCell* SocialFriendsView::GetCellView(RecyclingList& list, int dataIndex, int /*cellIndex*/) {
  const Row& row = friendsData.at(static_cast<size_t>(dataIndex));
  // The cell may have shown someone else before, so UpdateUI has to run for it each time.
  SocialFriendsItemView& cell = list.TakeCell(itemView);
  cell.UpdateUI(row, currentTab);
  cell.Object().SetName(row->SocialData->UserID + "_" + SocialFriendsItemView::TemplateName);
  return &cell;
}

void SocialFriendsView::UpdateUI() {
  const bool isReferral = currentTab == ESocialFriendTab::Referral;
  const bool isLinked = IsLinked();
  // If a search has shortened the list, the player still needs the search box.
  searchBoxContainer->SetActive(friendsData.size() >= MinNumberToHideSearch || !filterText.empty());
  // An empty list counts as lonely only once the people are known and no search is narrowing them.
  // Otherwise the invitation would flash up while the first answer is awaited.
  const bool isLonely = friendsData.empty() && filterText.empty() && Accounts().IsKnown(currentTab);
  inviteObj->SetActive(isReferral || (isLinked && isLonely));
  LayOutInvitation(isLonely);
  // Gifts can only be sent to friends, so the quotas are hidden from a player without any.
  ShowQuotas(std::ranges::any_of(Accounts().SocialUserData(), [](const auto& entry) { return entry.second->FBUser.has_value(); }));
  // The exact opposite of the condition for the list below, so one of the two is always shown.
  emptyObj->SetActive(!isReferral && !isLinked);
  scrollerObj->SetActive(isReferral || isLinked);
  inviteNote->SetText(ReferralOffer());
  // Opening the tab counts as having seen the news.
  if (isReferral) referralNotify->SetActive(false);
}

void SocialFriendsView::UpdateNote() {
  // An unknown list is either awaited or has failed, and the number of running fetches tells
  // which. With one running the waiting sign shows; with none, the failure note and the retry
  // button do.
  const bool isKnown = Accounts().IsKnown(currentTab), isWaiting = !isKnown && fetches > 0;
  itemNoteContainer->SetActive(friendsData.empty());
  waiting->SetActive(isWaiting);
  gathering->SetActive(!isWaiting);
  itemNote->Object().SetActive(!isWaiting);
  retryBtn->Object().SetActive(!isKnown && !isWaiting);
  std::string note = Localize::GetText("!!NO_FRIENDS_YET");
  if (!isKnown)
    note = Localize::GetText("!!LIST_FAILED");
  else if (currentTab == ESocialFriendTab::Referral)
    note = LocalizationService::ReferredFriendNote;
  else if (!filterText.empty())
    note = LocalizationService::SearchedFriendNote;
  itemNote->SetText(note);
}

// --- gifts and rewards ---

void SocialFriendsView::UpdateTextLimit() {
  const DataManager& data = *DataManager::Instance();
  // Shows the used part, not what is left: a limit of 20 with 15 left reads "5/20".
  const auto used = [](int limit, int left) { return FormatText("{0}/{1}", {std::to_string(limit - left), std::to_string(limit)}); };
  textSendAmount->SetText(used(totalLimitSendGift, data.RemainSendGift));
  textReceiveAmount->SetText(used(totalLimitCollectGift, data.RemainCollectGift));
  // During a request, the cell that began it may have been reused for another row. So all cells show their rows again.
  scroller->Refresh();
}

void SocialFriendsView::OnFriendTouch(SocialFriendsItemView& item, Row data) {
  // Must be set first, since SetupPopupSendGift reads the person from it, and the send button uses
  // it later.
  dataFriendView = std::move(data);
  SetupPopupSendGift();
  DeactivePopupSendGift();  // so that its opening animation plays again
  objectSendGift->SetPosition(item.SendPopupPosition());
  objectSendGift->SetActive(true);
}

void SocialFriendsView::SetupPopupSendGift() {
  const auto show = [this](const std::string& text, const SpritePtr& icon, bool canSend) {
    textSendGift->SetText(text);
    textSendGift->color = canSend ? colorTextBtnSendActive : colorTextBtnSendDisable;
    btnSendGift->SetInteractable(canSend);
    sendGiftFace->SetActive(canSend);
    iconGift->SetSprite(icon);
    iconGift->Object().SetActive(canSend);
  };
  const SocialData& person = *dataFriendView->SocialData;
  const auto config = SocialHandleManager::GiftConfig();
  // The order matters, because the first reason that applies is the one shown. The quota comes
  // first, as it holds for all friends alike, and the gift can be sent only when none of the
  // reasons applies.
  if (DataManager::Instance()->RemainSendGift <= 0)
    show(LocalizationService::MaxSentFriendGift, nullptr, false);
  else if (!person.IsFriendClaimedGift)
    show(LocalizationService::WaitForCollectGift, nullptr, false);
  else if (person.IsSentGift)
    show(LocalizationService::FriendClaimedGift, nullptr, false);
  else if (config && !config->rewards.empty())
    show(std::to_string(config->rewards[0]->rewardValue), config->rewards[0]->icon, true);
}

// Shows a message when the request fails.
static Task<> WithWordOfFailure(Task<> request, Ref<SocialFriendsView> view) {
  // The view is taken as a Ref by value, so the coroutine holds its own and can tell after the
  // wait whether the view is gone.
  try {
    co_await request;
  } catch (const std::exception&) {
    if (view && view->IsShowing()) ShowNoInternet();
    // Passed on, so that whoever runs the request still learns that it failed.
    throw;
  }
}

void SocialFriendsView::OnClickSendFriendGift() {
  DeactivePopupSendGift();
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  const auto answered = [this](bool isSent) {
    // Updates the quota and, through the refresh in it, the cells.
    if (isSent) UpdateTextLimit();
  };
  WithWordOfFailure(Accounts().SendFriendGiftFunc(dataFriendView, {this, answered}), *this).RunWithoutAwait();
}

void SocialFriendsView::Celebrate(Vec2 place) {
  if (!IsShowing()) return;  // the player may have left the screen before the answer came
  SceneObject& coins = BuildEffect(Object(), "coin_burst");
  coins.SetPosition(place);
  coins.DestroyAfter(1.5F);
  SoundManager::Instance()->Play(SoundManager::RewardsGivenSoundID, false);
}

void SocialFriendsView::OnClaimedFriendGift(SocialFriendsItemView& item, Row data) {
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  // The place is read now, because the cell may have been reused or its button hidden by the time
  // the answer comes.
  const auto answered = [this, place = item.ClaimPosition()](bool isClaimed) {
    if (!isClaimed) return;
    Celebrate(place);
    UpdateTextLimit();
    CreateView(false).RunWithoutAwait();  // the player can send a gift back only after the backend has been asked again
  };
  WithWordOfFailure(Accounts().ClaimedFriendGiftAsync(std::move(data), {this, answered}), *this).RunWithoutAwait();
}

void SocialFriendsView::OnClaimedReferralGift(SocialFriendsItemView& item, Row data) {
  if (currentTab != ESocialFriendTab::Referral) return;
  DeactivePopupSendGift();
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  const auto answered = [this, place = item.ClaimPosition()](bool isClaimed) {
    if (isClaimed) Celebrate(place);
    // Runs after a refusal as well, so the button shows the person's true state again.
    scroller->Refresh();
  };
  WithWordOfFailure(Accounts().ClaimReferralReward(std::move(data), {this, answered}), *this).RunWithoutAwait();
}

// --- more friends ---

void SocialFriendsView::InviteButtonClicked() {
  DeactivePopupSendGift();
  DeferredDeepLinkingManager::Instance()->Invite();
}

void SocialFriendsView::LoginButtonClicked() {
  // The callback also runs after the screen is gone, because the reward for a first log-in is due then, too.
  const auto ended = [view = Ref(*this)](ELoginResult result, bool needReload, const std::string& /*details*/) {
    // Holds a Ref to the view and not a bare pointer, since the log-in can end after the screen is
    // destroyed. FinishSocialLogin doesn't depend on the view; the list is loaded again only if
    // the view still exists and the log-in succeeded.
    if (needReload) return;
    FinishSocialLogin(result, ESocialType::FACEBOOK_SIGNIN);
    if (view && result == ELoginResult::Success) view->CreateView(true).RunWithoutAwait();
  };
  Accounts().DoBindAccount(ESocialType::FACEBOOK_SIGNIN, ended);
}

}  // namespace ludo
