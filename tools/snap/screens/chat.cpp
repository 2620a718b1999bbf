/*
 * Plays a short conversation at the table of a running match and then shows it from five sides:
 * the bar itself, typing over a keyboard, the history, the picker and an opponent's profile. Each
 * screen begins with TalkAtTable, which starts a match and hands six messages straight to
 * LudoChatManager under the user ids of the seats. A single further step then opens what the
 * picture is about, and a short wait lets it settle. ChatSeat needs the match's controller, so it
 * may be used only once the match has been started.
 */
#include "data/enums/chat.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/device/screen.h"
#include "platform/device/screen_keyboard.h"
#include "platform/object/scenes.h"
#include "platform/ui/button.h"
#include "snap.h"

namespace ludo {
namespace {

// Seats count from 0. `at` throws for a seat that the table doesn't have, so a wrong index ends
// the screen at once.
LudoPlayer& ChatSeat(size_t index) { return *Scenes::Find<LudoGameController>()->LudoPlayers().at(index); }

void SayAtTable(GameStage& game, size_t seat, ChatMessageType type, const std::string& text) {
  Scenes::Find<LudoChatManager>()->OnMessagesReceived("", {{ChatSeat(seat).UserId, "", type, text, ""}});
  game.Frames();
}

void TalkAtTable(GameStage& game) {
  game.StartInLobby({.level = 5});
  game.StartMatch();
  // The messages have to wait for a chat that can be used, and the button's state tells when that
  // is.
  game.WaitUntil([&] { return game.Get<Button>("Emojis").IsInteractable(); });
  game.Wait(3);
  SayAtTable(game, 1, ChatMessageType::QuickText, "text_hello");
  SayAtTable(game, 1, ChatMessageType::QuickText, "text_good_luck");
  SayAtTable(game, 0, ChatMessageType::Custom, "Hello everybody! Who is ready to lose against a beginner?");
  SayAtTable(game, 2, ChatMessageType::Emoji, "emoji_laugh");
  SayAtTable(game, 3, ChatMessageType::Custom, "Not me");
  SayAtTable(game, 0, ChatMessageType::Emoji, "emoji_cool");
  game.Wait(0.6);
}

void TapInChat(GameStage& game, const std::string& widget) {
  game.Tap(widget);
  game.Wait(0.6);
}

const Snap chatBar("chat_bar", "a match in which all four have just spoken", TalkAtTable);
const Snap chatTyping("chat_typing", "the chat bar over a phone's keyboard", [](GameStage& game) {
  TalkAtTable(game);
  // The height is set before the tap, so it already holds when the field opens. On a screen 960
  // high the keyboard takes 288.
  ScreenKeyboard::SetHeight(Screen::Size().y * 0.3F);
  TapInChat(game, "TapToChat");
  game.Type("We will see about that");
});
const Snap chatDialog("chat_dialog", "the chat's history, with one opponent muted", [](GameStage& game) {
  TalkAtTable(game);
  // Muting comes after the talk, so the message "Not me" from seat 3 has been received by then.
  ChatSeat(3).Mute();
  TapInChat(game, "History");
});
const Snap emojiPicker("emoji_picker", "quick texts and emojis", [](GameStage& game) {
  TalkAtTable(game);
  TapInChat(game, "Emojis");
});
const Snap opponentProfile("player_profile", "an opponent, to be muted", [](GameStage& game) {
  TalkAtTable(game);
  ChatSeat(1).OnAvatarClick();
  game.Wait(0.6);
});

}  // namespace
}  // namespace ludo
