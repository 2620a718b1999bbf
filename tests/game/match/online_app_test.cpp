#include <deque>

#include "app_match_stage.h"
#include "core/managers/restart_manager.h"
#include "core/ui/info_dialog.h"
#include "core/util/util.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_settings.h"
#include "match/board/token.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/hud/game_view_controller.h"
#include "net/rooms/network_game_service.h"
#include "services/localisation/localization_service.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

// People meet through the lobby and its set-up screens, each with the whole app on a device of their own.

namespace ludo {
namespace {

class OnlineAppTest : public AppMatchStage {
 protected:
  // Anna, on this device, and Ben meet in a match. She comes first and is its master.
  void Meet(const MatchChoice& choice) {
    StartInLobby({.level = 9});
    ben.emplace(*this);
    ben->Do([&](GameStage& his) {
      his.StartInLobby({.name = "Ben", .level = 9});
      Choose(his, choice);
    });
    Choose(*this, choice);
    Tap("Start");
    Wait(1);
    ben->Do([](GameStage& his) { his.Tap("Start"); });
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
    Wait(5);
    ASSERT_EQ(Room()->GetRealPlayersCount(), 2);
    ASSERT_TRUE(Match().IsMasterClient());
  }
  static PlayerPanelBase& Panel() { return *GameViewController::Instance()->PlayerPanels().front(); }
  // Anna plays by taps, and buys nothing.
  void PlayUntil(const std::function<bool()>& condition) {
    TappingPlayer anna(*this);
    anna.rerolls = 0;
    for (int i = 0; i < 900 && !condition(); i++) {
      IsShown("TakeOver") ? Tap("TakeOver") : void(anna.TapOffer());
      Wait(0.2);
    }
    ASSERT_TRUE(condition());
  }
  // Everybody has had a turn, whoever has played it.
  void ExpectARoundToBePlayed() {
    const int round = ben->Ask([] { return Room()->GameRound(); });
    WaitUntil([&] { return ben->Ask([] { return Room()->GameRound(); }) >= round + 2; }, 180, "a whole round");
  }
  static std::string TokensInRoom() {
    std::string text;
    for (const auto& token : Room()->GetAllTokens()) text += token->ToString();
    return text;
  }
  // "app_game_connect True, ...": the events of the match since the last question, each with the one parameter that matters here.
  static std::string Reported() {
    std::string text;
    for (const auto& event : std::exchange(SentEvents(), {})) {
      if (!event.name.starts_with("app_m") && !event.name.starts_with("app_game") && !event.name.starts_with("gp_game")) continue;
      text += (text.empty() ? "" : ", ") + event.name;
      for (const char* key : {"is_reconnecting", "failed_reason", "action_type", "users_position", "reconnect_time"})
        if (!event[key].empty()) text += " " + (key == std::string_view("reconnect_time") ? event[key].substr(0, 1) : event[key]);
    }
    return text;
  }

  std::optional<OtherDevice> ben;
};

TEST_F(OnlineAppTest, StrangersMeetOnlyInTheSameCityModeAndNumber) {
  struct Stranger {
    const char *name, *city;
    MatchChoice choice;
    int versionsAhead = 0;
  };
  // Anna's room is the oldest and has a free seat until Eve comes. The stake is everybody's own affair.
  const Stranger strangers[] = {{"Ben", "accra", {}},
                                {"Cleo", "lagos", {.gameMode = "Classic"}},
                                {"Dan", "lagos", {.playersCount = 4}},
                                {"Flo", "lagos", {}, 1},
                                {"Eve", "lagos", {.stakeSteps = 1}}};
  StartInLobby({.level = 9, .cities = 2, .city = "lagos"});
  Choose(*this);
  std::deque<OtherDevice> devices;
  for (const Stranger& one : strangers)
    devices.emplace_back(*this).Do([&](GameStage& device) {
      device.StartInLobby({.name = one.name, .level = 9, .cities = 2, .city = one.city});
      User().matchMakingVersion += one.versionsAhead;
      Choose(device, one.choice);
    });
  Tap("Start");
  for (OtherDevice& device : devices) {
    Wait(0.5);
    device.Do([](GameStage& own) { own.Tap("Start"); });
  }
  Wait(2);
  ASSERT_TRUE(IsStarted());
  EXPECT_EQ(Match().LudoPlayers()[1]->PlayerName, "Eve");
  EXPECT_EQ(User().coins, 900);
  devices.back().Do([](GameStage&) { EXPECT_EQ(User().coins, 800); });
  EXPECT_EQ(Rooms().Core().RoomCount(), 5U);
}

// Whatever somebody has written into their room, the others pay what their buttons said.
TEST_F(OnlineAppTest, NobodyElseNamesThePlayersFee) {
  StartInLobby({.level = 9, .coins = 1'000'000, .cities = 10, .city = "lagos"});
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9, .cities = 10, .city = "lagos"});
    Choose(his);
    his.Tap("Start");
    his.Wait(1);
    Room()->SetCustomProperties({{"GameRoomId", "group_cape_town"}});
  });
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  ASSERT_EQ(Room()->GetRealPlayersCount(), 2);
  EXPECT_EQ(User().coins, 999'900);
}

