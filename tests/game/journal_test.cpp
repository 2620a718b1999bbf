#include "data/models/journal.h"

#include <gtest/gtest.h>

#include <array>
#include <random>
#include <set>

namespace ludo {
namespace {

Gains Named(std::initializer_list<const char*> names) {
  Journal journal;
  for (const char* name : names) journal.Add(name, {{"Coin", 1}});
  return journal.unheard;
}

TEST(JournalTest, KnowsANameForAsLongAsItMatters) {
  Journal journal{Named({"a", "b"})};
  journal.MarkHeard(Named({"b", "c"}));
  EXPECT_EQ(journal.unheard.size(), 1U);
  EXPECT_EQ(journal.heard, MaybeList<std::string>{"b"});
  EXPECT_EQ(journal.MissingFrom(Named({"a", "b", "c"}))[0]->Name, "c");

  // Years without a network.
  for (int i = 0; i < 5000; i++) journal.Add(std::to_string(i), {});
  EXPECT_EQ(journal.unheard.size(), Journal::Kept);
  journal.MarkHeard(Gains(journal.unheard));
  EXPECT_EQ(journal.heard.size(), Journal::Kept);
  EXPECT_TRUE(journal.Has("4999"));
}

// One player on three devices, a backend, and all that can go wrong between them, with the rule and nothing else: the newer copy is the
// player, and gets what the other lists and it doesn't.
class Story {
 public:
  explicit Story(uint32_t seed) : random(seed) {
    devices[0].copy = Copy{};
    devices[0].disk = devices[0].copy;
  }

  void Play(int steps) {
    for (int step = 0; step < steps; step++) {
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
        case 2:  // a kill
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

  // Once everything works, the account has each thing once that anybody still had.
  void ExpectEachThingOnce() {
    std::set<std::string> alive;
    const auto see = [&](const Copy& copy) {
      for (const auto& [name, count] : copy.has) alive.insert(name);
    };
    see(account);
    for (const auto& gain : late) alive.insert(gain->Name);
    for (Device& device : devices) {
      if (device.copy) see(*device.copy);
      device.isOnline = true;
      device.isDiskFull = false;
    }
    for (size_t one : {0U, 1U, 2U}) Start(one);
    TakeAccount(0);
    Start(0);
    for (const std::string& name : alive) EXPECT_EQ(devices[0].copy->has[name], 1) << name;
  }

 private:
  struct Copy {
    int64_t number = 1;
    std::map<std::string, int> has;
    Journal journal;
  };
  struct Device {
    std::optional<Copy> copy, disk;  // none: a guest
    bool isOnline = true, isDiskFull = false, isRunning = false, hasBegunOffline = false;
  };

  int Up(int end) { return std::uniform_int_distribution<int>(0, end - 1)(random); }
  static void Keep(Device& device) {
    if (!device.isDiskFull) device.disk = device.copy;
  }
  static void Receive(Copy& copy, const std::string& name) {
    if (copy.journal.Has(name)) return;
    copy.journal.Add(name, {{"Coin", 1}});
    copy.has[name]++;
  }

  void Win(Device& device) {
    if (!device.copy) return;
    // Now and then two devices end the same match.
    Receive(*device.copy, "prize " + std::to_string(Up(10) == 0 ? std::max(0, wins - Up(3)) : ++wins));
    if (!device.hasBegunOffline) device.copy->number++;
    Keep(device);
  }
  // What the backend does with a save.
  void TakeSave(size_t from, const Copy& save) {
    if (from == holder && save.number >= account.number) {
      account = save;
      late = save.journal.MissingFrom(late);
      return;
    }
    for (const auto& gain : account.journal.MissingFrom(save.journal.unheard))
      if (!Journal{late}.Has(gain->Name)) late.push_back(gain);
  }
  void Upload(size_t one) {
    Device& device = devices.at(one);
    if (!device.isOnline || !device.copy) return;
    if (device.hasBegunOffline) return Start(one);
    TakeSave(one, *device.copy);
    if (Up(10) == 0) return;  // the answer is lost
    device.copy->journal.MarkHeard(Gains(device.copy->journal.unheard));
    if (one != holder) device.copy.reset();
    Keep(device);
  }
  void Start(size_t one) {
    Device& device = devices.at(one);
    device.isRunning = true;
    device.hasBegunOffline = !device.isOnline;
    if (!device.isOnline || !device.copy) return;
    if (one != holder) {
      TakeSave(one, *device.copy);
      device.copy.reset();
      return Keep(device);
    }
    Gains gains = late;
    if (device.copy->number < account.number) {
      for (const auto& gain : Journal{late}.MissingFrom(device.copy->journal.unheard)) gains.push_back(gain);
      device.copy = account;
      device.copy->journal.MarkHeard(Gains(account.journal.unheard));
    }
    for (const auto& gain : gains) Receive(*device.copy, gain->Name);
    device.copy->number++;
    Keep(device);
    TakeSave(one, *device.copy);
  }
  void TakeAccount(size_t one) {
    Device& device = devices.at(one);
    if (!device.isOnline || device.copy) return;
    if (one != holder) account.number += 1'000'000;
    holder = one;
    device.copy = account;
    device.copy->journal.MarkHeard(Gains(account.journal.unheard));
    Keep(device);
    Start(one);
  }

  std::mt19937 random;
  std::array<Device, 3> devices;
  Copy account;
  Gains late;
  size_t holder = 0;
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
