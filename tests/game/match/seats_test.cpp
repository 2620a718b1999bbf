/*
 * Devices share one table with a slowed room service, and a test lets one of them enter, sleep,
 * quit, lose its connection or die at a chosen frame. Many tests then call ExpectToBePlayed, which
 * waits for the start, has the devices check their seats, compares their matches and plays on
 * until a condition holds. The quitter tests mostly read the place that a device reports instead,
 * and the friends tests first hand the host's room code to the guests. The waits between the steps
 * decide which messages are still on their way, so their lengths and order are part of each test.
 */
#include <random>

#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/seats/ludo_player.h"
#include "match_ui/wait/room_code_dialog.h"
#include "online_table.h"
#include "platform/object/scenes.h"
#include "support/stories.h"

// Players come, leave and fall asleep while messages are still on their way. Every player who is in a match when it starts must have a
// seat, get turns, and see the same match as the others until its end.

namespace ludo {
namespace {

// The device stays suspended while the table's waits go on, so a test must call WakeUp before it
// expects this device to react.
void Sleep(WholeMatch& match) { match.engine.SetSuspended(true); }
void WakeUp(WholeMatch& match) { match.engine.SetSuspended(false); }
// The device stays at the table after this. It has to be killed before ExpectToBePlayed, which
// demands a seat for each device that it finds there.
void Quit(WholeMatch& match) { match.Match().Connection().TryLeaveRoom(); }

// When the turn has gone round this often, all seats have had one.
bool HasHadTurns(WholeMatch& match) { return IsOver(match) || match.Room()->GameRound() > 1; }

// Devices at the table count as players here, so those that quit or came too late must be gone
// before the call. Without a start the remaining checks are skipped.
void ExpectToBePlayed(OnlineTable& table, const OnlineTable::Condition& until) {
  if (!table.WaitUntil(&IsStarted, 40, "the start")) return;
  table.Wait(2);
  for (auto& device : table.devices)
    device->Do([&](WholeMatch& match) {
      const auto room = match.Room();
      const LudoPlayer* own = match.Match().OwnerPlayer();
      // A failed assertion ends only this lambda, so the other devices are still checked.
      ASSERT_TRUE(own && room->GetPlayerStatic(own->SlotIndex)) << device->user << " has no seat";
      for (const auto& seat : *room->PlayersStatics()) {
        // An empty seat is null and needs no record. A taken one needs a record with either a
        // final place or tokens left to move, as a player who has finished may have none.
        const auto record = seat ? room->GetPlayerDynamic(seat->SlotIndex) : nullptr;
        const bool canPlay = record && (record->Place > 0 || !room->GetPlayerTokens(seat->SlotIndex).empty());
        if (seat) EXPECT_TRUE(canPlay) << *seat->PlayerName << " can't play, says " << device->user;
      }
    });
  EXPECT_TRUE(table.WaitUntilSame());
  // The limit is long enough for conditions such as IsOver, which need the whole match to be
  // played.
  table.WaitUntil(until, 3000, "its turn");
  for (auto& device : table.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>()) << device->user;
}

TEST(SeatsTest, TheMasterIsGoneWhileSomebodyComes) {
  // At 60 frames a second, Anna's device dies 0.6, 0.75 or 0.9 seconds after Cleo's began to
  // enter.
  for (int frames : {36, 45, 54}) {
    SCOPED_TRACE(frames);
    OnlineTable table({.gameMode = "Quick"});
    table.rooms->latency = 0.15;
    for (const char* user : {"Anna", "Ben"}) {
      table.Enter(user);
      table.Wait(3);
    }
    table.Enter("Cleo");
    table.Frames(frames);
    table.Kill("Anna");
    ExpectToBePlayed(table, &HasHadTurns);
  }
}

TEST(SeatsTest, TheMasterSleepsWhileSomebodyComes) {
  for (int playersCount : {2, 4})
    for (int frames : {4, 8, 12}) {
      SCOPED_TRACE(std::to_string(playersCount) + " seats, after " + std::to_string(frames));
      OnlineTable table({.gameMode = "Quick", .playersCount = playersCount});
      table.rooms->latency = 0.15;
      OnlineTable::Device& anna = table.Enter("Anna");
      table.Wait(5);
      table.Enter("Ben");
      while (anna.Ask([](WholeMatch& match) { return match.Room()->Players().size(); }) < 2) table.Frames(1);
      // The count starts when Anna's device knows of both players, not when Ben's begins to enter.
      // She so falls asleep at a fixed distance from the news of his arrival.
      table.Frames(frames);
      anna.Do(&Sleep);
      table.Wait(9);
      anna.Do(&WakeUp);
      ExpectToBePlayed(table, &HasHadTurns);
    }
}

TEST(SeatsTest, APriceThatWasRaisedStaysWhenSomebodyDropsOut) {
  OnlineTable table({.gameMode = "Quick"});
  table.rooms->latency = 0.15;
  OnlineTable::Device& anna = table.Enter("Anna");
  for (const char* user : {"Ben", "Cleo"}) table.Enter(user);
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 40, "the start"));
  const int slot = anna.Ask([](WholeMatch& match) { return match.Match().OwnerPlayer()->SlotIndex; });
  // The price is 6, 12 and 24 in turn. Each round expects a new value, so one left over from the
  // round before can't pass.
  for (int price = 6; price <= 24; price *= 2) {
    table.Wait(3);
    table.rooms->LoseConnection("Ben");
    // This makes 0, 6 and 18 frames between the break and the raise, so the change meets different
    // stages of Ben's absence.
    table.Frames(price - 6);
    anna.Do([&](WholeMatch& match) {
      match.Room()->GetPlayerDynamic(slot)->RerollPrice = price;
      match.Room()->UpdatePlayerDynamic();
    });
    table.Wait(5);
    // Ben's device is asked too. It must have learnt the price although it was raised after his
    // connection broke.
    for (auto& device : table.devices)
      EXPECT_EQ(device->Ask([&](WholeMatch& match) { return match.Room()->GetPlayerDynamic(slot)->RerollPrice; }), price) << device->user;
  }
}