// Nor does anybody there name what she has staked, and therefore wins.
TEST_F(OnlineAppTest, WhoComesBackWinsWhatTheyHaveStaked) {
  ASSERT_NO_FATAL_FAILURE(Meet({.stakeSteps = 1}));
  const std::string stake = GameData::Match().FeeMultiplierId();
  ben->Do([](GameStage&) {
    const int slot = SeatOf("Anna").SlotIndex;
    Room()->GetPlayerStatic(slot)->MultiplierId = "another one";
    Room()->GetPlayerDynamic(slot)->RerollPrice++;
    Room()->UpdatePlayerDynamic();
    Room()->SetCustomProperties({{"GameRoomId", "group_cape_town"}, {"GameTypeId", static_cast<int>(EGameType::MultiplayerWithFriends)}});
  });
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  EXPECT_EQ(GameData::Match().FeeMultiplierId(), stake);
  EXPECT_EQ(GameData::GetGamePrice(), 200);
  EXPECT_EQ(GameData::RewardData()->rewardMultiplier, 2);
  EXPECT_FALSE(Match().IsPlayWithFriends()) << "which would pay nothing";
}

// A room closes shortly before its bots come. One that is closed from the start would stay without people.
TEST_F(OnlineAppTest, TheRoomsOfEveryCityStayOpenForSomeSeconds) {
  StartInLobby();
  const auto settings = LudoNetworkGameSettings::Load();
  EXPECT_GT(settings->EmptyRoomLiveTimeInMilliseconds, 0);
  EXPECT_GT(settings->CountdownTimersUpdateFrequency, 0);
  for (const auto& city : Config().roomsData) {
    const auto untilBots = static_cast<float>(DataManager::Instance()->CountDownTime - city->roomGroup->botCountdownTime);
    EXPECT_GE(untilBots - settings->BotInitializationTimeBuffer, 3) << city->id;
  }
}

TEST_F(OnlineAppTest, WithOnlyBotsAQuickMatchIsNobodyElsesToJoin) {
  StartInLobby();
  Config().onlyBots = true;
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben"});
    Choose(his);
  });
  Tap("Start");
  Wait(1);
  ben->Do([](GameStage& his) { his.Tap("Start"); });
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(Room()->GetRealPlayersCount(), 1);
}

TEST_F(OnlineAppTest, FriendsMeetByTheCodeSeeEachOthersSkinsAndComeBackAfterAKill) {
  StartInLobby({.level = 9});
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  const std::string code = TextOf("RoomCodeDialog/Number");
  ben.emplace(*this);
  ben->Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9, .equipped = {"dice_kente", "token_parrot"}});
    his.Tap("FriendsAndLocal");
    his.Wait(0.5);
    his.Tap("RoomCode");
    his.Type(code);
    his.Tap("Join");
    his.WaitFor("RoomCodeDialog/Number");
  });
  Wait(1);
  Tap("RoomCodeDialog/Start");
  Wait(5);

  const auto isShownAs = [](const std::string& name, const std::string& dice, const std::string& token) {
    const auto skinOf = [](const std::string& id) { return dynamic_cast<SkinnedCollectionItemData&>(*FindConfiguredItem(id)).skin; };
    LudoPlayer& seat = SeatOf(name);
    const auto& layers = skinOf(token)->layers;
    const bool hasToken =
        std::ranges::any_of(layers, [&](const auto& layer) { return layer->Image == seat.Tokens[0]->tokenImage->sprite; });
    return hasToken && seat.PlayerDiceSkin == skinOf(dice);
  };
  for (const char* when : {"at the start", "after the kill"}) {
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match")) << when;
    EXPECT_EQ(Room()->Name(), code);
    EXPECT_TRUE(isShownAs("Ben", "dice_kente", "token_parrot")) << when;
    EXPECT_TRUE(isShownAs("Anna", "dice_classic", "token_classic")) << when;
    EXPECT_EQ(User().coins, 1000);
    if (when == std::string_view("at the start")) Kill();
  }
  ExpectARoundToBePlayed();
}

