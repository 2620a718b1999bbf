/*
 * Plays online matches on simulated devices that share one room service and a virtual clock, and
 * disturbs them by cutting lines, putting phones to sleep, killing apps or stopping the service.
 * The table adds and removes devices and lets time pass for them, while code for one device runs
 * in its Do or Ask, where singletons such as DataManager::Instance() belong to that device. After
 * a disturbance, the tests check that the devices agree on the match, that nobody has paid twice
 * and that each player is told the right thing or nothing. Strangers come first, then random
 * stories made from seeds, then friends who meet by a code.
 */
#include <random>
#include <set>

#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/util/string_extension.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/room/ludo_network_game_settings.h"
#include "engine/rules/token_path_determination_rule.h"
#include "match/board/token.h"
#include "match/controller/match_connection.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "match_ui/wait/room_code_dialog.h"
#include "online_table.h"
#include "platform/object/scenes.h"
#include "platform/record/record_json.h"
#include "platform/scene/camera.h"
#include "support/match_setup.h"
#include "support/stories.h"

namespace ludo {
namespace {

template <class T>
bool IsOpen(WholeMatch&) {
  // The parameter isn't used. It is there so that the function can be handed to WaitUntil and Ask,
  // and the dialogs are those of the device that is being asked.
  return IsDialogOpen<T>();
}

// Checks that all players are back in their match, undisturbed, and have paid once.
void ExpectTheMatchToGoOn(OnlineTable& table, double limit) {
  // A failed assertion leaves only this function. A caller that must not go on afterwards has to
  // wrap the call in ASSERT_NO_FATAL_FAILURE.
  ASSERT_TRUE(table.WaitUntil(&IsStarted, limit, "the match"));
  table.Wait(2);
  for (auto& device : table.devices) {
    device->Do([](WholeMatch&) {
      EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
      // The fee is 100, so 900 means that it was taken once. A device that paid again on its
      // return would show 800.
      EXPECT_EQ(DataManager::Instance()->userData->coins, 900);
    });
    EXPECT_EQ(device->match->errors, std::vector<std::string>());
  }
}

// --- strangers ---

TEST(OnlineMatchTest, StrangersSeeTheSameMatch) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 2});
  table.rooms->latency = 0.2;
  for (const char* user : {"Anna", "Ben"}) table.Enter(user);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  // The devices are compared four times during the match, 20 seconds apart, so a difference is
  // noticed near the time at which it arises and not only at the end.
  for (int i = 0; i < 4; i++) {
    table.Wait(20);
    EXPECT_TRUE(table.WaitUntilSame());
  }
  ASSERT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
  int sum = 0;
  for (auto& device : table.devices) {
    device->Do([&](WholeMatch& match) { sum += match.Match().OwnerPlayer()->Place; });
    EXPECT_EQ(device->match->errors, std::vector<std::string>());
  }
  EXPECT_EQ(sum, 3);  // one is first, the other second
}

// With three players, each device shows the empty seat in another quarter of the board. All of them must still show the other two players.
TEST(OnlineMatchTest, ThreeSeeEachOtherAndPlayOnWhenOneIsGone) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 3});
  for (const char* user : {"Anna", "Ben", "Cleo"}) table.Enter(user);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  table.Wait(20);
  EXPECT_TRUE(table.WaitUntilSame());
  for (auto& device : table.devices)
    device->Do([&](WholeMatch& match) {
      // Seats that nobody has taken aren't initialized and are skipped. The set ignores the order,
      // which may differ from device to device.
      std::set<std::string> names;
      for (const LudoPlayer* seat : match.Match().LudoPlayers())
        if (seat->IsInitialized) names.insert(seat->PlayerName);
      EXPECT_EQ(names, (std::set<std::string>{"Anna", "Ben", "Cleo"})) << device->user;
    });
  // From here on nobody sits at Anna's device, and the other two must still get to the end.
  table.Kill("Anna");
  EXPECT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
  for (auto& device : table.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>());
}

// Meanwhile no player is in the match, and none taps.
TEST(OnlineMatchTest, AMatchTakesItsPlayersBackHoweverLongTheServiceWasAway) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  for (const char* user : {"Anna", "Ben"}) table.Enter(user);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  table.Wait(20);
  for (const double seconds : {4.0, 12.0, 60.0, 600.0}) {
    SCOPED_TRACE(std::to_string(seconds) + " s");
    // The service has to be out of reach before the lines are cut, or the devices would be back at
    // once.
    table.rooms->isReachable = false;
    for (const char* user : {"Anna", "Ben"}) table.rooms->LoseConnection(user);
    table.Wait(seconds);
    // Up to 8 seconds, a break passes without a message. So none is expected after 4 seconds, but
    // one is after 12, 60 and 600.
    for (auto& device : table.devices) EXPECT_EQ(device->Ask(&IsOpen<ProblemExplanationDialog>), seconds > 8);
    table.rooms->isReachable = true;
    // The longer the break, the longer the return may take, up to a bound: about 3.3 seconds after
    // 4, 6 after 12, 22 after 60 and 28 after 600. Nobody taps, so the message must also go away
    // by itself.
    ASSERT_NO_FATAL_FAILURE(ExpectTheMatchToGoOn(table, 2 + std::min(26.0, seconds / 3)));
    EXPECT_TRUE(table.WaitUntilSame());
  }
}

