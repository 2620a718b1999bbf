/*
 * Holds the fixed table of difficult situations that troops of simulated players are put into, and
 * finds entries in it by name. `All` builds the table once, and `Named` hands out pointers into
 * it, so both serve the same objects for the whole run. An entry with a function takes effect when
 * that is called with a player and a device: some functions act on the player or the device alone,
 * others go through `p.troop` to reach what the players share.
 */
#include "support/monkey/circumstance.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"

namespace ludo {

const std::vector<Circumstance>& Circumstance::All() {
  // Lengths are in seconds. As they are `constexpr`, the lambdas below can read them without a
  // capture, and only lambdas without captures convert to the plain function pointer `happen`.
  constexpr double second = 1, minute = 60, hour = 3600, day = 24 * hour;
  using P = Monkey&;
  using D = GameStage&;
  // Being static and constant, the table never moves, so pointers and iterators into it stay
  // valid; `Named` compares iterators from separate calls. The `Company` rows give no function and
  // keep the default null, so a caller has to check before calling. Their chances add up to 0.9;
  // since a troop has one of them at most, the sum must not exceed 1.
  static const std::vector<Circumstance> all = {
      {"home", 0.33, Company, "rooms and backend live in the game's own process, as in plain ./play"},
      {"club", 0.22, Company, "accounts of one city seek each other in matches for two"},
      {"crowd", 0.1, Company, "the same for four"},
      {"friends", 0.1, Company, "one opens friends' rooms, the others come and go"},
      {"custom", 0.08, Company, "custom rules beside ordinary searches"},
      {"family", 0.07, Company, "two and two share an account"},

      {"tests", 0.4, Arrival, "remote values differ from player to player", [](P p, D) { p.DrawTests(); }},
      {"slow", 0.4, Arrival, "everything is 50 to 300 ms under way", [](P p, D) { p.troop.SetLatency(0.05 * p.Between(1, 6)); }},

      {"content", 0.2, Launch, "the configuration lacks a city, a mode, the race or an item",
       [](P p, D) { p.troop.ChangeConfiguration(p.Between(0, 4)); }},
      {"rollout", 0.2, Launch, "remote values differ from start to start", [](P p, D) { p.DrawTests(); }},
      {"updated", 0.2, Launch, "the app has been updated since the last start", [](P p, D) { p.UpdateApp(); }},

      {"aside", 0.5, Mishap, "the phone is laid aside for a second, a minute, six",
       [](P p, D) {
         p.Pause(p.OneOf({second, 5 * second, minute, 6 * minute}));
       }},
      {"nap", 0.2, Mishap, "the phone sleeps for ten minutes in the middle of a match",
       [](P p, D) {
         // Outside a served match this does nothing, so a nap that comes at such a time passes
         // without effect.
         if (p.IsInServedMatch()) p.Pause(10 * minute);
       }},
      {"distracted", 0.4, Mishap, "the player looks away, and the game goes on",
       [](P p, D) {
         p.LookAway(p.OneOf({15 * second, 40 * second, 1.5 * minute}));
       }},
      {"killed", 0.5, Mishap, "the game is killed, or closed",
       [](P p, D) {
         p.End(p.Happens(0.7), p.OneOf({second, 5 * second, minute}));
       }},
      {"write", 0.4, Mishap, "the game dies right before some write", [](P p, D d) { d.DieBeforeWrite(p.Between(1, 12)); }},
      {"power", 0.2, Mishap, "the same, and what the disk hadn't been told to keep is lost",
       [](P p, D d) { d.LosePowerBeforeWrite(p.Between(1, 40)); }},
      {"full", 0.15, Mishap, "the disk is full for two minutes", [](P p, D) { p.FillDisk(2 * minute); }},
      {"dates", 0.15, Mishap, "the phone's date is set forward or back, for good",
       [](P p, D d) {
         // The choices reach from -400 to +3 days. 0 is among the seven, so a draw may also stand
         // for no error at all.
         d.SetDateError(p.OneOf({-400 * day, -day, -2 * hour, 0, hour, day, 3 * day}));
       }},
      {"shape", 0.2, Mishap, "the window changes its shape", [](P p, D) { p.ChangeScreen(); }},
      {"unplugged", 0.5, Mishap, "no network for some seconds",
       [](P p, D) {
         // One of 1, 5, 10 or 60 seconds. "flight" makes the same call with 600, which stands for
         // its days.
         p.LoseNetwork(p.OneOf({second, 5 * second, 10 * second, minute}));
       }},
      {"flight", 0.15, Mishap, "no network for days", [](P p, D) { p.LoseNetwork(10 * minute); }},
      {"line", 0.2, Mishap, "the connection to the rooms or that to the chat breaks, alone", [](P p, D) { p.LoseOneLine(); }},
      {"crossing", 0.4, Crossing, "somebody who waits in a room is gone just as another enters",
       [](P p, D) {
         // Each branch returns, so only one of three things befalls the player: 0.6 lose the
         // network, 0.4 * 0.5 = 0.2 pause, and the remaining 0.2 end the game.
         if (p.Happens(0.6)) return p.LoseNetwork(p.OneOf({second, 5 * second}));
         if (p.Happens(0.5)) return p.Pause(6 * second);
         p.End(p.Happens(0.5), 5 * second);
       }},

      {"night", 0.4, Fate, "phones are put away for hours or days", [](P p, D) { p.troop.PassNight(); }},
      {"overnight", 0.2, Fate, "all phones are off from the evening to the morning", [](P p, D) { p.troop.PassNight(9 * hour); }},
      {"asleep", 0.25, Fate, "laptops are closed for hours, and the game isn't told",
       [](P p, D) { p.troop.Sleep(p.Between(1, 24) * hour); }},
      {"backend", 0.25, Fate, "the backend fails for half a minute", [](P p, D) { p.troop.SpoilBackend(p.Between(2, 30), ""); }},
      {"answer", 0.3, Fate, "a single request or answer is lost", [](P p, D) { p.troop.SpoilOneRequest(); }},
      {"restart", 0.25, Fate, "the server is gone for some seconds, and goes on from its disk",
       [](P p, D) { p.troop.RestartServer(p.Happens(0.5) ? LocalRooms::Ending::Killed : LocalRooms::Ending::Stopped); }},
      {"outage", 0.2, Fate, "the server is gone for ten seconds, a minute or ten, and nobody in a match touches the phone",
       [](P p, D) {
         p.troop.LoseServer(p.OneOf({10 * second, minute, 10 * minute}));
       }},
      {"wiped", 0.1, Fate, "the same, but its disk has lost the rooms", [](P p, D) { p.troop.RestartServer(LocalRooms::Ending::Wiped); }},
      {"refusing", 0.1, Fate, "the server refuses everything, for days", [](P p, D) { p.troop.SpoilBackend(10 * minute, "refused"); }},
  };
  return all;
}

// The result keeps the order of the names, and a name that is listed twice gives two pointers. An
// empty text has no parts and yields an empty list.
std::vector<const Circumstance*> Circumstance::Named(std::string_view names) {
  std::vector<const Circumstance*> found;
  for (const auto part : std::views::split(names, ',')) {
    // Parts are compared as they stand: "nap, killed" fails at " killed" because of the space, and
    // "nap," fails at the empty part after the comma.
    const std::string_view name(part.begin(), part.end());
    const auto one = std::ranges::find(All(), name, &Circumstance::name);
    if (one == All().end()) throw std::invalid_argument("There is no circumstance \"" + std::string(name) + "\"");
    found.push_back(&*one);
  }
  return found;
}

}  // namespace ludo