TEST_F(OnlineAppTest, AFriendsRoomWhoseCodeIsTakenGetsAnother) {
  StartInLobby({.level = 9});
  std::set<std::string> taken;
  Rooms().Core().refuseEntry = [&](auto&, const std::string& code) -> std::optional<RoomsCore::Refusal> {
    if (taken.size() == 3 || !taken.insert(code).second) return {};
    return RoomsCore::Refusal{EFailToJoinReason::GameIdAlreadyExists};
  };
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  EXPECT_EQ(taken.size(), 3U);
  EXPECT_FALSE(taken.contains(TextOf("RoomCodeDialog/Number")));
}

// Their first match against strangers has no way out, but friends may never come.
TEST_F(OnlineAppTest, ANewPlayerCanLeaveARoomInWhichTheyWaitForFriends) {
  StartInLobby({.level = 9, .finishedMatches = 0, .abValues = {{"skipTutorial", 0}}});
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  Quit();
  EXPECT_TRUE(WaitUntil(IsInLobby));
}

// --- away and back ---

enum class Absence { LostConnection, DeadLine, ShortPause, LongPause, Killed };

class ComingBackTest : public OnlineAppTest, public testing::WithParamInterface<std::pair<const char*, Absence>> {};

TEST_P(ComingBackTest, TheMasterHandsOverAndFindsTheSameMatchAgain) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4}));
  const std::string name = Room()->Name();
  const Absence absence = GetParam().second;
  const auto isBenMaster = [this] { return ben->Ask([] { return Match().IsMasterClient(); }); };
  switch (absence) {
    case Absence::LostConnection:
    case Absence::DeadLine:
      Rooms().LoseConnection(User().UserPublicId(), absence == Absence::DeadLine ? LocalRooms::Notice::Nobody : LocalRooms::Notice::Both);
      WaitUntil(isBenMaster, 12, "the hand-over");
      break;
    case Absence::ShortPause:
    case Absence::LongPause:
      engine.SetSuspended(true);
      WaitUntil(isBenMaster, 1, "the hand-over");
      absence == Absence::ShortPause ? Wait(5) : ExpectARoundToBePlayed();
      engine.SetSuspended(false);
      break;
    case Absence::Killed:
      End(Ending::Killed);
      Rooms().bestRegion = "elsewhere";  // the room stays where it is
      ExpectARoundToBePlayed();
      Start();
      break;
  }
  Wait(5);
  ASSERT_TRUE(IsStarted());
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_EQ(Match().OwnerPlayer()->PlayerName, "Anna");
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  EXPECT_FALSE(Match().IsMasterClient());
  EXPECT_EQ(ben->Ask([] { return static_cast<IPlayersProvider&>(Match()).GetOwnedPlayers().size(); }), 3U)
      << "his own seat and the bots', but no longer hers";
  EXPECT_EQ(User().coins, 900);
  ExpectARoundToBePlayed();
  WaitUntil([this] { return TokensInRoom() == ben->Ask(TokensInRoom); }, 5, "the same board on both devices");
}

INSTANTIATE_TEST_SUITE_P(After, ComingBackTest,
                         testing::Values(std::pair("LostConnection", Absence::LostConnection), std::pair("DeadLine", Absence::DeadLine),
                                         std::pair("ShortPause", Absence::ShortPause), std::pair("LongPause", Absence::LongPause),
                                         std::pair("Killed", Absence::Killed)),
                         [](const auto& info) { return info.param.first; });

TEST_F(OnlineAppTest, EveryAttemptToComeBackIsMadeAndReportedOnce) {
  StartInLobby();
  Reported();
  ASSERT_TRUE(Play());
  EXPECT_EQ(Reported(),
            "app_master_connect False, app_game_connect False, app_multiplayer_start False, gp_game_started, gp_game_leaderboard_started");

  Rooms().isReachable = false;
  Rooms().LoseConnection(User().UserPublicId());
  const std::string failure = "app_game_reconnectStart, app_master_connectFail True, app_multiplayer_disconnect ExceptionOnConnect";
  for (bool isReachable : {false, true}) {
    Wait(3);
    EXPECT_EQ(Reported(), failure);
    Rooms().isReachable = isReachable;
    Tap("Retry");
  }
  Wait(3);
  EXPECT_EQ(Reported(), "app_game_reconnectStart, app_master_connect True, app_game_connect True, app_multiplayer_start True 1");

  // The line breaks again while a refused attempt waits for its repetition.
  Rooms().LoseConnection(User().UserPublicId(), LocalRooms::Notice::Client);
  Wait(9.5);
  Rooms().Core().refuseEntry = [](auto&, auto&) { return RoomsCore::Refusal{EFailToJoinReason::FoundActiveJoiner}; };
  Wait(2);
  Reported();
  ASSERT_TRUE(WaitUntil([] { return Reported().find("joinFail") != std::string::npos; }));
  Rooms().Core().refuseEntry = nullptr;
  Rooms().LoseConnection(User().UserPublicId());
  Wait(3);
  EXPECT_EQ(Reported(), "app_game_reconnectStart, app_master_connect True, app_game_connect True, app_multiplayer_start True 0");

  Quit();
  Wait(1);
  EXPECT_EQ(Reported(),
            "gp_game_quit quit, app_multiplayer_leave, gp_game_finished 2, gp_game_leaderboard_finished, app_multiplayer_end True");
}