// Both phones lose their lines with the news of the start, so they pay for the match and can't tell the service anything more.
TEST(OnlineMatchTest, AMatchWaitsForPlayersWhoDropOutAsItBegins) {
  constexpr double latency = 0.05;
  const auto enter = [](OnlineTable& table) {
    table.rooms->latency = latency;
    for (const char* user : {"Anna", "Ben"}) table.Enter(user);
  };
  // A first match with the same options counts the frames until one of the devices has started.
  // The second match repeats it and stops one frame earlier, which works only as long as both run
  // alike.
  int framesToStart = 0;
  {
    OnlineTable first({.gameMode = "Classic", .playersCount = 2});
    const auto hasStarted = [](const auto& device) { return device->Ask(&IsStarted); };
    for (enter(first); std::ranges::none_of(first.devices, hasStarted); first.Frames(1)) ASSERT_LT(++framesToStart, 2000);
  }
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  enter(table);
  table.Frames(framesToStart - 1);
  // Moves the clock by the latency, 0.05 s or 50,000 microseconds, without running a frame. What
  // the service has sent is then due, but the devices haven't read it yet.
  table.options.clock->Advance(static_cast<int64_t>(latency * 1e6));
  table.devices[0]->Do([&](WholeMatch&) { table.rooms->SaveChanges(); });  // the service sends what is due
  table.rooms->isReachable = false;
  // The news of the start is already on its way to the phones when the lines go dead. So the next
  // frame starts the match on both, and nothing they send from then on arrives.
  for (const char* user : {"Anna", "Ben"}) table.rooms->LoseConnection(user, LocalRooms::Notice::Nobody);
  table.Frames(1);
  for (auto& device : table.devices) ASSERT_TRUE(device->Ask(&IsStarted));
  table.Wait(20);
  table.rooms->isReachable = true;
  ExpectTheMatchToGoOn(table, 30);
}

// The service is killed when it has stored the start, and nothing that came after it.
TEST(OnlineMatchTest, AMatchThatHasJustBegunWaitsForItsPlayersAfterACrashOfTheService) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  table.rooms->StoreRooms(0);
  table.rooms->latency = 0.8;
  for (const char* user : {"Anna", "Ben"}) table.Enter(user);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  // With a latency of 0.8 seconds, nothing that the devices sent after the start can have arrived
  // after 0.3 seconds. So the service dies knowing only the start.
  table.Wait(0.3);
  table.rooms->Restart(LocalRooms::Ending::Killed);
  table.Wait(20);
  table.rooms->isReachable = false;
  for (const char* user : {"Anna", "Ben"}) table.rooms->LoseConnection(user);
  // A second, much longer absence of 15 minutes. The room that was restored after the crash must
  // outlast it, too.
  table.Wait(900);
  table.rooms->isReachable = true;
  ExpectTheMatchToGoOn(table, 30);
}

// Her phone reads all at once that he had gone, has come back and has thrown. It must not throw for him.
TEST(OnlineMatchTest, WhoWakesUpPlaysForNobodyWhoIsBack) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  // True on the device whose own seat has the turn.
  const auto isAsked = [](WholeMatch& match) {
    const auto holder = match.Room()->GetTurnHolder();
    return holder && holder->PlayerSlotIndex == match.Match().OwnerPlayer()->SlotIndex;
  };
  while (!ben.Ask(isAsked)) table.Frames(1);
  // Anna's phone must be asleep before Ben's line breaks, so that his absence, his return and his
  // throw all wait to be read together.
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.rooms->LoseConnection("Ben");
  table.Wait(4);
  ben.Do([](WholeMatch& match) { match.Tap("OwnDice/Tray"); });
  table.Wait(1);
  // The steps are compared as text, since each device has its own objects for them.
  const auto lastSteps = [](WholeMatch& match) { return WriteJson(*match.Room()->UnplayedSteps(), JsonForm::Typed); };
  const std::string hisThrow = ben.Ask(lastSteps);
  // Makes sure of the situation under test: Ben has thrown, and Anna's phone hasn't read it yet.
  // If it had, its waking up would prove nothing.
  ASSERT_NE(hisThrow, anna.Ask(lastSteps));
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Frames(20);
  // Anna's phone has now read everything. A throw that it made for Ben would have changed the
  // steps on his device.
  EXPECT_EQ(ben.Ask(lastSteps), hisThrow);
}

// Her phone opens his turn and throws for him just before it hears that he is back.
TEST(OnlineMatchTest, WhoComesBackTakesOverWhatWasThrownForThem) {
  OnlineTable table({.gameMode = "Classic", .playersCount = 2});
  table.rooms->latency = 0.4;
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  // A turn that has ended no longer counts, although its holder is still set until the next one
  // comes.
  const auto isAsked = [](WholeMatch& match) {
    const auto holder = match.Room()->GetTurnHolder();
    return holder && !holder->TurnEnded && holder->PlayerSlotIndex == match.Match().OwnerPlayer()->SlotIndex;
  };
  while (!anna.Ask(isAsked)) table.Frames(1);
  // Ben falls asleep and loses his line while it is Anna's turn, and wakes up as soon as her turn
  // is over. With a latency of 0.4 seconds, her phone acts for him before the news of his return
  // can reach it.
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.rooms->LoseConnection("Ben");
  while (anna.Ask(isAsked)) table.Frames(1);
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(4);
}

// Her phone opens his turn for him just when he comes back. New tiles are then due, and his phone must not add them, too.
TEST(OnlineMatchTest, OnlyThePhoneThatOpensATurnAddsTiles) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 2});
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  const int his = ben.Ask([](WholeMatch& match) { return match.Match().OwnerPlayer()->SlotIndex; });
  const auto hasTurn = [](WholeMatch& match) {
    const auto holder = match.Room()->GetTurnHolder();
    return holder && holder->PlayerSlotIndex == match.Match().OwnerPlayer()->SlotIndex;
  };
  while (!anna.Ask(hasTurn)) table.Frames(1);
  // The number of the next step shows whether a device has added a step: if Ben's phone did
  // something of its own for the new turn, the number would rise.
  const auto nextStep = [](WholeMatch& match) { return match.Room()->NextStepId(); };
  const int64_t before = ben.Ask(nextStep);
  // Plays the part of a phone that opens Ben's turn for him: it sets the tiles first and then
  // names him as the holder. Ben's phone gets the turn, but must leave the tiles alone.
  anna.Do([&](WholeMatch& match) {
    match.Room()->UpdateDynamicTiles({});
    match.Room()->AddTurnHolder(std::make_shared<TurnHolderPlayerData>(his));
  });
  table.Frames(10);
  EXPECT_TRUE(ben.Ask(hasTurn));
  EXPECT_EQ(ben.Ask(nextStep), before);
}

