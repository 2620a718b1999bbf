/*
 * Locks and unlocks the chat bar of a match as its room and the chat connection come and go.
 * `JoinChat` starts a background loop that tries to join the channel of the current room until
 * that succeeds, then unlocks the bar. A lost connection locks the bar and starts the loop again.
 * The loop looks at the match anew after its awaits, because the room or this object can go while
 * it waits.
 */
#include "match/controller/match_chat.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/chat/ludo_network_chat.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_end.h"
#include "net/chat/network_chat_service.h"

namespace ludo {

void MatchChat::InitializeChat() {
  NetworkChatService::Instance()->Initialize(DataManager::Instance()->Profile().UserPublicId(), *LudoNetworkChatSettings::Load());
}

void MatchChat::SubscribeToChatEvents() {
  NetworkChatService::Instance()->NetworkChatRunner().onConnectionStatusChanged.AddOnce({this, &MatchChat::ChatConnectionStatusChanged});
}

void MatchChat::UnsubscribeFromChatEvents() {
  // This also runs from `OnDestroy`, so it does nothing when the service no longer exists.
  if (NetworkChatService* chat = NetworkChatService::InstanceIfAny())
    chat->NetworkChatRunner().onConnectionStatusChanged.Remove({this, &MatchChat::ChatConnectionStatusChanged});
}

void MatchChat::StartChat() {
  MakeChatUninteractable();
  if (match->IsTutorialGame() || match->IsPlayWithBots())
    match->ludoChatManager->StopChat();
  else
    match->ludoChatManager->StartChat();
}

void MatchChat::JoinChat() {
  // `exchange` returns the old flag, so a call during a running attempt starts no second loop.
  if (!std::exchange(isJoiningChat, true)) JoinChatChannel().RunWithoutAwait();
}

void MatchChat::ChatConnectionStatusChanged(ENetworkChatConnectionStatus status) {
  // Only a lost connection in a started online match whose end hasn't begun leads to another
  // attempt.
  if (status != ENetworkChatConnectionStatus::Disconnected || match->IsOffline() || !match->IsGameStarted() || match->End().HasBegun())
    return;
  MakeChatUninteractable();
  JoinChat();
}

Task<> MatchChat::JoinChatChannel() {
  struct End {
    MatchChat& chat;
    // Clears the flag on each way out of the coroutine. Otherwise one early return would block
    // later calls of `JoinChat`.
    ~End() { chat.isJoiningChat = false; }
  } end{*this};
  for (;;) {
    auto room = match->CurrentRoom();
    if (!room || IsDestroyed()) co_return;
    Task<bool> joining = match->ludoChatManager->JoinChannel(room->Name(), match->IsOffline());
    const bool isJoined = co_await joining;
    if (IsDestroyed()) co_return;
    // Stop trying once the channel of the present room is joined. The device may have entered another room meanwhile.
    if (isJoined && (!match->CurrentRoom() || match->CurrentRoom()->Name() == room->Name())) break;
    Task<> waiting = Delay(1);
    co_await waiting;
    if (IsDestroyed() || match->IsGameFinished()) co_return;
  }
  // The match can have changed during the await, so even a joined channel may have to be left at
  // once.
  if (!match->CurrentRoom())
    MakeChatUninteractable();
  else if (match->IsGameFinished())
    LeaveChat();
  else
    MakeChatInteractable();
}

void MatchChat::LeaveChat() { LeaveChatChannel().RunWithoutAwait(); }

Task<> MatchChat::LeaveChatChannel() {
  MakeChatUninteractable();
  // After a match, its room can be gone already, so `IsGameFinished` alone doesn't tell that the match is over.
  if (match->End().HasBegun() || match->IsGameFinished()) match->ludoChatManager->StopChat();
  Task<bool> leaving = match->ludoChatManager->LeaveChannel();
  co_await leaving;
}

void MatchChat::MakeChatInteractable() {
  if (!match->IsGameStarted()) return;
  const ConfigData& config = *DataManager::Instance()->configData;
  match->ludoChatManager->Initialize(*match, config.chatLetterMaxCount, config.chatNotificationsMaxCount);
  match->ludoChatManager->MakeChatBottomBarInteractable();
}

void MatchChat::MakeChatUninteractable() { match->ludoChatManager->MakeChatBottomBarUninteractable(); }
void MatchChat::HideChatMessageBubbles() { match->ludoChatManager->HideMessageBubbles(); }
bool MatchChat::CheckChatWritingView() const { return match->ludoChatManager && match->ludoChatManager->IsChatWritingView(); }

}  // namespace ludo
