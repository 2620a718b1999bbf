/*
 * Tests a journal of named gains that keeps each gain from being paid twice, and stays small
 * however long a player is offline. The first test checks its limits with fixed numbers. The
 * second runs random stories: a device receives gains into its copy and sends the copy to the
 * backend, which either accepts it or puts the gains it lacks into `late`. The device that holds
 * the account collects those at its next start. At the end, the gains that survived are counted.
 */
#include "data/models/journal.h"

#include <gtest/gtest.h>

#include <array>
#include <random>
#include <set>

namespace ludo {
namespace {

TEST(JournalTest, KnowsANameForAsLongAsItMatters) {
  Journal journal;
  journal.Add("a", {{"Coin", 1}}, 6);
  journal.Add("b", {{"Coin", 1}}, 7);
  // After includes the number itself: "b" was added at 7 and is found, "a" at 6 is not.
  EXPECT_EQ(journal.After(7).size(), 1U);
  // MissingFrom returns the entries of its argument that the journal doesn't have.
  EXPECT_EQ(Journal{journal.After(7)}.MissingFrom(journal.unheard)[0]->Name, "a");

  // Years of matches without a network. Each prize also has a fee.
  journal.Add("invitation-ben", {{"Coin", 100}}, 7);
  for (int match = 0; match < 5000; match++) {
    journal.Add("prize-" + std::to_string(match) + "/fee", {{"Coin", -2}}, 7);
    journal.Add("prize-" + std::to_string(match), {{"Coin", 5}, {"race one", 1}}, 7);
  }
  EXPECT_EQ(journal.unheard.size(), Journal::Kept);
  int sum = 0;
  for (const auto& gain : journal.After(7)) sum += gain->What["Coin"];
  // Each match leaves 5 - 2 = 3 coins, so 5000 matches make 15,000. The invitation adds 100 and
  // "b" adds 1, while "a" is too old to count. The list has been cut to its limit, but the sum
  // must stay whole.
  EXPECT_EQ(sum, 15'101);

  // Years of saves with a network.
  for (int save = 8; save < 2000; save++) journal.Add(std::to_string(save), {}, save);
  EXPECT_EQ(journal.unheard.size(), Journal::Told);
  EXPECT_EQ(journal.heard.size(), Journal::Kept);
  EXPECT_TRUE(journal.Has("1500"));
  EXPECT_TRUE(journal.Has("invitation-ben")) << "nobody is invited twice";
}

// One player with three devices and a backend, and everything that can go wrong between them. It tests only this rule: the newer copy of
// the record counts, and gets the gains that the other copy has had since the two separated.
class Story {
 public:
  explicit Story(uint32_t seed) : random(seed) {
    // Device 0 begins with the account, matching the backend's first `holder`. The other two begin
    // with guests.
    devices[0].copy = Copy{};
    devices[0].disk = devices[0].copy;
  }

  void Play(int steps) {
    for (int step = 0; step < steps; step++) {
      if (Up(60) == 0) backup = backend;
      // A backup from before a change of holder may have no departure for the device that left,
      // and TakeSave relies on finding one.
      if (Up(60) == 0 && backup.departures == backend.departures) backend = backup;
      const auto one = static_cast<size_t>(Up(3));
      Device& device = devices.at(one);
      if (device.isRunning && Up(100) < 55) {
        Win(device);
        continue;
      }
      switch (Up(7)) {
        case 0:
          device.isOnline = !device.isOnline;
          break;
        case 1:
          device.isDiskFull = !device.isDiskFull;
          Keep(device);
          break;
        case 2:  // the app is killed
          // Whatever didn't reach the disk, because it was full, is lost here.
          device.copy = device.disk;
          device.isRunning = false;
          break;
        case 3:
          TakeAccount(one);
          break;
        default:
          device.isRunning ? Upload(one) : Start(one);
      }
    }
  }

  // When everything works again, the account must contain exactly once each gain that any device or the backend still had.
  void ExpectEachThingOnce() {
    // Collected before anything is repaired, because only gains that still exist somewhere can be
    // asked for.
    std::set<std::string> alive;
    const auto see = [&](const Copy& copy) {
      for (const auto& [name, count] : copy.has) alive.insert(name);
    };
    see(backend.account);
    for (const auto& gain : backend.late) alive.insert(gain->Name);
    for (Device& device : devices) {
      if (device.copy) see(*device.copy);
      device.isOnline = true;
      device.isDiskFull = false;
    }
    for (size_t one : {0U, 1U, 2U}) Start(one);
    TakeAccount(0);
    // Devices 1 and 2 may have handed in gains after device 0 had started, so it must start once
    // more to collect them. If it was a guest, TakeAccount has just made it the holder.
    Start(0);
    // A lost gain counts 0 and a doubled one 2, so both fail.
    for (const std::string& name : alive) EXPECT_EQ(devices[0].copy->has[name], 1) << name;
  }

 private:
  // `has` counts payments apart from the journal, so a name that the journal let through twice
  // shows up.
  struct Copy {
    int64_t number = 1;
    std::map<std::string, int> has;
    Journal journal;
  };
  struct Device {
    std::optional<Copy> copy, disk;  // none: the device has a guest
    bool isOnline = true, isDiskFull = false, isRunning = false, hasBegunOffline = false;
  };
  // `late` holds gains that the account still lacks. `departures` holds the number of the account
  // at the moment each device lost it.
  struct Backend {
    Copy account;
    Gains late;
    size_t holder = 0;
    std::map<size_t, int64_t> departures;
  };

  int Up(int end) { return std::uniform_int_distribution<int>(0, end - 1)(random); }
  static void Keep(Device& device) {
    if (!device.isDiskFull) device.disk = device.copy;
  }
  static void Receive(Copy& copy, const std::string& name) {
    if (copy.journal.Has(name)) return;
    copy.journal.Add(name, {{"Coin", 1}}, copy.number);
    copy.has[name]++;
  }

  void Win(Device& device) {
    if (!device.copy) return;
    // Now and then two devices end the same match.
    Receive(*device.copy, "prize " + std::to_string(Up(10) == 0 ? std::max(0, wins - Up(3)) : ++wins));
    // After a start without a network the number stands still. All gains since then carry the same
    // number, and After finds them together when the device is online again.
    if (device.isOnline && !device.hasBegunOffline) device.copy->number++;
    Keep(device);
  }
  // The backend's rule for a new save.
  void TakeSave(size_t from, const Copy& save) {
    auto& [account, late, holder, departures] = backend;
    // The holder's save replaces the account unless it is older. Gains that its journal already
    // knows are then dropped from `late`.
    if (from == holder && save.number >= account.number) {
      account = save;
      late = save.journal.MissingFrom(late);
      return;
    }
    // Finds where the two histories separated. If a device lost the account at 12 and went on to
    // 15, its gains from 12 on are compared.
    const int64_t parted = from == holder ? save.number : std::min(save.number, departures.at(from));
    for (const auto& gain : account.journal.MissingFrom(save.journal.After(parted)))
      if (!Journal{late}.Has(gain->Name)) late.push_back(gain);
  }
  void Upload(size_t one) {
    Device& device = devices.at(one);
    if (!device.isOnline || !device.copy) return;
    if (device.hasBegunOffline) return Start(one);
    TakeSave(one, *device.copy);
    if (Up(10) == 0) return;  // the answer is lost
    if (one != backend.holder) device.copy.reset();
    Keep(device);
  }
  void Start(size_t one) {
    Device& device = devices.at(one);
    device.isRunning = true;
    device.hasBegunOffline = !device.isOnline;
    if (!device.isOnline || !device.copy) return;
    if (one != backend.holder) {
      TakeSave(one, *device.copy);
      device.copy.reset();
      return Keep(device);
    }
    Gains gains = backend.late;
    if (device.copy->number < backend.account.number) {
      // The account is newer than this copy, so it wins, but the device's own gains since its
      // number are carried over. Receive skips those that the account already has.
      for (const auto& gain : Journal{gains}.MissingFrom(device.copy->journal.After(device.copy->number))) gains.push_back(gain);
      device.copy = backend.account;
    }
    for (const auto& gain : gains) Receive(*device.copy, gain->Name);
    device.copy->number++;
    Keep(device);
    TakeSave(one, *device.copy);
  }
  void TakeAccount(size_t one) {
    Device& device = devices.at(one);
    if (!device.isOnline || device.copy) return;
    auto& [account, late, holder, departures] = backend;
    if (one != holder) {
      departures[holder] = account.number;
      // The jump is far more than the old device could add by winning, so its saves can't pass for
      // newer ones.
      account.number += 1'000'000;
    }
    holder = one;
    device.copy = account;
    Keep(device);
    Start(one);
  }

  std::mt19937 random;
  std::array<Device, 3> devices;
  Backend backend, backup;
  int wins = 0;
};

TEST(JournalTest, BringsEachThingToThePlayerOnce) {
  for (uint32_t seed = 0; seed < 1000 && !testing::Test::HasFailure(); seed++) {
    SCOPED_TRACE(seed);
    Story story(seed);
    story.Play(seed % 2 == 0 ? 60 : 300);
    story.ExpectEachThingOnce();
  }
}

}  // namespace
}  // namespace ludo