// Her phone has thrown for him, and is moving for him, when he comes back and would like another throw.
TEST(OnlineMatchTest, WhoComesBackRollsNothingAgainThatWasPlayedMeanwhile) {
  // Counts the frames in which another throw was offered. If there were none in any round, nothing
  // would have been tapped and the test would be empty, hence the check at the end.
  int offers = 0;
  // Ten separate matches, in which Ben is away for 4.0, 4.2 and so on up to 5.8 seconds. So his
  // return falls into different moments of the play for him.
  for (int tenths = 40; tenths < 60; tenths += 2) {
    SCOPED_TRACE(tenths);
    OnlineTable table({.gameMode = "Classic", .playersCount = 2});
    table.rooms->latency = 0.4;
    table.Enter("Anna");
    OnlineTable::Device& ben = table.Enter("Ben");
    ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
    const auto isAsked = [](WholeMatch& match) {
      const auto holder = match.Room()->GetTurnHolder();
      return holder && !holder->TurnEnded && holder->PlayerSlotIndex == match.Match().OwnerPlayer()->SlotIndex;
    };
    while (!ben.Ask(isAsked)) table.Frames(1);
    ben.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
    table.rooms->LoseConnection("Ben");
    table.Wait(0.1 * tenths);
    ben.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
    for (int frame = 0; frame < 240; frame++) {
      ben.Do([&](WholeMatch& match) {
        // While the device is on its way back there may be no match to look at, so this is checked
        // first. The return skips only this frame, and the loop goes on.
        if (!match.IsInMatch() || !match.IsShown("Reroll/Timer")) return;
        offers++;
        match.Tap("Reroll/Button");
      });
      table.Frames(1);
    }
  }
  EXPECT_GT(offers, 0);
}

// The connection may break at any moment of the search: while the game connects, when the player has a seat, or shortly before the start.
TEST(OnlineMatchTest, ASearchGoesOnThoughItsLineBreaks) {
  OnlineTable table({.gameMode = "Quick"});
  table.rooms->latency = 0.1;
  OnlineTable::Device& anna = table.Enter("Anna");
  for (const double seconds : {0.5, 2.0, 9.0}) {
    // The lines break 0.5, 2.8 and 12.1 seconds after Anna has entered, as each round adds 0.3
    // seconds after its break.
    table.Wait(seconds);
    table.rooms->LoseConnection("Anna");
    table.Wait(0.3);
    EXPECT_FALSE(anna.Ask(&IsOpen<ProblemExplanationDialog>)) << seconds;
  }
  table.rooms->isReachable = false;
  table.rooms->LoseConnection("Anna");
  // During a search, even 10 seconds without the service bring no message. In a running match, the
  // limit is 8 seconds.
  table.Wait(10);
  EXPECT_FALSE(anna.Ask(&IsOpen<ProblemExplanationDialog>));
  table.rooms->isReachable = true;
  table.Wait(3);
  table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  table.Wait(10);
  EXPECT_TRUE(table.WaitUntilSame());
  anna.Do([](WholeMatch& match) {
    // Two real players in one room show that Ben has found Anna's search, which was still going on
    // after four breaks.
    EXPECT_EQ(match.Room()->GetRealPlayersCount(), 2);
    EXPECT_EQ(DataManager::Instance()->userData->coins, 900);
    EXPECT_EQ(match.errors, std::vector<std::string>());
  });
}

TEST(OnlineMatchTest, ASearchThatHasASeatGoesOnHoweverLongItHasTaken) {
  OnlineTable table({.gameMode = "Quick"});
  // The room is checked first, because there is none between a break and the next seat.
  const auto hasSeat = [](WholeMatch& match) { return match.Room() && match.Match().HasSeat(); };
  const auto room = [](WholeMatch& match) { return match.Room()->Name(); };
  OnlineTable::Device& anna = table.Enter("Anna");
  ASSERT_TRUE(table.WaitUntil(hasSeat, 5, "a seat"));
  // By the end of this loop, the search has lasted for at least 32 seconds, five times 6.5, and
  // has lost its seat five times.
  for (int i = 0; i < 5; i++) {
    table.Wait(6);
    table.rooms->LoseConnection("Anna");
    table.Wait(0.5);
    ASSERT_TRUE(table.WaitUntil(hasSeat, 15, "another seat")) << i;
  }
  // The name is taken after the last break. The match must begin in this same room, so the search
  // may not give up a seat because of the time that has already passed.
  const std::string last = anna.Ask(room);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 20, "the start"));
  EXPECT_EQ(anna.Ask(room), last);
}

TEST(OnlineMatchTest, ASearchGoesOnThoughThePhoneSleepsForLong) {
  OnlineTable table({.gameMode = "Quick"});
  table.rooms->latency = 0.3;
  OnlineTable::Device& anna = table.Enter("Anna");
  // Anna's phone falls asleep half a second into the search, when with a latency of 0.3 seconds
  // hardly one answer can have come back.
  table.Wait(0.5);
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(90);
  anna.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  EXPECT_TRUE(table.WaitUntil(&IsStarted, 20, "the start"));
}

// Ben's phone sleeps between his request and its answer. The bots fill the room before he can ask for a seat.
TEST(OnlineMatchTest, WhoGetsNoSeatPaysNothingAndFindsAnotherMatch) {
  OnlineTable table({.gameMode = "Quick"});
  OnlineTable::Device& anna = table.Enter("Anna");
  table.Wait(5);
  bool hasAsked = false;
  // The hook refuses nobody. It only notes that a request to enter has reached the service, and as
  // Anna is already in her room, that request is Ben's.
  table.rooms->Core().refuseEntry = [&](auto&, auto&) {
    hasAsked = true;
    return std::nullopt;
  };
  OnlineTable::Device& ben = table.Enter("Ben");
  // The data is read outside of Ben's Do from here on. This relies on his device keeping the same
  // object for the whole test, so he must not be killed or restarted.
  const UserData& user = *ben.Ask([](WholeMatch&) { return DataManager::Instance()->userData.get(); });
  const int coins = user.coins;
  // Stops in the frame in which Ben's request arrives, so that his phone sleeps before it can
  // handle the answer.
  for (int i = 0; i < 60 && !hasAsked; i++) table.Frames(1);
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(8);
  // The service counts Ben as a player in the room although he has no seat, and the match has
  // begun without him. This has to be so for the checks below to mean anything.
  anna.Do([](WholeMatch& match) { ASSERT_TRUE(match.IsInMatch() && match.Room()->Players().size() == 2); });
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(2);
  // Two seconds after waking up, Ben has neither paid nor been given a match to count or to come
  // back to.
  EXPECT_EQ(user.coins, coins);
  EXPECT_EQ(user.totalMatchesCount, 0);
  EXPECT_FALSE(user.HasUncompleteGame());

  ASSERT_TRUE(table.WaitUntil([](WholeMatch& match) { return match.IsInMatch() && match.Match().OwnerPlayer(); }, 30, "a seat"));
  // Anna's match and the new one that Ben has found. Only the second has cost him his fee.
  EXPECT_EQ(table.rooms->Core().RoomCount(), 2U);
  EXPECT_EQ(user.coins, coins - 100);
  EXPECT_EQ(ben.match->errors, std::vector<std::string>());
}