TEST_F(OnlineAppTest, AMatchThatIsGoneIsExplainedAndCostsNoSecondStake) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play({.stakeSteps = 1}));
  Kill(9 * 3600);
  ASSERT_TRUE(WaitFor("ProblemExplanationDialog/Panel"));
  EXPECT_EQ(TextOf("ProblemExplanationDialog/Description"), LocalizationService::RoomNotFoundDescription);
  Tap("Ok");
  ASSERT_TRUE(WaitUntil(IsInLobby));
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 800);
  errors.clear();  // that the room is gone
}

TEST_F(OnlineAppTest, WhatTheBoardHasGivenIsNotForOthersToSay) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  const int slot = Match().OwnerPlayer()->SlotIndex, gems = User().gems;
  ben->Do([&](GameStage&) {
    Room()->AddPlayerReward(slot, RewardType::Coin, -500, RewardType::Coin);
    Room()->AddPlayerReward(slot, RewardType::Gem, -500, RewardType::Gem);
    Room()->AddPlayerReward(slot, RewardType::Exp, 2'000'000'000, std::nullopt);
    Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  });
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Kill();
  EXPECT_EQ(User().coins, 900);
  EXPECT_EQ(User().gems, gems);
  EXPECT_EQ(User().level, 9);
}

// Neither the disk nor the backend has taken her prize, but the room still knows who has won.
TEST_F(OnlineAppTest, APrizeThatCouldBeKeptNowhereIsPaidByTheRoomAfterAKill) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  SetDiskFull(true);
  Backend().Fail("", {Fault::Refused});
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Wait(2);
  const int coins = User().coins;
  EXPECT_GT(coins, 900);

  Kill(60);
  EXPECT_EQ(User().coins, 900);
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  Wait(2);
  EXPECT_EQ(User().coins, coins);
  SetDiskFull(false);
  Backend().Heal();
  Wait(3);
  Kill();
  EXPECT_EQ(User().coins, coins);
  errors.clear();  // of all requests that were refused
}

// Without a network it was taken for a problem, and its "Retry" began the finished match anew behind the result.
TEST_F(OnlineAppTest, WhoTapsExitJustAfterTheEndSeesTheResult) {
  StartInLobby({.level = 9});
  SetOnline(false);
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Bots");
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against the computer"));
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitUntil([] { return !Match().CurrentRoom(); }));
  Tap("Bar/Exit");
  ASSERT_TRUE(WaitFor("GameFinishDialog/Container"));
  EXPECT_FALSE(IsShown("ProblemExplanationDialog/Panel"));
}

TEST_F(OnlineAppTest, NobodyIsLedToAMatchWhoseFeeCouldBeKeptNowhere) {
  StartInLobby({.level = 9});
  SetDiskFull(true);
  DataManager::Instance()->SaveUserData();  // so that the backend knows more than the device
  ASSERT_TRUE(WaitFor("InfoDialog/Ok"));
  Wait(0.5);
  Backend().Fail("save_user_data", {Fault::Refused});
  Tap("InfoDialog/Ok");
  ASSERT_TRUE(Play({}));
  Wait(2);
  EXPECT_EQ(User().coins, 900);
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 1000);
  SetDiskFull(false);
  Backend().Heal();
  errors.clear();  // of the requests that were refused
}

