/*
 * Shows the chat history, grouped by author, and a panel for each opponent with a switch to mute
 * him. Messages from `SetParameters` and `AddMessages` wait in `newMessages` until
 * `LayOutNewMessages` turns them into message groups. The view follows new messages only if it was
 * at the end or one of them is the player's own; otherwise a button offers the way down. Panels
 * and groups are kept and added to when the dialog is shown again.
 */
#include "match_ui/chat/chat_dialog.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "match_ui/player_info_provider.h"
#include "services/util/util.h"

namespace ludo {

void PlayerChatPanel::Init(IShownSeat& seat) {
  // The panel keeps a pointer to the seat and asks it anew at each update, so the seat must
  // outlive the panel.
  player = &seat;
  avatarFrame->SetSprite(seat.GetColoredAvatarFrame());
  // Without a picture, `InitView` starts from the placeholder and then asks for the picture of
  // this seat.
  playerAvatar->SetSprite(nullptr);
  InitView();
}

int PlayerChatPanel::SlotIndex() const { return player->GetSlotIndex(); }

void PlayerChatPanel::InitView() {
  const SpritePtr& noAvatar = DataManager::Instance()->configData->noAvatar;
  const bool isTaken = player->GetIsInitialized(), hasLeft = isTaken && player->GetIsLeft();
  playerNameText->SetText(isTaken ? Util::ShownName(player->GetPlayerName()) : "");
  // The placeholder also marks that no picture has been set yet. Once another picture is there,
  // later calls leave it alone and don't request it again.
  if (!isTaken || !playerAvatar->Sprite()) playerAvatar->SetSprite(noAvatar);
  if (isTaken && playerAvatar->Sprite() == noAvatar)
    Util::ShowPicture(*playerAvatar, player->GetAvatarUrl(), player->GetIsAvatarEmbedded());
  // A player who is present has exactly one of the two signs. An empty seat and a player who has
  // left have neither.
  muteIndicator->SetActive(isTaken && !hasLeft && !player->GetIsMuted());
  unmuteIndicator->SetActive(isTaken && !hasLeft && player->GetIsMuted());
  leftContainer->SetActive(hasLeft);
  leftText->SetText(LocalizationService::Left);
}

void PlayerChatPanel::ToggleMute() {
  // A seat that is empty or left can't be muted, but the panel is still brought up to date.
  if (player->GetIsInitialized() && !player->GetIsLeft()) player->GetIsMuted() ? player->Unmute() : player->Mute();
  InitView();
}

ChatDialog::ChatDialogParameters ChatDialog::ConstructParameters(std::vector<IShownSeat*> players, std::vector<NetworkChatMessage> messages,
                                                                 Callback<void()> onPlayerMute, Callback<void()> onPlayerUnmute) {
  ChatDialogParameters parameters;
  parameters.Players = std::move(players);
  parameters.Messages = std::move(messages);
  parameters.OnPlayerMute = std::move(onPlayerMute);
  parameters.OnPlayerUnmute = std::move(onPlayerUnmute);
  return parameters;
}

void ChatDialog::OnCreate() {
  ADialog::OnCreate();
  scrollRect->onValueChanged.Add({this, [this](Vec2) {
                                    if (IsAtEnd()) newButton->Object().SetActive(false);
                                  }});
  newButton->onClick.Add({this, &ChatDialog::ScrollToEnd});
  // The button in the chat bar closes the dialog too, but it can't be used while the connection is lost.
  closeButton->onClick.Add({this, &ChatDialog::Hide});
}

void ChatDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<ChatDialogParameters>();
  // Messages are added to those still waiting, while the players are replaced.
  newMessages.insert(newMessages.end(), given.Messages.begin(), given.Messages.end());
  players = given.Players;
}

void ChatDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  disclaimerText->SetText(LocalizationService::ChatDisclaimer);
  AddPlayerPanels();
  UpdatePlayerPanels();
  // The authors are looked up in `players`, so `SetParameters` must have come before. The
  // scrolling follows the layout, which sets the height of the history.
  LayOutNewMessages();
  ScrollToEnd();
}

void ChatDialog::AddPlayerPanels() {
  for (IShownSeat* seat : players) {
    if (seat->GetActorNumber() == 0 || seat->GetIsOwner()) continue;
    // The slot index identifies a panel, so showing the dialog again adds panels only for seats
    // that have none.
    if (std::ranges::any_of(playerPanels, [&](const auto& panel) { return panel->SlotIndex() == seat->GetSlotIndex(); })) continue;
    playerPanels.emplace_back(chatPlayerPanelTemplate.Instantiate(*chatPlayersContainer))->Init(*seat);
  }
}

void ChatDialog::UpdatePlayerPanels() {
  for (const auto& panel : playerPanels) panel->InitView();
}

void ChatDialog::AddMessages(bool containsOwnMessages, const std::vector<NetworkChatMessage>& messages) {
  newMessages.insert(newMessages.end(), messages.begin(), messages.end());
  // This must be asked before the layout, because new messages make the history longer and change
  // the scroll position.
  const bool wasAtEnd = IsAtEnd();
  LayOutNewMessages();
  if (wasAtEnd || containsOwnMessages)
    ScrollToEnd();
  else
    newButton->Object().SetActive(true);
}

void ChatDialog::LayOutNewMessages() {
  // The queue is emptied before the loop, so no message is laid out twice.
  for (const NetworkChatMessage& message : std::exchange(newMessages, {})) {
    // Messages in a row by one author share a group: authors A, A, B, A give three groups.
    if (messageGroups.empty() || messageGroups.back()->AuthorId() != message.AuthorId) {
      const auto author = std::ranges::find(players, message.AuthorId, &IShownSeat::GetUserId);
      // A message that would start a group for an author who isn't among the players is dropped
      // and not counted.
      if (author == players.end()) continue;
      const bool isOwn = message.AuthorId == DataManager::Instance()->Profile().UserPublicId();
      messageGroups.emplace_back(playerMessageGroupTemplate.Instantiate(*playerMessageGroupsParent))->InitPlayer(**author, isOwn);
    }
    messageGroups.back()->AddNewMessage(message);
    // The limit applies to messages, not groups. Each one above it pushes out the oldest.
    if (++messageCount > MaxMessages) ForgetOldestMessage();
  }
  emptyView->SetActive(messageGroups.empty());
  Layout::RebuildNow(*playerMessageGroupsParent);
}

// This needs at least one group, and its caller has just added a message. A group goes only with
// its last message.
void ChatDialog::ForgetOldestMessage() {
  PlayerMessageGroup& oldest = *messageGroups.front();
  oldest.RemoveOldestMessage();
  messageCount--;
  if (oldest.HasMessages()) return;
  // The empty group must be gone at once, because the caller rebuilds the layout right after its
  // loop.
  oldest.Object().DestroyNow();
  messageGroups.erase(messageGroups.begin());
}

// Position 0 is the end of the history, and a small distance from it still counts as being there.
bool ChatDialog::IsAtEnd() const { return scrollRect->VerticalPosition() <= verticalScrollBorderDetectionRange; }

void ChatDialog::ScrollToEnd() {
  // Scrolls at once, and once more after the layout. The next message may come in this very frame, and the dialog follows it only if the
  // history is at its end.
  scrollRect->SetVerticalPosition(0);
  SceneCoroutineRunner::Instance()->StartRoutine(ScrollToEndOnceLaidOut());
}

Routine ChatDialog::ScrollToEndOnceLaidOut() {
  co_yield EndOfFrame();
  scrollRect->SetVerticalPosition(0);
}

}  // namespace ludo
