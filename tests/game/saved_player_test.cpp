/*
 * Checks that what a player owns outlives a killed game, a full disk and a backend that stores
 * nothing. The tests start in the lobby or a match, change the user's data through rewards,
 * rerolls and finished matches, end the process in the middle, start it again and compare the
 * coins, gems and items with what was there before. Memory, the device's cache and the test
 * backend are the three places compared. The order of breaking the disk, killing the game and
 * mending the disk decides which place can restore the data, so it must stay as it is.
 */
#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/player_facts.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "lobby/lobby_stage.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/hud/player_panel_base.h"
#include "persistence/cache/cache_service.h"
#include "persistence/cache/grant_ledger.h"
#include "platform/record/describe.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"
#include "support/test_backend.h"

namespace ludo {

namespace {

using SavedPlayerTest = GameStage;

// Without a network, only the device's own cache can restore it.
TEST_F(SavedPlayerTest, AllThatRewardsGaveIsThereAfterAKill) {
  StartInLobby({.coins = 500, .gems = 7, .isOnline = false});
  DataManager& data = *DataManager::Instance();
  // The parameter is generic because Init takes either a reward type or the data of a collection
  // item.
  const auto reward = [](auto what, int amount) {
    auto made = std::make_shared<RewardData>();
    made->Init(what, amount);
    return made;
  };
  // Looks the item up anew at each call, so the checks after the restart read the restored item
  // and not a pointer kept from the life before.
  const auto die = [] {
    return DataManager::Instance()->userData->GetUserCollectionItem(*DataManager::Instance()->GetCollectionItemDataById("dice_coral"));
  };
  // Three points above the threshold of level 2. The checks below expect this sum unchanged next
  // to level 2, so reaching a level must not use up experience.
  const int exp = data.GetExpSumToReachLevel(2) + 3;
  data.GiveRewardsToUser({reward(RewardType::Coin, 120), reward(RewardType::Gem, 5), reward(RewardType::Exp, exp),
                          reward(die()->collectionItemData, die()->collectionItemData->shardsAmountToAcquire + 2)});
  die()->Claim();
  // Read before the kill instead of computed, so the test compares the count across the restart
  // without fixing how many shards Claim uses up.
  const int shardsLeft = die()->Count();

  End(Ending::Killed);
  Launch();
  // Launch doesn't wait for the user's data. Reading the user before it is initialised would
  // compare nothing that was restored.
  ASSERT_TRUE(WaitUntil([] { return DataManager::Instance()->userData->userDataInited; }));
  EXPECT_EQ(User().coins, 620);
  EXPECT_EQ(User().gems, 12);
  EXPECT_EQ(User().exp, exp);
  EXPECT_EQ(User().level, 2);
  EXPECT_EQ(die()->state, CollectionItemState::Acquired);
  EXPECT_EQ(die()->Count(), shardsLeft);
}

TEST_F(SavedPlayerTest, TheBackendHearsOfNothingThatTheDiskLacks) {
  StartInLobby({.coins = 500});
  const std::string id = User().UserId;
  for (int coins : {510, 520}) {
    User().coins = coins;
    DataManager::Instance()->SaveUserData();
    // Armed after the save of 520 is requested and before the frames that carry it out. The save
    // of 510 therefore gets through whole, while the one of 520 is cut off before it is on the
    // disk. If the upload went ahead of the disk, the backend would show 520 below.
    if (coins == 520) DieBeforeWrite(1);
    Frames();
  }
  // Without a death the test would prove nothing, since 510 would also remain if no write had been
  // tried.
  ASSERT_TRUE(HasDied());
  Kill();
  EXPECT_EQ(User().coins, 510);
  EXPECT_EQ(Backend().Player(id)->Coins, 510);
}

// Fills all fields that a record describes, so that new fields are tested without being named here. Returns them as text.
std::string Facts(Record& record, bool fill) {
  std::string facts;
  // Goes up for each field that passes the filter, so filled numbers and texts differ from each
  // other. Two fields that got swapped on the way then show up in the text. The first one filled
  // gets 1001.
  int number = 1000;
  for (const Field* field : record.GetClass().JsonFields()) {
    const std::string_view name = field->name;
    // A field whose key equals its name is taken as not sent. It is left out, as are fields
    // without a type, fields that aren't scalars, the id and the remaining times of daily gifts.
    const bool isSent = name != field->key;
    if (!field->type || field->type->kind != FieldKind::Scalar || !isSent || name == "Id" || name.ends_with("DailyGiftRemainingTime"))
      continue;
    const auto& type = static_cast<const ScalarType&>(*field->type);
    Scalar value = type.Get(field->In(record));
    number++;
    // Only an empty text, a missing value or a zero is replaced, so values that the player already
    // has stay. Without fill the record is read and not changed.
    if (fill && (value.IsNone() || value.IsText() ? value.Text().empty() : value.AsInteger() == 0)) {
      if (type.scalar == ScalarKind::Text)
        type.Set(field->In(record), "fact " + std::to_string(number));
      else if (type.scalar == ScalarKind::Flag)
        type.Set(field->In(record), true);
      else
        type.Set(field->In(record), number);
      // Read back from the field, because the text must show what the field holds after Set, not
      // what was passed to it.
      value = type.Get(field->In(record));
    }
    facts += std::string(field->name) + "=" + value.AsText().value_or("none") + "\n";
  }
  return facts;
}

TEST_F(SavedPlayerTest, EveryFactOfThePlayerIsInEveryPlace) {
  StartInLobby();
  // The data goes from this model into the cache, out into a second model, into a UserData and out
  // into a third model. Comparing after the cache and again at the end tells which half has lost a
  // field.
  const auto model = DataManager::GetUserDataModel(*DataManager::Instance()->userData);
  const std::string facts = Facts(*model, true), counters = Facts(*model->UserAnalyticsDataModel, true);
  CacheService::SaveUserData(model, false);
  const auto cached = CacheService::GetUserDataModel(false);
  EXPECT_EQ(Facts(*cached, false), facts) << "the device's table";
  EXPECT_EQ(Facts(*cached->UserAnalyticsDataModel, false), counters);
  UserData user;
  user.Init(*cached);
  const auto uploaded = DataManager::GetUserDataModel(user);
  EXPECT_EQ(Facts(*uploaded, false), facts) << "the game's record, and with it the upload";
  EXPECT_EQ(Facts(*uploaded->UserAnalyticsDataModel, false), counters);

  std::string_view last;
  // Finds a member by its address inside the record, so no names have to be matched. It remembers
  // the last member found, because the one that is missing has no name to print and the message
  // can only tell which came before it.
  const auto isDescribed = [&](Record& record, const void* member) {
    const auto field =
        std::ranges::find_if(record.GetClass().Fields(), [&](const Field& one) { return one.type && one.In(record) == member; });
    if (field == record.GetClass().Fields().end()) return false;
    last = field->name;
    return true;
  };
  ForEachPlayerFact(*model, *model->UserAnalyticsDataModel, user, [&](auto& fact, const auto&) {
    EXPECT_TRUE(isDescribed(*model, &fact) || isDescribed(*model->UserAnalyticsDataModel, &fact))
        << "In player_facts.h, the member after " << last << " has no FIELD in its model, so it is neither stored nor sent.";
  });
}

class FullDiskTest : public LobbyStage {
 protected:
  static constexpr const char* Notice = "Your device is full. Free up some space, or your progress can’t be saved.";
};

TEST_F(FullDiskTest, EndsNoFlowAndTheProgressReachesTheBackend) {
  for (const bool isOnline : {true, false}) {
    SCOPED_TRACE(isOnline ? "online" : "offline");
    StartInLobby({.level = 2, .coins = 1000, .items = {{BlueKey, 4}}, .isOnline = isOnline});
    SetDiskFull(true);
    StartMatch({.playersCount = 2});
    // The cast gives null while there is no controller or one of another kind, so the waits below
    // can ask again in each frame until the match is there.
    auto match = [] { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); };
    ASSERT_TRUE(WaitUntil([&] { return match() && match()->CurrentRoom() && match()->CurrentRoom()->GameStarted(); }, 30));
    // Marks the user as finished in the room, which ends the match without playing it.
    match()->CurrentRoom()->AddFinishedPlayer(match()->OwnerPlayer()->SlotIndex);
    ASSERT_TRUE(WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 10));
    ComeBackFromMatch({.coins = 200, .exp = 105, .items = {{BlueKey, 2}}});
    int notices = 0;
    // Keeps tapping through whatever comes after the match and counts how often the notice
    // interrupts it. One notice is right for the whole way: none would hide the problem, and a
    // repeated one would block the flow.
    for (int i = 0; i < 60; i++) {
      if (IsShown(Notice)) {
        notices++;
        Wait(0.5);
        TapAndWait("InfoDialog/Ok");
      }
      TapThrough([&] { return IsShown(Notice); });
    }
    EXPECT_EQ(notices, 1);
    EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
    EXPECT_GT(User().coins, 4000);
    const int coins = User().coins;
    // Online, the backend must already have the coins while the disk is still full. Offline, the
    // disk is the one place left, so it gets space and three seconds to catch up before the kill.
    if (isOnline)
      EXPECT_EQ(Backend().Player(User().UserId)->Coins, coins);
    else
      SetDiskFull(false), Wait(3);
    // The kill comes before the disk is freed. Online, the dying game thus can't store anything at
    // the last moment, and the coins have to come back from the backend.
    End(Ending::Killed);
    SetDiskFull(false);
    Start();
    EXPECT_EQ(User().coins, coins);
    End(Ending::Quit);
    // The next round uses the same folder, so it must not find the player of this round there.
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
}

// The backend knows what Anna has paid. But the full disk has neither the reroll that she paid for nor the next match.
TEST_F(FullDiskTest, GivesBackWhatAMatchHasCostThatIsLost) {
  const auto match = [] { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); };
  const auto hasBegun = [&] { return match() && match()->IsGameStarted() && match()->OwnerPlayer(); };
  const auto isRerollOffered = [] { return GameViewController::Instance()->PlayerPanels().front()->RerollTimerActive(); };
  StartInLobby({.coins = 1000, .gems = 100});
  StartMatch({.gameMode = "Classic", .playersCount = 2});
  ASSERT_TRUE(WaitUntil(hasBegun, 30));
  // Read during the first match. The second one is expected to cost the same.
  const int fee = GameData::GetGamePrice();
  TappingPlayer player(*this);
  const auto reroll = [&](int gemsAfter) {
    ASSERT_TRUE(player.PlayUntil(isRerollOffered));
    Tap("Reroll/Button");
    Wait(1);
    EXPECT_EQ(User().gems, gemsAfter);
  };
  // Each reroll in a match costs twice as much as the one before: 100 - 3 = 97, then 97 - 6 = 91,
  // then 91 - 12 = 79. This first one is paid while the disk still has room, so it is the state
  // that each kill below returns to.
  reroll(97);
  for (int life = 0; life < 2; life++) {
    SetDiskFull(true);
    reroll(91);
    reroll(79);
    Kill();
    ASSERT_TRUE(WaitUntil(hasBegun, 30));
    // The match comes back with one reroll used, so the next costs 6 again, and the 18 gems for
    // the two lost ones are back. The second life shows that this also holds for a match that was
    // itself restored.
    EXPECT_EQ(match()->OwnerPlayer()->GetRerollPrice(), 6);
    EXPECT_EQ(User().gems, 97);
    EXPECT_EQ(TextOf("Bar/Gems"), "97");
    SetDiskFull(false);
    Wait(3);
  }