// A player who has been told a place must keep it.
class QuitterTest : public testing::Test {
 protected:
  // Replaces the former table, so a loop can call this for each case, but references to earlier
  // devices end here. Players enter in a fixed order: devices[0] is Anna and devices[1] is Ben.
  void Start(int playersCount) {
    table = std::make_unique<OnlineTable>(WholeMatchOptions{.gameMode = "Quick", .playersCount = playersCount});
    table->rooms->latency = 0.15;
    for (const char* user : {"Anna", "Ben", "Cleo", "Dan"})
      if (static_cast<int>(table->devices.size()) < playersCount) table->Enter(user);
    ASSERT_TRUE(table->WaitUntil(&IsStarted, 40, "the start"));
    table->Wait(3);
  }
  // The place that this player is told when their match ends. -1 if it doesn't end within `limit` seconds.
  int PlaceAtTheEnd(size_t player, double limit = 1) {
    for (int frame = 0; frame < limit * 60; frame++) {
      const int place = table->devices[player]->Ask([](WholeMatch& match) {
        // The scene is checked first, so that the match is only asked for its end and its owner
        // while its scene is active.
        const bool isOver = Scenes::ActiveName() == "Ludo" && match.Match().End().HasBegun() && match.Match().OwnerPlayer();
        return isOver ? match.Match().OwnerPlayer()->Place : -1;
      });
      // A place of 0 means that none has been given yet, so the search goes on as it does for -1.
      if (place > 0) return place;
      table->Frames(1);
    }
    return -1;
  }

  std::unique_ptr<OnlineTable> table;
};

