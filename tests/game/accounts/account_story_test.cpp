#include <random>

#include "accounts/social_handle_manager.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/models/config_document.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "data/records/user_profile.h"
#include "game/accounts/purse.h"
#include "lobby/main/lobby_main_view.h"
#include "race/leader_board_manager.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/stories.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

// Anna has one account and two devices. For a week she uses one or the other, with or without a network, and plays, wins, pays, logs in and
// out. The test knows exactly what she must own. The backend's record goes on from what the device that holds the account has saved. What
// Anna has won on the other device is added to the account as soon as that device has a network, and she gets it at the next start.
class AccountStory {
 public:
  explicit AccountStory(int seed) : random(static_cast<unsigned>(seed)), line(std::to_string(seed) + ":") {
    devices[1].other = &tablet;
    if (seed % 2 == 0) return;
    // Otherwise a prize would wait for longer than the story lasts, and never come by itself.
    const auto config = ReadConfigDocument();
    config->LeaderBoardConfigModels->front()->TimeWaitToClaimReward = Day / 1'000'000;
    phone.UseBackend(std::make_shared<TestBackend>(*config));
  }

  void Tell() {
    phone.SetFramesPerSecond(10);
    phone.clock->SetUtc(Tuesday);
    On(0, [this](GameStage& game) {
      game.StartInLobby({.level = 6, .coins = 1000, .cities = 2});
      GameStage::User().totalMatchesCount = 40;
      devices[0].purse = Purse::Of(GameStage::User());
      ComeToRest(game);
      steps::LogIn(game, "Google", "Anna");
      id = GameStage::User().UserId;
    });
    devices[0].isHers = true;
    inAccount = devices[0].purse;
    On(1, [](GameStage& game) { game.Start(), game.Wait(3); });
    const int64_t end = phone.clock->Utc() + 7 * Day;
    while (phone.clock->Utc() < end && !testing::Test::HasFailure()) {
      PassTime();
      TakeUp(Pick(2));
      for (int i = 1 + Pick(3); i > 0 && !testing::Test::HasFailure(); i--) DoSomething();
    }
    // A device that has lost Anna's account is refused by the backend.
    for (const std::string& error : phone.errors)
      EXPECT_TRUE(error.ends_with("HTTP/1.1 440") || error.ends_with("The answer names no player")) << error;
  }

  std::mt19937 random;
  std::string line;

 private:
  static constexpr int64_t Hour = 3'600'000'000, Day = 24 * Hour;
  static constexpr const char* LoggedOut = "Logged Out";

  struct Device {
    OtherDevice* other = nullptr;
    bool isOnline = true, isHers = false;
    bool isWhole = false;  // has had a network since its launch
    Purse purse;
    std::optional<Purse> parting;        // the last save before a log-out, which the backend hasn't had yet
    std::array<int, 3> known{};          // by kind: gains of this device that were known when the other device took the account
    std::map<int64_t, int> knownPoints;  // the same for race points, by the end of the race
    enum { Open, Aside, Ended } state = Open;
  };

  int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  void Note(const std::string& what) { line += " " + what; }
  Device& Mine() { return devices[taken]; }
  bool IsHolder() const { return holder == taken; }
  int64_t Now() const { return phone.clock->Utc() / 1'000'000; }

  void On(size_t index, const std::function<void(GameStage&)>& action) { index == 0 ? action(phone) : devices[index].other->Do(action); }
  void Here(const std::function<void(GameStage&)>& action) { On(taken, action); }

  static void Start(GameStage& game, GameStage::Ending ending = GameStage::Ending::Quit) {
    game.End(ending);
    game.Launch();
    Arrive(game);
  }

  // Waits until the game is in the lobby, or says that it has lost its player.
  static void Arrive(GameStage& game) {
    const auto hasArrived = [&game] {
      if (game.IsShown("ConsentForm/Accept")) game.Tap("ConsentForm/Accept");
      return GameStage::IsInLobby() || game.IsShown(LoggedOut);
    };
    game.WaitUntil(hasArrived, 30, "the lobby");
  }