  SetDiskFull(true);
  match()->CurrentRoom()->AddFinishedPlayer(match()->OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(player.PlayToLobby());
  const int coins = User().coins;
  StartMatch({.playersCount = 4});
  ASSERT_TRUE(WaitUntil(hasBegun, 30));
  // A new match starts again at the lowest price: 97 - 3 = 94.
  reroll(94);
  EXPECT_EQ(User().coins, coins - fee);
  Kill();
  EXPECT_TRUE(IsInLobby()) << "the disk has only the table of the match before";
  EXPECT_EQ(User().coins, coins);
  EXPECT_EQ(User().gems, 97);
  // A second kill must not give the fee back once more.
  Kill();
  EXPECT_EQ(User().coins, coins);
}

// Neither the disk nor the backend has stored the prize, and the room has been closed for a long time when the player comes back.
TEST_F(FullDiskTest, KeepsAPrizeThroughALongPause) {
  StartInLobby({.coins = 1000});
  StartMatch({.playersCount = 2, .gameType = EGameType::Multiplayer});
  const auto match = [] { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); };
  ASSERT_TRUE(WaitUntil([&] { return match() && match()->CurrentRoom() && match()->CurrentRoom()->GameStarted(); }, 60));
  SetDiskFull(true);
  Backend().Fail("", {Fault::Refused});
  // The winner of two ends one game price above the 1000 coins at the start.
  const int coins = 1000 + GameData::GetGamePrice();
  match()->CurrentRoom()->AddFinishedPlayer(match()->OwnerPlayer()->SlotIndex);
  ASSERT_TRUE(WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 10));
  // One short pause and one of five hours, each with the prize still unsaved. The clock counts
  // microseconds, and 300 minutes are 18,000,000,000 of them, too many for 32 bits, hence the LL
  // below.
  for (const int minutes : {10, 300}) {
    engine.SetSuspended(true);
    Frames(2);
    clock->Advance(minutes * 60'000'000LL);
    engine.SetSuspended(false);
    Wait(1);
    WaitForFirstScreen();
    EXPECT_EQ(User().coins, coins) << minutes;
  }
  SetDiskFull(false);
  Wait(3);
  // After the disk has had space for three seconds, the prize must be there once, neither lost nor
  // added again.
  Kill();
  EXPECT_EQ(User().coins, coins);
  errors.clear();
}

