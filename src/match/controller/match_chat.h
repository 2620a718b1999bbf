#pragma once

#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;
enum class ENetworkChatConnectionStatus : int32_t;

// Decides when a match has its chat: joins the channel of the match's room, goes back to it after a loss, and leaves it. `LudoChatManager`
// handles the messages. The match's controller owns it.
class MatchChat : public Component {
 public:
  Ref<LudoGameController> match;

  void InitializeChat();
  void SubscribeToChatEvents();
  void UnsubscribeFromChatEvents();
  // Shows the chat bar in matches that have a chat, and hides it in others.
  void StartChat();
  void JoinChat();
  void LeaveChat();
  void MakeChatInteractable();
  void MakeChatUninteractable();
  void HideChatMessageBubbles();
  // Whether the user is typing, so that the board must not take taps.
  bool CheckChatWritingView() const;

  void OnDestroy() override { UnsubscribeFromChatEvents(); }

 private:
  // When the chat's connection is lost, the match goes on without chat, and the device tries to join the channel again.
  void ChatConnectionStatusChanged(ENetworkChatConnectionStatus status);
  Task<> JoinChatChannel();
  Task<> LeaveChatChannel();

  bool isJoiningChat = false;
};

}  // namespace ludo
