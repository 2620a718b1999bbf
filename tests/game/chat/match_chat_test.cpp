/*
 * Drives the chat of a running match through its widgets and reads the result from bubbles,
 * history, analytics and logged errors. MatchChatTest plays alone: Play must come first, Write
 * sends by way of the input field, and Hear hands a message directly to the chat manager, as if it
 * had been received. ChatOfTwoTest adds a second device and sends over the test backend, whose
 * connections can be cut. What Ben does runs inside ben.Do, where Match and the other lookups find
 * his objects instead of Anna's.
 */
#include "data/enums/chat.h"
#include "data/enums/game_types.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/seats/ludo_player.h"
#include "match_ui/chat/chat_dialog.h"
#include "match_ui/chat/emoji_popup.h"
#include "match_ui/chat/player_message_bubble_popup.h"
#include "match_ui/hud/game_view_controller.h"
#include "net/chat/network_chat_service.h"
#include "platform/device/input.h"
#include "platform/device/screen_keyboard.h"
#include "platform/object/scenes.h"
#include "platform/outside/analytics.h"
#include "platform/ui/input_field.h"
#include "support/game_stage.h"
#include "support/match_setup.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

class MatchChatTest : public GameStage {
 protected:
  using Lines = std::vector<std::string>;
  // Any logged error fails a test here. One that expects an error has to take it out of the list
  // before it ends.
  ~MatchChatTest() override { EXPECT_EQ(errors, Lines{}); }

  static LudoGameController& Match() { return *Scenes::Find<LudoGameController>(); }
  static LudoChatManager& Chat() { return *Scenes::Find<LudoChatManager>(); }
  static LudoPlayer& Seat(size_t index) { return *Match().LudoPlayers().at(index); }
  static void AwaitChat(GameStage& game) {
    // Both conditions are needed, since a dialog can still cover the match when the button already
    // works. The stage is a parameter so that either device can be awaited.
    game.WaitUntil([&] { return game.Get<Button>("Emojis").IsInteractable() && !DialogManager::Instance()->IsAnyDialogOpen(); });
  }
  static void Write(GameStage& game, const std::string& text) {
    game.Tap("TapToChat");
    game.Type(text);
    game.Tap("Send");
    // The message appears only when it comes back from the chat, which takes a moment.
    game.Wait(0.2);
  }
  // All texts of the dialog's history, names included.
  static Lines History(GameStage& game) {
    Lines lines;
    for (const Label* label : game.Find("ChatDialog/Messages")->GetAllInChildren<Label>())
      if (label->IsActive()) lines.push_back(label->Text());
    return lines;
  }

  void Play(bool botsTalk = false, const MatchSetup& match = {}) {
    StartInLobby({.level = 5});
    // Has to be set before the match starts. Silent bots keep the histories predictable, so the
    // tests can compare them line by line.
    Config().hasBotPersonality = botsTalk;
    StartMatch(match);
    AwaitChat(*this);
  }
  void Hear(size_t seat, const std::string& text) {
    // The message claims a false name. The tests expect the name of the seat with this user id, so
    // the claimed one must never be shown.
    Chat().OnMessagesReceived("", {{Seat(seat).UserId, "Impostor", ChatMessageType::Custom, text, ""}});
    Frames();
  }
  static Lines Reported(std::string_view event, std::string_view parameter) {
    Lines values;
    // One value for each event, in the order of sending. With an empty parameter only the number
    // of values is of use.
    for (const LocalAnalytics::Event& one : SentEvents(event)) values.push_back(one[parameter]);
    return values;
  }
};