// The service is away, and the match goes on without her.
TEST_F(OnlineAppTest, WhoCantGoBackToAMatchYetPlaysSomethingElseMeanwhile) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4, .stakeSteps = 1}));
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());

  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Bots");
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against the computer"));
  EXPECT_EQ(Match().LudoPlayers().size(), 2U);
  Wait(3);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the same match"));
  EXPECT_TRUE(Match().IsPlayWithBots());
  Quit();
  ASSERT_TRUE(TappingPlayer(*this).PlayToLobby());

  Rooms().isReachable = true;
  Tap("Sandbox");
  Wait(0.5);
  Tap("Multiplayer/Check");
  Tap("SettingsView/Play");
  Tap("Later");
  Tap("SettingsView/Close");
  Wait(1);
  Tap("Play");
  Tap("Later");
  EXPECT_TRUE(IsInLobby());
  Tap("Play");
  Tap("Continue");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the first match"));
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_EQ(Match().LudoPlayers().size(), 4U);
  EXPECT_EQ(User().coins, 800);
  ExpectARoundToBePlayed();
}

TEST_F(OnlineAppTest, AMatchThatWaitsIsNotTakenForTheNextOne) {
  StartInLobby({.level = 9, .abValues = {{"gameLooping", 1}}});
  ASSERT_TRUE(Play({.playersCount = 4, .stakeSteps = 1}));
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;

  for (const char* answer : {"Later", "Continue"}) {
    SCOPED_TRACE(answer);
    StartMatch({.playersCount = 2, .gameType = EGameType::Training});
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat != Match().OwnerPlayer()) Room()->AddFinishedPlayer(seat->SlotIndex);
    ASSERT_TRUE(WaitFor("GameFinishDialog/PlayAgain"));
    Wait(2);
    Tap("GameFinishDialog/PlayAgain");
    Wait(1);
    Tap(answer);
    if (answer == std::string("Later")) ASSERT_TRUE(WaitUntil(IsInLobby));
  }
  ASSERT_TRUE(WaitUntil([&] { return IsStarted() && Room()->Name() == name; }, 30, "the match that waited"));
  EXPECT_EQ(Match().LudoPlayers().size(), 4U);
  EXPECT_EQ(User().coins, 1000 - 200 - 2 * 100);
}

// Meanwhile she has won another match, and has seen as much of its end as this one still has to show.
TEST_F(OnlineAppTest, WhoseMatchHasEndedWithoutThemSeesItsResult) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4}));
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  StartMatch({.playersCount = 2, .gameType = EGameType::Training});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
  Room()->AddFinishedPlayer(Match().GetOwnerSlotIndex());
  ASSERT_TRUE(TappingPlayer(*this).PlayUntil([] { return DialogManager::Instance()->Get<ChestRewardOpenDialog>() != nullptr; }));
  Frames();
  End(Ending::Killed);
  ben->Do([](GameStage&) {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat->PlayerName != "Anna") Room()->AddFinishedPlayer(seat->SlotIndex);
  });
  Start();
  EXPECT_TRUE(WaitFor("GameFinishDialog/Container"));
}

// The region of her match is down, and the others aren't.
TEST_F(OnlineAppTest, WhoCantGoBackToAMatchMayGiveItUpForAnother) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  const std::string name = Room()->Name();
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  for (const char* answer : {"Stay", "Quit"}) {
    Wait(0.5);
    Tap("Play");
    Tap("Quit");
    Wait(0.5);
    EXPECT_TRUE(IsShown(LocalizationService::DefaultQuitDescription));
    Tap(answer);
    EXPECT_EQ(User().lastUncompleteRoomId, answer == std::string("Stay") ? name : "");
  }
  Wait(0.5);
  ASSERT_TRUE(Play());
  EXPECT_NE(Room()->Name(), name);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  EXPECT_NE(Room()->Name(), name);
  EXPECT_EQ(User().coins, 800);
}

// A phone knows of a change of its network long before the service does.
TEST_F(OnlineAppTest, FriendsComeBackWhileTheServiceStillHoldsTheirOldLine) {
  StartInLobby({.level = 9});
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  const std::string code = TextOf("RoomCodeDialog/Number");
  ben.emplace(*this);
  ben->Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9});
    his.Tap("FriendsAndLocal");
    his.Wait(0.5);
    his.Tap("RoomCode");
    his.Type(code);
    his.Tap("Join");
    his.WaitFor("RoomCodeDialog/Number");
  });
  const auto changeNetwork = [this](const char* when) {
    Wait(1);
    const std::string id = ben->Ask([] { return User().UserPublicId(); });
    Rooms().LoseConnection(id, LocalRooms::Notice::Client);
    Wait(1);
    ASSERT_FALSE(ben->Ask([] { return Room() != nullptr; })) << when;
    EXPECT_TRUE(WaitUntil([this] { return ben->Ask([] { return Room() != nullptr; }); }, 15)) << when;
  };
  changeNetwork("while they wait");
  Wait(1);
  Tap("RoomCodeDialog/Start");
  ASSERT_TRUE(WaitUntil([this] { return ben->Ask(IsStarted); }, 30, "the match"));
  changeNetwork("in the match");
  EXPECT_TRUE(ben->Ask(IsStarted));
  EXPECT_EQ(ben->Ask([] { return Room()->Name(); }), code);
  ExpectARoundToBePlayed();
}

