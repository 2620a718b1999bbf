/*
 * Puts the panels of a full match into chosen states, saves a picture of each and checks positions
 * in screen pixels. The fixture owns a stage with four seats and fills in names, faces and the
 * mode. The tests then call the panels directly in the order a turn would, with waits for the
 * animations. Every test also fails if anything above the Info level was logged, even while the
 * stage was being built.
 */
#include <cstdlib>

#include "core/localisation/localize.h"
#include "core/managers/gameplay_events_manager.h"
#include "data/enums/match.h"
#include "data/records/config_data.h"
#include "engine/events/gameplay_events.h"
#include "game/seats/seat_stage.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/log.h"
#include "platform/scene/camera.h"

namespace ludo {
namespace {

// Draws moments of a match with everything around the board, on screens of three shapes. Nothing may be missing. With
// LUDO_PICTURES=<folder> the pictures are also saved there.
class DisplayPictureTest : public testing::TestWithParam<Vec2> {
 protected:
  // Runs after the members below are initialized, so the stage and its panels exist already. The
  // language event is raised by hand for the texts that were built before the language was set.
  DisplayPictureTest() {
    Localize::Connect(PreferenceManager::Store(), nullptr);
    Localize::Init(LanguageCode::EN);
    Localize::OnLanguageChanged->Raise();
    auto config = DataManager::Instance()->configData;
    const char* names[] = {"You", "Chukwuemeka", "Leila", "Grandpa Joe"};
    const char* faces[] = {"avatars/amina", "avatars/lion", "avatars/leila", "avatars/grandpa"};
    for (int slot = 0; slot < 4; slot++) {
      LudoPlayer& seat = stage.Seat(slot);
      seat.PlayerName = names[slot];
      seat.AvatarUrl = faces[slot];
      seat.IsAvatarEmbedded = true;
      // Shows the name and face assigned just above, so it has to come after them.
      Panel(slot).SetPlayerAvatarPreview();
    }
    auto mode = config->gameModesData.at(0);
    view.InitModeConatiner(mode, nullptr, true);
    view.SetCurrency();
  }
  void TearDown() override {
    // The listener holds a pointer to this test, so it must be gone before the test is destroyed.
    // What is logged after this point no longer counts.
    Log::StopListening(listener);
    EXPECT_EQ(problems, std::vector<std::string>());
  }

  PlayerPanelBase& Panel(int slot) { return *view.PlayerPanels().at(static_cast<size_t>(slot)); }
  static Rect BoundsOf(SceneObject& object) { return object.Rect().BoundsIn(Camera::View()); }
  // Both sides must be greater than zero, so rectangles that merely touch don't overlap.
  static bool Overlap(Rect one, Rect other) { return one.Intersect(other).width > 0 && one.Intersect(other).height > 0; }
  // Checks that all of these widgets are completely visible, and that none overlaps another or the board.
  void ExpectClear(const std::vector<std::string>& widgets) {
    // The board is centred on the world's origin, so its corners lie half its size away in both
    // directions.
    const Vec2 half = Vec2{1, 1} * stage.board->BoardSize() / 2;
    const Vec2 from = Camera::WorldToScreen(half * -1), size = Camera::WorldToScreen(half) - from;
    // The board comes first. That is why entry i belongs to widget i - 1 in the message below, and
    // entry 0 to the board.
    std::vector<Rect> taken{{from.x, from.y, size.x, size.y}};
    for (const std::string& widget : widgets) {
      // A failed ASSERT leaves only this helper; the test that called it goes on.
      ASSERT_TRUE(stage.IsShown(widget)) << widget;
      const Rect bounds = BoundsOf(*stage.Find(widget));
      EXPECT_TRUE(bounds.x >= 0 && bounds.y >= 0 && bounds.Max().x <= GetParam().x && bounds.Max().y <= GetParam().y) << widget;
      for (size_t i = 0; i < taken.size(); i++)
        EXPECT_FALSE(Overlap(bounds, taken[i])) << widget << " on " << (i ? widgets[i - 1] : "the board");
      taken.push_back(bounds);
    }
  }
  // Does nothing unless the variable is set. The height in the name keeps the three screens apart,
  // as in roll_1920.png and roll_2400.png.
  void Save(const std::string& name) {
    if (const char* folder = std::getenv("LUDO_PICTURES"))
      stage.SavePicture(std::string(folder) + "/" + name + "_" + std::to_string(static_cast<int>(GetParam().y)) + ".png");
  }

