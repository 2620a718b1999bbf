#include "app/online.h"
#include "core/localisation/localize.h"
#include "core/util/string_extension.h"
#include "data/models/user_models.h"
#include "data/records/user_profile.h"
#include "online_stage.h"
#include "platform/record/record_json.h"
#include "services/util/util.h"

// A server that is killed can't store the latest events. Its rooms are then older than what the devices have seen, paid and won, and the
// matches go on from there.

namespace ludo {
namespace {

class RestartedServerTest : public OnlineStage {
 protected:
  void SetUp() override {
    OnlineStage::SetUp();
    Rooms().StoreRooms(0.5);
  }
  // Runs until the moment in which the match has begun and both players have paid.
  void MeetAndPay() {
    StartInLobby({.level = 9});
    ben.emplace(*this);
    ben->Do([&](GameStage& his) {
      his.StartInLobby({.name = "Ben", .level = 9});
      Choose(his, {.playersCount = 2});
    });
    Choose(*this, {.playersCount = 2});
    Tap("Start");
    Wait(1);
    ben->Do([](GameStage& his) { his.Tap("Start"); });
    const int coins = User().coins;
    const auto havePaid = [&] { return User().coins < coins && ben->Ask([&] { return User().coins < coins; }); };
    ASSERT_TRUE(WaitUntil(havePaid, 30, "the start"));
  }
  void Restart(LocalRooms::Ending ending) {
    Rooms().Restart(ending);
    Backend().chat->Restart();
    Wait(1);  // until all devices have noticed
  }
  // Replaces the backend's players by those of a backup from before these players existed.
  std::shared_ptr<TestBackend> ForgetPlayers() {
    const auto backup = std::make_shared<TestBackend>();
    Rooms().isKnown = [backup](const std::string& player) { return backup->Player(player) != nullptr; };
    const auto use = [&] { Online::UseLocal(backup, Backend().rooms, Backend().chat); };
    use();
    ben->Do([&](GameStage&) { use(); });
    return backup;
  }
  // Checks that both players come back and see the same room.
  void ExpectTheMatchToGoOn(const std::string& room) {
    for (const bool isBen : {false, true}) {
      const auto isBack = [&] { return IsStarted() && Room()->Name() == room; };
      EXPECT_TRUE(WaitUntil([&] { return isBen ? ben->Ask(isBack) : isBack(); }, 30, isBen ? "Ben's return" : "Anna's return"));
    }
    ExpectARoundToBePlayed();
    EXPECT_EQ(Room()->GetRealPlayersCount(), 2);
    EXPECT_FALSE(IsShown("ProblemExplanationDialog/Panel"));
  }
  static void ExpectTheStakeBack(GameStage& game, TestBackend& backend) {
    ASSERT_TRUE(game.WaitFor("ProblemExplanationDialog/Panel"));
    EXPECT_EQ(game.TextOf("ProblemExplanationDialog/Description"), Localize::GetText("!!MATCH_IS_LOST"));
    game.Wait(0.5);
    game.Tap("ProblemExplanationDialog/Ok");
    ASSERT_TRUE(game.WaitUntil(IsInLobby));
    game.Wait(1);
    EXPECT_EQ(User().coins, 1000);
    EXPECT_EQ(backend.Player(User().UserPublicId())->Coins, 1000);
  }
};

TEST_F(RestartedServerTest, AStartThatItForgetsIsPaidOnceAndComesAgain) {
  ASSERT_NO_FATAL_FAILURE(MeetAndPay());
  const int left = User().coins;
  const std::string room = Room()->Name();
  Restart(LocalRooms::Ending::Killed);
  ExpectTheMatchToGoOn(room);
  EXPECT_EQ(User().coins, left);
  EXPECT_EQ(ben->Ask([] { return User().coins; }), left);
}

TEST_F(RestartedServerTest, ARerollThatItForgetsCostsNothing) {
  constexpr int gems = 1000;
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  User().gems = gems;
  DataManager::Instance()->SaveUserData();
  const std::string room = Room()->Name();
  for (const auto ending : {LocalRooms::Ending::Killed, LocalRooms::Ending::Stopped}) {
    ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
    Tap("Reroll/Button");
    ASSERT_TRUE(WaitUntil([] { return User().gems < gems; }, 1, "the payment"));
    Restart(ending);
    ExpectTheMatchToGoOn(room);
    const bool isKept = ending == LocalRooms::Ending::Stopped;
    EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), isKept ? 2 * Util::RerollPrice : Util::RerollPrice);
    EXPECT_EQ(User().gems, isKept ? gems - Util::RerollPrice : gems);
  }
}

TEST_F(RestartedServerTest, PlayersWhomABackupDoesNotKnowGoOnWithTheirMatch) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  const int coins = User().coins;
  const std::string room = Room()->Name();
  const auto backup = ForgetPlayers();
  Restart(LocalRooms::Ending::Stopped);
  ExpectTheMatchToGoOn(room);
  EXPECT_EQ(User().coins, coins);
  EXPECT_EQ(backup->Player(User().UserPublicId())->Coins, coins);
}

// The restored room is from before Ben joined, and its match starts again before he is back.
TEST_F(RestartedServerTest, AMatchThatStartsAgainWithoutItsPlayerCostsThemNothing) {
  ASSERT_NO_FATAL_FAILURE(MeetAndPay());
  ben->Do([](GameStage& his) { his.End(Ending::Killed); });
  Restart(LocalRooms::Ending::Killed);
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second start"));
  ASSERT_EQ(Room()->GetRealPlayersCount(), 1);
  ben->Do([&](GameStage& his) {
    his.Start();
    ExpectTheStakeBack(his, Backend());
  });
}

// This happens when Ben comes back at the very moment of the second start.
TEST_F(RestartedServerTest, AMatchWithoutASeatForItsPlayerCostsThemNothing) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4}));
  ben->Do([](GameStage& his) { his.End(Ending::Killed); });
  auto seats = *Room()->PlayersStatics();
  for (auto& seat : seats)
    if (seat && seat->PlayerName == "Ben") seat = nullptr;
  Room()->SetCustomProperties({{"PlayersStatics", StringExtension::CompressGZip(WriteJson(seats, JsonForm::Keyed))}});
  Wait(1);
  ben->Do([&](GameStage& his) {
    his.Start();
    ExpectTheStakeBack(his, Backend());
  });
}

// The backend's players may have been moved to a new machine without the rooms.
TEST_F(RestartedServerTest, AMatchThatIsLostCostsNothing) {
  Rooms().StoreRooms(1e5);  // too late to have any effect in this test
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  EXPECT_EQ(User().coins, 900);
  ben->Do([](GameStage& his) { his.End(Ending::Killed); });
  Restart(LocalRooms::Ending::Killed);
  ExpectTheStakeBack(*this, Backend());
  ben->Do([&](GameStage& his) {
    his.Start();
    ExpectTheStakeBack(his, Backend());
  });
}

TEST_F(RestartedServerTest, AMatchThatIsLostTogetherWithItsPlayersCostsNothing) {
  Rooms().StoreRooms(1e5);
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  const auto backup = ForgetPlayers();
  Restart(LocalRooms::Ending::Killed);
  ExpectTheStakeBack(*this, *backup);
  ben->Do([&](GameStage& his) { ExpectTheStakeBack(his, *backup); });
}

}  // namespace
}  // namespace ludo
