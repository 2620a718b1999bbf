// The wait before a match, and the bubbles and hints in it.

#include "data/enums/chat.h"
#include "data/enums/match.h"
#include "match_end_stage.h"

namespace ludo {
namespace {

class MatchTalkTest : public AppTest {
 protected:
  // Returns the dialog itself, so that a test can play the part of the game and tell it the
  // seconds and the arrival of the players. Calling this while a wait is shown begins a new one.
  EstimatedTimeDialog& ShowWait(const std::string& mode, bool isReconnection = false, bool isTraining = false) {
    DialogManager::Instance()->Show<EstimatedTimeDialog>(EstimatedTimeDialog::ConstructParameters(
        isReconnection ? "Reconnecting" : "Joining", DataManager::Instance()->GetGameModeData(mode), isReconnection, isTraining));
    return *DialogManager::Instance()->Get<EstimatedTimeDialog>();
  }
  // Parts of the wait slide sideways and may be active while out of view, so being shown is not
  // enough: the part must also lie within 5 units of the middle.
  bool IsOnScreen(const std::string& widget) { return IsShown(widget) && std::abs(Find(widget)->Position().x) < 5; }
  // The bubble stays for 2 seconds, and one flag turns it both ways. The popup is returned even if
  // it closed at once, so a test can ask for that.
  PlayerMessageBubblePopup& Say(std::string message, ChatMessageType type, int limit = 10, bool isFlipped = false) {
    PopupManager::Instance()->Show<PlayerMessageBubblePopup>(
        PlayerMessageBubblePopup::ConstructParameters({}, true, std::move(message), type, isFlipped, isFlipped, 2, limit, 0));
    return *PopupManager::Instance()->Get<PlayerMessageBubblePopup>(0);
  }