  // Taps through everything that the lobby presents. With a network, Anna joins each race and is far ahead in it.
  void ComeToRest(GameStage& game) {
    const std::string invitation = "LeaderBoardTutorialDialog/Close", prize = "LeaderBoardDialog/RacePlay";
    const auto stop = [&] { return game.IsShown(LoggedOut) || game.IsShown(invitation) || game.IsShown(prize); };
    for (game.TapThrough(stop); stop() && !game.IsShown(LoggedOut) && !testing::Test::HasFailure(); game.TapThrough(stop)) {
      game.Wait(1);
      if (game.IsShown(LoggedOut)) return;
      if (game.IsShown(prize)) {
        game.TapAndWait(prize);
        if (!Mine().isOnline) game.TapAndWait("ProblemExplanationDialog/Ok");  // the prize can't be claimed without a network
      } else if (!Mine().isOnline) {
        game.TapAndWait(invitation);
      } else {
        TakeRacePrize(true);  // the prize of the previous race; there is no invitation before it has come
        Note("joins a race");
        game.TapAndWait("JoinRace");
        game.TapAndWait("SelectModeView/Close");
        EnterRace(EndOfRace());
        Score(1000);
      }
    }
  }

  static bool IsRacing() { return LeaderBoardManager::Instance()->IsPlayerRacing(); }
  int64_t EndOfRace() const { return Now() + std::lround(LeaderBoardManager::Instance()->RemainingTimeLeaderBoard()); }
  void EnterRace(int64_t end) {
    Purse& purse = Mine().purse;
    purse.raceEnd = end;
    purse.points = purse.pointsWon = purse.latePoints = 0;
    const LeaderBoardConfig& terms = *LeaderBoardManager::Instance()->CurrentLeaderBoard->LeaderBoardConfig;
    purse.claimEnd = end + terms.timeWaitToClaimReward;
    for (const auto& reward : terms.GetRewardUserByRank(1)) {
      if (reward->rewardType == RewardType::Coin) purse.prizeCoins = reward->rewardValue;
      if (reward->rewardType == RewardType::Gem) purse.prizeGems = reward->rewardValue;
    }
  }
  void Score(int points) {
    LeaderBoardManager::Instance()->UpdateOwnerScore(points);
    DataManager::Instance()->SaveUserData();
    Mine().purse.points += points;
    Mine().purse.pointsWon += points;
  }

  // The prize comes once, at the latest when the time to claim it is over. `isPaid` says that it must have come by now.
  void TakeRacePrize(bool isPaid = false) {
    Purse& purse = Mine().purse;
    if (purse.raceEnd == 0 || Now() < purse.raceEnd) return;
    Purse with = purse;
    with.coins += with.prizeCoins;
    with.gems += with.prizeGems;
    with.paidRace = std::exchange(with.raceEnd, 0);
    const bool isDue = Mine().isOnline && Now() > purse.claimEnd + 3600;
    if (isPaid || isDue || Purse::Of(GameStage::User()) == with) Note("gets the race's prize"), purse = with;
  }

  void PassTime() {
    for (size_t i = 0; i < 2; i++) {
      Device& device = devices[i];
      if (device.state != Device::Open) continue;
      const int way = Pick(4);
      On(i, [&](GameStage& game) {
        if (way == 0) game.engine.SetSuspended(true), game.Frames(2);
        if (way == 1 || way == 2) game.End(way == 1 ? GameStage::Ending::Quit : GameStage::Ending::Killed);
      });
      device.state = way == 0 ? Device::Aside : way == 3 ? Device::Open : Device::Ended;
    }
    const int hours = 1 + Pick(24);
    Note("| " + std::to_string(hours) + " h");
    phone.clock->Advance(hours * Hour);
    phone.Frames(2);  // so that an open game notices the jump in time
  }

  void TakeUp(int index) {
    taken = static_cast<size_t>(index);
    Device& device = Mine();
    const bool wasOpen = device.state == Device::Open;
    device.isOnline = Pick(3) > 0;
    Note(std::string(index == 0 ? "phone" : "tablet") + (device.isOnline ? "" : " offline"));
    Here([&](GameStage& game) {
      game.SetOnline(device.isOnline);
      if (device.state == Device::Ended) Start(game);
      if (device.state == Device::Aside) {
        game.engine.SetSuspended(false);
        game.Wait(1);
        Arrive(game);
      }
    });
    device.state = Device::Open;
    Settle(!wasOpen);
  }