TEST_F(MatchChatTest, WhatIsTypedOrPickedComesBackAsBubbleAndHistory) {
  Play();
  User().totalMatchesCount = 6;
  Tap("TapToChat");
  // Blanks alone are not a message: the tap on Send leaves the keyboard and the writing view open.
  Type("  ");
  EXPECT_FALSE(IsShown("Exit"));
  Tap("Send");
  EXPECT_TRUE(ScreenKeyboard::IsVisible()) << "there was nothing to send";
  EXPECT_TRUE(Chat().IsChatWritingView());
  // The counter includes the symbols and gives 7, while the bubble keeps only "hi e": the emoji,
  // the heart, the combining accent and the blank at the end are gone.
  Type("hi \U0001F600\u2764e\u0301 ");
  EXPECT_EQ(TextOf("ChatInput/Counter"), "7/60");
  Tap("Send");
  Wait(0.2);
  EXPECT_FALSE(Chat().IsChatWritingView());
  EXPECT_TRUE(IsShown("Exit"));
  EXPECT_EQ(TextOf("Bubbles/TextBubble"), "hi e");

  TapAndWait("Emojis");
  Tap("Good luck!");
  EXPECT_FALSE(IsShown("EmojiPopUp/Sheet"));
  TapAndWait("Emojis");
  EXPECT_EQ(Find("EmojiPopUp")->GetAllInChildren<EmojiItem>().size(), 30U);
  Tap("Unlocked/emoji_wave");
  Frames(2);
  EXPECT_TRUE(IsShown("Bubbles/EmojiBubble"));
  EXPECT_FALSE(IsShown("Unread")) << "one's own messages are no news";

  TapAndWait("History");
  // The emoji has no text, so it is missing here, but the analytics below list all three messages.
  // The name stands once above lines of the same author.
  EXPECT_EQ(History(*this), (Lines{"Anna", "hi e", "Good luck!"}));
  EXPECT_EQ(Reported("gp_action_player_message", "type_id"), (Lines{"custom", "text_good_luck", "emoji_wave"}));
  EXPECT_EQ(Reported("used_chat_reaction", "").size(), 1U);

  // Typing closes the dialog, and sending brings it back.
  Tap("ChatInput");
  Type("more");
  EXPECT_FALSE(IsShown("ChatDialog/Panel"));
  Tap("Send");
  Wait(0.4);
  EXPECT_EQ(History(*this).back(), "more");
  EXPECT_FALSE(ScreenKeyboard::IsVisible());
  Tap("History");
  EXPECT_FALSE(IsShown("ChatDialog/Panel"));
}

TEST_F(MatchChatTest, TheEnterKeySendsAndTheEscapeKeyDoesNot) {
  Play();
  Tap("TapToChat");
  Type("hello");
  // Escape comes first because it must keep the text: Enter then sends the same "hello", which is
  // in the history once. Both keys end the writing.
  for (Key key : {Key::Escape, Key::Enter}) {
    Tap("ChatInput");
    Input::FeedKey(key);
    Wait(0.4);
    EXPECT_FALSE(Chat().IsChatWritingView());
    EXPECT_EQ(IsShown("Bubbles/TextBubble"), key == Key::Enter);
  }
  TapAndWait("History");
  EXPECT_EQ(History(*this), (Lines{"Anna", "hello"}));
}

