/*
 * Pins down the order in which the engine loop does its work: hooks, component callbacks,
 * routines, tasks, events and scene changes. Components and callbacks write short words into one
 * global trace, the tests run a chosen number of frames, and the trace is compared with the
 * expected order. A virtual clock advances by a fixed step per frame, which makes waiting times
 * countable in frames. Errors thrown in callbacks are gathered from the log, because they must not
 * stop the loop.
 */
#include <gtest/gtest.h>

#include "platform/base/log.h"
#include "platform/loop/engine.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

// Shared by all tests here, so the fixture empties it before each one.
std::vector<std::string> trace;
void Say(std::string what) { trace.push_back(std::move(what)); }

struct Errors {
  // Declared before the number, because members are initialized in this order and the listener
  // writes into these lines.
  std::vector<std::string> lines;
  int number = Log::Listen([this](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) lines.push_back(line);
  });
  ~Errors() { Log::StopListening(number); }
};

class LoopTest : public testing::Test {
 protected:
  void SetUp() override { trace.clear(); }
  void Frames(int count) {
    while (count-- > 0) engine.RunFrame();
  }
  // Microseconds per frame: 15,625 is exactly 1/64 second, which binary fractions hold without
  // rounding.
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>(15'625);
  Engine engine{clock};
};

// The turn is a template argument because the update order is a static constant of the type; each
// order therefore needs a component type of its own.
template <UpdateOrder turn>
struct Speaker : Component {
  static constexpr UpdateOrder updateOrder = turn;
  std::string name;
  void OnCreate() override { Say(name + " create"); }
  void OnStart() override { Say(name + " start"); }
  void OnFixedUpdate() override { Say(name + " fixed"); }
  void OnUpdate() override { Say(name + " update"); }
  void OnLateUpdate() override { Say(name + " late"); }
};

struct Host : Component {
  std::function<void()> onUpdate;
  void OnUpdate() override {
    if (onUpdate) onUpdate();
  }
};

// Takes its arguments by value, since they are used after the first wait, when the caller's
// temporaries are gone.
Routine SayOnce(Wait wait, std::string what) {
  co_yield wait;
  Say(what);
}

TEST_F(LoopTest, FrameKeepsItsOrder) {
  // Creation, start and fixed update follow the order of adding, while update and late update
  // follow UpdateOrder. Adding them in reverse makes the two orders differ in the expected trace.
  Scenes::Register("Second", [](SceneObject& root) {
    // Created in the opposite order to that in which they are updated.
    root.Add<Speaker<UpdateOrder::Dialogs>>([](auto& s) { s.name = "dialog"; });
    root.Add<Speaker<UpdateOrder::Default>>([](auto& s) { s.name = "other"; });
    root.Add<Speaker<UpdateOrder::BoardTaps>>([](auto& s) { s.name = "taps"; });
    root.Add<Speaker<UpdateOrder::Queue>>([](auto& s) { s.name = "queue"; });
  });
  const std::pair<FrameStep, const char*> steps[] = {{FrameStep::Input, "input"},         {FrameStep::InterfaceEvents, "interface"},
                                                     {FrameStep::Animation, "animation"}, {FrameStep::Layout, "layout"},
                                                     {FrameStep::Draw, "draw"},           {FrameStep::End, "end"}};
  for (auto& [step, name] : steps) engine.AddHook(step, [name = name] { Say(name); });
  Host& host = SceneObject::New("Host").Add<Host>();
  // The scene change would otherwise take this object along, together with the routines and the
  // delayed call that the test waits for.
  host.Object().KeepAcrossScenes();
  Frames(1);
  Scenes::Load("Second");
  host.StartRoutine(SayOnce(NextFrame(), "next frame"));
  host.StartRoutine(SayOnce(EndOfFrame(), "end of frame"));
  host.StartRoutine(SayOnce(SceneLoaded(), "scene loaded"));
  host.CallLater(0, [] { Say("delayed call"); });
  engine.Post([] { Say("continuation"); });
  // Forgets the first frame, so the trace below is that of the single frame in which the scene is
  // loaded.
  trace.clear();
  Frames(1);
  EXPECT_EQ(trace, (std::vector<std::string>{
                       "input",        "dialog create", "other create", "taps create",  "queue create",  "scene loaded", "dialog start",
                       "other start",  "taps start",    "queue start",  "dialog fixed", "other fixed",   "taps fixed",   "queue fixed",
                       "queue update", "interface",     "taps update",  "other update", "dialog update", "next frame",   "delayed call",
                       "continuation", "animation",     "queue late",   "taps late",    "other late",    "dialog late",  "layout",
                       "draw",         "end of frame",  "end"}));
}

TEST_F(LoopTest, CreationFindsTheWholeSceneAndStartsOnlyWhatIsShown) {
  struct Finder : Component {
    Ref<Host> sibling;
    // The sibling is assigned after Add has returned, and "Later" is added after this component.
    // "found" is therefore possible only if creation waits until the function given to Build is
    // through.
    void OnCreate() override { Say(sibling && Object().Parent()->Find("Later") ? "found" : "missing"); }
    void OnEnable() override { Say("enable"); }
    void OnStart() override { Say("start"); }
  };
  SceneObject& hidden = SceneObject::New("Hidden");
  hidden.SetActive(false);
  Finder& finder = Build([&]() -> Finder& {
    Finder& one = hidden.AddChild("First").Add<Finder>();
    one.sibling = hidden.AddChild("Later").Add<Host>();
    return one;
  });
  Frames(2);
  EXPECT_EQ(trace, (std::vector<std::string>{"found"}));
  // Enabling is reported each time the object is shown, but the start has to wait for a frame.
  // Hidden again before one runs, the component gets "enable" without "start"; the second showing
  // lasts and brings both.
  hidden.SetActive(true);
  hidden.SetActive(false);
  Frames(1);
  hidden.SetActive(true);
  Frames(2);
  EXPECT_EQ(trace, (std::vector<std::string>{"found", "enable", "enable", "start"}));
  finder.DestroyNow();
  // No frame runs in between: DestroyNow takes the component off its object at once.
  EXPECT_EQ(hidden.Find("First")->Get<Finder>(), nullptr);
}

struct Routines : Component {
  RoutineHandle own;
  Routine StopsItself() {
    co_yield NextFrame();
    // Stopping itself does not cut the routine off here. The body runs on to its next co_yield and
    // is not resumed after that.
    StopRoutine(own);
    Say("still running to the next wait");
    co_yield NextFrame();
    Say("never");
  }
  Routine Inner() {
    // At 1/64 second per frame this takes four frames: three make 0.047 seconds, four make 0.0625.
    co_yield Seconds(0.05);
    Say("inner");
  }
  Routine Outer() {
    co_yield StartRoutine(Inner());
    Say("outer");
  }
  Routine Throws() {
    co_yield NextFrame();
    throw std::runtime_error("broken step");
  }
};

TEST_F(LoopTest, RoutinesStopWaitAndFailAlone) {
  Errors errors;
  Routines& host = SceneObject::New("Host").Add<Routines>();
  host.own = host.StartRoutine(host.StopsItself());
  host.StartRoutine(host.Outer());
  RoutineHandle failing = host.StartRoutine(host.Throws());
  // Waits for a routine that ends by throwing. The waiter is not resumed, so its words are missing
  // from the trace below.
  host.StartRoutine(SayOnce(failing, "waiter of a failed routine"));
  Frames(2);
  EXPECT_FALSE(host.own.IsRunning());
  Frames(5);
  // A routine that waits for another one goes on in the same frame in which that ends.
  EXPECT_EQ(trace, (std::vector<std::string>{"still running to the next wait", "inner", "outer"}));
  EXPECT_EQ(errors.lines, (std::vector<std::string>{"[Routines] broken step"}));

  trace.clear();
  // Hiding the object ends its running routines and refuses new ones, but a delayed call still
  // comes. The 100 frames make about 1.56 seconds, more than the one second of the wait, so the
  // silence proves that the routine was stopped.
  RoutineHandle hidden = host.StartRoutine(SayOnce(Seconds(1), "after hiding"));
  host.CallLater(0.1, [] { Say("delayed call"); });
  host.Object().SetActive(false);
  EXPECT_FALSE(hidden.IsRunning());
  EXPECT_FALSE(host.StartRoutine(SayOnce(NextFrame(), "on a hidden object")).IsRunning());
  Frames(100);
  EXPECT_EQ(trace, (std::vector<std::string>{"delayed call"}));
}

TEST_F(LoopTest, TaskResumesInsideTheCallThatCompletesIt) {
  struct Flow : Component {
    TaskSource<int> answer;
    Task<int> Inner() { co_return co_await answer.Task() + 1; }
    Task<> Run() {
      int value = co_await Inner();
      Say("resumed with " + std::to_string(value));
    }
  };
  Flow& flow = SceneObject::New("Flow").Add<Flow>();
  Task<> run = flow.Run();
  EXPECT_FALSE(run.IsCompleted());
  Say("before");
  // No frame runs in this test. SetResult itself resumes Inner, which returns 41 + 1, and then
  // Run, so "resumed with 42" is written before SetResult returns.
  flow.answer.SetResult(41);
  Say("after");
  EXPECT_EQ(trace, (std::vector<std::string>{"before", "resumed with 42", "after"}));
}

TEST_F(LoopTest, LateAnswerToADestroyedScreenIsHarmless) {
  struct Screen : Component {
    TaskSource<std::string> download;
    // Text on the heap would be freed with the component, so a coroutine that outlived its
    // object's memory would read something else here, or crash.
    std::string title = "a text long enough to live on the heap";
    Task<> Load() {
      std::string text = co_await download.Task();
      if (IsDestroyed()) {
        Say("dropped " + text + " for " + title);
        co_return;
      }
      Say("shown");
    }
  };
  Screen& screen = SceneObject::New("Screen").Add<Screen>();
  Ref<Screen> handle = screen;
  // A copy of the source completes the same task, which lets the answer arrive after the screen is
  // gone.
  TaskSource<std::string> download = screen.download;
  screen.Load().RunWithoutAwait();
  // Destroy takes effect in a frame, so the handle still holds just after it. Later the handle is
  // empty and using it throws, yet the waiting Load must still be able to read its own members,
  // which means the component's memory has to last until the coroutine ends.
  screen.Object().Destroy();
  EXPECT_TRUE(handle);
  Frames(3);
  EXPECT_FALSE(handle);
  EXPECT_THROW(handle->Load().RunWithoutAwait(), NoneError);
  download.SetResult("a picture");
  EXPECT_EQ(trace, (std::vector<std::string>{"dropped a picture for a text long enough to live on the heap"}));
}

TEST_F(LoopTest, ThrowingCallbackCostsOnlyItself) {
  Errors errors;
  Host& bad = SceneObject::New("Bad").Add<Host>([](Host& h) { h.onUpdate = [] { throw std::runtime_error("no"); }; });
  SceneObject::New("Good").Add<Host>([](Host& h) { h.onUpdate = [] { Say("good"); }; });
  Frames(1);
  // Removed after its first failure, so two frames give two "good" but a single error line. The
  // line carries the name of the component type.
  bad.Object().DestroyNow();
  Frames(1);
  EXPECT_EQ(trace.size(), 2U);
  EXPECT_EQ(errors.lines, (std::vector<std::string>{"[Host] no"}));
}

TEST_F(LoopTest, WorkerAndTimersCompleteOnTheVirtualClock) {
  struct Flow : Component {
    Task<> Run() {
      // The worker sleeps in real time, while frames on a virtual clock don't. The result can be
      // expected at frame 1 only if the frame waits for the worker.
      int value = co_await RunOnWorker([] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return 7;
      });
      Say("worker " + std::to_string(value) + " at frame " + std::to_string(Time::FrameCount()));
      try {
        // An exception thrown on the worker comes out of the co_await with its own type, so it is
        // caught like a local one.
        co_await RunOnWorker([] { throw DataError("damaged"); });
      } catch (const DataError& e) {
        Say(e.what());
      }
      co_await Delay(0.5);
      Say("delay over");
    }
  };
  Flow& flow = SceneObject::New("Flow").Add<Flow>();
  flow.Run().RunWithoutAwait();
  Frames(2);
  EXPECT_EQ(trace, (std::vector<std::string>{"worker 7 at frame 1", "damaged"}));
  // Half a second is 32 frames of 1/64 second. The delay is still pending after 31 more, and the
  // next two complete it.
  Frames(31);
  EXPECT_EQ(trace.size(), 2U);
  Frames(2);
  EXPECT_EQ(trace.back(), "delay over");
}

