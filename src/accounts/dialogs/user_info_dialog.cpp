#include "accounts/dialogs/user_info_dialog.h"

#include <algorithm>

#include "accounts/social_handle_manager.h"
#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/ui/rect_transform.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"

namespace ludo {
namespace {

const std::vector<std::string>& ConfiguredAvatars() { return DataManager::Instance()->configData->avatarUrls; }

// The address of the player's Facebook picture; none unless a Facebook account is linked and logged in.
std::optional<std::string> SocialAvatar() {
  if (!SocialHandleManager::IsSocialSynced(ESocialType::FACEBOOK_SIGNIN)) return std::nullopt;
  const std::optional<SocialUser>& user = SocialHandleManager::Instance()->GetProviders(ESocialType::FACEBOOK_SIGNIN)->UserMe;
  return user ? std::optional(user->SocialAvatar) : std::nullopt;
}

}  // namespace

UserInfoDialog::UserInfoDialogParameters UserInfoDialog::ConstructParameters(bool firstShow, std::string okButtonText,
                                                                             std::string defaultName, std::string userPublicId,
                                                                             OnUserInfoChanged onUserInfoChanged, int avatarIndex,
                                                                             bool backToLobby, bool canBeLeft) {
  UserInfoDialogParameters parameters;
  parameters.FirstShow = firstShow;
  parameters.OkButtonText = std::move(okButtonText);
  parameters.DefaultName = std::move(defaultName);
  parameters.UserPublicId = std::move(userPublicId);
  parameters.OnUserInfoChanged = std::move(onUserInfoChanged);
  parameters.AvatarIndex = avatarIndex;
  parameters.BackToLobby = backToLobby;
  parameters.CanBeLeft = canBeLeft;
  return parameters;
}

int UserInfoDialog::AvatarIndexOf(const std::string& avatarUrl) {
  std::vector<std::string> shown = ConfiguredAvatars();
  if (auto social = SocialAvatar()) shown.insert(shown.begin(), *social);
  const auto found = std::find(shown.begin(), shown.end(), avatarUrl);
  return found == shown.end() ? 0 : static_cast<int>(found - shown.begin());
}

void UserInfoDialog::OnCreate() {
  ADialog::OnCreate();
  selectButton->onClick.Add({this, &UserInfoDialog::ChangeUserInfo});
  closeButton->onClick.Add({this, &UserInfoDialog::Hide});
  nameInput->onValueChanged.Add({this, [this](const std::string&) { RemoveHand(); }});
  nameTitle->SetText(LocalizationService::NameInputTitle);
  avatarContainerHeight = contentRect->Rect().Size().y;
  for (const std::string& url : ConfiguredAvatars()) AddCell(avatarsList.size(), url);
}

void UserInfoDialog::AddCell(size_t index, const std::string& url) {
  AvatarInfoItem& cell = avatarInfoItemTemplate.Instantiate(*avatarsGrid);
  cell.Object().SetSiblingIndex(static_cast<int>(index));
  cell.Init(static_cast<int>(index), {this, &UserInfoDialog::OnAvatarTap});
  avatarsList.insert(avatarsList.begin() + index, url);
  avatarItemsList.insert(avatarItemsList.begin() + index, cell);
  LoadPicture(cell, url);
}

// A picture can arrive after the player has chosen its cell. The preview must then show the picture, too.
void UserInfoDialog::LoadPicture(AvatarInfoItem& cell, const std::string& url) {
  const auto show = [this, &cell](SpritePtr picture) {
    cell.SetAvatarSprite(picture);
    if (selectedAvatarItem == &cell) avatar->SetSprite(picture);
  };
  Util::SetPlayerAvatar(url, {&cell, show}, false);
}

void UserInfoDialog::SetParameters(const ADialogParameters& parameters) {
  given = parameters.As<UserInfoDialogParameters>();
  selectText->SetText(given.OkButtonText);
  hideOnOutsideTap = given.CanBeLeft;
  closeButton->Object().SetActive(given.CanBeLeft);
}

void UserInfoDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  UpdateAvatarsGrid();
  curAvatarIndex = given.AvatarIndex;  // this index already counts the Facebook picture
  SetAvatar();
  nameInput->placeholder->SetText(Util::ShownName(given.DefaultName));
  nameInput->SetText("");
  nameTitle->Object().SetActive(!given.FirstShow);
  AnalyticEvents::SendEvent(AnalyticEvents::ProfileCreationPopupView,
                            {{AnalyticEvents::ParametersValue::Trigger, given.FirstShow ? "Auto" : "Manual"}});
  if (!PreferenceManager::UserInfoChanged() && !point) {
    point = SceneController::Instance()->ShowHand(*pencil, false);
    // As a child of the pencil, the hand is drawn in front of the dialog and moves in with it.
    point->SetParent(*pencil);
    point->SetLocalPosition({});
  }
}

void UserInfoDialog::UpdateAvatarsGrid() {
  const std::optional<std::string> social = SocialAvatar();
  const bool hasSocialCell = avatarsList.size() > ConfiguredAvatars().size();
  if (social && hasSocialCell) {
    avatarsList.front() = *social;
    LoadPicture(*avatarItemsList.front(), *social);
  } else if (social) {
    AddCell(0, *social);
    curAvatarIndex++;
  } else if (hasSocialCell) {
    avatarItemsList.front()->Object().DestroyNow();
    avatarItemsList.erase(avatarItemsList.begin());
    avatarsList.erase(avatarsList.begin());
    curAvatarIndex = std::max(curAvatarIndex - 1, 0);
  }
  RectTransform& content = contentRect->Rect();
  content.SetSize({content.Size().x, social ? AvatarContainerExtendHeight : avatarContainerHeight});
  for (size_t i = 0; i < avatarItemsList.size(); i++) avatarItemsList[i]->Init(static_cast<int>(i), {this, &UserInfoDialog::OnAvatarTap});
}

void UserInfoDialog::SetAvatar() {
  if (selectedAvatarItem && selectedAvatarItem->AvatarIndex() == curAvatarIndex) return;
  avatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  if (curAvatarIndex >= 0 && curAvatarIndex < std::ssize(avatarItemsList)) OnAvatarTap(*avatarItemsList[curAvatarIndex]);
}

void UserInfoDialog::OnAvatarTap(AvatarInfoItem& cell) {
  curAvatarIndex = cell.AvatarIndex();
  avatar->SetSprite(cell.AvatarImage().Sprite());
  if (selectedAvatarItem) selectedAvatarItem->SetSelected(false);
  selectedAvatarItem = cell;
  cell.SetSelected(true);
}

void UserInfoDialog::ChangeUserInfo() {
  const UserInfoDialogParameters asked = given;
  const std::string typed = nameInput->Text(), avatarUrl = avatarsList.at(curAvatarIndex);
  Hide();
  const bool isBlank = typed.find_first_not_of(" \t\r\n") == typed.npos;
  asked.OnUserInfoChanged(isBlank ? asked.DefaultName : typed, avatarUrl, asked.BackToLobby);
}

// A tap that puts the keyboard away must not close the dialog, too. Otherwise the typed name would be lost.
void UserInfoDialog::HideIfOutsideTapDetected() {
  const bool isTyping = InputField::Edited() == nameInput.Get();
  if (!std::exchange(wasTyping, isTyping) && !isTyping) ADialog::HideIfOutsideTapDetected();
}

void UserInfoDialog::RemoveHand() {
  if (point) SceneController::Instance()->RemovePointer(point.Get());
  point = nullptr;
}

void UserInfoDialog::Hide() {
  RemoveHand();
  ADialog::Hide();
}

}  // namespace ludo
