#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/ui/view.h"
#include "platform/loop/task.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"
#include "screens/friends/social_friends_item_view.h"

namespace ludo {

// The friends screen, opened from the navigation bar. It has two tabs: friends, with whom the player exchanges gifts, and the players who
// followed the invitation link. SocialHandleManager holds the people, sends the requests and gives the rewards. The screen only calls it
// and shows the outcome.
class SocialFriendsView : public AView, public ListSource {
 public:
  // A list with fewer people has no search box.
  static constexpr size_t MinNumberToHideSearch = 15;

  static SocialFriendsView& Build(SceneObject& parent);

  void OnCreate() override;
  void Show(Callback<void()> onHide) override;
  void Hide(bool showPrevouse) override;
  // Shows the present quotas in the two counters and on the visible rows.
  void UpdateTextLimit();
  // Shows the friends that SocialHandleManager knows now.
  void UpdatePeople();

  int GetNumberOfCells(RecyclingList& /*list*/) override { return static_cast<int>(friendsData.size()); }
  float GetCellViewSize(RecyclingList& /*list*/, int /*dataIndex*/) override { return SocialFriendsItemView::Height; }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  using Row = std::shared_ptr<SocialFriendViewData>;

  void BuildQuotas(SceneObject& page);
  void BuildTabs(SceneObject& page);
  void BuildList(SceneObject& board);
  void BuildLoginOffer(SceneObject& board);
  void BuildInvitation(SceneObject& board);
  void BuildSendPopup(SceneObject& page);
  // The invitation is large while the list is empty.
  void LayOutInvitation(bool isAllThereIsToDo);
  void ShowQuotas(bool show);

  void OnToggleChanged(ESocialFriendTab tab, bool value);
  void OnSearchTextChanged(const std::string& text);
  // Fetches the people of the tab and shows them. With `reload`, the list starts again from the top.
  Task<> CreateView(bool reload);
  Task<> SyncData();
  // Shows the badge on the tab of the invited players when there is news.
  Task<> CheckReferralData();
  void UpdateData(bool reload);
  bool IsListed(const SocialData& person) const;
  Row CreateNewSocialFriendViewData(std::shared_ptr<SocialData> data, ESocialFriendTab tab);
  void UpdateUI();
  // Says why the list is empty.
  void UpdateNote();
  void Retry();

  void OnFriendTouch(SocialFriendsItemView& item, Row data);
  void Celebrate(Vec2 place);
  void OnClaimedFriendGift(SocialFriendsItemView& item, Row data);
  void OnClaimedReferralGift(SocialFriendsItemView& item, Row data);
  void SetupPopupSendGift();
  void DeactivePopupSendGift() { objectSendGift->SetActive(false); }
  void OnClickSendFriendGift();
  void ScrollerScrolling() { DeactivePopupSendGift(); }
  void LoginButtonClicked();
  void InviteButtonClicked();

  Ref<RecyclingList> scroller;
  Template<SocialFriendsItemView> itemView{&SocialFriendsItemView::Build};
  Ref<Button> buttonClose, loginBtn, inviteBtn, retryBtn;
  Ref<Toggle> facebookTab, referralTab;
  Ref<InputField> searchBox;
  Ref<Label> inviteNote, itemNote, textSendAmount, textReceiveAmount;
  Ref<SceneObject> quotas, people, searchBoxContainer, emptyObj, scrollerObj, inviteObj, referralNotify;
  Ref<SceneObject> itemNoteContainer, gathering, waiting;

  Ref<SceneObject> objectSendGift, sendGiftFace;
  Ref<Button> btnSendGift;
  Ref<Label> textSendGift;
  Ref<Image> iconGift;
  Color colorTextBtnSendActive, colorTextBtnSendDisable;

  std::vector<Row> friendsData;
  int fetches = 0;  // under way
  ESocialFriendTab currentTab = ESocialFriendTab::Facebook;
  std::string filterText;
  int totalLimitSendGift = 5, totalLimitCollectGift = 5;
  Row dataFriendView;  // the row whose popup was opened last
};

}  // namespace ludo
