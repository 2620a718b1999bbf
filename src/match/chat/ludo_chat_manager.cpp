/*
 * Connects a match to its chat channel and to the bar, the dialog and the emoji picker. A sent
 * message is shown only once it comes back through `OnMessagesReceived`, which passes it to the
 * author's seat, to the bots and to the dialog or the unread list. The user's own messages stay in
 * `unheard` until then and are sent again after a join. `Initialize` must come first, because
 * messages that arrive without known players are ignored. The buttons change their action with
 * each opening and closing.
 */
#include "match/chat/ludo_chat_manager.h"

#include <algorithm>
#include <ctime>

#include "core/managers/gameplay_events_manager.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/match.h"
#include "data/records/config_data.h"
#include "data/records/features.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "match/chat/bot_reaction_controller.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/chat/chat_bottom_bar.h"
#include "match_ui/chat/chat_dialog.h"
#include "match_ui/chat/emoji_popup.h"
#include "match_ui/chat/player_profile_dialog.h"
#include "match_ui/chat/ready_made_messages.h"
#include "net/chat/network_chat_service.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/unicode.h"
#include "platform/loop/time.h"
#include "services/analytics/analytic_events.h"

namespace ludo {
namespace {

NetworkChatRunner& ChatRunner() { return NetworkChatService::Instance()->NetworkChatRunner(); }

std::string TimeText(std::time_t seconds) {
  std::tm date{};
  char text[32];
  // The time is in UTC. `strftime` returns the number of characters written, which becomes the
  // length of the string; the 19 characters of this format fit the buffer.
  return {text, std::strftime(text, sizeof text, "%m/%d/%Y %H:%M:%S", gmtime_r(&seconds, &date))};
}

// Cuts a text to what a player can type in the bar, because another device may have sent more.
std::string AsTyped(std::string_view text, int limit) {
  // A limit of 0 or less leaves the length alone.
  std::string line(limit > 0 ? CutToUtf16(text, static_cast<size_t>(limit)) : text);
  std::ranges::replace_if(
      line, [](unsigned char byte) { return byte < ' '; }, ' ');
  return line;
}

// The cast to a reference throws if the current controller is of another kind, so this may be
// called only in a match with chat.
LudoGameController& ChattingMatch() { return dynamic_cast<LudoGameController&>(*GameController::Instance()); }

void ReportFirstChatReaction() {
  const DataManager& data = *DataManager::Instance();
  const auto& milestones = data.configData->MMPEventsData;
  if (PreferenceManager::GetUsedChatReaction() || !milestones) return;
  // A total of 5 looks for 4 in the list. In a match that isn't listed, the flag stays unset, so a
  // later match can still report the milestone.
  if (!std::ranges::count(milestones->NonTutoralMatchesForChatReactionUsageMMP, data.Profile().totalMatchesCount - 1)) return;
  AnalyticEvents::SendMilestone(AnalyticEvents::UsedChatReaction);
  PreferenceManager::SetUsedChatReaction();
}

bool IsChatDialogOpen() { return DialogManager::Instance()->Get<ChatDialog>() != nullptr; }
void CloseChatDialog() { DialogManager::Instance()->Hide<ChatDialog>(); }

void CloseEmojiPopup() {
  EmojiPopUp* popup = PopupManager::Instance()->Get<EmojiPopUp>(0);
  if (popup && popup->IsOpen()) popup->Hide();
}

}  // namespace

void LudoChatManager::Initialize(IPlayersProvider& players, int characterLimit, int notificationsCountLimit) {
  playersProvider = &players;
  maxTextLength = characterLimit;
  chatBottomBar->Init(characterLimit, notificationsCountLimit, {this, &LudoChatManager::OnBackFromInput},
                      {this, &LudoChatManager::OnInputFocusChanged}, {this, &LudoChatManager::OnSendChatMessage});
  // After a reconnection, the emoji picker or the chat dialog may still be open. The buttons are back in their normal state and couldn't
  // close them.
  CloseEmojiPopup();
  CloseChatDialog();
  // These two close nothing. They are the callbacks for a finished closing, and give the buttons
  // back the action that opens.
  HideEmojiPopup();
  HideChatDialog();
}

void LudoChatManager::StartChat() { chatBottomBar->ChangeVisibility(true); }

void LudoChatManager::StopChat() {
  chatBottomBar->ChangeVisibility(false);
  CloseEmojiPopup();
  CloseChatDialog();
  DialogManager::Instance()->Hide<PlayerProfileDialog>();
}

void LudoChatManager::MakeChatBottomBarInteractable() { chatBottomBar->MakeInteractable(); }
void LudoChatManager::MakeChatBottomBarUninteractable() { chatBottomBar->MakeUninteractable(); }
bool LudoChatManager::IsChatWritingView() const { return chatBottomBar->IsFocused(); }

void LudoChatManager::HideMessageBubbles() {
  if (!playersProvider) return;
  for (LudoPlayer* seat : LudoPlayer::AllOf(*playersProvider))
    if (seat->IsInitialized) seat->HideMessageBubble();
}

// --- the channel ---

Task<bool> LudoChatManager::JoinChannel(std::string chatChannelName, bool isOffline) {
  connectionState = EConnectionState::Joining;
  if (!isOffline && !ChatRunner().ConnectedToMaster()) {
    // Use the region of the room, because only its service knows which players belong to the room.
    ChatRunner().SetRegion(NetworkGameService::Instance()->NetworkGameRunner().MasterRegion());
    Task<bool> connecting = ChatRunner().ConnectToMaster();
    co_await connecting;
    // This object may be destroyed during any wait, so that is asked again after each one.
    if (IsDestroyed()) co_return false;
  }
  chatChannel = chatChannelName;
  Task<bool> subscribing = ChatRunner().SubscribeToChannel({.ChannelName = chatChannelName, .IsOffline = isOffline});
  const bool isSubscribed = co_await subscribing;
  if (!isSubscribed || IsDestroyed()) {
    connectionState = EConnectionState::Disconnected;
    co_return false;
  }
  // `LeaveChannel` was called while the join was under way and only left this mark. Now that the
  // channel is subscribed, the second call really leaves it. If that fails, the chat goes on as
  // joined.
  if (connectionState == EConnectionState::Disconnecting) {
    Task<bool> leaving = LeaveChannel();
    const bool hasLeft = co_await leaving;
    if (hasLeft || IsDestroyed()) co_return false;
  }
  connectionState = EConnectionState::Joined;
  // The listener must be set before the messages are sent again, so that their return is noticed.
  ChatRunner().ChatManager()->SetMessageListener(*this);
  // The loop walks over a copy, because `unheard` shrinks when messages come back. Sending one
  // twice does no harm: it keeps its time, by which `HasHeard` knows it.
  for (const NetworkChatMessage& message : std::vector(unheard)) Send(message);
  co_return true;
}

Task<bool> LudoChatManager::LeaveChannel() {
  // A join that is still under way can't be undone here. The new state tells `JoinChannel` to do
  // it, and the caller gets true at once.
  if (std::exchange(connectionState, EConnectionState::Disconnecting) == EConnectionState::Joining) co_return true;
  StopListening();
  Task<bool> unsubscribing = ChatRunner().UnsubscribeFromChannel(chatChannel);
  const bool hasLeft = co_await unsubscribing;
  // Leave the state alone if a new join has begun meanwhile.
  if (hasLeft && connectionState == EConnectionState::Disconnecting) connectionState = EConnectionState::Disconnected;
  co_return hasLeft;
}

void LudoChatManager::StopListening() {
  const NetworkChatService* service = NetworkChatService::InstanceIfAny();
  if (!service || !service->IsInitialized()) return;
  ANetworkChatManager& manager = *service->NetworkChatRunner().ChatManager();
  // Another object may have become the listener since, and it must stay.
  if (manager.messageListener.Get() == this) manager.SetMessageListener(nullptr);
}

// --- sending ---

void LudoChatManager::Send(const NetworkChatMessage& message) { ChatRunner().ChatManager()->SendPublicMessage(chatChannel, message); }

std::string LudoChatManager::NextTimeText() {
  // Each message gets a later second than the one before, even if several are sent at once: three
  // in second 100 get 100, 101 and 102. The time serves to tell messages apart, so two with the
  // same time could be confused.
  lastTime = std::max(Time::UtcMicros() / 1'000'000, lastTime + 1);
  return TimeText(lastTime);
}

void LudoChatManager::OnSendChatMessage(const std::string& message) { SendChatMessage(message, ChatMessageType::Custom); }

void LudoChatManager::SendChatMessage(const std::string& messageText, ChatMessageType messageType) {
  const UserProfile& user = DataManager::Instance()->Profile();
  // The message is kept before it is sent, so that it isn't lost if the connection fails. When too
  // many wait, the oldest is given up.
  unheard.emplace_back(user.UserPublicId(), user.playerName, messageType, messageText, NextTimeText());
  if (unheard.size() > MostUnheard) unheard.erase(unheard.begin());
  Send(unheard.back());
  // What players type is private, so it isn't reported.
  ChattingMatch().Analytics().SendBotReactionEvent(user.UserPublicId(), EPlayerType::Human, std::nullopt, "unknown", EnumName(messageType),
                                                   messageType == ChatMessageType::Custom ? "custom" : messageText);
  ReportFirstChatReaction();
}

void LudoChatManager::SendChatMessage(std::string userId, std::string userName, EBotPersonalityType botPersonality,
                                      std::string messageGroup, std::string messageText, ChatMessageType messageType) {
  // Messages of bots aren't kept in `unheard`, so they aren't sent again after a new join.
  Send({userId, std::move(userName), messageType, messageText, NextTimeText()});
  ChattingMatch().Analytics().SendBotReactionEvent(userId, EPlayerType::AI, botPersonality, messageGroup, EnumName(messageType),
                                                   messageText);
}

// --- receiving ---

bool LudoChatManager::HasHeard(const NetworkChatMessage& message) {
  // Without a time, a repeated message can't be told from a new one with the same text, so it
  // counts as new.
  if (message.Time.empty()) return false;
  std::string mark = message.AuthorId + "\n" + message.Time + "\n" + message.Text;
  if (std::ranges::count(heard, mark)) return true;
  heard.push_back(std::move(mark));
  if (heard.size() > MostHeard) heard.pop_front();
  return false;
}

void LudoChatManager::OnMessagesReceived(const std::string&, const std::vector<NetworkChatMessage>& messages) {
  if (!playersProvider) return;
  const std::vector<LudoPlayer*> seats = LudoPlayer::AllOf(*playersProvider);
  std::vector<NetworkChatMessage> kept;
  int ownCount = 0;
  for (NetworkChatMessage message : messages) {
    const auto author =
        std::ranges::find_if(seats, [&](LudoPlayer* seat) { return seat->IsInitialized && seat->UserId == message.AuthorId; });
    // The order matters: `HasHeard` comes last, so a message from a muted or unknown author isn't
    // recorded as heard.
    if (author == seats.end() || (*author)->GetIsMuted() || HasHeard(message)) continue;
    // The text is cut only after `HasHeard`, whose mark therefore holds the text as it arrived.
    if (!IsReadyMade(message)) message.Text = AsTyped(message.Text, maxTextLength);
    if (message.AuthorId == DataManager::Instance()->Profile().UserPublicId()) {
      ownCount++;
      // The text isn't compared, because it may just have been cut and differ from the one that
      // was sent.
      const auto isIt = [&](const auto& one) { return one.Time == message.Time && one.Type == message.Type; };
      if (const auto sent = std::ranges::find_if(unheard, isIt); sent != unheard.end()) unheard.erase(sent);
    }
    ShowOnBoard(**author, message);
    kept.push_back(std::move(message));
  }
  if (kept.empty()) return;
  // An open dialog takes the messages directly, so they never count as unread.
  if (ChatDialog* dialog = DialogManager::Instance()->Get<ChatDialog>()) return dialog->AddMessages(ownCount > 0, kept);
  unreadMessages.insert(unreadMessages.end(), kept.begin(), kept.end());
  if (unreadMessages.size() > ChatDialog::MaxMessages)
    unreadMessages.erase(unreadMessages.begin(), unreadMessages.end() - ChatDialog::MaxMessages);
  // The user's own messages are no news: 3 messages with 1 of the user's raise the count by 2.
  unreadMessagesCount += static_cast<int>(kept.size()) - ownCount;
  chatBottomBar->UpdateNotificationsState(unreadMessagesCount);
}

void LudoChatManager::ShowOnBoard(LudoPlayer& author, const NetworkChatMessage& message) {
  author.ShowChatMessage(message.Text, message.Type);
  // The target 0 addresses everybody, which is how `BotReactionProducer::Answer` reads it.
  GameplayEventsManager::Instance()->TriggerEvent(MessageReceivedGameplayEvent(
      author.ActorNumber, 0, author.IsBot, message.Type, message.Text, message.Time, static_cast<float>(Time::Now())));
  // A bot's message is already in the memory, because its producer added it when sending.
  if (author.IsBot) return;
  BotReactionController::Instance()->AddMessage(
      std::make_shared<PlayerChatMessageMetadata>(author.ActorNumber, message.Text, message.Type));
}

// --- what the bar leads to ---

void LudoChatManager::UpdateChatDialogPlayerPanels() {
  if (ChatDialog* dialog = DialogManager::Instance()->Get<ChatDialog>()) dialog->UpdatePlayerPanels();
}

void LudoChatManager::ShowChatDialog() {
  const std::vector<LudoPlayer*> seats = LudoPlayer::AllOf(*playersProvider);
  DialogManager::Instance()->Show<ChatDialog>(
      ChatDialog::ConstructParameters({seats.begin(), seats.end()}, std::exchange(unreadMessages, {}), nullptr, nullptr),
      {this, &LudoChatManager::HideChatDialog});
  chatBottomBar->InitChatButton(false, CloseChatDialog);
  unreadMessagesCount = 0;
  chatBottomBar->UpdateNotificationsState(0);
}

void LudoChatManager::HideChatDialog() {
  // While the player types, the bar must keep its input state instead of getting the button back.
  if (chatBottomBar->IsFocused())
    chatBottomBar->InitChatInput();
  else
    chatBottomBar->InitChatButton(true, {this, &LudoChatManager::ShowChatDialog});
}

void LudoChatManager::OnInputFocusChanged(bool isFocused) {
  // Remembers that typing closed the dialog, so that `OnBackFromInput` can open it again. Losing
  // the focus clears the mark, so the dialog returns only if `OnBackFromInput` is called before
  // that.
  wasChatDialogOpen = isFocused && IsChatDialogOpen();
  if (wasChatDialogOpen) CloseChatDialog();
}

void LudoChatManager::OnBackFromInput() {
  // Typing also ends when the scene ends. Don't open the dialog then.
  if (std::exchange(wasChatDialogOpen, false) && chatBottomBar && chatBottomBar->Object().IsActive()) ShowChatDialog();
}

void LudoChatManager::ShowEmojiPopup() {
  const ConfigData& config = *DataManager::Instance()->configData;
  // The list is a copy, because the next line removes texts that the configuration must keep. Bots
  // can still use the texts that aren't offered here.
  DataList<ChatQuickTextData> quickTexts = config.chatQuickTexts;
  std::erase_if(quickTexts, [](const auto& text) { return !text->showInChat; });
  const auto& emojis = config.emojiCollectionFeature->userCollectionItemDatas;
  PopupManager::Instance()->Show<EmojiPopUp>(
      EmojiPopUp::ConstructParameters(chatBottomBar->GetEmojiButtonPosition(), false, chatBottomBar->GetEmojiButtonTransform(),
                                      std::move(quickTexts), emojis ? *emojis : DataList<UserCollectionItemData>(),
                                      {this, [this](const std::string& text, ChatMessageType type) { SendChatMessage(text, type); }}),
      {this, &LudoChatManager::HideEmojiPopup});
  chatBottomBar->InitEmojiButton(false, CloseEmojiPopup);
}

void LudoChatManager::HideEmojiPopup() { chatBottomBar->InitEmojiButton(true, {this, &LudoChatManager::ShowEmojiPopup}); }

}  // namespace ludo
