#pragma once

#include "engine/providers.h"
#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace ludo {

// The chat of a match: joins the channel of its room, sends what people and bots say, and shows it on the seats.
class LudoChatManager : public Component, public IChatProvider {
 public:
  void Initialize(IPlayersProvider& /*playersProvider*/, int /*characterLimit*/, int /*notificationsCountLimit*/) {}
  // Shows and hides the chat bar.
  void StartChat() {}
  void StopChat() {}
  void MakeChatBottomBarInteractable() {}
  void MakeChatBottomBarUninteractable() {}
  Task<bool> JoinChannel(std::string /*chatChannelName*/, bool /*isOffline*/) { return Task<bool>::FromResult(true); }
  Task<bool> LeaveChannel() { return Task<bool>::FromResult(true); }
  void HideMessageBubbles() {}
  // The seats have changed.
  void UpdateChatDialogPlayerPanels() {}
  // Whether the user is typing, so that the board must not take taps.
  bool IsChatWritingView() const { return false; }

  void SendChatMessage(std::string /*userId*/, std::string /*userName*/, EBotPersonalityType /*botPersonality*/,
                       std::string /*messageGroup*/, std::string /*messageText*/, ChatMessageType /*messageType*/) override {}
};

}  // namespace ludo