TEST_F(QuitterTest, TwoWhoQuitTogetherGetDifferentPlaces) {
  for (int playersCount : {2, 4})
    for (int frames : {0, 6, 12}) {
      SCOPED_TRACE(std::to_string(playersCount) + " seats, after " + std::to_string(frames));
      ASSERT_NO_FATAL_FAILURE(Start(playersCount));
      table->devices[0]->Do(&Quit);
      table->Frames(frames);
      table->devices[1]->Do(&Quit);
      // Places are given from the last one upwards: with four seats the first to quit gets 4 and
      // the second 3, with two seats 2 and 1. With 0 frames between them, both quit before the
      // table runs on.
      EXPECT_EQ(PlaceAtTheEnd(0), playersCount);
      EXPECT_EQ(PlaceAtTheEnd(1), playersCount - 1);
    }
}

TEST_F(QuitterTest, TheNextHasTheTurnWhenItsHolderLeaves) {
  ASSERT_NO_FATAL_FAILURE(Start(4));
  const auto holder = [](WholeMatch& match) {
    const auto turn = match.Room()->GetTurnHolder();
    return turn ? turn->PlayerSlotIndex : -1;
  };
  ASSERT_TRUE(table->WaitUntil([&](WholeMatch& match) { return holder(match) >= 0; }, 10, "a turn"));
  const int slot = table->devices.front()->Ask(holder);
  // The order of the devices needn't be that of the slots, so the holder's device is found by its
  // own slot.
  for (auto& device : table->devices)
    if (device->Ask([](WholeMatch& match) { return match.Match().OwnerPlayer()->SlotIndex; }) == slot) device->Do(&Quit);
  table->WaitUntil([&](WholeMatch& match) { return IsOver(match) || holder(match) != slot; }, 5, "the next turn");
}

TEST_F(QuitterTest, ASilentServiceKeepsNobody) {
  ASSERT_NO_FATAL_FAILURE(Start(2));
  // Nobody is told about this break, so the device can't count on any answer when it quits. It
  // must still show the last place within three seconds.
  table->rooms->LoseConnection("Anna", LocalRooms::Notice::Nobody);
  table->devices[0]->Do(&Quit);
  EXPECT_EQ(PlaceAtTheEnd(0, 3), 2);
}

TEST_F(QuitterTest, ABreakOfTheConnectionTakesNobodyBackToTheMatch) {
  for (int frames : {0, 12}) {
    SCOPED_TRACE(frames);
    ASSERT_NO_FATAL_FAILURE(Start(4));
    table->devices[0]->Do(&Quit);
    table->Frames(frames);
    // With 0 frames the connection breaks before the table has run on after the quit. A device
    // that returned to the match would not show place 4 in time.
    table->rooms->LoseConnection("Anna");
    EXPECT_EQ(PlaceAtTheEnd(0, 5), 4);
  }
}

// --- friends ---