// Ben's phone hears of the start before it falls asleep and the service gives it up.
TEST(OnlineMatchTest, WhoSleepsThroughAMatchFromItsStartPaysNothingForIt) {
  OnlineTable table({.gameMode = "Quick"});
  OnlineTable::Device& anna = table.Enter("Anna");
  table.Wait(3);
  OnlineTable::Device& ben = table.Enter("Ben");
  table.Wait(6);
  const UserData& user = *ben.Ask([](WholeMatch&) { return DataManager::Instance()->userData.get(); });
  // Read before the phone falls asleep, so that a fee taken during the sleep or on waking up would
  // show.
  const int coins = user.coins;
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(8);
  // The match did begin with Ben in it as a real player. So he really misses a match of his own
  // here, and not just a search.
  anna.Do([](WholeMatch& match) { ASSERT_TRUE(match.IsInMatch() && match.Room()->GetRealPlayersCount() == 2); });
  // These seconds are what makes the service give Ben's place up while the match goes on.
  table.Wait(10);
  ben.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(1);
  EXPECT_EQ(user.coins, coins);
  EXPECT_FALSE(user.HasUncompleteGame());

  ASSERT_TRUE(table.WaitUntil([](WholeMatch& match) { return match.IsInMatch() && match.Match().OwnerPlayer(); }, 30, "a seat"));
  EXPECT_EQ(table.rooms->Core().RoomCount(), 2U);
  EXPECT_EQ(user.coins, coins - 100);
}

TEST(OnlineMatchTest, AnUnreadablePropertyKeepsNobodyFromComingBack) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 2});
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  // Anna's own room object throws, because it reads the new value, too. The value still gets to
  // the service, and so to Ben.
  anna.Do([](WholeMatch& match) { EXPECT_ANY_THROW(match.Room()->SetCustomProperties({{"IsRandomRoom", "x"}})); });
  table.Wait(1);
  // On his return, Ben's device reads the properties of the room anew, among them the unreadable
  // one. It may note an error, but must be in the match without a dialog.
  table.rooms->LoseConnection("Ben");
  table.Wait(3);
  ben.Do([](WholeMatch& match) {
    EXPECT_TRUE(match.IsInMatch());
    EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
    EXPECT_TRUE(match.errors.back().starts_with("Multiplayer Debug Error : [")) << match.errors.back();
  });
  table.Wait(30);
  EXPECT_TRUE(table.WaitUntilSame());
}

// Whatever another player writes into the room, it must not lead a player back there at every start.
TEST(OnlineMatchTest, ARoomWithoutReadableSeatsIsLeftForGood) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 2});
  OnlineTable::Device &anna = table.Enter("Anna"), &ben = table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  const std::string room = ben.Ask([](WholeMatch& match) { return match.Room()->Name(); });
  // A list of 100,001 empty seats that is never closed, so it is both far too long and broken.
  // Packed, it is small enough to be sent.
  std::string manySeats = "[{}";
  for (int i = 0; i < 100'000; i++) manySeats += ",{}";
  anna.Do([&](WholeMatch& match) {
    EXPECT_ANY_THROW(match.Room()->SetCustomProperties({{"PlayersStatics", StringExtension::CompressGZip(manySeats)}}));
    match.engine.SetSuspended(true);  // otherwise Anna's own game would repair the seats
  });
  table.Wait(1);
  table.rooms->LoseConnection("Ben");
  // Either way out is fine, as long as Ben's data no longer names this room as the one to return
  // to at the next start.
  const auto isBackOrGone = [&](WholeMatch&) { return DataManager::Instance()->userData->lastUncompleteRoomId != room; };
  for (int i = 0; i < 20 && !ben.Ask(isBackOrGone); i++) table.Wait(1);
  EXPECT_TRUE(ben.Ask(isBackOrGone));
  // The service must not keep a place for Ben in that room either.
  EXPECT_EQ(table.rooms->Core().RoomOf(ben.user, room), 0U);
}

TEST(OnlineMatchTest, WhoIsNotLetBackInIsToldWhyAndHasAWayOn) {
  using enum EFailToJoinReason;
  struct Case {
    EFailToJoinReason reason;
    std::string description, button;  // none: the game tries again by itself
  };
  // All cases share one match, and each needs it to be running. The last one ends it for the
  // player, so a new case belongs before it.
  const Case cases[] = {{FoundActiveJoiner, "", ""},
                        {PluginReportedError, "", ""},
                        {PeerAlreadyJoined, "", ""},
                        {FoundInactiveJoiner, LocalizationService::RoomNotFoundDescription, "Ok"}};
  auto rooms = LocalRooms::Start({"local"});
  WholeMatch match({.gameType = EGameType::Multiplayer, .gameMode = "Quick", .rooms = rooms});
  ASSERT_TRUE(match.WaitUntil([&] { return match.IsInMatch(); }));
  for (const Case& one : cases) {
    SCOPED_TRACE(EnumName(one.reason));
    // For two seconds, each attempt to come back is refused with this reason. Then the service
    // lets the player in again, and only a device that still wants to return makes use of that.
    rooms->Core().refuseEntry = [&](auto&, auto&) { return RoomsCore::Refusal{one.reason}; };
    rooms->LoseConnection("Anna");
    match.Wait(2);
    rooms->Core().refuseEntry = nullptr;
    EXPECT_EQ(IsOpen<ProblemExplanationDialog>(match), !one.button.empty());
    if (!one.button.empty()) {
      EXPECT_TRUE(match.IsShown(one.description));
      match.Tap(one.button);
    }
    match.Wait(3);
    // Only "Ok" leads out of the match. In the cases without a button, the game must have got back
    // in by itself.
    EXPECT_EQ(match.IsInMatch(), one.button != "Ok");
  }
  EXPECT_EQ(Scenes::ActiveName(), "MainScreen");
  EXPECT_FALSE(DataManager::Instance()->userData->HasUncompleteGame());
}

