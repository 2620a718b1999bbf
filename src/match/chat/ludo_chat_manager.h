#pragma once

#include <deque>

#include "engine/providers.h"
#include "match/providers.h"
#include "net/chat/network_chat_manager.h"
#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace ludo {

class ChatBottomBar;
enum class EBotPersonalityType;

// The chat of a match: joins the channel of its room, sends what the user and the bots say, and passes the messages that arrive to the
// seats' bubbles, the bots, and the chat dialog or the bar's badge. It also opens and closes the emoji picker and the chat dialog.
// `MatchChat` decides when the chat starts, joins, leaves and stops.
class LudoChatManager : public Component, public IMessageListener, public IChatProvider {
 public:
  enum class EConnectionState { Disconnected, Disconnecting, Joined, Joining };

  Ref<ChatBottomBar> chatBottomBar;

  // Call this once the game has started. Until then no message is shown.
  void Initialize(IPlayersProvider& playersProvider, int characterLimit, int notificationsCountLimit);
  // `StartChat` shows the chat bar. `StopChat` hides it and closes what it has opened.
  void StartChat();
  void StopChat();
  void MakeChatBottomBarInteractable();
  void MakeChatBottomBarUninteractable();
  // Both return whether they succeeded. Leaving during a join returns at once, and the join then leaves the channel again.
  Task<bool> JoinChannel(std::string chatChannelName, bool isOffline);
  Task<bool> LeaveChannel();
  EConnectionState ConnectionState() const { return connectionState; }
  void HideMessageBubbles();
  // Called when the seats have changed.
  void UpdateChatDialogPlayerPanels();
  // Whether the user is typing, so that the board must not take taps.
  bool IsChatWritingView() const;

  // Sends the user's message. Like all others, it is shown only when it comes back from the channel.
  void SendChatMessage(const std::string& messageText, ChatMessageType messageType);
  // Sends a bot's message.
  void SendChatMessage(std::string userId, std::string userName, EBotPersonalityType botPersonality, std::string messageGroup,
                       std::string messageText, ChatMessageType messageType) override;
  void OnMessagesReceived(const std::string& channelName, const std::vector<NetworkChatMessage>& messages) override;
  void OnIndividualMessageReceived(const std::string&, const std::string&, const NetworkChatMessage&) override {}

  void OnCreate() override { StopChat(); }
  void OnDestroy() override { StopListening(); }

 private:
  void StopListening();
  void Send(const NetworkChatMessage& message);
  // The time stamp for the next message. No two messages of this device have the same one.
  std::string NextTimeText();
  // Whether this device already has the message. Authors send a message again if it didn't come back to them, even if the others got it.
  bool HasHeard(const NetworkChatMessage& message);
  void ShowOnBoard(LudoPlayer& author, const NetworkChatMessage& message);

  void OnSendChatMessage(const std::string& message);
  void OnBackFromInput();
  void OnInputFocusChanged(bool isFocused);
  void ShowChatDialog();
  void HideChatDialog();
  void ShowEmojiPopup();
  void HideEmojiPopup();

  IPlayersProvider* playersProvider = nullptr;
  int maxTextLength = 0;
  std::string chatChannel;
  EConnectionState connectionState = EConnectionState::Disconnected;
  std::vector<NetworkChatMessage> unreadMessages;  // messages that the chat dialog hasn't got yet
  // The user's own messages that have not come back from the channel. They are sent again after the next join.
  static constexpr size_t MostUnheard = 10;
  std::vector<NetworkChatMessage> unheard;
  static constexpr size_t MostHeard = 64;
  std::deque<std::string> heard;   // marks of the latest messages, to recognise those that come twice
  int64_t lastTime = 0;            // of the last message that this device has sent, in seconds
  int unreadMessagesCount = 0;     // unread messages of other players
  bool wasChatDialogOpen = false;  // when the user began to type
};

}  // namespace ludo
