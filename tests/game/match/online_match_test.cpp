#include <cstdlib>
#include <iostream>
#include <random>
#include <set>

#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match_ui/wait/room_code_dialog.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "core/ui/popup_manager.h"
#include "platform/ui/button.h"
#include "online_table.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

bool IsStarted(WholeMatch& match) { return match.Match().IsGameStarted(); }
bool IsOver(WholeMatch& match) {
  if (Scenes::ActiveName() != "Ludo") return true;
  auto room = match.Room();
  auto* own = match.Match().OwnerPlayer();
  return (room && room->GameFinished()) || (own && own->Place > 0);
}

void Report(OnlineTable& table, const char* when) {
  for (auto& device : table.devices)
    device->life.Run([&] {
      std::cout << when << " " << device->user << " t=" << Time::Now() << " scene " << Scenes::ActiveName();
      if (Scenes::ActiveName() == "Ludo") {
        auto room = device->match->Room();
        std::cout << " places " << device->match->Places();
        if (room) {
          auto h = room->GetTurnHolder();
          std::cout << " step " << room->NextStepId() << " master " << room->MasterClientId() << " started "
                    << room->GameStarted() << " finished " << room->GameFinished() << " playing " << device->match->Match().IsGameStepPlaying() << " holder " << (h ? LogText(*h) : "none");
          for (auto& [n, p] : room->Players()) std::cout << " " << n << (p->IsInactive() ? "away" : "") << (p->HasRejoined() ? "re" : "");
        }
        std::cout << " dialog " << DialogManager::Instance()->IsAnyDialogOpen();
      }
      std::cout << std::endl;
      for (auto& e : device->match->errors) std::cout << "   error " << e << std::endl;
      device->match->errors.clear();
    });
}

// Somebody who plays at once whatever can be played.
void Play(WholeMatch& match) {
  if (!match.IsInMatch()) return;
  LudoPlayer* own = match.Match().OwnerPlayer();
  if (!own) return;
  if (own->IsAuto()) own->OnPlayerTakeOverClick();
  auto holder = match.Room()->GetTurnHolder();
  if (!holder || holder->PlayerSlotIndex != own->SlotIndex || holder->TurnEnded) return;
  if (!holder->DiceRolls.empty()) own->OnRollDiceClick();
  for (TokenHolder* place : Scenes::Root().GetAllInChildren<TokenHolder>())
    if (place->TakesTapAt(place->Object().Position())) {
      place->OnTileTapped();
      if (auto* popup = PopupManager::Instance()->Get<DiceChoosePopup>(0); popup && popup->IsOpen()) {
        match.Frames(20);
        if (auto* cell = popup->Object().GetInChildren<Button>()) cell->Click();
      }
      break;
    }
}

int Env(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

TEST(Explore, Play) {
  const int first = Env("FIRST", 1), count = Env("COUNT", 20), kinds = Env("KINDS", 7);
  const bool verbose = Env("VERBOSE", 0);
  for (int seed = first; seed < first + count; seed++) {
    std::mt19937 random(static_cast<unsigned>(seed));
    auto pick = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
    const char* modes[] = {"Quick", "Classic", "Zumvek"};
    const char* names[] = {"Anna", "Ben", "Cleo", "Dan"};
    const int players = pick(3) ? 4 : 2;
    const int people = 1 + pick(players);
    const char* mode = modes[pick(3)];
    std::string story = "seed " + std::to_string(seed) + " " + mode + std::to_string(players) + " people " + std::to_string(people);
    OnlineTable table({.gameMode = mode, .playersCount = players, .seed = static_cast<uint64_t>(seed)});
    table.rooms->latency = (pick(4) + 1) * 0.08;
    for (int i = 0; i < people; i++) {
      table.Enter(names[i]);
      table.Frames(pick(60));
    }
    auto fail = [&](const char* why) {
      std::cout << "FAILED " << why << ": " << story << std::endl;
      Report(table, "   ");
      ADD_FAILURE();
    };
    if (!table.WaitUntil(&IsStarted, 40, "the start")) { fail("start"); continue; }
    bool bad = false;
    std::set<std::string> active, quitters;
    for (int i = 0; i < people; i++)
      if (pick(2)) active.insert(names[i]);
    auto wait = [&](double seconds) {
      for (int i = 0; i < seconds * 2; i++) {
        table.Frames(30);
        for (auto& device : table.devices)
          if (active.contains(device->user)) device->life.Run([&] { Play(*device->match); });
      }
    };
    const int events = pick(5);
    for (int e = 0; e < events && !table.devices.empty() && !bad; e++) {
      wait(5 + pick(60));
      auto& device = *table.devices[static_cast<size_t>(pick(static_cast<int>(table.devices.size())))];
      const std::string user = device.user;
      bool over = false;
      device.life.Run([&] { over = !device.match->IsInMatch() || IsOver(*device.match); });
      if (over) continue;
      const int kind = pick(kinds);
      story += ", " + user + (kind == 0 ? " quits" : kind == 1 ? " restarts" : kind == 2 ? " gone" : kind == 3 ? " loses silently" : kind == 4 ? " pauses" : " loses") + " at " + std::to_string(table.options.clock->Monotonic() / 1000000);
      if (kind == 0) {
        device.life.Run([&] { device.match->Match().TryLeaveRoom(); });
        quitters.insert(user);
      } else if (kind == 1) {
        std::string room;
        device.life.Run([&] { room = device.match->Room()->Name(); });
        const bool crash = pick(2);
        if (crash) table.rooms->LoseConnection(user, LocalRooms::Notice::Nobody);
        table.Kill(user);
        table.Wait(1 + pick(20));
        if (table.rooms->Core().RoomCount() == 0) continue;
        table.Enter(user, [&](WholeMatchOptions& o) { o.unfinishedRoom = room; o.seed = static_cast<uint64_t>(seed * 1000 + e); });
      } else if (kind == 2) {
        table.Kill(user);
      } else if (kind == 4) {
        device.life.Run([&] { device.match->engine.SetSuspended(true); });
        table.Wait(1 + pick(15));
        device.life.Run([&] { device.match->engine.SetSuspended(false); });
      } else {
        table.rooms->LoseConnection(user, kind == 3 ? LocalRooms::Notice::Client : LocalRooms::Notice::Both);
      }
      if (verbose) { std::cout << story << std::endl; Report(table, "then"); }
      wait(15);
      if (!table.WaitUntilSame(40)) { fail("difference"); bad = true; }
      bool anyOver = false, anyOut = false;
      for (auto& one : table.devices)
        one->life.Run([&] {
          const bool isOver = Scenes::ActiveName() == "Ludo" && IsOver(*one->match);
          anyOver |= isOver || quitters.contains(one->user);
          anyOut |= !isOver && !quitters.contains(one->user) && !one->match->IsInMatch();
        });
      if (anyOut && !anyOver) { fail("out"); bad = true; }
    }
    if (bad || table.devices.empty()) continue;
    if (pick(2)) wait(300);
    if (!table.WaitUntil(&IsOver, 9000, "the end")) { fail("end"); continue; }
    size_t errors = 0;
    for (auto& device : table.devices) errors += device->match->errors.size();
    if (errors) fail("errors");
    else if (verbose) { std::cout << "fine: " << story << std::endl; Report(table, "end"); }
  }
}

}  // namespace
}  // namespace ludo
