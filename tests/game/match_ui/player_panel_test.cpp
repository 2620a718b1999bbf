/*
 * Drives the player panels through turns, rolls, timers, rerolls and penalties, and reads the
 * result from what they show. Seat state comes from the stage, while events such as a penalty go
 * through the shared events manager, as they do in a match. Many checks count callbacks or collect
 * them in a string, because the main rule is that each roll, timer, offer or choice ends once and
 * in the right order.
 */
#include "core/managers/gameplay_events_manager.h"
#include "data/enums/match.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "engine/generator/dice_result.h"
#include "game/seats/seat_stage.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "platform/audio/audio_device.h"
#include "platform/device/input.h"
#include "platform/scene/camera.h"

namespace ludo {
namespace {

// The real panels around the real board, driven the way seats drive them. Slot 0 is the user's.
class PlayerPanelTest : public SeatStage {
 protected:
  explicit PlayerPanelTest(bool hasTwoDice = false) : SeatStage(hasTwoDice) { goesOn = false; }

  GameViewController& View() { return *GameViewController::Instance(); }
  // A slot without a panel throws here instead of giving a wrong panel.
  PlayerPanelBase& Panel(int slot = 0) { return *View().PlayerPanels().at(static_cast<size_t>(slot)); }
  PlayerDiceReroll& Offer() { return Panel().PlayerDiceReroll(); }
  UserProfile& User() { return DataManager::Instance()->Profile(); }
  // The position of an object's middle on the screen, as a share of the screen's size.
  Vec2 SeenAt(SceneObject& object) {
    Vec2 corners[4];
    // Corners 0 and 2 lie opposite each other, so half their sum is the middle.
    object.Rect().WorldCorners(corners);
    Vec2 point = Camera::WorldToScreen((corners[0] + corners[2]) / 2);
    // Holds for the stage's screen of 1080 x 1920 only. The middle of the screen is (0.5, 0.5).
    return {point.x / 1080, point.y / 1920};
  }
  // The values on the state line, "x" for a crossed out penalty, "name" when it shows the name.
  std::string StateLine(int slot = 0) {
    // Three values with a penalty read 666x, and an empty line reads name.
    PlayerStateIndicator& line = Panel(slot).PlayerStateIndicator();
    std::string text = line.playerInfoGrid->Object().IsActive() ? "name" : "";
    // Removed values can stay among the children until the frame ends, so dying ones are left out.
    for (DiceResultItem* item : line.diceResultsGrid->Object().GetAllInChildren<DiceResultItem>(false))
      if (!item->Object().IsDying()) text += std::to_string(item->DiceResult().Value);
    return text + (line.penaltyCrossSignGrid->Object().IsActive() ? "x" : "");
  }
  // Only announces a six of seat 0. The values on the state line come from AllRollsComplete.
  void Roll(bool isPenalty) { GameplayEventsManager::Instance()->TriggerEvent(DiceResultGameplayEvent({6}, 0, isPenalty)); }
};

class TwoDicePanelTest : public PlayerPanelTest {
 protected:
  TwoDicePanelTest() : PlayerPanelTest(true) {}
};

TEST_F(PlayerPanelTest, EverySeatHasItsCorner) {
  // Slots run clockwise from the lower left. Multiplying by the corner turns every offset into a
  // distance outwards: a face at (0.1, 0.1) for slot 0 is (-0.4, -0.4) from the middle and becomes
  // (0.4, 0.4).
  const Vec2 corners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  for (int slot = 0; slot < 4; slot++) {
    const Vec2 corner = corners[slot];
    Vec2 face = SeenAt(Panel(slot).Avatar().AvatarTransform()) - Vec2{0.5F, 0.5F};
    EXPECT_GT(face.x * corner.x, 0.3F) << slot;
    EXPECT_GT(face.y * corner.y, 0.28F) << slot << ": beside the board";
    Vec2 name = SeenAt(Panel(slot).PlayerStateIndicator().playerName->Object()) - Vec2{0.5F, 0.5F};
    EXPECT_GT(name.y * corner.y, face.y * corner.y) << slot << ": the name is farther from the board";
    // Leaves at least 4% of the screen's height between the middle of the name and the edge.
    EXPECT_LT(name.y * corner.y, 0.46F) << slot;
    // The die belongs to a turn, so its place is measured only after one has begun.
    BeginTurn(slot);
    Vec2 die = SeenAt(*Panel(slot).PlayerLastDiceContainerTransform()) - Vec2{0.5F, 0.5F};
    if (slot == 0)
      EXPECT_NEAR(die.x, 0, 0.001F) << "the user's die lies in the middle";
    else
      EXPECT_LT(die.x * corner.x, face.x * corner.x) << slot;
    EXPECT_NEAR(die.y, face.y, 0.01F) << slot;
  }
}

TEST_F(TwoDicePanelTest, ARollEndsOnceWhenAllDiceLie) {
  BeginTurn(0);
  int ended = 0;
  auto count = [&] { ended++; };
  Panel().AnimateDice({2, 5}, DiceType::Default, 1, count);
  Wait(0.4);
  EXPECT_EQ(ended, 0);
  ASSERT_TRUE(WaitUntil([&] { return ended > 0; }, 2));
  // Time for a second call to show up, in case each die reported its own end.
  Wait(2);
  EXPECT_EQ(ended, 1);
  auto& dice = Panel().PlayerDiceContainer();
  for (auto [id, face] : {std::pair{0, "static2"}, std::pair{1, "static5"}})
    EXPECT_EQ(dice.GetDiceById(id)->diceSpineImage->CurrentAnimation(), face);

  // The replaced roll would add 1 and the new one adds 10. Starting from 1, only the new one
  // ending gives 11.
  Panel().AnimateDice({1, 1}, DiceType::Default, 1, count);
  Wait(0.2);
  Panel().AnimateDice({3, 4}, DiceType::Default, 1, [&] { ended += 10; });
  Wait(2);
  EXPECT_EQ(ended, 11) << "a new roll takes the place of the one before";
  // The callback has already run when the call returns, so there is no wait before the check.
  Panel().AnimateDice({6, 6}, DiceType::Default, 0, count);
  EXPECT_EQ(ended, 12) << "without a time it ends at once";
}

TEST_F(PlayerPanelTest, TheTimerRunsOutOnceUnlessItIsStopped) {
  BeginTurn(0);
  std::string ended;
  Panel().ShowRerollIfNeeded();
  // Notes whether the offer is still open at the moment the time runs out, which could not be seen
  // afterwards.
  Panel().WaitForRollDice([&] { ended += Panel().RerollTimerActive() ? "offer open " : "roll "; }, true);
  Image& ring = *Panel().Avatar().turnTimerCircle;
  EXPECT_TRUE(ring.Object().IsActive());
  Wait(Panel().PlayerActionWaitTime() / 2);
  EXPECT_NEAR(ring.look.fillAmount, 0.5F, 0.02F);
  // Leaves 2 seconds on the turn timer, so the offer opened next is still fresh when the turn's
  // time runs out.
  Wait(Panel().PlayerActionWaitTime() / 2 - 2);
  Panel().EnableReroll();
  EXPECT_TRUE(Panel().RerollTimerActive());
  Wait(3);
  EXPECT_EQ(ended, "roll ") << "the reroll offer closes first";
  EXPECT_FALSE(ring.Object().IsActive());

  Panel().WaitForTokenMove([&] { ended += "move "; });
  Wait(1);
  Panel().StopWaitingUserAction();
  EXPECT_FALSE(ring.Object().IsActive());
  // Longer than a whole turn: a timer that was merely hidden would add "move" here.
  Wait(Panel().PlayerActionWaitTime() + 1);
  EXPECT_EQ(ended, "roll ");
}

TEST_F(PlayerPanelTest, OnlyTheUserIsWarnedThatTimeRunsOut) {
  const auto isWarning = [] {
    // The warning is recognised as a voice that loops, so the short sounds of the game don't
    // count.
    return std::ranges::any_of(dynamic_cast<NullAudioDevice&>(*AudioDevice::Current()).Voices(), &NullAudioDevice::Playing::loop);
  };
  // The trigger value is the share of the time that is left when the warning starts. With 10
  // seconds and 0.3 it would start after 7.
  const float calm = Panel().PlayerActionWaitTime() * (1 - Panel().timerSoundTriggerValue);
  // This seat starts a second before the user's. With the same times it would already be past its
  // own warning point at the first check, so the silence there covers it too.
  Panel(1).WaitForPlayerTurn();
  Wait(1);
  Panel().WaitForTokenMove(nullptr);
  Wait(calm - 0.2);
  EXPECT_FALSE(isWarning());
  Wait(0.4);
  EXPECT_TRUE(isWarning());
  // The sound loops, so it has to be stopped along with the turn.
  Panel().TurnEnd();
  EXPECT_FALSE(isWarning());
}

TEST_F(PlayerPanelTest, ARollShowsTheGoldenDiceThatAreLeft) {
  BeginTurn(0);
  // Drops the seat's own answer to a roll, so that only the panel reacts to the event.
  Panel().onRollDice.Clear();
  // Each list gets one entry, and the text counts both: 1 + 1 gives x2.
  Seat(0).GoldenDiceRolls = Seat(0).GoldenDiceRollsInTurn = {std::make_shared<DiceRoll>()};
  Panel().ownerPlayerDiceContainer->onRoll.Raise();
  EXPECT_TRUE(Panel().goldenDicePanel->IsActive());
  EXPECT_EQ(Panel().goldenDiceCountText->Text(), "x2");
  Seat(0).GoldenDiceRolls = Seat(0).GoldenDiceRollsInTurn = {};
  Panel().ownerPlayerDiceContainer->onRoll.Raise();
  EXPECT_FALSE(Panel().goldenDicePanel->IsActive());
}

TEST_F(PlayerPanelTest, ARerollCostsWhatItSaysAndThenTwiceAsMuch) {
  User().gems = 3;
  BeginTurn(0);
  Panel().ShowRerollIfNeeded();
  Panel().EnableReroll();
  EXPECT_FALSE(Panel().RerollTimerActive()) << "nobody has waited for a roll yet";
  Panel().PlayerStateIndicator().onPlayerTakeOver.Raise();
  Panel().WaitForRollDice(nullptr, false);
  Panel().EnableReroll();
  ASSERT_TRUE(Panel().RerollTimerActive()) << "just enough gems";
  int ranOut = 0;
  Panel().AddRerollTimeUpListener([&] { ranOut++; });
  Panel().onRerollDice.Clear();
  // Hands over the old price and stores 6 as the next one before the payment starts. So 3 gems are
  // paid while the button already shows 6.
  Panel().onRerollDice.Add({this, [&] { Panel().PayReroll(std::exchange(states[0]->RerollPrice, 6)); }});
  Offer().diceRerollButton->Click();
  EXPECT_EQ(User().gems, 0);
  EXPECT_EQ(Offer().diceRerollPrice->Text(), "6");
  EXPECT_TRUE(Offer().diceRerollDisabledContainer->IsActive());
  EXPECT_EQ(analytics->events.back().name, "ge_currency_spend");
  // The offer has been used, so a second click must neither pay nor report anything.
  Offer().diceRerollButton->Click();
  Panel().EnableReroll();
  EXPECT_FALSE(Panel().RerollTimerActive());
  // Longer than an offer lasts, to show that a used one doesn't run out later.
  Wait(10);
  EXPECT_EQ(User().gems, 0);
  EXPECT_EQ(ranOut, 0) << "it was used";

  User().gems = 6;
  Panel().EnableReroll();
  // Added again for the new offer. The final count of 1 shows that the listener of the used offer
  // isn't called as well.
  Panel().AddRerollTimeUpListener([&] { ranOut++; });
  // The offer is still open after 4.9 seconds, and in the 10 that follow it runs out exactly once.
  Wait(4.9);
  EXPECT_EQ(ranOut, 0);
  Wait(10);
  EXPECT_EQ(ranOut, 1);
}

TEST_F(PlayerPanelTest, WhoHasFinishedKeepsFaceAndNameAndOnlyWhoHasLeftIsVeiled) {
  // This seat leaves before it finishes, and finishing must not lift its veil.
  Panel(1).PlayerLeft();
  BeginTurn(0, {6});
  for (int seat : {0, 1}) Panel(seat).FinishedGame(true, 1 + seat, {});
  EXPECT_FALSE(Panel(0).playerAvatar->leftContainer->IsActive());
  EXPECT_TRUE(Panel(1).playerAvatar->leftContainer->IsActive());
  for (int seat : {0, 1}) EXPECT_TRUE(Panel(seat).PlayerStateIndicator().playerName->IsActive());
}

TEST_F(PlayerPanelTest, TheStateLineTellsWhatIsLeftToPlay) {
  BeginTurn(0, {6, 6});
  // Adds the last value to the two sixes that the turn began with.
  Panel().AllRollsComplete({{3, DiceType::Default}});
  EXPECT_EQ(StateLine(), "663");
  // Takes away two of the three values at once, which leaves a single six.
  Panel().RemoveDiceResults(2);
  EXPECT_EQ(StateLine(), "6") << "a six and the three";
  // There is no 5 on the line, so nothing may disappear.
  Panel().DiceResultUsed(5);
  EXPECT_EQ(StateLine(), "6");
  // With the last value gone, the line goes back to the name.
  Panel().DiceResultUsed(6);
  EXPECT_EQ(StateLine(), "name");
}

TEST_F(PlayerPanelTest, AsManyValuesAsThereCanBeFitOnThePlate) {
  for (int slot : {0, 2}) {
    // Five values from the turn and one more from the last roll make six, the longest line tested.
    BeginTurn(slot, {6, 6, 6, 1, 2});
    Panel(slot).AllRollsComplete({{3, DiceType::Default}});
    // The row places its values during a frame, so their bounds are right only afterwards.
    Frames(2);
    LinearLayoutGroup& row = *Panel(slot).PlayerStateIndicator().diceResultsGrid;
    const Rect plate = row.Object().Rect().BoundsIn(Camera::View());
    const auto values = row.Object().GetAllInChildren<DiceResultItem>(false);
    ASSERT_EQ(values.size(), 6U);
    for (DiceResultItem* value : values) {
      const Rect one = value->Object().Rect().BoundsIn(Camera::View());
      // One pixel of tolerance on either side allows for rounding.
      EXPECT_TRUE(one.x > plate.x - 1 && one.Max().x < plate.Max().x + 1);
    }
  }
}

TEST_F(PlayerPanelTest, ThreeSixesAreCrossedOutAfterTheTurn) {
  BeginTurn(0, {6, 6});
  // The penalty is known before the values arrive, yet the cross must wait for the end of the
  // turn.
  Roll(true);
  Panel().AllRollsComplete({{6, DiceType::Default}});
  EXPECT_EQ(StateLine(), "666");
  EXPECT_TRUE(Panel().PlayerDiceContainer().DicePanelRedGlow->IsActive());
  for (int i = 0; i < 2; i++) {  // a turn may be ended twice
    Panel().TurnEnd();
    Frames(2);
    // A second end must neither add another cross nor clear the values.
    EXPECT_EQ(StateLine(), "666x");
  }
  Panel(1).TurnEnd();
  Frames(2);
  EXPECT_EQ(StateLine(1), "name") << "it was another seat's roll";
  // The crossed out values stay for a moment and are gone within 3 seconds.
  Wait(3);
  EXPECT_EQ(StateLine(), "name");

  Panel().TurnStart({}, {});
  Roll(true);
  Panel().AllRollsComplete({{6, DiceType::Default}});
  Panel().TurnEnd();
  Frames(2);
  // Withdraws the penalty, and the next turn begins while the crossed out line is still showing.
  Roll(false);
  Panel().TurnStart({std::make_shared<DiceResultData>(DiceType::Default, 4, ERollType::NewRoll)}, {});
  EXPECT_EQ(StateLine(), "4") << "the next turn of the seat doesn't wait for it";
  // By now the clearing planned for the old line would be due. It must not take the new 4 away.
  Wait(3);
  EXPECT_EQ(StateLine(), "4");
}

TEST_F(PlayerPanelTest, ATurnThatFollowsAtOnceKeepsItsDice) {
  BeginTurn(0);
  Panel().TurnEnd();
  // Comes in the same frame as the end, so the hiding that the end asked for must not reach the
  // new turn's dice.
  Panel().TurnStart({}, {});
  Frames(3);
  EXPECT_TRUE(Panel().PlayerDiceContainer().Object().IsActive());
  // Without a new turn the dice are hidden within a few frames, which shows that the check above
  // isn't true by chance.
  Panel().TurnEnd();
  Frames(3);
  EXPECT_FALSE(Panel().PlayerDiceContainer().Object().IsActive());
}

TEST_F(PlayerPanelTest, AChosenDieIsDeliveredOnce) {
  std::string happened;
  auto show = [&] {
    PopupManager::Instance()->Show<DiceChoosePopup>(
        DiceChoosePopup::ConstructParameters(
            {0, 0}, colors::White, nullptr, {3, 6}, [&](int value) { happened += std::to_string(value); }, true, 6),
        [&] { happened += "closed "; });
    Wait(0.2);
  };
  show();
  auto items = PopupManager::Instance()->Get<DiceChoosePopup>(0)->diceNumbersGrid->Object().GetAllInChildren<DiceChooseItem>();
  ASSERT_EQ(items.size(), 2U);
  EXPECT_FALSE(items[0]->chooseCTA->IsActive());
  EXPECT_TRUE(items[1]->chooseCTA->IsActive()) << "the value that the hint recommends";
  TapAt(Camera::WorldToScreen(items[1]->Object().Position()));
  // The popup reports that it is closed before it hands over the value.
  EXPECT_EQ(happened, "closed 6");
  // A late click on a popup that has already closed, as from a second finger, must not deliver
  // another value.
  PopupManager::Instance()->Get<DiceChoosePopup>(0)->DiceNumberClicked(*items[0]);
  EXPECT_EQ(happened, "closed 6");
  show();
  TapAt({100, 300});
  EXPECT_EQ(happened, "closed 6closed ") << "a tap outside chooses nothing";
}

TEST_F(PlayerPanelTest, TheBoardTakesNoTapsMeantForSomethingElse) {
  bool isWriting = false;
  View().Init(
      *this, nullptr, [&] { return isWriting; }, nullptr);
  Input::FeedMove({540, 960});
  Frames(2);
  EXPECT_TRUE(View().AllowWorldTouches());
  isWriting = true;
  // The condition is asked on each call, so the answer changes without a frame in between.
  EXPECT_FALSE(View().AllowWorldTouches());
  isWriting = false;
  // SeenAt gives shares of the screen, so they are turned back into pixels for the pointer.
  Input::FeedMove(SeenAt(View().exitBtn->Object()) * Vec2{1080, 1920});
  Frames(2);
  EXPECT_FALSE(View().AllowWorldTouches());
}

TEST_F(PlayerPanelTest, LeavingIsReportedBeforeItIsConfirmed) {
  size_t reported = 0;
  // Keeps the number of events at the moment the exit callback runs. If it didn't run, the count
  // would stay 0; 1 means that the event had been sent before it.
  View().Init(
      *this, [&] { reported = analytics->events.size(); }, nullptr, nullptr);
  // The room remembered in the profile is what the event reports as the match.
  User().lastUncompleteRoomId = "room 7";
  Tap("Exit");
  ASSERT_EQ(reported, 1U);
  const auto& event = analytics->events[0];
  EXPECT_EQ(event.name, "game_screen_back");
  EXPECT_EQ(event["match_id"], "room 7");
  EXPECT_EQ(event["game_mode"], "");
}

}  // namespace
}  // namespace ludo