TEST_F(MatchChatTest, TheHistoryGroupsCountsFollowsAndMutes) {
  Play();
  const std::string a = Seat(1).PlayerName, b = Seat(2).PlayerName;
  Hear(1, "1");
  Hear(1, "2");
  Hear(2, "3");
  // The line break becomes a blank and the text is cut to 60 characters: "4 " and 58 times x.
  Hear(1, "4\n" + std::string(500, 'x'));
  EXPECT_EQ(TextOf("Unread"), "4");
  TapAndWait("History");
  EXPECT_FALSE(IsShown("Unread"));
  // A name appears wherever the speaker changes, so the first player's stands there twice.
  EXPECT_EQ(History(*this), (Lines{a, "1", "2", b, "3", a, "4 " + std::string(58, 'x')}));

  // Enough lines to make the list longer than its view. Position 0 is the bottom, where the list
  // follows new messages. At 1, the top, it stays put and offers a button that leads down.
  for (int i = 0; i < 15; i++) Hear(2, "on and on");
  ScrollView& scroll = Get<ScrollView>("ChatDialog/Messages");
  EXPECT_NEAR(scroll.VerticalPosition(), 0, 0.01);
  scroll.SetVerticalPosition(1);
  Hear(2, "down here");
  EXPECT_NEAR(scroll.VerticalPosition(), 1, 0.01);
  TapAndWait("NewMessages");
  EXPECT_FALSE(IsShown("NewMessages"));

  // The opponents are seats 1 to 3, so button 1 belongs to seat 2. Muting here and unmuting in the
  // player's profile below must act on the same state.
  Find("Opponents")->GetAllInChildren<Button>().at(1)->Click();
  Hear(2, "muted");
  EXPECT_EQ(History(*this).back(), "down here");
  Tap("History");
  Seat(2).OnAvatarClick();
  Wait(0.4);
  Tap("UNMUTE");
  EXPECT_FALSE(IsShown("PlayerProfileDialog/Panel"));
  Hear(2, "back");
  TapAndWait("History");
  EXPECT_EQ(History(*this).back(), "back");
  EXPECT_EQ(Find("Opponents")->GetAllInChildren<PlayerChatPanel>().size(), 3U);
}

TEST_F(MatchChatTest, TheBackKeyClosesThePickerBeforeTheHistory) {
  Play();
  TapAndWait("History");
  TapAndWait("Emojis");
  for (const char* open : {"EmojiPopUp/Container", "ChatDialog/Container"}) {
    // In the second round this also proves that the first key press left the history open.
    ASSERT_TRUE(IsShown(open));
    Press(Key::Escape);
    Frames(2);
    EXPECT_FALSE(IsShown(open));
  }
}

TEST_F(MatchChatTest, ARestartWhileTypingBringsNoDialogBack) {
  Play();
  TapAndWait("History");
  Tap("ChatInput");
  Type("back in a moment");
  engine.SetSuspended(true);
  Frames();
  // The clock counts microseconds, and 9 hours are 32,400,000,000 of them, too many for 32 bits,
  // hence the LL. It moves on while the game is suspended, so the time counts as absence and the
  // game loads anew. The dialog that typing had closed must not return with it.
  clock->Advance(9 * 3600 * 1'000'000LL);
  engine.SetSuspended(false);
  ASSERT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Loading"; }));
  EXPECT_FALSE(ScreenKeyboard::IsVisible());
}

TEST_F(MatchChatTest, MadeUpIdsPutNoWordsIntoABotsMouthAndAreReportedOnce) {
  Play();
  const auto say = [&](const std::string& author, const std::string& key) {
    // Going straight to the runner skips the checks of the input field, so any key can be sent in
    // anybody's name.
    NetworkChatService::Instance()->NetworkChatRunner().SendPublicMessage("offline_room",
                                                                          {author, "", ChatMessageType::QuickText, key, ""});
    Frames(2);
  };
  Task<bool> joining = Chat().JoinChannel("offline_room", true);
  Frames(3);
  say(Seat(1).UserId, "I am a cheat");
  say(Seat(1).UserId, "text_hello");
  say(User().UserPublicId(), "one");
  say(User().UserPublicId(), std::string(500, 'x'));
  TapAndWait("History");
  // An unknown key from a bot's seat is dropped. From a person it is shown as it stands, cut to 60
  // characters.
  EXPECT_EQ(History(*this), (Lines{Seat(1).PlayerName, "Hello!", "Anna", "one", std::string(60, 'x')}));
  // Two unknown keys were shown but only the first is reported. The exchange empties the list for
  // the check in the destructor.
  EXPECT_EQ(std::exchange(errors, {}), Lines{"Error - No Quick text was found with id: one"});
}