TEST_F(OnlineAppTest, ARegionThatFailsIsLeft) {
  StartInLobby();
  Rooms().bestRegion = "elsewhere";
  Choose(*this);
  Tap("Start");
  ASSERT_TRUE(WaitFor("ProblemExplanationDialog/Panel"));
  Rooms().bestRegion = "local";
  Tap("Ok");
  ASSERT_TRUE(WaitFor("SelectModeView/Container"));
  Wait(0.5);
  Tap("Start");
  EXPECT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(User().coins, 900);
}

TEST_F(OnlineAppTest, TheNewsOfAnotherLogInLeavesAWayOutOfARoomThatDoesNotExist) {
  StartInLobby({.level = 9});
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("RoomCode");
  Type("019999");
  Tap("Join");
  ASSERT_TRUE(WaitFor("InfoDialog/Panel"));
  EXPECT_EQ(TextOf("InfoDialog/Description"), LocalizationService::RoomNotAvailableDescription);
  Backend().Fail("save_user_data", {Fault::Status, 440});
  DataManager::Instance()->SaveUserData();
  ASSERT_TRUE(WaitUntil([this] { return TextOf("InfoDialog/Description") == LocalizationService::MultipleLoginDetected; }));
  Backend().Heal();
  TapAt({30, 1890});
  Wait(1);
  ASSERT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  Tap("Exit");
  Tap("Ok");
  EXPECT_TRUE(WaitUntil(IsInLobby));
}

// The first search shows in which frame its connection is there.
TEST(SearchTest, ARestartMayComeInTheFrameInWhichASearchGetsItsConnection) {
  int untilConnected = 0;
  for (int early = -1; early < 3; early++) {
    GameStage game;
    game.StartInLobby({.level = 9});
    AppMatchStage::Choose(game);
    game.Tap("Start");
    game.WaitUntil([] { return Scenes::ActiveName() == "Ludo"; });
    const auto isConnected = [] { return NetworkGameService::Instance()->NetworkGameRunner().ConnectedToMaster(); };
    if (early < 0) {
      for (; !isConnected(); game.Frames()) ASSERT_LT(++untilConnected, 600);
      continue;
    }
    game.Frames(untilConnected - early);
    RestartManager::Instance()->RestartApp();
    game.Wait(3);
    EXPECT_EQ(game.errors, std::vector<std::string>()) << early;
    EXPECT_EQ(GameStage::User().coins, 1000);
  }
}

// As when the player confirms the news of another log-in. The first attempt shows in which frame the answer comes.
TEST(SearchTest, ARestartMayComeJustBeforeTheAnswerThatARoomIsGone) {
  int untilAnswer = 0;
  for (const bool restarts : {false, true}) {
    GameStage game;
    game.StartInLobby({.level = 9});
    game.Tap("FriendsAndLocal");
    game.Wait(0.5);
    game.Tap("RoomCode");
    game.Type("019999");
    game.Tap("Join");
    if (!restarts) {
      for (; !DialogManager::Instance()->Get<InfoDialog>(); game.Frames()) ASSERT_LT(++untilAnswer, 600);
      continue;
    }
    game.Frames(untilAnswer - 1);
    bool hasRestarted = false;
    game.engine.AddHook(FrameStep::InterfaceEvents, [&] {
      if (!std::exchange(hasRestarted, true)) RestartManager::Instance()->RestartApp();
    });
    game.Frames();
    EXPECT_TRUE(game.WaitUntil(GameStage::IsInLobby));
    EXPECT_EQ(game.errors, std::vector<std::string>());
  }
}