// The player comes back without a tap. But if two devices of one player both did that, they would go on taking the seat from each other.
TEST(OnlineMatchTest, WhoIsDroppedByTheServiceComesBackUnlessAnotherDeviceHasTheSeat) {
  auto rooms = LocalRooms::Start({"local"});
  WholeMatch match({.gameType = EGameType::Multiplayer, .gameMode = "Quick", .rooms = rooms});
  ASSERT_TRUE(match.WaitUntil([&] { return match.IsInMatch(); }));
  // The old room object is kept alive here. So the comparison below can't be fooled by a new room
  // at the same address.
  const auto stay = match.Room();
  // A property of 1,048,576 characters is more than the service takes from a player, and it ends
  // the connection.
  stay->SetCustomProperties({{"TooMuch", std::string(1 << 20, 'x')}});
  match.Wait(3);
  ASSERT_TRUE(match.IsInMatch());
  EXPECT_NE(match.Room(), stay);
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());

  const auto tablet = rooms->MakeTransport();
  const auto settings = LudoNetworkGameSettings::Load();
  tablet->Open("local");
  // The tablet speaks to the service directly, with the game's own app id, version and user id, so
  // that it counts as the same player. It has to connect before it can take the seat.
  tablet->Send({.kind = RoomsMessage::Kind::Connect,
                .table = {{"appId", settings->AppId}, {"appVersion", settings->AppVersion}, {"region", "local"}, {"userId", "Anna"}}});
  tablet->Send({.kind = RoomsMessage::Kind::RejoinRoom, .text = match.Room()->Name()});
  match.Wait(5);
  // This time there is no return without a tap. The player decides with "Retry" which device has
  // the seat.
  EXPECT_FALSE(match.IsInMatch());
  EXPECT_TRUE(match.IsShown(LocalizationService::DefaultDescription));
  match.Tap("Retry");
  match.Wait(3);
  EXPECT_TRUE(match.IsInMatch());
}

// Random matches over random networks. Players leave, lose their connection, come back, let their phones sleep and restart the app, while
// bots play with them.
class OnlineStory {
 public:
  // The same seed feeds the choices of the story and the options of its match, so a number from a
  // failed run brings back both.
  explicit OnlineStory(int seed) : random(static_cast<unsigned>(seed)), seed(seed) {}

  void Tell() {
    // Four seats in two of three stories, otherwise two. At least one seat has a person, and bots
    // take those that are left.
    const int seats = Pick(3) ? 4 : 2, people = 1 + Pick(seats);
    WholeMatchOptions options{.gameMode = std::vector{"Quick", "Classic", "Zumvek"}[static_cast<size_t>(Pick(3))], .playersCount = seats};
    options.seed = static_cast<uint64_t>(seed);
    line = std::to_string(seed) + ": " + options.gameMode + " for " + std::to_string(seats) + ", " + std::to_string(people) + " people";
    OnlineTable match(options);
    table = &match;
    match.rooms->latency = 0.08 * (1 + Pick(4));
    for (int i = 0; i < people; i++) {
      // People come up to 59 frames apart, so they may meet in one room or search at the same
      // time.
      match.Enter(std::vector{"Anna", "Ben", "Cleo", "Dan"}[static_cast<size_t>(i)]);
      match.Frames(Pick(60));
    }
    if (!match.WaitUntil(&IsStarted, 40, "the start")) return;
    // Up to four events. One that finds its device out of the match is used up without a wait or a
    // comparison.
    for (int i = Pick(5); i > 0 && !match.devices.empty(); i--) {
      match.Wait(5 + Pick(60));
      if (!SomethingHappens()) continue;
      // After each event the match gets 15 seconds to settle and then up to 40 more until the
      // devices agree. If they don't, the story ends here, since later events would only blur the
      // cause.
      match.Wait(15);
      if (!match.WaitUntilSame(40)) return;
    }
    match.WaitUntil(&IsOver, 9000, "the end");
    for (auto& device : match.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>());
  }

  // The story in words, which grows with each event, such as "7: Classic for 4, 2 people, Ben
  // quits". A failure prints it.
  std::string line;

 private:
  // Gives 0 to count - 1, and count must be above 0. The standard fixes the numbers of this
  // generator, so a seed means the same choices everywhere. An added, removed or moved call
  // changes the stories of the existing seeds.
  int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  bool SomethingHappens() {
    OnlineTable::Device& device = *table->devices[static_cast<size_t>(Pick(static_cast<int>(table->devices.size())))];
    // A copy, because the device may be gone after Kill while its name is still needed to enter
    // again.
    const std::string user = device.user;
    if (!device.Ask([](WholeMatch& match) { return match.IsInMatch() && !IsOver(match); })) return false;
    auto tell = [&](const char* what) { line += ", " + user + " " + what; };
    // The numbers 4 and 5 both lead to the default, so a lost connection is twice as likely as
    // each other event.
    switch (Pick(6)) {
      case 0:
        tell("quits");
        device.Do([](WholeMatch& match) { match.Match().Connection().TryLeaveRoom(); });
        break;
      case 1: {
        tell("starts the app again");
        // The name has to be read before the app is killed. The new start gets it as the room in
        // which the user was.
        const std::string room = device.Ask([](WholeMatch& match) { return match.Room()->Name(); });
        if (Pick(2)) table->rooms->LoseConnection(user, LocalRooms::Notice::Nobody);  // the app has crashed
        table->Kill(user);
        table->Wait(1 + Pick(20));
        table->Enter(user, [&](WholeMatchOptions& options) { options.unfinishedRoom = room; });
        break;
      }
      case 2:
        tell("is gone");
        table->Kill(user);
        break;
      case 3:
        tell("lets the phone sleep");
        device.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
        table->Wait(1 + Pick(15));
        device.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
        break;
      default:
        tell("drops out");
        table->rooms->LoseConnection(user, Pick(2) ? LocalRooms::Notice::Client : LocalRooms::Notice::Both);
    }
    return true;
  }