TEST_F(MatchChatTest, AFloodLeavesOnlyItsLatestMessages) {
  Play();
  Hear(2, "first");
  TapAndWait("History");
  std::vector<NetworkChatMessage> flood;
  // The loop sends one message more than the dialog holds. So "first" and "0" both drop out, the
  // former together with its speaker's name, and the list begins with "1" below the only name
  // left.
  for (size_t i = 0; i <= ChatDialog::MaxMessages; i++)
    flood.emplace_back(Seat(1).UserId, "", ChatMessageType::Custom, std::to_string(i), "");
  Chat().OnMessagesReceived("", flood);
  const Lines history = History(*this);
  ASSERT_EQ(history.size(), 1 + ChatDialog::MaxMessages);
  EXPECT_EQ(Lines(history.begin(), history.begin() + 2), (Lines{Seat(1).PlayerName, "1"}));
}

TEST_F(MatchChatTest, BubblesPointAtTheirSpeakersAndLieUnderDialogs) {
  Play();
  for (size_t seat = 0; seat < 4; seat++) Hear(seat, "here");
  Wait(0.6);
  for (int seat = 0; seat < 4; seat++) {
    PlayerMessageBubblePopup& bubble = *PopupManager::Instance()->Get<PlayerMessageBubblePopup>(seat);
    // A bubble has two tails, of which the one in use is active. It has to stand below or above
    // the middle of the avatar, hence only x is compared.
    const SceneObject& tail = bubble.textUpArrow->IsActive() ? *bubble.textUpArrow : *bubble.textDownArrow;
    EXPECT_NEAR(tail.Position().x, Seat(static_cast<size_t>(seat)).AvatarImageTransform()->Position().x, 0.1) << seat;
    EXPECT_EQ(bubble.Object().Parent()->Name(), "Bubbles");
  }
}

TEST_F(MatchChatTest, BotsGreetAndNobodyTalksInAMatchAgainstTheComputer) {
  Play(true);
  // The personalities are changed after the start of the match, so the bots must read the
  // greeting's chance from them later.
  for (const auto& personality : Config().botPersonalities) personality->botReactions[EBotReactionCategoryType::Greeting] = {1, 0, 0};
  ASSERT_TRUE(WaitFor("Unread", 60));
  EXPECT_EQ(Reported("gp_action_player_message", "player_type").at(0), "bot");

  Restart();
  // A restart can lead back into the running match, which has to be left before another one can
  // start.
  if (!IsInLobby()) Match().Connection().DisconnectAndExitGame(false, false);
  WaitUntil(IsInLobby);
  StartMatch({.gameType = EGameType::VersusAI});
  Wait(1);
  EXPECT_FALSE(IsShown("ChatBottomBar"));
}

TEST_F(MatchChatTest, ALeaveDuringAJoinUndoesIt) {
  Play();
  // No frame passes between the two calls, so the leave meets a join that is still under way. The
  // join then ends with false, not with a channel that nobody wants.
  Task<bool> joining = Chat().JoinChannel("other", true), leaving = Chat().LeaveChannel();
  Frames(3);
  EXPECT_TRUE(leaving.Result());
  EXPECT_FALSE(joining.Result());
  EXPECT_EQ(Chat().ConnectionState(), LudoChatManager::EConnectionState::Disconnected);
}

// Anna and Ben, each on a device of their own, in a match for two.
class ChatOfTwoTest : public MatchChatTest {
 protected:
  // Anna enters the match first and Ben follows. Her chat is awaited last, when both seats are
  // taken.
  void SetUp() override {
    const MatchSetup online{.playersCount = 2, .gameType = EGameType::Multiplayer};
    StartInLobby({.level = 5});
    anna = User().UserPublicId();
    ben.Do([](GameStage& his) { his.StartInLobby({.name = "Ben", .level = 5, .seed = 2}); });
    StartMatch(online);
    ben.Do([&](GameStage& his) {
      his.StartMatch(online);
      AwaitChat(his);
    });
    AwaitChat(*this);
  }
  // Checks the history on both devices.
  void ExpectHistory(const Lines& lines) {
    const auto look = [&](GameStage& one) {
      one.Wait(0.5);  // otherwise the second tap would count as a double tap on the button that was there before
      one.Tap("History");
      EXPECT_EQ(History(one), lines);
      one.Tap("History");
    };
    ben.Do(look);
    look(*this);
  }

