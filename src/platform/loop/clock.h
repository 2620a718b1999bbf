#pragma once

#include <cstdint>

namespace ludo {

// Gives the loop its time, in microseconds. Game code never asks a clock itself, only `Time`.
class Clock {
 public:
  virtual ~Clock() = default;
  // A time that only goes forward, also while the machine sleeps. It may begin at any value.
  virtual int64_t Monotonic() = 0;
  // Microseconds since 1970 in UTC.
  virtual int64_t Utc() = 0;
  // How many seconds local time is ahead of UTC at the moment `utc`.
  virtual int LocalOffset(int64_t utc) = 0;
  // Called once before each frame. A virtual clock advances here.
  virtual void NextFrame() {}
  // Whether the clock advances only by calls, and not by itself. The loop then stops it while real work, such as a transfer, is under way.
  virtual bool IsVirtual() const { return false; }
};

// The clock of the machine.
class WallClock : public Clock {
 public:
  int64_t Monotonic() override;
  int64_t Utc() override;
  int LocalOffset(int64_t utc) override;
};

// A clock that tests and headless runs advance: by one frame length for every frame, and by hand.
class VirtualClock : public Clock {
 public:
  explicit VirtualClock(int64_t frameMicros = 16'667) : frameMicros(frameMicros) {}
  int64_t Monotonic() override { return now; }
  int64_t Utc() override { return utcAtZero + now; }
  int LocalOffset(int64_t) override { return localOffset; }
  void NextFrame() override { now += frameMicros; }
  bool IsVirtual() const override { return true; }

  void Advance(int64_t micros) { now += micros; }
  void SetUtc(int64_t utc) { utcAtZero = utc - now; }
  void SetLocalOffset(int seconds) { localOffset = seconds; }
  void SetFrameMicros(int64_t micros) { frameMicros = micros; }

 private:
  int64_t now = 0, frameMicros;
  int64_t utcAtZero = 1'767'225'600'000'000;  // 2026-01-01 00:00
  int localOffset = 0;
};

}  // namespace ludo
