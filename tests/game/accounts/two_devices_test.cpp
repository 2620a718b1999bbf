#include <random>

#include "accounts/social_handle_manager.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "data/records/user_profile.h"
#include "lobby/main/lobby_main_view.h"
#include "race/leader_board_manager.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/stories.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

namespace steps = account_steps;

struct Purse {
  int coins = 0, gems = 0, exp = 0, level = 0;
  int64_t raceEnd = 0, paidRace = 0;  // of a race that is won, and whose prize hasn't come yet; of the last one that has been paid
  int points = 0, pointsWon = 0, latePoints = 0;  // in that race: all, those won here, and those from elsewhere
  std::array<int, 3> won{}, late{};  // of the coins, gems and exp: what matches and money have brought here, and what came from elsewhere

  static Purse Of(const UserProfile& user) { return {user.coins, user.gems, user.exp, user.level}; }
  static Purse Of(const UserDataModel& user) { return {user.Coins, user.Gems, user.Exp, user.Level}; }
  bool operator==(const Purse& other) const {
    return std::tie(coins, gems, exp, level) == std::tie(other.coins, other.gems, other.exp, other.level);
  }
  friend std::ostream& operator<<(std::ostream& out, const Purse& purse) {
    return out << purse.coins << " coins, " << purse.gems << " gems, " << purse.exp << " exp, level " << purse.level;
  }
};

// How the phone comes back from days without a network, in which the tablet has opened the account.
enum class Return { Running, Started, KilledAtTheNews, KilledAsAGuest, Twice };
LUDO_ENUM_NAMES(Return, Running, Started, KilledAtTheNews, KilledAsAGuest, Twice)

class ReturnTest : public testing::TestWithParam<Return> {
 protected:
  static constexpr const char* LoggedOut = "Logged Out";

  static void Win(GameStage& game, const MatchPrize& prize) {
    game.ComeBackFromMatch(prize);
    game.TapThrough();
    game.Wait(1);
  }
  static void BeginAsGuest(GameStage& game) {
    game.WaitFor(LoggedOut, 30);
    game.Wait(1);
    game.Tap("InfoDialog/Ok");
    steps::WaitForRestart(game);
    game.Wait(3);
  }

  void ComeBack() {
    if (GetParam() == Return::Running || GetParam() == Return::Twice) {
      phone.SetOnline(true);
      phone.WaitFor(LoggedOut, 30);
      phone.Wait(1);
    } else {
      phone.End(GameStage::Ending::Quit);
      phone.SetOnline(true);
      if (GetParam() == Return::KilledAsAGuest) phone.Backend().Fail("save_user", {Fault::Refused});
      phone.Launch();
    }
    if (GetParam() == Return::KilledAtTheNews) {
      phone.WaitFor(LoggedOut, 30);
      phone.Wait(1);
      return phone.End(GameStage::Ending::Killed);
    }
    if (GetParam() == Return::Twice) {
      phone.TapAt({20, 20});
      phone.SetOnline(false);
      Win(phone, {.coins = 7});
      phone.SetOnline(true);
    }
    BeginAsGuest(phone);
    if (GetParam() == Return::KilledAsAGuest) {
      phone.End(GameStage::Ending::Killed);
      phone.Backend().Heal();
      phone.Start();
      phone.Wait(3);
    }
  }

  GameStage phone;
  OtherDevice tablet{phone};
};

TEST_P(ReturnTest, BringsHomeWhatThePhoneHasWonOnce) {
  const std::string key = "key_green";  // two of them open no city
  phone.StartInLobby({.level = 1, .coins = 1000, .gems = 20, .cities = 2});
  steps::LogIn(phone, "Google", "Anna");
  const std::string id = GameStage::User().UserId;
  phone.Wait(1);
  phone.SetOnline(false);
  Win(phone, {.coins = 300, .gems = 2, .exp = 30, .items = {{key, 1}}});
  ASSERT_EQ(GameStage::User().level, 2);

  Purse expected;
  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    game.TapThrough();
    EXPECT_EQ(GameStage::User().coins, 1000);
    Win(game, {.coins = 50, .exp = 30, .items = {{key, 1}}});
    EXPECT_EQ(GameStage::User().level, 2) << "both have had its chest";
    expected = Purse::Of(GameStage::User());
  });
  ComeBack();
  expected.coins += GetParam() == Return::Twice ? 307 : 300;
  expected.gems += 2;
  expected.exp += 30;
  expected.level++;
  for (const bool isFirst : {true, false})
    tablet.Do([&](GameStage& game) {
      if (isFirst)
        for (const auto& reward : ChestData::GetRewardsData(DataManager::Instance()->GetLevelUpDataByLevel(2)->chests)) {
          if (reward->rewardType == RewardType::Coin) expected.coins += reward->rewardValue;
          if (reward->rewardType == RewardType::Gem) expected.gems += reward->rewardValue;
        }
      game.Restart();
      game.TapThrough();
      game.Wait(1);
      EXPECT_EQ(Purse::Of(GameStage::User()), expected);
      EXPECT_EQ(GameStage::CountOf(key), 2);
      EXPECT_EQ(Purse::Of(*game.Backend().Player(id)), expected);
    });
}