  // Lets the game come to rest, and compares what Anna owns with what she must own.
  void Settle(bool hasJustStarted) {
    Device& device = Mine();
    bool isTold = false;
    Here([&](GameStage& game) {
      constexpr double untilAllIsFetched = 12;
      if (device.isHers) ComeToRest(game);
      game.Wait(device.isOnline ? untilAllIsFetched : 0.5);
      if (device.isHers) ComeToRest(game);
      if (!game.IsShown(LoggedOut)) return;
      isTold = true;
      game.Tap("InfoDialog/Ok");
      steps::WaitForRestart(game);
      game.Wait(3);
    });
    if (device.isOnline && device.parting && IsHolder()) inAccount = *device.parting;
    if (device.isOnline && !IsHolder() && (device.parting || device.isHers)) BringLate(device.parting.value_or(device.purse));
    if (device.isOnline) device.parting.reset();
    if (isTold) {
      Note("(logged out)");
      EXPECT_TRUE(device.isHers && !IsHolder()) << "logged out for no reason";
      device.isHers = false;
    }
    if (device.isOnline && hasJustStarted) EXPECT_TRUE(!device.isHers || IsHolder()) << "the former device was not told";
    if (hasJustStarted) device.isWhole = false;
    if (device.isOnline && !std::exchange(device.isWhole, true) && device.isHers && IsHolder()) {
      TakeLatePoints();
      if (TakeLate() && !hasJustStarted) ShowLobbyAgain();
    }
    if (device.isHers) Here([this](GameStage&) { TakeRacePrize(); });
    if (device.isOnline && device.isHers && IsHolder()) inAccount = device.purse;
    Here([&](GameStage&) {
      EXPECT_EQ(Purse::Of(GameStage::User()), device.isHers ? device.purse : (Purse{1000, 20, 0, 1}));
      if (device.isHers && IsRacing()) EXPECT_EQ(LeaderBoardManager::Instance()->GetUserScore(), device.purse.points);
    });
    EXPECT_EQ(Purse::Of(*phone.Backend().Player(id)), inAccount) << "in the account";
  }

  // Counts only what wasn't known yet, and never less than nothing.
  void BringLate(const Purse& purse) {
    for (size_t i = 0; i < 3; i++) {
      allLate[i] += std::max(0, purse.won[i] - Mine().known[i]);
      Mine().known[i] = std::max(Mine().known[i], purse.won[i]);
    }
    if (purse.raceEnd == 0) return;
    int& known = Mine().knownPoints[purse.raceEnd];
    allLatePoints[purse.raceEnd] += std::max(0, purse.pointsWon - known);
    known = std::max(known, purse.pointsWon);
  }

  // These must be added first, because they count for the race's prize.
  void TakeLatePoints() {
    Purse& purse = Mine().purse;
    if (purse.raceEnd == 0) return;
    const int more = allLatePoints[purse.raceEnd] - std::exchange(purse.latePoints, allLatePoints[purse.raceEnd]);
    if (more > 0) Note("gets " + std::to_string(more) + " points that the other one has won");
    purse.points += more;
  }

  bool TakeLate() {
    const std::array<int, 3> had = std::exchange(Mine().purse.late, allLate);
    if (had == allLate) return false;
    Note("gets what the other one has won");
    Earn({.coins = allLate[0] - had[0], .gems = allLate[1] - had[1], .exp = allLate[2] - had[2]});
    return true;
  }

  // The lobby then presents the chests of new levels.
  void ShowLobbyAgain() {
    Here([this](GameStage& game) {
      ViewManager::Instance()->Change<LobbyMainView>();
      ComeToRest(game);
    });
  }

  // Also adds the chests of the levels that the experience leads to.
  void Earn(const MatchPrize& prize) {
    Purse& purse = Mine().purse;
    purse.coins += prize.coins;
    purse.gems += prize.gems;
    purse.exp += prize.exp;
    Here([&](GameStage&) {
      DataManager& data = *DataManager::Instance();
      for (; data.GetExpSumToReachLevel(purse.level + 1) <= purse.exp; purse.level++)
        for (const auto& reward : ChestData::GetRewardsData(data.GetLevelUpDataByLevel(purse.level)->chests)) Add(*reward);
    });
  }

  void DoSomething() {
    Device& device = Mine();
    const int what = Pick(9);
    if (!device.isHers) return device.isOnline ? LogIn() : ChangeNetwork();
    if (what < 4) Win();
    if (what == 4) Buy();
    if (what == 5) TakeGift();
    if (what == 6) ChangeNetwork();
    if (what == 7) StartAgain();
    if (what == 8 && device.isOnline) LogOut();
  }