  // Must stay above the listener, which writes into it, and the listener above the stage, so that
  // problems while the stage is built are caught too.
  std::vector<std::string> problems;
  int listener = Log::Listen([this](LogLevel level, const std::string& line) {
    if (level != LogLevel::Info) problems.push_back(line);
  });
  SeatStage stage{false, {.screen = GetParam()}};
  // Valid only once the stage above has created the controller.
  GameViewController& view = *GameViewController::Instance();
};

TEST_P(DisplayPictureTest, UserMayRoll) {
  view.UpdateGoalsConatiner(stage.board->BoardSize(), DataManager::Instance()->configData->gameModesData.at(0)->GoalDatas.at(0));
  Panel(0).ShowRerollIfNeeded();
  stage.BeginTurn(0);
  Panel(0).WaitForRollDice(nullptr, true);
  stage.Wait(4.3);
  Save("roll");
  ExpectClear({"Exit", "Mode", "Gems", "Goal", "Reroll"});
  // Without a goal the widget disappears instead of staying empty.
  view.UpdateGoalsConatiner(stage.board->BoardSize(), nullptr);
  EXPECT_FALSE(stage.IsShown("Goal"));
}

TEST_P(DisplayPictureTest, RerollAfterThreeSixes) {
  stage.BeginTurn(0);
  Panel(0).ShowRerollIfNeeded();
  Panel(0).WaitForRollDice(nullptr, true);
  // Announces the penalty before the die lands; the roll that follows is the third six.
  GameplayEventsManager::Instance()->TriggerEvent(DiceResultGameplayEvent({6}, 0, true));
  Panel(0).ownerPlayerDiceContainer->DisableClick();
  Panel(0).AnimateDice({6}, DiceType::Default, 1, nullptr);
  stage.Wait(1.2);
  Panel(0).AllRollsComplete({{6, DiceType::Default}, {6, DiceType::Golden}, {6, DiceType::Default}});
  Panel(0).EnableReroll();
  stage.Wait(1.1);
  Save("penalty_open");
  EXPECT_TRUE(Panel(0).ownerPlayerDiceContainer->DicePanelRedGlow->IsActive());
  EXPECT_TRUE(Panel(0).PlayerDiceReroll().rerollBackIdleFX->IsActive());
  Panel(0).TurnEnd();
  stage.Wait(0.5);
  Save("penalty");
}

TEST_P(DisplayPictureTest, Opponents) {
  stage.Seat(3).IsInitialized = true;
  Panel(1).FinishedGame(true, 1, {});
  Panel(3).FinishedGame(true, 4, {});
  Panel(0).MutePlayer();
  stage.BeginTurn(2);
  Panel(2).WaitForPlayerTurn();
  Panel(2).AnimateDice({5}, DiceType::Default, 1, nullptr);
  stage.Wait(1.4);
  Panel(2).AllRollsComplete({{5, DiceType::Default}});
  Panel(2).WaitForPlayerTurn();
  stage.Wait(0.6);
  const Yard& yard = *stage.board->boardParts[0]->Yard;
  view.UserFinished(yard.Object().Position(), yard.GetYardSize());
  Save("opponents");
  EXPECT_TRUE(Panel(1).playerPlaceIndicators[0]->IsActive());
  // The first place has an indicator of its own, while the fourth is written as a number.
  EXPECT_EQ(Panel(3).playerPlaceContainer->GetInChildren<Label>(false)->Text(), "4");
  EXPECT_FALSE(Panel(2).playerPlaceContainer->IsActive());
  EXPECT_TRUE(Panel(0).Avatar().muteIndicator->IsActive());
  const Rect veil = BoundsOf(*stage.Find("FinishedYard"));
  // The veil has to cover the yard exactly: its lower left corner lies half the yard's size before
  // the middle and its upper right corner half beyond, within 2 pixels.
  for (const auto& [corner, side] : {std::pair{veil.Min(), -0.5F}, std::pair{veil.Max(), 0.5F}})
    EXPECT_LT((corner - Camera::WorldToScreen(yard.Object().Position() + yard.GetYardSize() * side)).Length(), 2);
}

TEST_P(DisplayPictureTest, Autoplay) {
  Panel(3).ScrollAvatars();
  Panel(1).PlayerLeft();
  stage.BeginTurn(0);
  Panel(0).AITakeOver();
  stage.Wait(1);
  Save("autoplay");
  ExpectClear({"Exit", "TakeOver"});
  int takenOver = 0;
  // Counts how often the button reports, because one tap must give exactly one takeover.
  Panel(0).onPlayerTakeOver.Add({this, [&] { takenOver++; }});
  stage.goesOn = false;
  stage.Tap("TakeOver");
  EXPECT_EQ(takenOver, 1);
  EXPECT_FALSE(stage.IsShown("TakeOver"));
}

TEST_P(DisplayPictureTest, ChooseADie) {
  // There is no check of positions here. The popup only has to appear without a logged problem,
  // which TearDown looks at.
  stage.Put(0, 0, ETokenHolderType::Normal, 3);
  stage.BeginTurn(0, {3, 6});
  LudoPlayer& seat = stage.Seat(0);
  PopupManager::Instance()->Show<DiceChoosePopup>(
      DiceChoosePopup::ConstructParameters(stage.TokenOf(0, 0).Object().Position() + Vec2{0, 0.8F}, seat.PlayerColor(),
                                           seat.GetColoredDiceChooseBackground(), {3, 6}, nullptr, true, 6));
  stage.Wait(0.4);
  Save("choose");
}

// With two dice, in the language whose words for them are the longest.
TEST_P(DisplayPictureTest, LongTexts) {
  // Replaces the English of the constructor while the panels already exist, so their texts must
  // follow the change.
  Localize::SetLanguage(LanguageCode::PCM);
  view.UpdateDiceItems(2);
  stage.BeginTurn(0);
  Panel(0).AITakeOver();
  stage.Wait(1);
  Save("long_autoplay");
  ExpectClear({"TakeOver"});
  SceneObject& arrow = *stage.Find("Arrow");
  EXPECT_TRUE(BoundsOf(*stage.Find("TakeOver")).Contains(BoundsOf(arrow).Min()));
  // The longer text may push the arrow aside, but its picture must not reach the dice.
  EXPECT_FALSE(Overlap(BoundsOf(*arrow.Find("Picture")), BoundsOf(*Panel(0).ownerPlayerDiceContainer->diceContainer)));
  Panel(0).playerStateIndicator->AutoplayDisabled();
  Panel(0).ShowRerollIfNeeded();
  Panel(0).WaitForRollDice(nullptr, true);
  Panel(0).EnableReroll();
  stage.Wait(1);
  Save("long_reroll");
}

// The throw of a die as a strip of pictures.
TEST_P(DisplayPictureTest, Throw) {
  stage.BeginTurn(0);
  Panel(0).AnimateDice({4}, DiceType::Default, 1, nullptr);
  std::vector<std::string> seen;
  for (int i = 0; i < 30; i++) {
    stage.Frames(3);
    // Counting from 100 gives every name three digits, so the files sort in the order of the
    // throw.
    Save("throw" + std::to_string(100 + i));
    const std::string now(Panel(0).PlayerDiceContainer().GetDiceById(0)->diceSpineImage->CurrentAnimation());
    // Notes an animation only when it changes, so 30 samples shrink to the three phases: leaving
    // the old face, turning to 4 and lying still.
    if (seen.empty() || seen.back() != now) seen.push_back(now);
  }
  EXPECT_EQ(seen, (std::vector<std::string>{"from0", "to4", "static4"}));
}

// The shapes are 9:16, 9:20 and 3:4, from the usual phone to a long one and a tablet.
INSTANTIATE_TEST_SUITE_P(Screens, DisplayPictureTest, testing::Values(Vec2{1080, 1920}, Vec2{1080, 2400}, Vec2{1536, 2048}));

}  // namespace
}  // namespace ludo