// Whoever made the oldest room is there, and never gives anybody a seat.
TEST_F(OnlineAppTest, ASearchLeavesARoomWhoseMakerIsSilent) {
  StartInLobby({.level = 9});
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9});
    NetworkGameService& service = *NetworkGameService::Instance();
    service.Initialize(User().UserPublicId(), *LudoNetworkGameSettings::Load());
    NetworkGameRunner& runner = service.NetworkGameRunner();
    Task<bool> connecting = runner.ConnectToMaster("local");
    ASSERT_TRUE(his.WaitUntil([&] { return connecting.IsCompleted(); }));
    NetworkGameArgs args;
    args.PlayersCount = 2;
    args.PlayerTtl = -1;
    args.MatchmakingParameters[MatchConnection::GroupNameKey] = GameData::CurrentRoom()->roomGroup->id;
    args.MatchmakingParameters[MatchConnection::PlayerModeKey] = EnumName(PlayerModeType::TwoPlayer);
    args.MatchmakingParameters[MatchConnection::GameModeKey] = Config().gameModesData.front()->id;
    for (const auto& mode : Config().gameModesData)
      if (mode->displayName == "Quick") args.MatchmakingParameters[MatchConnection::GameModeKey] = mode->id;
    if (User().matchMakingVersion > 0)
      args.MatchmakingParameters[MatchConnection::GameVersionKey] = std::to_string(User().matchMakingVersion);
    Task<bool> creating = runner.CreateOrJoinRoom(args);
    ASSERT_TRUE(his.WaitUntil([&] { return creating.IsCompleted(); }));
  });
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Room() != nullptr; }));
  EXPECT_TRUE(WaitUntil(IsStarted, 40, "the start"));
  EXPECT_EQ(User().coins, 900);
}

// In the sandbox no dialog covers the way out while the seats fill. A first game shows in which frame the second one's match starts.
TEST(QuittingTest, WhoQuitsJustBeforeTheStartPaysNothing) {
  const auto enter = [](GameStage& game) {
    game.StartInLobby({.level = 9});
    game.Tap("Sandbox");
    game.Wait(0.5);
    for (const char* widget : {"Local/Check", "SettingsView/Play"}) game.Tap(widget);
    game.Wait(1);
    game.Get<Button>("Exit").Click();  // behind the countdown
  };
  int untilStart = 0;
  {
    GameStage game;
    for (enter(game); !AppMatchStage::IsStarted(); game.Frames()) ASSERT_LT(++untilStart, 2000);
  }
  GameStage game;
  enter(game);
  game.Frames(untilStart - 1);
  ASSERT_FALSE(AppMatchStage::IsStarted());
  game.Get<Button>("InfoDialog/Cancel").Click();
  ASSERT_TRUE(game.WaitUntil(GameStage::IsInLobby));
  game.Kill();
  EXPECT_TRUE(game.IsInLobby());
  EXPECT_EQ(game.User().coins, 1000);
  EXPECT_EQ(game.errors, std::vector<std::string>());
}

TEST_F(OnlineAppTest, ANightThatBeginsInTheFramesOfTheResultEndsInTheLobby) {
  StartInLobby({.level = 4});
  Rooms().latency = 0;
  const int coins = User().coins;
  for (int late = 0; late < 3; late++) {
    Wait(3);
    ASSERT_TRUE(Play());
    Wait(5);
    Tap("Exit");
    Get<Button>("InfoDialog/Cancel").Click();
    ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 1, "the end"));
    Frames(late);
    engine.SetSuspended(true);
    Frames();
    clock->Advance(9 * 3600 * 1'000'000LL);
    engine.SetSuspended(false);
    Frames(2);
    ASSERT_TRUE(WaitUntil(IsInLobby)) << late;
    EXPECT_EQ(User().coins, coins - 100 * (late + 1));
  }
}

TEST_F(OnlineAppTest, OnADeadLineNoMatchStartsAndNothingIsPaid) {
  StartInLobby({.level = 9});
  Choose(*this, {.playersCount = 4});
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Room() && Room()->GetAllPlayersCount() == 3; }));
  Rooms().LoseConnection(User().UserPublicId(), LocalRooms::Notice::Nobody);
  for (int i = 0; i < 60; i++) {
    Wait(0.3);
    EXPECT_FALSE(IsStarted());
  }
  EXPECT_TRUE(DialogManager::Instance()->IsAnyDialogOpen());
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 1000);
}