class FriendsSeatsTest : public testing::Test {
 protected:
  void Invite() {
    table.rooms->latency = 0.15;
    Invite(table, code);
  }
  // The host must be the first to enter an empty table, as other methods take devices[0] for the
  // host. Tests that invite repeatedly therefore kill all devices at the end of each round.
  static void Invite(OnlineTable& table, std::string& code) {
    OnlineTable::Device& host = table.Enter("Anna");
    ASSERT_TRUE(table.WaitUntil([](WholeMatch&) { return IsDialogOpen<RoomCodeDialog>(); }, 10, "the number"));
    // The code is read from the dialog, just as a host would see it. Join needs it, so Invite has
    // to come first.
    host.Do([&](WholeMatch& match) { code = match.TextOf("RoomCodeDialog/Number"); });
  }
  OnlineTable::Device& Join(const std::string& user) {
    return table.Enter(user, [&](WholeMatchOptions& options) { options.friendsRoom = code; });
  }
  void Start() {
    table.devices[0]->Do([](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  }

  // Guests who came too late for the start must have been told so. Ends their apps.
  void SendLateGuestsAway() {
    // Goes backwards because Kill takes the device out of the list, which would shift the indices
    // still to come.
    for (size_t i = table.devices.size(); i-- > 0;) {
      OnlineTable::Device& device = *table.devices[i];
      if (device.Ask([](WholeMatch& match) { return match.IsInMatch(); })) continue;
      device.Do([&](WholeMatch&) {
        EXPECT_TRUE(Scenes::ActiveName() == "MainScreen" || DialogManager::Instance()->IsAnyDialogOpen()) << device.user;
      });
      table.Kill(std::string(device.user));
    }
  }

  OnlineTable table{{.gameType = EGameType::MultiplayerWithFriends, .gameMode = "Quick"}};
  std::string code;
};

TEST_F(FriendsSeatsTest, AGuestWhoWasAsideTakesNobodysSeat) {
  Invite();
  OnlineTable::Device& ben = Join("Ben");
  table.Wait(2);
  OnlineTable::Device& cleo = Join("Cleo");
  table.Wait(2);
  cleo.Do(&Sleep);
  table.Wait(1);
  ben.Do(&Quit);
  table.Wait(1);
  table.Kill("Ben");
  // Dan comes while Cleo sleeps, so her device wakes with a view of the seats in which Ben is
  // still there and Dan is not.
  Join("Dan");
  table.Wait(4);
  cleo.Do(&WakeUp);
  table.Wait(2);
  Start();
  ExpectToBePlayed(table, &HasHadTurns);
  // Anna, Cleo and Dan remain, since Ben's device was killed.
  EXPECT_EQ(table.devices.size(), 3U);
}

TEST_F(FriendsSeatsTest, OneGuestLeavesWhileAnotherComes) {
  Invite();
  OnlineTable::Device& ben = Join("Ben");
  table.Wait(2);
  Join("Cleo");
  table.Frames(48);
  ben.Do(&Quit);
  table.Wait(3);
  table.Kill("Ben");
  Start();
  ExpectToBePlayed(table, &HasHadTurns);
}

// To send the code to a friend, the host leaves the game for a moment. From then on, another guest's device is the room's master.
TEST_F(FriendsSeatsTest, SomebodyComesJustAsTheHostStarts) {
  for (int frames = 54; frames < 78; frames += 6) {
    SCOPED_TRACE(frames);
    table.options.seed = static_cast<uint64_t>(frames);
    Invite();
    Join("Ben");
    table.Wait(2);
    table.devices[0]->Do(&Sleep);
    table.Wait(1);
    table.devices[0]->Do(&WakeUp);
    Join("Cleo");
    table.Frames(frames);
    Start();
    table.Wait(4);
    // Cleo may or may not have made it into the match. If not, she must leave the table here, or
    // the next check would miss her seat.
    SendLateGuestsAway();
    // The match has already started, so this checks the seats and compares the devices without
    // waiting for turns.
    ExpectToBePlayed(table, &IsStarted);
    while (!table.devices.empty()) table.Kill(table.devices[0]->user);
  }
}

TEST_F(FriendsSeatsTest, WhoIsToBeginQuitsAtTheStart) {
  for (int seed = 1; seed <= 6; seed++) {
    SCOPED_TRACE(seed);
    table.options.seed = static_cast<uint64_t>(seed);
    Invite();
    OnlineTable::Device& ben = Join("Ben");
    Join("Cleo");
    table.Wait(3);
    Start();
    // Seeds 1 to 6 give 3, 6, 0, 3, 6 and 0 frames between the start and the quit.
    table.Frames(3 * (seed % 3));
    ben.Do(&Quit);
    table.Wait(3);
    table.Kill("Ben");
    ExpectToBePlayed(table, &HasHadTurns);
    while (!table.devices.empty()) table.Kill(table.devices[0]->user);
  }
}

TEST_F(FriendsSeatsTest, WhoComesWhenTheHostLeavesIsToldSo) {
  for (int frames = 24; frames < 72; frames += 6) {
    SCOPED_TRACE(frames);
    table.options.seed = static_cast<uint64_t>(frames);
    Invite();
    OnlineTable::Device& guest = Join("Ben");
    table.Frames(frames);
    table.devices[0]->Do(&Quit);
    table.Wait(4);
    guest.Do([](WholeMatch& match) {
      ASSERT_TRUE(DialogManager::Instance()->IsAnyDialogOpen());
      match.Tap("Ok");
    });
    table.Wait(3);
    guest.Do([](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
    while (!table.devices.empty()) table.Kill(table.devices[0]->user);
  }
}

// Friends enter, leave and come back within a second of each other, until their host starts.
class FriendsStoryTest : public FriendsSeatsTest, public testing::WithParamInterface<int> {
 protected:
  // Gives 0 to count - 1. The generator is seeded with the test's parameter, so the same seed
  // picks the same numbers again.
  int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  bool IsHere(const std::string& user) {
    return std::ranges::any_of(table.devices, [&](const auto& device) { return device->user == user; });
  }
  // Adds what it does to the story: "zzz" for a nap of the host, "+" for entering, "~" for a lost
  // connection and "-" for quitting. A guest who is still entering is left alone and adds nothing.
  void SomebodyComesOrGoes() {
    if (Pick(6) == 0) {
      story += " zzz";
      table.devices[0]->Do(&Sleep);
      table.Frames(1 + Pick(60));
      return table.devices[0]->Do(&WakeUp);
    }
    const std::string user = std::vector{"Ben", "Cleo", "Dan"}[static_cast<size_t>(Pick(3))];
    const auto found = std::ranges::find_if(table.devices, [&](const auto& device) { return device->user == user; });
    if (found == table.devices.end()) {
      story += " +" + user;
      Join(user);
    } else if (!(*found)->Ask([](WholeMatch& match) { return match.Room() != nullptr; })) {
      return;  // is still entering
    } else if (Pick(4) == 0) {
      story += " ~" + user;
      table.rooms->LoseConnection(user);
    } else {
      story += " -" + user;
      (*found)->Do(&Quit);
      // Waits 0 to 19 frames, so the app may end before its farewell has gone through.
      table.Frames(Pick(20));
      table.Kill(user);
    }
  }

  std::mt19937 random{static_cast<unsigned>(GetParam())};
  std::string story = std::to_string(GetParam()) + ":";
};

TEST_P(FriendsStoryTest, EveryMatchThatStartsIsPlayedByAllWhoSitThere) {
  table.options.seed = static_cast<uint64_t>(GetParam());
  Invite();
  for (int i = 6 + Pick(10); i > 0; i--) {
    SomebodyComesOrGoes();
    table.Frames(Pick(60));
  }
  // The host starts as soon as there is a guest, whatever the others are doing.
  OnlineTable::Device& host = *table.devices[0];
  // Gives the host up to 40 tries, 20 frames apart. Guests go on coming and going after each fifth
  // try, so the start can coincide with a change.
  for (int i = 0; !host.Ask(&IsStarted) && i < 40; i++) {
    host.Do([](WholeMatch& match) {
      if (match.IsShown("RoomCodeDialog/Start")) match.Tap("RoomCodeDialog/Start");
    });
    table.Frames(20);
    if (i % 5 == 4) SomebodyComesOrGoes();
  }
  ASSERT_TRUE(host.Ask(&IsStarted)) << story;
  table.Wait(4);
  SendLateGuestsAway();
  ExpectToBePlayed(table, &IsOver);
  // Earlier failures don't name the story, so it is added here to show which events led to them.
  if (HasFailure()) FAIL() << "story " << story;
}

INSTANTIATE_TEST_SUITE_P(Seeds, FriendsStoryTest, StorySeeds(), testing::PrintToStringParamName());

}  // namespace
}  // namespace ludo