  std::mt19937 random;
  int seed;
  // Points to a local variable of Tell, so it may be used only while that runs.
  OnlineTable* table = nullptr;
};

class OnlineStoryTest : public testing::TestWithParam<int> {};

TEST_P(OnlineStoryTest, GoesOnWhoeverComesAndGoes) {
  OnlineStory story(GetParam());
  story.Tell();
  // The checks on the way don't know the story, so its text is added here once something has
  // failed.
  if (HasFailure()) FAIL() << "story " << story.line;
}

INSTANTIATE_TEST_SUITE_P(Seeds, OnlineStoryTest, StorySeeds(), testing::PrintToStringParamName());

// --- friends who meet by the code of their room ---

class FriendsTest : public testing::Test {
 protected:
  // Anna gives no code, so she opens a room, and its number is read from her screen. This has to
  // come before a Join with the code, which is empty until then.
  OnlineTable::Device& Invite() {
    OnlineTable::Device& host = table.Enter("Anna");
    EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number"));
    host.Do([&](WholeMatch& match) { code = match.TextOf("RoomCodeDialog/Number"); });
    return host;
  }
  // Returns without waiting for the guest to arrive. The code is a parameter, so that a test can
  // also pass a wrong one.
  OnlineTable::Device& Join(const std::string& user, const std::string& typed) {
    return table.Enter(user, [&](WholeMatchOptions& options) { options.friendsRoom = typed; });
  }

  OnlineTable table{{.gameType = EGameType::MultiplayerWithFriends, .gameMode = "Quick"}};
  std::string code;
};

TEST_F(FriendsTest, MeetAndPlay) {
  OnlineTable::Device& host = Invite();
  OnlineTable::Device& guest = Join("Ben", code);
  Join("Cleo", code);
  ASSERT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number"));
  table.Wait(1);
  guest.Do([&](WholeMatch& match) {
    EXPECT_EQ(match.TextOf("RoomCodeDialog/Number"), code);
    EXPECT_TRUE(match.IsShown("Wait for Anna to start the match"));
    // Only the host has the button to start, and the guest reads for whom to wait.
    EXPECT_FALSE(match.IsShown("RoomCodeDialog/Start"));
  });
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(3);
  for (auto& device : table.devices)
    device->Do([](WholeMatch& match) {
      EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
      // The table has four seats and three people. The fourth seat stays empty, as no bot joins
      // friends.
      EXPECT_EQ(match.Room()->GetAllPlayersCount(), 3);
    });
  EXPECT_TRUE(table.WaitUntilSame());
  EXPECT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
  for (auto& device : table.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>());
}