  MatchEndStage stage{*this};
};

TEST_F(MatchTalkTest, TheWaitShowsAHintThenTheSecondsAndClosesWhenEveryoneIsThere) {
  EstimatedTimeDialog& dialog = ShowWait("mode_quick");
  Wait(1);
  EXPECT_TRUE(IsShown("Loading")) << "something moves from the start";
  dialog.SetCountdownView(20);
  Wait(1.5);
  EXPECT_EQ(TextOf("WinTokens"), "1 token to win");
  EXPECT_TRUE(IsOnScreen("CaptureToJump"));
  EXPECT_FALSE(IsShown("CaptureToHome"));
  EXPECT_FALSE(IsOnScreen("CountDown"));
  dialog.SetCountdownView(18);
  Wait(3.5);
  EXPECT_FALSE(IsOnScreen("CaptureToJump"));
  EXPECT_TRUE(IsOnScreen("CountDown"));
  // 3.5 seconds have passed since 18 was set and it still reads 18: the dialog shows what it is
  // told and does not count by itself.
  EXPECT_EQ(TextOf("Seconds"), "18");
  dialog.PlayersFound();
  Wait(1);
  EXPECT_TRUE(IsShown("PlayersFound/Done"));
  // The dialog closes by itself between 1 and 1.3 seconds after the players are found, which
  // leaves time to read the word.
  EXPECT_TRUE(dialog.IsOpen());
  Wait(0.3);
  EXPECT_FALSE(dialog.IsOpen());
  EXPECT_EQ(errors, std::vector<std::string>{});
}

// The last player may come at any moment of the wait.
TEST_F(MatchTalkTest, NothingLiesUnderTheWordThatThePlayersAreThere) {
  // The moments are spread over 3.7 seconds, so that the call interrupts the hint and the
  // countdown in different phases of their movement.
  for (const char* mode : {"mode_quick", "mode_classic"})
    for (double seconds : {0.05, 0.3, 0.5, 0.7, 2.9, 3.2, 3.7}) {
      SCOPED_TRACE(std::string(mode) + " after " + std::to_string(seconds) + " s");
      EstimatedTimeDialog& dialog = ShowWait(mode);
      dialog.SetCountdownView(12);
      Wait(seconds);
      dialog.PlayersFound();
      Wait(0.3);
      // After 0.3 seconds to clear the view, the parts are checked every 0.1 seconds until the
      // dialog closes. A part is out of the way if it is hidden or at least 800 units from its
      // middle position.
      while (dialog.IsOpen()) {
        for (const char* part : {"Header", "Hint/Capture", "Hint/Then", "Hint/Home", "Arrows", "Words", "CountDown", "Searching"})
          ASSERT_FALSE(IsShown(part) && std::abs(Find(part)->LocalPosition().x) < 800) << part;
        EXPECT_LT(dialog.dusk->strength, 0.5F) << "the first turn runs";
        Wait(0.1);
      }
    }
}

TEST_F(MatchTalkTest, ANewWaitKnowsNothingOfTheOneBefore) {
  ShowWait("mode_quick", true).SetCountdownView(9);
  EXPECT_EQ(TextOf("Searching/Info"), "Reconnecting");
  EXPECT_FALSE(IsShown("Mode"));
  Wait(0.5);
  ShowWait("mode_classic").PlayersFound();
  Wait(1);
  // Comes one second after PlayersFound, when the closing of the wait before is still pending. It
  // must be cancelled, or it would close this new wait.
  EstimatedTimeDialog& dialog = ShowWait("mode_zumvek", false, true);
  EXPECT_EQ(TextOf("Searching/Info"), "Finding players...");
  dialog.SetCountdownView(9);
  Wait(8);
  EXPECT_TRUE(dialog.IsOpen()) << "the end of the wait before does not close this one";
  EXPECT_TRUE(IsOnScreen("CaptureToHome")) << "in a training match the hint stays";
  EXPECT_FALSE(IsOnScreen("CountDown"));
}

// The limit is 10. Ten digits fit, and of eleven characters the first ten stay, with dots added
// beyond the limit. The emoji takes more than one unit of the limit, so after nine digits it no
// longer fits and is dropped whole.
TEST_F(MatchTalkTest, ABubbleCutsLongTextsAndCountsItsTimeAnew) {
  EXPECT_EQ(Say("0123456789", ChatMessageType::Custom).messageText->Text(), "0123456789");
  EXPECT_EQ(Say("0123456789a", ChatMessageType::Custom).messageText->Text(), "0123456789...");
  EXPECT_EQ(Say("012345678\U0001F600", ChatMessageType::Custom).messageText->Text(), "012345678...") << "never half a character";
  EXPECT_EQ(Say("text_good_luck", ChatMessageType::QuickText).messageText->Text(), "Good luck!");
  Wait(1.5);
  // Comes 1.5 seconds into the 2 of the bubble before. It is still open 1.5 seconds later and gone
  // after 2.1, so the time started again with the new text.
  PlayerMessageBubblePopup& bubble = Say("again", ChatMessageType::Custom);
  Wait(1.5);
  EXPECT_TRUE(bubble.IsOpen());
  Wait(0.6);
  EXPECT_FALSE(bubble.IsOpen());
}

TEST_F(MatchTalkTest, AMessageThatNobodyKnowsLeavesNoBubble) {
  for (auto type : {ChatMessageType::QuickText, ChatMessageType::Emoji}) EXPECT_FALSE(Say("made_up", type).IsOpen());
  EXPECT_EQ(errors.size(), 1U) << "only the first is reported";
}

TEST_F(MatchTalkTest, ABubbleTurnsIntoItsCornerOnceAndStaysReadable) {
  // The second round shows the same flipped bubble again. A turn added to the one before would
  // undo it.
  for (int i = 0; i < 2; i++) {
    PlayerMessageBubblePopup& bubble = Say("Hello there", ChatMessageType::Custom, 40, true);
    EXPECT_TRUE(bubble.textUpArrow->IsActive());
    EXPECT_FALSE(bubble.textDownArrow->IsActive());
    const SceneObject& text = bubble.messageText->Object();
    // The bubble is mirrored into its corner, but the axes of its text must still point right and
    // up, or the letters would be reversed or upside down.
    EXPECT_GT(text.World().ApplyVector({1, 0}).x, 0);
    EXPECT_GT(text.World().ApplyVector({0, 1}).y, 0);
    EXPECT_LT(text.Position().x, bubble.popupContainer->Position().x);
    EXPECT_LT(text.Position().y, bubble.popupContainer->Position().y);
  }
}

TEST_F(MatchTalkTest, HintsShowOnlyWhatTheyAreAbout) {
  const auto hints = DataManager::Instance()->GetGameModeData("mode_quick")->Hints;
  int closed = 0;
  // Shown twice, so rows kept from the first time would double the number, and a callback kept
  // from it would make `closed` jump by two.
  for (int i = 0; i < 2; i++) {
    PopupManager::Instance()->Show<InGameHintPopUp>(InGameHintPopUp::ConstructParameters({900, 1700}, false, hints), [&] { closed++; });
    Wait(1.1);
    const auto rows = Find("InGameHintPopUp")->GetAllInChildren<GoalItem>();
    ASSERT_EQ(rows.size(), hints.size());
    // A divider stands between two rows, so the last row has none.
    for (const GoalItem* row : rows) EXPECT_EQ(row->divider->IsActive(), row != rows.back());
    TapAt({200, 200});
    EXPECT_EQ(closed, i + 1);
  }
  for (auto type : {EHintType::Capture, EHintType::SafeSpot}) {
    PopupManager::Instance()->Show<BoardBubbleHintPopUp>(BoardBubbleHintPopUp::ConstructParameters({1, 1}, type));
    Wait(0.5);
    EXPECT_EQ(IsShown("BoardBubbleHintPopUp/Capture"), type == EHintType::Capture);
    EXPECT_EQ(IsShown("BoardBubbleHintPopUp/SafeSpot"), type == EHintType::SafeSpot);
  }
}

}  // namespace
}  // namespace ludo