TEST_F(LoopTest, GameTimeStandsStillWhileSuspendedAndUnscaledTimeDoesNot) {
  struct Listener : Component {
    void OnAppPause(bool paused) override { Say(paused ? "pause" : "resume"); }
    void OnAppQuit() override { Say("quit"); }
  };
  SceneObject::New("Listener").Add<Listener>();
  Frames(1);
  double game = Time::Now(), real = Time::UnscaledNow();
  engine.SetSuspended(true);
  Frames(1);
  // One hour in microseconds, passed while suspended. Unscaled time has to include it, but game
  // time must not jump by it on resuming.
  clock->Advance(3'600'000'000);
  engine.SetSuspended(false);
  Frames(1);
  EXPECT_LT(Time::Now() - game, 0.5);
  EXPECT_GT(Time::UnscaledNow() - real, 3600);
  engine.Quit();
  // Two frames after Quit, and "quit" still appears once.
  Frames(2);
  EXPECT_EQ(trace, (std::vector<std::string>{"pause", "resume", "quit"}));
}

TEST_F(LoopTest, EventsCompareWalkSnapshotsAndForgetTheDead) {
  struct Listener : Component {
    Event<int>* event = nullptr;
    void Hear(int value) {
      Say(Object().Name() + std::to_string(value));
      // Builds a new handler and expects it to equal the registered one, so handlers compare by
      // object and method. It also removes itself while the event is being raised, which must not
      // make the event skip the next listener.
      event->Remove({this, &Listener::Hear});
    }
  };
  Event<int> event;
  Listener& a = SceneObject::New("a").Add<Listener>([&](Listener& l) { l.event = &event; });
  Listener& b = SceneObject::New("b").Add<Listener>([&](Listener& l) { l.event = &event; });
  event.AddOnce({&a, &Listener::Hear});
  event.AddOnce({&b, &Listener::Hear});
  // Adding a second time leaves one entry and moves it to the end, so the order becomes b, a. That
  // is why "b1" comes before "a1".
  event.AddOnce({&a, &Listener::Hear});
  event.Raise(1);
  EXPECT_TRUE(event.IsEmpty());
  event.Add({&a, &Listener::Hear});
  a.Object().DestroyNow();
  // The only listener left is destroyed without having been removed, and raising must pass it
  // over: no "a2" appears.
  event.Raise(2);
  EXPECT_EQ(trace, (std::vector<std::string>{"b1", "a1"}));
}

TEST_F(LoopTest, AnEventThatIsNeverRaisedDoesNotCollectTheDead) {
  Event<> event;
  const auto held = std::make_shared<int>();
  for (int i = 0; i < 100; i++) {
    SceneObject& listener = SceneObject::New("listener");
    // Each handler holds a copy of the shared pointer, so its use count tells how many handlers
    // the event still keeps. As Raise never runs, adding has to clear out the dead ones to stay
    // below 10.
    event.Add({&listener, [held] {}});
    listener.DestroyNow();
  }
  EXPECT_LT(held.use_count(), 10);
}

TEST_F(LoopTest, SceneLoadEndsTheOldSceneFirst) {
  struct Ghost : Component {
    void OnDestroy() override {
      Say("old destroyed");
      // An object made while the old scene is ending belongs to that scene and must not appear in
      // the new one.
      SceneObject::New("made while ending").Add<Host>();
    }
  };
  Scenes::Register("New", [](SceneObject& root) { root.Add<Speaker<UpdateOrder::Default>>([](auto& s) { s.name = "new"; }); });
  SceneObject::New("Old").Add<Ghost>();
  SceneObject& kept = SceneObject::New("Kept one");
  kept.KeepAcrossScenes();
  Scenes::Load("New");
  // Load only notes the request; the change happens in the next frame.
  EXPECT_TRUE(trace.empty());
  Frames(1);
  EXPECT_EQ(trace[0], "old destroyed");
  EXPECT_EQ(trace[1], "new create");
  EXPECT_EQ(Scenes::FindActive("made while ending"), nullptr);
  EXPECT_EQ(Scenes::FindActive("Kept one"), &kept);
  // An unknown name fails in the call itself, not in a later frame.
  EXPECT_THROW(Scenes::Load("Nowhere"), MissingKeyError);
}

}  // namespace
}  // namespace ludo