  void Win() {
    const MatchPrize prize{.coins = 10 * Pick(30), .gems = Pick(3), .exp = 5 * Pick(12)};
    Note("wins " + std::to_string(prize.coins));
    Earn(prize);
    std::array<int, 3>& won = Mine().purse.won;
    won = {won[0] + prize.coins, won[1] + prize.gems, won[2] + prize.exp};
    Here([&](GameStage& game) {
      if (IsRacing()) Score(prize.coins);
      game.ComeBackFromMatch(prize);
    });
    Settle(false);
  }

  void Add(const RewardData& reward) {
    if (reward.rewardType == RewardType::Coin) Mine().purse.coins += reward.rewardValue;
    if (reward.rewardType == RewardType::Gem) Mine().purse.gems += reward.rewardValue;
  }

  void Buy() {
    if (!Mine().isOnline || !IsHolder()) return;
    Note("buys");
    Here([](GameStage& game) {
      ViewManager::Instance()->Change<ShopView>();
      game.Wait(0.5);
      game.TapAndWait("ludo.coins.2");
      game.TapAndWait("StorePay", 2);
      ViewManager::Instance()->Change<LobbyMainView>();
    });
    Mine().purse.coins += 150'000;
    Mine().purse.won[0] += 150'000;
    Settle(false);
  }

  // There is only one gift a day for all devices together.
  void TakeGift() {
    if (!Mine().isOnline || !IsHolder()) return;
    Here([&](GameStage& game) {
      const auto gift = GameStage::Config().currentDailyGiftData;
      RewardData reward;
      reward.Init(gift->type, gift->rewardAmount);
      const int64_t today = phone.clock->Utc() / Day;
      if (std::exchange(giftDay, today) != today) Add(reward);
      Note("takes the gift of day " + std::to_string(today));
      ViewManager::Instance()->Change<ShopView>();
      game.Wait(0.5);
      ViewManager::Instance()->Get<ShopView>()->DailyGiftItemClicked(gift, false).RunWithoutAwait();
      game.Wait(2);
      ViewManager::Instance()->Change<LobbyMainView>();
    });
    Settle(false);
  }

  void ChangeNetwork() {
    Mine().isOnline = !Mine().isOnline;
    Note(Mine().isOnline ? "online" : "offline");
    Here([&](GameStage& game) { game.SetOnline(Mine().isOnline); });
    Settle(false);
  }

  void StartAgain() {
    Note("starts again");
    const auto ending = Pick(2) ? GameStage::Ending::Quit : GameStage::Ending::Killed;
    Here([&](GameStage& game) { Start(game, ending); });
    Settle(true);
  }

  void LogOut() {
    Note("logs out");
    Here([](GameStage& game) {
      steps::LogOut(game, "Google");
      game.Wait(3);
    });
    Mine().parting = std::exchange(Mine().purse, {});
    Mine().isHers = false;
    Settle(false);
  }

  void LogIn() {
    Note("logs in");
    Here([](GameStage& game) { steps::Restore(game, "Anna"); });
    Mine().isHers = true;
    Mine().purse = inAccount;
    if (!IsHolder()) {
      devices[holder].known = inAccount.won;
      devices[holder].knownPoints = {{inAccount.raceEnd, inAccount.pointsWon}};
    }
    holder = taken;
    Settle(true);
  }

  GameStage phone;
  OtherDevice tablet{phone};
  std::array<Device, 2> devices;
  size_t taken = 0, holder = 0;  // the device that Anna is using, and the one on which the backend has opened the account
  std::string id;
  Purse inAccount;
  std::array<int, 3> allLate{};
  std::map<int64_t, int> allLatePoints;
  int64_t giftDay = 0;
};

class AccountStoryTest : public testing::TestWithParam<int> {};

TEST_P(AccountStoryTest, NothingIsLostOrDoubledBetweenTwoDevices) {
  AccountStory story(GetParam());
  story.Tell();
  if (HasFailure()) FAIL() << "story " << story.line;
}

INSTANTIATE_TEST_SUITE_P(Seeds, AccountStoryTest, StorySeeds(2), testing::PrintToStringParamName());

}  // namespace
}  // namespace ludo