TEST(LateIncome, ShowsOnTheCountersOfALobbyThatIsOpenAlready) {
  GameStage phone;
  OtherDevice tablet(phone);
  phone.StartInLobby({.level = 5, .coins = 1000, .gems = 20});
  steps::LogIn(phone, "Google", "Anna");
  phone.SetOnline(false);
  phone.ComeBackFromMatch({.coins = 300, .gems = 2});
  phone.TapThrough();
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    game.TapThrough();
    game.End(GameStage::Ending::Quit);
    game.SetOnline(false);
    game.Start();
    game.TapThrough();
  });
  phone.SetOnline(true);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  tablet.Do([](GameStage& game) {
    EXPECT_EQ(game.TextOf("LobbyMainView/Coins"), "1 000");
    game.SetOnline(true);
    game.Wait(15);
    EXPECT_EQ(game.TextOf("LobbyMainView/Coins"), "1 300");
    EXPECT_EQ(game.TextOf("LobbyMainView/Gems"), "22");
  });
}

// Else the account could be asked for it again, or pay twice what the match of this name has won.
TEST(LateIncome, IsRememberedThoughItWasNothing) {
  GameStage phone;
  phone.StartInLobby({.coins = 1000});
  phone.SetOnline(false);
  UserDataModel account;
  const auto lost = std::make_shared<GainModel>();
  lost->Name = "prize-0123456789ab";
  account.Late = {lost};
  DataManager::Instance()->ReceiveLate(account);
  phone.Kill();
  EXPECT_TRUE(DataManager::Instance()->userData->journal.Has(lost->Name));
  EXPECT_EQ(GameStage::User().coins, 1000);
}

// The packaged race runs from Monday for six days, and its prize waits for one more.
constexpr int64_t Tuesday = 1'767'657'600'000'000;

void JoinRaceAsAnna(GameStage& phone) {
  phone.clock->SetUtc(Tuesday);
  phone.StartInLobby({.level = 6, .cities = 2});
  phone.WaitFor("JoinRace");
  phone.Wait(0.5);
  phone.Tap("JoinRace");
  phone.TapAndWait("SelectModeView/Close");
  steps::LogIn(phone, "Google", "Anna");
}

TEST_P(ReturnTest, BringsThePointsOfARaceToThatRaceOnce) {
  const auto points = [] { return LeaderBoardManager::Instance()->GetUserScore(); };
  const auto score = [](GameStage& game, int more) {
    LeaderBoardManager::Instance()->UpdateOwnerScore(more);
    Win(game, {.coins = 1});
  };
  JoinRaceAsAnna(phone);
  score(phone, 100);
  phone.SetOnline(false);
  score(phone, 70);
  EXPECT_EQ(points(), 170);

  tablet.Do([&](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
    game.TapThrough();
    EXPECT_EQ(points(), 100);
    score(game, 5);
  });
  ComeBack();
  for (int time = 0; time < 2; time++)
    tablet.Do([&](GameStage& game) {
      game.Restart();
      EXPECT_EQ(points(), 175);
    });
  phone.clock->Advance(7 * 24 * 3'600'000'000);
  tablet.Do([&](GameStage& game) {
    game.Restart();
    EXPECT_EQ(points(), 0) << "in the next race";
  });
}

INSTANTIATE_TEST_SUITE_P(Ways, ReturnTest,
                         testing::Values(Return::Running, Return::Started, Return::KilledAtTheNews, Return::KilledAsAGuest, Return::Twice),
                         [](const auto& way) { return EnumName(way.param); });

// The player closed the news that the account is open elsewhere, and bought all the same.
TEST(FormerDevice, SellsForTheAccount) {
  GameStage phone;
  OtherDevice tablet{phone};
  phone.StartInLobby({.level = 5, .cities = 2});
  steps::LogIn(phone, "Google", "Anna");
  phone.Wait(1);
  phone.End(GameStage::Ending::Quit);
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
  });
  phone.Launch();
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.TapAt({20, 20});
  phone.WaitForFirstScreen();
  ViewManager::Instance()->Change<ShopView>();
  phone.WaitFor("Logged Out", 30);
  phone.Wait(0.5);
  phone.TapAt({20, 20});
  phone.Wait(0.5);
  phone.TapAndWait("ludo.coins.2");
  phone.TapAndWait("StorePay", 2);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);
  EXPECT_EQ(GameStage::User().coins, 1000) << "of the guest";
  tablet.Do([](GameStage& game) {
    game.Restart();
    EXPECT_EQ(GameStage::User().coins, 1000 + 28'000);
  });
}