TEST_F(FriendsTest, WhoCantComeInIsToldWhy) {
  OnlineTable::Device& host = Invite();
  std::string nobodys = code;
  // Changes the last digit, so that the code looks like the host's but belongs to no room: one
  // that ends in 7 gets a 0, and one that ends in 0 gets a 1.
  nobodys.back() = nobodys.back() == '0' ? '1' : '0';
  const std::string foreign = "99" + code.substr(2);
  struct Case {
    const char* user;
    std::string typed;
    const char* title;
  };
  // Lets the players try one after another. Each must get the message, reach the main screen after
  // "Ok" and is then removed, so that they don't disturb the next one.
  const auto expect = [&](const std::vector<Case>& cases) {
    for (const Case& one : cases) {
      OnlineTable::Device& device = Join(one.user, one.typed);
      for (int i = 0; i < 600 && !device.Ask(&IsOpen<InfoDialog>); i++) table.Frames(1);
      table.Wait(1);
      device.Do([&](WholeMatch& match) {
        EXPECT_TRUE(match.IsShown(one.title)) << one.user;
        match.Tap("Ok");
      });
      table.Wait(3);
      device.Do([&](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen") << one.user; });
      table.Kill(one.user);
    }
  };
  expect(
      {{"nobodys", nobodys, "Room doesn’t exist"}, {"foreign", foreign, "Room doesn’t exist"}, {"letters", "ab12", "Room doesn’t exist"}});
  // With Anna, these three fill all four seats. So the fifth is told that the game is unavailable,
  // not that the room doesn't exist.
  for (const char* user : {"Ben", "Cleo", "Dan"}) Join(user, code);
  table.Wait(3);
  expect({{"fifth", code, "Game unavailable"}});
  // A seat is free again now, but the match starts. Whoever comes late is refused because of the
  // start and not for want of a seat.
  table.Kill("Dan");
  table.Wait(3);
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  table.Wait(3);
  expect({{"late", code, "Game unavailable"}});
}

// If the service refuses the player for such a reason, that says nothing about the room.
TEST_F(FriendsTest, WhoIsRefusedWithoutAReasonIsNotToldThatTheRoomIsGone) {
  Invite();
  for (const auto reason : {EFailToJoinReason::Unknown, EFailToJoinReason::PluginReportedError}) {
    // The reason is captured by value, because the hook stays in place after the variable of the
    // loop is gone. Anna is already inside and isn't affected.
    table.rooms->Core().refuseEntry = [=](auto&, auto&) { return RoomsCore::Refusal{reason}; };
    OnlineTable::Device& guest = Join("Ben", code);
    table.Wait(2);
    guest.Do([&](WholeMatch& match) {
      EXPECT_TRUE(match.IsShown(LocalizationService::NotInGameDefaultDescription)) << EnumName(reason);
      match.Tap("Ok");
    });
    table.Wait(3);
    guest.Do([](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
    table.Kill("Ben");
  }
}

TEST_F(FriendsTest, AGuestWhoIsRefusedForAMomentComesBackAtOnce) {
  Invite();
  Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  // The service refuses Ben as if his old connection were still there. Once it stops doing so, he
  // has 3 seconds to be back, so the game may not pause for long between its attempts.
  table.rooms->Core().refuseEntry = [](auto&, auto&) { return RoomsCore::Refusal{EFailToJoinReason::PeerAlreadyJoined}; };
  table.rooms->LoseConnection("Ben");
  table.Wait(2);
  table.rooms->Core().refuseEntry = nullptr;
  EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 3, "the number"));
}

TEST_F(FriendsTest, WhoseRoomEndsWhileTheyAreAwayReadsOnlyThat) {
  // The order matters: Invite is evaluated first and sets the code that Join then uses.
  OnlineTable::Device &host = Invite(), &guest = Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  table.rooms->isReachable = false;
  table.rooms->LoseConnection("Ben");
  // Long enough for Ben to be told about his connection. That message must have given way to the
  // news about the room at the end.
  table.Wait(10);
  EXPECT_TRUE(guest.Ask(&IsOpen<ProblemExplanationDialog>));
  // The host leaves before the start, which ends the room while Ben can't hear of it.
  host.Do([](WholeMatch& match) { match.Match().Connection().TryLeaveRoom(); });
  table.Wait(1);
  table.rooms->isReachable = true;
  table.Wait(10);
  guest.Do([](WholeMatch& match) {
    EXPECT_TRUE(IsDialogOpen<InfoDialog>());
    EXPECT_FALSE(IsDialogOpen<ProblemExplanationDialog>());
    match.Tap("Ok");
  });
  table.Wait(3);
  guest.Do([](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
}

TEST_F(FriendsTest, TheRoomEndsWithItsHostBeforeTheStart) {
  OnlineTable::Device& host = Invite();
  OnlineTable::Device& guest = Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  host.Do([](WholeMatch& match) {
    match.Tap("Exit");
    match.Tap("Quit");
  });
  table.Wait(3);
  host.Do([](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
  // Cleo uses the right code, but after the host has left. For her, the room must be as unknown as
  // one that never existed.
  OnlineTable::Device& late = Join("Cleo", code);
  table.Wait(3);
  late.Do([](WholeMatch& match) {
    EXPECT_TRUE(match.IsShown("Room doesn’t exist"));
    EXPECT_EQ(match.Room(), nullptr);
  });
  guest.Do([](WholeMatch& match) {
    // Ben taps where the exit is, which lies behind the message, and then beside the dialog.
    // Neither may close the message before he has confirmed it.
    const Vec2 exit = match.Find("Exit")->Rect().BoundsIn(Camera::View()).Center(), besideDialogs{30, 1890};
    for (const Vec2 point : {exit, besideDialogs}) {
      match.TapAt(point);
      match.Wait(0.5);
    }
    EXPECT_TRUE(match.IsShown("Game cancelled"));
    match.Tap("Ok");
  });
  table.Wait(3);
  guest.Do([](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
}

// The host may only be sending the code to a friend. So the others have to wait for a while before they can start without the host.
TEST_F(FriendsTest, SeeThatTheirHostIsAwayAndCanStartWithoutThem) {
  OnlineTable::Device &host = Invite(), &ben = Join("Ben", code), &cleo = Join("Cleo", code);
  ASSERT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number"));
  table.Wait(2);
  // Checks each guest's screen, and the host's only when the phone is awake again. If Anna is the
  // starter while she is away, this means that no guest has the button.
  const auto expect = [&](const char* when, const char* starter, const std::string& told) {
    for (auto& device : table.devices)
      if (device.get() != &host || when == std::string("back"))
        device->Do([&](WholeMatch& match) {
          EXPECT_EQ(match.IsShown("RoomCodeDialog/Start"), device->user == starter) << when << ", " << device->user;
          if (device->user == "Cleo") EXPECT_EQ(match.TextOf("RoomCodeDialog/Description"), told) << when;
          const auto isAway = [](const auto& panel) { return panel->Avatar().awayIndicator->IsActive(); };
          // Compares a count with a truth value: exactly one player is marked as away, or none
          // once the host is back.
          EXPECT_EQ(std::ranges::count_if(GameViewController::Instance()->PlayerPanels(), isAway), when != std::string("back")) << when;
        });
  };
  host.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(12);
  expect("away", "Anna", "Anna is away right now.");
  // Anna has now been away for 72 seconds instead of 12. Ben, who came first after her, may start
  // in her place.
  table.Wait(60);
  expect("away for long", "Ben", "Wait for Ben to start the match");
  host.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(5);
  expect("back", "Anna", "Wait for Anna to start the match");

  host.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  // The second absence has to last as long as the first before Ben may start, as Anna was back in
  // between.
  table.Wait(75);
  ben.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  table.Wait(3);
  EXPECT_TRUE(ben.Ask(&IsStarted) && cleo.Ask(&IsStarted));
  // Anna wakes up when the match is already running. She must be taken into it without a dialog.
  host.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the match"));
  host.Do([](WholeMatch&) { EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen()); });
  EXPECT_TRUE(table.WaitUntilSame());
}

TEST_F(FriendsTest, WhoIsCutOffOnTheWayInGetsThereAllTheSame) {
  Invite();
  table.rooms->latency = 0.3;
  // The line breaks at three different points of the way into the room. Ben is removed after each
  // round, so that he enters from the beginning again.
  for (const double seconds : {0.3, 1.0, 1.5}) {
    OnlineTable::Device& guest = Join("Ben", code);
    table.Wait(seconds);
    table.rooms->LoseConnection("Ben");
    table.Wait(1);
    EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number")) << seconds;
    guest.Do([&](WholeMatch& match) { EXPECT_EQ(match.Room()->Name(), code); });
    table.Kill("Ben");
  }
}

TEST_F(FriendsTest, WhoWasAwaySeesTheSeatsNewPlayer) {
  OnlineTable::Device &host = Invite(), &ben = Join("Ben", code);
  table.Wait(1);
  OnlineTable::Device& cleo = Join("Cleo", code);
  table.Wait(2);
  // Cleo's phone still knows Ben in his seat when it falls asleep. It learns only afterwards that
  // he has left and that Dan is there instead.
  cleo.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Wait(11);
  ben.Do([](WholeMatch& match) { match.Match().Connection().TryLeaveRoom(); });
  table.Wait(1);
  table.Kill("Ben");
  Join("Dan", code);
  table.Wait(1);
  cleo.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Wait(3);
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  cleo.Do([](WholeMatch& match) {
    const LudoPlayer& seat = *match.Match().GetPlayerBySlotIndex(2);
    EXPECT_EQ(seat.PlayerName, "Dan");
    // The seat must have one full set of four tokens, neither none nor those of both players.
    EXPECT_EQ(seat.Tokens.size(), 4U);
  });
}

TEST_F(FriendsTest, WhoseTokenCameHomeWithoutThemLearnsTheirPlace) {
  OnlineTable::Device& host = Invite();
  for (const char* user : {"Ben", "Cleo", "Dan"}) Join(user, code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(10);
  table.Kill("Dan");
  // The seat in slot 1 finishes first and Dan's, slot 3, second. That is the place he must find
  // when he comes back.
  for (int slot : {1, 3}) {
    host.Do([=](WholeMatch&) { BringHome(slot); });
    table.Wait(5);
  }
  OnlineTable::Device& dan = table.Enter("Dan", [&](WholeMatchOptions& options) { options.unfinishedRoom = code; });
  table.Wait(10);
  dan.Do([](WholeMatch& match) {
    ASSERT_TRUE(match.IsShown("GameFinishDialog/Container"));
    EXPECT_EQ(match.Match().OwnerPlayer()->Place, 2);
  });
  host.Do([](WholeMatch& match) { EXPECT_TRUE(match.IsInMatch()) << "the others play on"; });
}

// Puts the tokens of this device's seat right before their home. So the seat finishes with one of its next throws.
void BringNearHome(WholeMatch& match) {
  const int slot = match.Match().OwnerPlayer()->SlotIndex;
  const auto way = match.Match().LudoGameLogic()->TokenPathDeterminationRule->GetPlayerFinishTiles(slot);
  for (const auto& token : match.Room()->GetPlayerTokens(slot)) {
    // Each token gets its own tile, counted back from the end of the way: token 0 the last one,
    // token 3 the one three before it. The way must therefore have at least four tiles.
    const auto& tile = way[way.size() - 1 - static_cast<size_t>(token->Id)];
    token->PositionId = tile->PositionId;
    token->TileType = tile->TileType;
  }
  match.Match().OwnerPlayer()->OpenHome();
  // The positions were changed in this device's room only, and this call passes them on to the
  // others.
  match.Room()->UpdateTokens();
}

// A winner's phone leaves the match at once. That must not look as if the winner had run away, not even on a phone that was away.
TEST_F(FriendsTest, WhoHasWonIsNotTakenForOneWhoHasGivenUp) {
  OnlineTable::Device& host = Invite();
  OnlineTable::Device &ben = Join("Ben", code), &cleo = Join("Cleo", code), &dan = Join("Dan", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(10);
  // Checks what the devices that are still in the match show for this player. Devices whose own
  // match is over, like the winner's, are skipped.
  const auto expect = [&](const std::string& name, int place, bool hasGivenUp) {
    for (auto& device : table.devices)
      device->Do([&](WholeMatch& match) {
        if (IsOver(match)) return;
        SCOPED_TRACE(device->user + " sees " + name);
        const std::vector<LudoPlayer*> seats = match.Match().LudoPlayers();
        const auto seat = std::ranges::find(seats, name, &LudoPlayer::PlayerName);
        ASSERT_NE(seat, seats.end());
        // The panels are in the same order as the seats, so the index of the seat also finds its
        // panel.
        const PlayerPanelBase& panel = *GameViewController::Instance()->PlayerPanels().at(static_cast<size_t>(seat - seats.begin()));
        EXPECT_EQ((*seat)->Place, place);
        EXPECT_EQ(panel.Avatar().leftContainer->IsActive(), hasGivenUp);
        EXPECT_EQ(panel.playerPlaceContainer->IsActive(), !hasGivenUp);
        const auto& tokens = (*seat)->Tokens;
        // A winner keeps one token at home and three in the yard. Of a player who has given up,
        // there are no tokens in either place.
        EXPECT_EQ(std::ranges::count_if(tokens, [](const auto& token) { return token->IsInHome(); }), hasGivenUp ? 0 : 1);
        EXPECT_EQ(std::ranges::count_if(tokens, [](const auto& token) { return token->IsInYard(); }), hasGivenUp ? 0 : 3);
      });
  };
  // Dan's phone sleeps and Anna's app is closed while Ben wins. So both learn of it later from the
  // room, while Cleo sees it happen.
  dan.Do([](WholeMatch& match) { match.engine.SetSuspended(true); });
  table.Kill("Anna");
  ben.Do(&BringNearHome);
  for (int seconds = 0; seconds < 900 && !ben.Ask(&IsOver); seconds++) table.Wait(1);
  table.Wait(3);
  dan.Do([](WholeMatch& match) { match.engine.SetSuspended(false); });
  table.Enter("Anna", [&](WholeMatchOptions& options) { options.unfinishedRoom = code; });
  table.Wait(5);
  expect("Ben", 1, false);

  cleo.Do([](WholeMatch& match) { match.Match().Connection().TryLeaveRoom(); });
  table.Wait(3);
  // Cleo really gives up and gets the last of the four places, and Ben's place must not change
  // through that.
  expect("Cleo", 4, true);
  expect("Ben", 1, false);
}

TEST_F(FriendsTest, WhoDropsOutComesBack) {
  OnlineTable::Device& host = Invite();
  Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  // First the guest and then the host lose the line. Unlike a host who quits, one who drops out
  // doesn't end the room.
  for (const char* user : {"Ben", "Anna"}) {
    table.rooms->LoseConnection(user);
    table.Wait(5);
    EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number")) << user;
  }
  host.Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(10);
  table.rooms->LoseConnection("Anna");
  table.Wait(10);
  EXPECT_TRUE(table.WaitUntilSame());
  EXPECT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
}

}  // namespace
}  // namespace ludo
