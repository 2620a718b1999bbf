/*
 * Steps several copies of the match in turns, one frame each, and compares what they hold and
 * show. `Enter` adds a device, and the two waits call `Frames` until a condition holds or
 * `Difference` finds nothing. Work on a device runs inside its `AppLife`, where the singletons are
 * its own. `ShareTime` must follow each change in the number of devices, since they divide one
 * frame's time among them.
 */
#include "online_table.h"

#include "data/enums/game_types.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/seats/ludo_player.h"
#include "platform/object/scenes.h"

namespace ludo {

namespace {

constexpr int64_t frameMicros = 16'667;

// Describes the match as it is in this device's room.
std::string Describe(const LudoNetworkGameRoom& room) {
  // Empty seats and tokens are skipped, but order stays in the text: two rooms are the same only
  // if their lists run in the same order.
  std::string text = room.Name();
  for (const auto& seat : *room.PlayersStatics())
    if (seat) text += "\n" + std::to_string(seat->SlotIndex) + " " + seat->PlayerName.value_or("");
  for (const auto& seat : *room.PlayersDynamics())
    if (seat) text += "\nplace " + std::to_string(seat->Place);
  for (const auto& token : *room.Tokens())
    if (token) text += "\n" + token->ToString();
  return text;
}

// Lists the tokens that the board shows in another place than the room.
std::string Misplaced(WholeMatch& match) {
  std::string text;
  for (LudoPlayer* seat : match.Match().LudoPlayers())
    for (const Ref<Token>& token : seat->Tokens) {
      auto record = match.Room()->GetPlayerToken(seat->SlotIndex, token->Id);
      // Looks up the room's record on this device's own board, as seen from its `HostIndex`.
      // Without a record the expected place is null, so only a token without a holder passes.
      TokenHolder* place =
          record ? seat->BoardPart().Object().GetInParents<LudoBoard>()->GetTokenHolderByData(*record, match.Match().HostIndex()) : nullptr;
      if (place != token->TokenHolder.Get())
        text += " " + (record ? record->ToString() : "none") + " at " + (token->TokenHolder ? token->TokenHolder->Object().Name() : "none");
    }
  return text;
}

}  // namespace

bool IsStarted(WholeMatch& match) { return match.Match().IsGameStarted(); }

bool IsOver(WholeMatch& match) {
  // The scene is tested before `Match()` is used, and any other scene counts as over.
  if (Scenes::ActiveName() != "Ludo") return true;
  const LudoPlayer* own = match.Match().OwnerPlayer();
  return own && own->Place > 0;
}

OnlineTable::OnlineTable(WholeMatchOptions options) : options(std::move(options)) {
  // `this->` is needed: the plain name is the parameter, which has been moved from.
  this->options.rooms = rooms;
  if (!this->options.gameType) this->options.gameType = EGameType::Multiplayer;
}

// Every engine moves the clock on once a frame.
void OnlineTable::ShareTime() { options.clock->SetFrameMicros(frameMicros / std::max<int64_t>(static_cast<int64_t>(devices.size()), 1)); }

OnlineTable::Device& OnlineTable::Enter(const std::string& user, const std::function<void(WholeMatchOptions&)>& change) {
  WholeMatchOptions own = options;
  own.user = user;
  // The new device isn't in the list yet: at a table with seed 3 the first gets 300 and the second
  // 301. `change` runs later and can replace this.
  own.seed = options.seed * 100 + devices.size();
  if (change) change(own);
  Device& device = *devices.emplace_back(std::make_unique<Device>());
  device.user = user;
  ShareTime();
  device.life.Run([&] { device.match = std::make_unique<WholeMatch>(own); });
  return device;
}

// Takes a copy of the name, as a caller may pass the `user` of the very device that is destroyed
// here.
void OnlineTable::Kill(std::string user) {
  std::erase_if(devices, [&](const auto& device) { return device->user == user; });
  ShareTime();
}

void OnlineTable::Frames(int count) {
  while (count-- > 0)
    for (auto& device : devices)
      device->Do([&](WholeMatch& match) {
        match.Frames();
        if (match.IsInMatch()) EXPECT_EQ(device->steps.Look(*match.Room()), "") << device->user << " sees it";
      });
}

bool OnlineTable::WaitUntil(const Condition& condition, double limit, std::string_view what) {
  const auto holds = [&](const auto& device) { return device->Ask(condition); };
  // The condition is asked before each step of three frames, so a limit of 1 s gives 20 checks, at
  // frames 0 to 57.
  for (int frame = 0; frame < limit * 60; frame += 3) {
    if (std::ranges::all_of(devices, holds)) return true;
    Frames(3);
  }
  for (auto& device : devices)
    if (!holds(device)) ADD_FAILURE() << device->user << " waited " << limit << " s in vain for " << what;
  return false;
}

std::string OnlineTable::Difference() {
  std::string first, difference;
  for (auto& device : devices)
    device->life.Run([&] {
      // The first device in a match sets the standard for the rest. Devices outside a match don't
      // count, so a table without matches shows no difference.
      if (!device->match->IsInMatch()) return;
      const std::string own = Describe(*device->match->Room()), misplaced = Misplaced(*device->match);
      if (first.empty()) first = own;
      if (own != first) difference += device->user + " has\n" + own + "\ninstead of\n" + first + "\n";
      if (!misplaced.empty()) difference += device->user + " shows tokens in other places:" + misplaced + "\n";
    });
  return difference;
}

bool OnlineTable::WaitUntilSame(double limit) {
  // Looks after each single frame, because the moment of agreement between two moves can be short.
  for (int frame = 0; frame < limit * 60; frame++) {
    if (Difference().empty()) return true;
    Frames(1);
  }
  ADD_FAILURE() << Difference();
  return false;
}

}  // namespace ludo