  std::string anna;
  OtherDevice ben{*this};
};

TEST_F(ChatOfTwoTest, BothTalkUnderTheirOwnNamesUntilTheMatchIsOver) {
  // Ben sends a message under Anna's id. It must not appear in either history, which ExpectHistory
  // checks further down.
  ben.Do([&](GameStage& his) {
    NetworkChatService::Instance()->NetworkChatRunner().SendPublicMessage(Match().CurrentRoom()->Name(),
                                                                          {anna, "Anna", ChatMessageType::Custom, "I give up", ""});
    Write(his, "Hello Anna");
  });
  // An unclosed object, a null and a field of the wrong kind: none of them may add a line or log
  // an error.
  NetworkChatService::Instance()->NetworkChatRunner().OnGetMessages("", {"ben", "ben", "ben"}, {"{", "null", R"({"Type":"x"})"});
  Write(*this, "Hello Ben");
  ExpectHistory({"Ben", "Hello Anna", "Anna", "Hello Ben"});

  TapAndWait("History");
  // The room is left with the history open, so both the bar and the dialog have to go.
  Match().Connection().TryLeaveRoom();
  Wait(1);
  EXPECT_FALSE(IsShown("ChatBottomBar") || IsShown("ChatDialog/Panel")) << "the match is over";
  ben.Do([&](GameStage& his) {
    Match().Connection().DisconnectAndExitGame(false, false);
    his.WaitUntil(IsInLobby, 5);
    EXPECT_FALSE(NetworkChatService::Instance()->NetworkChatRunner().ConnectedToMaster());
  });
}

TEST_F(ChatOfTwoTest, WhatALostConnectionInterruptsIsSaidOnce) {
  Backend().rooms->LoseConnection(anna);
  Backend().chat->LoseConnection(anna);
  // Gives the game time to notice the loss. Otherwise AwaitChat could still find the old button
  // working and return at once.
  Frames(3);
  AwaitChat(*this);
  Wait(1);
  Write(*this, "Back again");

  // The chat has its own connection, which can break while that to the room works, even while the player is writing.
  Tap("TapToChat");
  Type("Are you there?");
  Backend().chat->LoseConnection(anna);
  // Nothing is awaited between the loss and this click, so the message goes out on a connection
  // that is already dead. It still has to arrive once the chat is back.
  Get<Button>("Send").Click();
  Wait(3);
  AwaitChat(*this);
  Write(*this, "Now?");

  // The connection can also break when the others have already got the message, but its author hasn't been told yet.
  Tap("TapToChat");
  Type("Only once");
  const double latency = std::exchange(Backend().rooms->latency, 0.2);
  Tap("Send");
  // With a latency of 0.2 seconds, 0.3 lies between one trip and two: the message is out, the echo
  // is not yet back. The author's side can't know that it arrived and must not make a second line
  // of it.
  Wait(0.3);
  Backend().chat->LoseConnection(anna);
  Backend().rooms->latency = latency;
  Wait(3);
  AwaitChat(*this);
  Write(*this, "And then?");
  ExpectHistory({"Anna", "Back again", "Are you there?", "Now?", "Only once", "And then?"});
}

TEST_F(ChatOfTwoTest, TheOpenHistorySaysWhoHasLeft) {
  TapAndWait("History");
  EXPECT_FALSE(IsShown("ChatDialog/Left"));
  // The history is already open, so the notice has to reach a dialog that is on display.
  ben.Do([](GameStage&) { Match().Connection().DisconnectAndExitGame(false, false); });
  EXPECT_TRUE(WaitFor("ChatDialog/Left", 3));
}

}  // namespace
}  // namespace ludo