// Whatever cuts her off on the way to the service and back, Anna pays exactly for what Ben has seen her roll.
TEST_F(OnlineAppTest, ARerollIsBothRolledAndPaidOrNeither) {
  constexpr int Gems = 100'000;
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  Rooms().latency = 0.1;
  User().gems = Gems;
  DataManager::Instance()->SaveUserData();
  const std::string id = User().UserPublicId();
  const auto isRerollSeen = [this] {
    return ben->Ask([] {
      const auto& steps = *Room()->UnplayedSteps();
      const auto* roll = steps.empty() ? nullptr : dynamic_cast<DiceThrowStep*>(steps.front().get());
      return roll && roll->Rerolled;
    });
  };
  int bought = 0, cost = 0;
  for (const char* end : {"nothing", "death", "a lost line", "a dead line"})
    for (int frames : {0, 4, 8, 16}) {
      SCOPED_TRACE(std::string(end) + " after " + std::to_string(frames) + " frames");
      ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
      const int price = Match().OwnerPlayer()->GetRerollPrice();
      if (end == std::string("a dead line")) Rooms().LoseConnection(id, LocalRooms::Notice::Nobody);
      Tap("Reroll/Button");
      Frames(frames);
      if (end == std::string("a lost line")) Rooms().LoseConnection(id);
      if (end == std::string("death")) End(Ending::Killed);
      bool isSeen = isRerollSeen();
      for (int i = 0; i < 16; i++) {
        ben->Do([](GameStage& his) { his.Frames(); });
        isSeen |= isRerollSeen();
      }
      if (end == std::string("death")) Start();
      if (end == std::string("a dead line")) WaitUntil([] { return !IsStarted(); }, 30, "the loss");
      ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
      Wait(1);
      bought += isSeen;
      cost += isSeen ? price : 0;
      EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), isSeen ? 2 * price : price);
      EXPECT_EQ(User().gems, Gems - cost);
      EXPECT_EQ(TextOf("Bar/Gems"), Util::NumberToFormattedTextWithSpace(User().gems));
    }
  EXPECT_GE(bought, 8);
  // Ben can write any price into the room, but not what she pays.
  ben->Do([&](GameStage&) {
    Room()->GetPlayerDynamic(SeatOf("Anna").SlotIndex)->RerollPrice = Gems;
    Room()->UpdatePlayerDynamic();
  });
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  Wait(1);
  EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), Gems);
  EXPECT_EQ(User().gems, Gems - cost);
}

// Ben gives up just before Anna taps, but her phone has yet to hear of it.
TEST_F(OnlineAppTest, NoRerollIsBoughtInAMatchThatIsOver) {
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  Rooms().latency = 0.1;
  const int gems = User().gems = 100;
  ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
  ben->Do([](GameStage&) { Match().Connection().TryLeaveRoom(); });
  Tap("Reroll/Button");
  ASSERT_TRUE(WaitUntil([] { return Match().OwnerPlayer()->GetRerollPrice() > Util::RerollPrice; }, 1, "the bid"));
  ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 5, "the end"));
  EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), Util::RerollPrice);
  Wait(2);
  EXPECT_EQ(User().gems, gems);
}

// The other device plays the seat meanwhile, so the turn may be at any point when its player is back.
TEST_F(OnlineAppTest, WhoComesBackToAMoveSeesWhatWasRolledAndNoDieOnOffer) {
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Zumvek"}));
  const auto isDieOffered = [] { return Panel().ownerPlayerDiceContainer->diceRollButton->IsInteractable(); };
  const auto isMoveOffered = [] {
    return IsStarted() && std::ranges::any_of(Match().OwnerPlayer()->Tokens, [](const Ref<Token>& token) {
             return token && token->TokenHolder && token->TokenHolder->TakesTapAt(token->TokenHolder->Object().Position());
           });
  };
  int moves = 0;
  for (int away = 0; away < 6; away++) {
    PlayUntil(isDieOffered);
    engine.SetSuspended(true);
    Rooms().LoseConnection(User().UserPublicId());
    Wait(0.02 + 0.02 * away * away);
    engine.SetSuspended(false);
    for (int frame = 0; frame < 240 && !isMoveOffered(); frame++) Frames();
    if (!isMoveOffered()) continue;
    moves++;
    Frames(2);
    EXPECT_FALSE(isDieOffered()) << away;
    EXPECT_EQ(Panel().Object().GetAllInChildren<DiceResultItem>().size(), Room()->GetTurnHolder()->UnusedDices.size()) << away;
    Panel().onRollDice.Raise();  // by a finger that was quicker than the news
    Frames();
    EXPECT_TRUE(isMoveOffered()) << away;
  }
  EXPECT_GT(moves, 2);
}

TEST_F(OnlineAppTest, WhoQuitsOnADeadLineIsInTheLobbyOnceThatIsKnown) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play({.playersCount = 4}));
  Wait(5);
  Rooms().LoseConnection(User().UserPublicId(), LocalRooms::Notice::Nobody);
  Quit();
  EXPECT_TRUE(WaitUntil(IsInLobby, 12, "the lobby"));
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 900);
}

}  // namespace
}  // namespace ludo
