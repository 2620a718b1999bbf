/*
 * Checks the basic tools that the game's objects rely on: services and controllers that exist
 * once, the queue of actions for the main thread, timers, events that can be awaited and
 * coroutines that report their end. The tests run on a bare engine, frame by frame, with a virtual
 * clock, so a number of frames stands for an exact time. Objects are made on the first call of
 * Instance or by loading a scene, and the frames run afterwards let them act.
 */
#include <gtest/gtest.h>

#include "core/singletons/coroutine_runner.h"
#include "core/singletons/main_thread_executer.h"
#include "core/util/async_event.h"
#include "core/util/timer.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

class CoreTest : public testing::Test {
 protected:
  void Frames(int count) {
    while (count-- > 0) engine.RunFrame();
  }
  // The clock counts microseconds, and 64 steps of 15625 make exactly one second. That is why the
  // tests write seconds as multiples of 64 frames. It is declared before the engine, whose
  // initializer uses it.
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>(15'625);
  Engine engine{clock};
};

// Notes what its object is called during Initialize, which shows that the object gets its name
// only afterwards.
struct Service : AService<Service> {
  std::string nameAtStart = "?";
  int starts = 0;
  void Initialize() override {
    AService::Initialize();
    nameAtStart = Object().Name();
    starts++;
  }
};
struct Controller : AController<Controller> {
  virtual int Kind() { return 0; }
};
// Kind tells this controller, which the scene brings along, from the plain one that Instance makes
// by itself.
struct LobbyLike : Controller {
  int Kind() override { return 1; }
};
// It can't be constructed, so Instance has to return null instead of making one.
struct Abstract : AController<Abstract> {
  virtual void Act() = 0;
};

TEST_F(CoreTest, SingletonsAreMadeOnceAndSurviveOrNot) {
  Service* service = Service::Instance();
  EXPECT_EQ(service->starts, 1);
  EXPECT_EQ(service->nameAtStart, "");
  EXPECT_EQ(service->Object().Name(), "Service (Singleton)");
  EXPECT_EQ(Abstract::Instance(), nullptr);

  Scenes::Register("Lobby", [](SceneObject& root) {
    root.AddChild("Second service").Add<Service>();
    root.AddChild("Lobby controller").Add<LobbyLike>();
  });
  Controller* before = Controller::Instance();
  EXPECT_EQ(before->Kind(), 0);
  Scenes::Load("Lobby");
  Frames(1);
  // The second service is destroyed together with its object, but the controller of a new scene replaces the old one.
  EXPECT_EQ(Service::Instance(), service);
  EXPECT_EQ(Scenes::FindActive("Second service"), nullptr);
  EXPECT_EQ(Controller::Instance()->Kind(), 1);

  engine.Quit();
  Frames(1);
  // After quitting, Instance must not bring the service back to life.
  EXPECT_EQ(Service::Instance(), nullptr);
}

TEST_F(CoreTest, QueuedActionsRunInTheirPhaseAndAFailureCostsTheBatch) {
  std::string order;
  MainThreadExecuter* executer = MainThreadExecuter::Instance();
  Frames(1);
  // An action queued from within its own phase waits for the next frame, while late update still
  // follows in the same one. So the first frame gives "alate" and the second adds "b".
  executer->ExecuteInUpdate([&] {
    order += "a";
    executer->ExecuteInLateUpdate([&] { order += "late"; });
    executer->ExecuteInUpdate([&] { order += "b"; });
  });
  Frames(1);
  EXPECT_EQ(order, "alate");
  Frames(1);
  EXPECT_EQ(order, "alateb");
  EXPECT_THROW(executer->ExecuteInUpdate(nullptr), ArgumentNullError);

  order.clear();
  executer->ExecuteInUpdate([&] { order += "1"; });
  // The failure takes the action queued behind it along, so "3" is lost for good. The queue itself
  // keeps working, and "4" runs in a later frame.
  executer->ExecuteInUpdate([] { throw std::runtime_error("second"); });
  executer->ExecuteInUpdate([&] { order += "3"; });
  Frames(1);
  executer->ExecuteInUpdate([&] { order += "4"; });
  Frames(2);
  EXPECT_EQ(order, "14");
}

TEST_F(CoreTest, TimerTicksCountsDownAndPauses) {
  int ticks = 0, completions = 0;
  float sum = 0;
  // The counters are shared, so an earlier timer must have ended or been disposed before the next
  // one is listened to.
  auto listen = [&](Timer& timer) {
    ticks = completions = 0;
    sum = 0;
    timer.onTick.Add({this, [&](float elapsed) { ticks++, sum += elapsed; }});
    timer.onComplete.Add({this, [&] { completions++; }});
  };
  // Ticks come at about 1, 2 and 3 seconds, and the countdown of 2.5 is noticed at the third. That
  // gives three ticks, one completion and a sum of at least 3.
  Timer countdown(1, true, false, 2.5F);
  listen(countdown);
  countdown.Start();
  Frames(64 * 5);
  EXPECT_EQ(ticks, 3);
  EXPECT_EQ(completions, 1);
  EXPECT_FLOAT_EQ(countdown.PastTime, sum);
  EXPECT_GE(sum, 3);

  Timer everyFrame(0, true, true, -1);
  listen(everyFrame);
  Frames(10);
  EXPECT_EQ(ticks, 10);
  everyFrame.Dispose();

  // Pausing a timer that doesn't repeat finishes it early: its single tick reports the one second
  // that has passed, not the 10 it was set to.
  Timer once(10, false, true, 0);
  listen(once);
  Frames(64);
  once.Pause();
  Frames(1);
  EXPECT_EQ(ticks, 1);
  EXPECT_EQ(completions, 1);
  EXPECT_NEAR(sum, 1, 0.05);

  // After a pause, the whole time is reported in one tick.
  Timer ticker(1, true, true, -1);
  listen(ticker);
  clock->Advance(60'000'000);
  Frames(1);
  EXPECT_EQ(ticks, 1);
  EXPECT_GE(sum, 60);
}

TEST_F(CoreTest, AsyncEventYieldsTheNextValueOrIsCancelled) {
  AsyncEvent<int> event(2);
  Event<int> source;
  source.Add(event.Handler());
  // Nobody is waiting yet, so this value is lost. Both tasks below get the next one, 2, and the 3
  // comes too late for them.
  source.Raise(1);
  Task<int> first = event.ExecuteAsync(), second = event.ExecuteAsync();
  source.Raise(2);
  source.Raise(3);
  EXPECT_EQ(first.Result(), 2);
  EXPECT_EQ(second.Result(), 2);
  Task<int> late = event.ExecuteAsync();
  // The event was given a limit of 2 seconds; two frames more make sure that it has passed.
  Frames(64 * 2 + 2);
  EXPECT_TRUE(late.IsCancelled());
  event.Dispose();
  EXPECT_THROW(event.EventRaised(4), ObjectDisposedError);
  EXPECT_TRUE(event.ExecuteAsync().IsFaulted());
}

TEST_F(CoreTest, ThrowingCoroutineTellsHowItEnded) {
  struct Steps {
    static Routine Run(bool fails) {
      co_yield NextFrame();
      co_yield NextFrame();
      if (fails) throw std::runtime_error("third step");
    }
  };
  int ended = 0, failed = 0;
  auto done = [&](std::exception_ptr error) { error ? failed++ : ended++; };
  SceneCoroutineRunner::Instance()->StartThrowingCoroutine(Steps::Run(true), done);
  SceneCoroutineRunner::Instance()->StartThrowingCoroutine(Steps::Run(false), done);
  // Without a callback the failure is reported to nobody here, and it must not stop the other
  // routines. So failed stays at 1.
  SceneCoroutineRunner::Instance()->StartThrowingCoroutine(Steps::Run(true));
  Frames(4);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(failed, 1);
}

}  // namespace
}  // namespace ludo