TEST_F(FullDiskTest, GivesNothingThatMustNotBeGivenTwice) {
  StartInLobby({.coins = 1000});
  const auto coins = std::make_shared<RewardData>();
  coins->Init(RewardType::Coin, 5);
  const auto give = [&] { DataManager::Instance()->GiveRewardsToUser({coins}); };
  SetDiskFull(true);
  for (int time = 0; time < 2; time++) {
    // GrantOnce returns false in two cases: when the grant can't be recorded, as here, and when it
    // was already given, as at the end. IsSafe tells them apart. The coins go from 1000 to 1005
    // once, although it is called four times.
    EXPECT_FALSE(GrantLedger::GrantOnce("entry", give));
    ASSERT_TRUE(WaitFor(Notice, 3)) << "each time, or nothing would seem to happen";
    Wait(0.5);
    TapAndWait("InfoDialog/Ok");
  }
  EXPECT_FALSE(GrantLedger::IsSafe("entry"));
  EXPECT_EQ(User().coins, 1000);
  SetDiskFull(false);
  EXPECT_TRUE(GrantLedger::GrantOnce("entry", give));
  EXPECT_TRUE(GrantLedger::IsSafe("entry"));
  EXPECT_FALSE(GrantLedger::GrantOnce("entry", give));
  EXPECT_EQ(User().coins, 1005);
}

}  // namespace

}  // namespace ludo