// The phone gets its account back, and with it what it has won in between, but then finds no backend.
TEST(LatePoints, StayThoughTheyCameToAStartWithoutANetwork) {
  GameStage phone;
  OtherDevice tablet{phone};
  JoinRaceAsAnna(phone);
  phone.SetOnline(false);
  LeaderBoardManager::Instance()->UpdateOwnerScore(70);
  phone.ComeBackFromMatch({.coins = 1});
  tablet.Do([](GameStage& game) {
    game.Start();
    game.Wait(3);
    steps::Restore(game, "Anna");
  });
  phone.SetOnline(true);
  phone.WaitFor("Logged Out", 30);
  phone.Wait(1);
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.Wait(3);

  steps::OpenSheet(phone, "Google");
  steps::FillSheet(phone, "Anna");
  steps::Choose(phone, "Remote");
  phone.Wait(0.5);
  for (const char* path : {"get_user", "config", "save_user"}) phone.Backend().Fail(path, {Fault::Refused});
  phone.Tap("InfoDialog/Ok");
  steps::WaitForRestart(phone);
  phone.ComeBackFromMatch({.coins = 1});
  phone.End(GameStage::Ending::Killed);
  phone.Backend().Heal();
  phone.Start();
  EXPECT_EQ(LeaderBoardManager::Instance()->GetUserScore(), 70);
}

// Anna has one account and two devices. For a week she takes up now this one and now that one, with a network or without, and plays, wins,
// pays, logs in and out. What is hers is known to the last coin: the account goes on from whatever the device that holds it has told the
// backend. What she has won on the other one comes to it as soon as that has a network, and to her with the next start.
class AccountStory {
 public:
  explicit AccountStory(int seed) : random(static_cast<unsigned>(seed)), line(std::to_string(seed) + ":") { devices[1].other = &tablet; }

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
    // A device that isn't Anna's any more is refused.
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
    bool isWhole = false;  // the run has had a network
    Purse purse;
    std::optional<Purse> parting;        // the last save before a log-out, which the backend hasn't had yet
    std::array<int, 3> known{};          // of what was won here, when the other one took the account
    std::map<int64_t, int> knownPoints;  // by the end of their race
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

  // In the lobby, or where the game says that it has lost its player.
  static void Arrive(GameStage& game) {
    const auto hasArrived = [&game] {
      if (game.IsShown("ConsentForm/Accept")) game.Tap("ConsentForm/Accept");
      return GameStage::IsInLobby() || game.IsShown(LoggedOut);
    };
    game.WaitUntil(hasArrived, 30, "the lobby");
  }

  // Through all that the lobby shows. With a network she joins each race, and is far ahead.
  void ComeToRest(GameStage& game) {
    const std::string invitation = "LeaderBoardTutorialDialog/Close", prize = "LeaderBoardDialog/RacePlay";
    const auto stop = [&] { return game.IsShown(LoggedOut) || game.IsShown(invitation) || game.IsShown(prize); };
    for (game.TapThrough(stop); stop() && !game.IsShown(LoggedOut) && !testing::Test::HasFailure(); game.TapThrough(stop)) {
      game.Wait(1);
      if (game.IsShown(LoggedOut)) return;
      if (game.IsShown(prize)) {
        game.TapAndWait(prize);
        if (!Mine().isOnline) game.TapAndWait("ProblemExplanationDialog/Ok");  // it waits for a network
      } else if (!Mine().isOnline) {
        game.TapAndWait(invitation);
      } else {
        TakeRacePrize();  // that of the week before
        Note("joins a race");
        game.TapAndWait("JoinRace");
        game.TapAndWait("SelectModeView/Close");
        EnterRace(EndOfRace());
        Score(500);
      }
    }
  }

  static bool IsRacing() { return LeaderBoardManager::Instance()->IsPlayerRacing(); }
  int64_t EndOfRace() const { return Now() + std::lround(LeaderBoardManager::Instance()->RemainingTimeLeaderBoard()); }
  void EnterRace(int64_t end) {
    Purse& purse = Mine().purse;
    purse.raceEnd = end;
    purse.points = purse.pointsWon = purse.latePoints = 0;
  }
  void Score(int points) {
    LeaderBoardManager::Instance()->UpdateOwnerScore(points);
    DataManager::Instance()->SaveUserData();
    Mine().purse.points += points;
    Mine().purse.pointsWon += points;
  }

  // It comes once, at the latest a day after the end.
  void TakeRacePrize() {
    Purse& purse = Mine().purse;
    if (purse.raceEnd == 0 || Now() < purse.raceEnd) return;
    Purse with = purse;
    with.coins += 6000;
    with.gems += 120;
    with.paidRace = std::exchange(with.raceEnd, 0);
    const bool isDue = Mine().isOnline && Now() > purse.raceEnd + 25 * 3600;
    if (isDue || Purse::Of(GameStage::User()) == with) Note("gets the race's prize"), purse = with;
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
    phone.Frames(2);  // whoever is open sees the jump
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

  // Lets the game come to rest, and compares.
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

  // Less than was known is no debt.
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

  // Before all else, so that they count for the prize.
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

  // Which has the chests of new levels.
  void ShowLobbyAgain() {
    Here([this](GameStage& game) {
      ViewManager::Instance()->Change<LobbyMainView>();
      ComeToRest(game);
    });
  }

  // With the chests of the levels that it leads to.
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
    Mine().purse.coins += 28'000;
    Mine().purse.won[0] += 28'000;
    Settle(false);
  }

  // There is one a day, on whichever device.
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
  size_t taken = 0, holder = 0;  // the device in her hands, and the one on which the backend has the account open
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
