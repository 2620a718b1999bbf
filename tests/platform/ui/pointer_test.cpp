/*
 * Checks which object a press, tap or drag reaches, and what then happens in which order. The
 * tests place buttons and other receivers on a canvas, feed the input with a finger's moves, let
 * frames or time pass, and compare the names that the listeners have written into a shared trace.
 * Taken empties that trace, so each check sees only what happened since the last one. Time matters
 * too: taps that follow each other quickly belong together, so some tests wait before they touch
 * something new.
 */
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/interface.h"
#include "platform/ui/mask.h"
#include "platform/ui/scroll_view.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class PointerTest : public AppTest {
 protected:
  // A square of 100 units that reacts to taps.
  static SceneObject& AddSquare(SceneObject& parent, std::string name, Vec2 at = {}) {
    SceneObject& object = parent.AddChild(std::move(name));
    object.Rect().SetAnchoredPosition(at);
    object.Add<Image>();
    return object;
  }
  Button& AddButton(SceneObject& parent, const std::string& name, Vec2 at = {}) {
    Button& button = AddSquare(parent, name, at).Add<Button>();
    // The name is copied into the listener, as the caller's string may be gone by the time of the
    // click.
    button.onClick.Add({this, [this, name] { trace.push_back(name); }});
    return button;
  }
  std::vector<std::string> Taken() { return std::exchange(trace, {}); }
  using Names = std::vector<std::string>;

  Names trace;
  SceneObject& canvas = Canvas::New(Scenes::Root()).Object();
  // The screen positions of the canvas' middle, and of a point 300 units to its right.
  Vec2 middle{540, 960}, right{840, 960};
};

TEST_F(PointerTest, AClickNeedsAButtonThatCouldBePressedFromBeginningToEnd) {
  // A Ref, because the last case destroys the button and the helper must notice that before it
  // touches it again.
  Ref<Button> button = AddButton(canvas, "Play");
  // Runs before, presses, lets a frame pass, runs during while the finger is down, and releases.
  // The result is the number of clicks. Afterwards the button can be pressed again, so one case
  // doesn't spoil the next.
  auto press = [&](std::function<void()> before, std::function<void()> during, Vec2 releasedAt) {
    before();
    Input::FeedPress(middle);
    Frames();
    during();
    Input::FeedRelease(releasedAt);
    Frames(2);
    if (button) button->SetInteractable(true);
    return Taken().size();
  };
  auto nothing = [] {};
  auto on = [&] { button->SetInteractable(true); };
  auto off = [&] { button->SetInteractable(false); };
  EXPECT_EQ(press(nothing, nothing, middle), 1U);
  // The finger is lifted 300 units to the right, outside the square of 100.
  EXPECT_EQ(press(nothing, nothing, right), 0U);
  EXPECT_EQ(press(off, on, middle), 0U);
  EXPECT_EQ(press(nothing, off, middle), 0U);
  // Both changes happen between two frames, and the press survives them. Hiding and showing the
  // object, as in the next case, ends the press although the button looks the same when the finger
  // lifts.
  EXPECT_EQ(press(
                nothing, [&] { off(), on(); }, middle),
            1U);
  EXPECT_EQ(press(
                nothing, [&] { button->Object().SetActive(false), button->Object().SetActive(true); }, middle),
            0U);
  // Must stay the last case, as there is no button after it.
  EXPECT_EQ(press(
                nothing, [&] { button->Object().DestroyNow(); }, middle),
            0U);
}

TEST_F(PointerTest, TheFrontmostObjectGetsTheTap) {
  SceneObject& panel = AddSquare(canvas, "Panel");
  auto& group = panel.Add<CanvasGroup>();
  AddButton(canvas.AddChild("Behind"), "Behind");
  // Later siblings lie in front, so this puts the button behind the panel although it was added
  // after it.
  canvas.Find("Behind")->SetAsFirstSibling();
  AddButton(panel, "Front");
  struct Case {
    const char* what;
    std::function<void()> change;
    Names clicked;
  };
  SceneObject& lifted = *canvas.Find("Behind/Behind");
  // Each case changes what the earlier ones have left behind, so their order matters.
  const Case cases[] = {
      {"in front", [] {}, {"Front"}},
      {"a group that takes no taps lets them through", [&] { group.takesTaps = false; }, {"Behind"}},
      {"unless something below it cares for itself", [&] { panel.Find("Front")->Add<CanvasGroup>().ignoreParentGroups = true; }, {"Front"}},
      {"a canvas of its own lifts an object, but needs a receiver",
       [&] {
         group.takesTaps = true;
         auto& above = lifted.Add<Canvas>();
         above.overrideSorting = true;
         above.sortingLayer = SortingLayer::Highlight_UI;
       },
       {"Front"}},
      {"with a receiver it is in front", [&] { lifted.Add<TapReceiver>(); }, {"Behind"}},
      {"and back once all that is gone",
       [&] {
         lifted.Get<TapReceiver>()->DestroyNow();
         lifted.Get<Canvas>()->DestroyNow();
       },
       {"Front"}},
      {"what a mask cuts off can't be touched",
       [&] {
         // The panel now reaches only from 20 to 40 units right of the middle. The button "Front"
         // is still 100 wide around the panel's center and would lie under the finger if the mask
         // didn't cut it.
         panel.Rect().SetSizeDelta({20, 20});
         panel.Rect().SetAnchoredPosition({30, 0});
         panel.Add<Mask>();
       },
       {"Behind"}},
      {"unless it is lifted out of it",
       [&] {
         SceneObject& front = *panel.Find("Front");
         front.Add<Canvas>().overrideSorting = true;
         front.Add<TapReceiver>();
       },
       {"Front"}},
      {"nor what is flattened to nothing", [&] { panel.Find("Front")->SetLocalScale(0); }, {"Behind"}},
  };
  for (const Case& one : cases) {
    one.change();
    Wait(0.4);  // otherwise the tap would be meant for what was there before
    TapAt(middle);
    EXPECT_EQ(Taken(), one.clicked) << one.what;
  }
}

TEST_F(PointerTest, AFingerThatTapsOnReachesOnlyWhatItBeganToTap) {
  AddButton(canvas, "Beneath");
  SceneObject& top = AddButton(canvas, "Top").Object();
  Button& button = *top.Get<Button>();
  // Taps on the same spot for two seconds, with onFirstClick run by the first click only. Returns
  // the number of clicks and the name of the last one clicked, so at least one click must arrive.
  const auto clicks = [&](const std::function<void()>& onFirstClick) {
    Callback<void()> change{&top, [&, isFirst = true]() mutable {
                              if (std::exchange(isFirst, false)) onFirstClick();
                            }};
    // An earlier case may have hidden the button. The pause after this makes the next tap count as
    // a new beginning.
    top.SetActive(true);
    Wait(0.4);
    button.onClick.Add(change);
    TapOn(middle, 2);
    // The listener refers to this call's argument and must be gone before the call returns.
    button.onClick.Remove(change);
    const Names taken = Taken();
    return std::pair{taken.size(), taken.back()};
  };
  using Clicks = std::pair<size_t, std::string>;
  EXPECT_EQ(clicks([] {}), Clicks(10, "Top"));
  // Two seconds bring ten taps. The first hides "Top", and the other nine hit "Beneath" without
  // effect, since the finger never paused.
  EXPECT_EQ(clicks([&] { top.SetActive(false); }), Clicks(1, "Top")) << "not what has come to light";
  TapAt(middle);
  EXPECT_EQ(Taken(), Names{}) << "the finger hasn't paused yet";
  Wait(0.4);
  TapAt(middle);
  EXPECT_EQ(Taken(), (Names{"Beneath"}));
  EXPECT_EQ(clicks([&] { top.SetActive(false), top.SetActive(true); }), Clicks(10, "Top")) << "the same again";
  EXPECT_EQ(clicks([&] { Interface::OfferAnew(top); }), Clicks(1, "Top")) << "the same at another price";
  // Must stay last, as "New" remains in front of the others.
  EXPECT_EQ(clicks([&] { AddButton(canvas, "New"); }), Clicks(1, "Top")) << "not what has come in front";
}

// Somebody waits for a reward to end, and taps meanwhile.
TEST_F(PointerTest, AButtonThatComesWhereTheFingerTapsOnNothingCountsOnceItWasSeen) {
  TapOn(middle, 1);
  AddButton(canvas, "Continue");
  // The finger goes on without a pause, so these taps follow the ones on nothing. After 0.8
  // seconds the button still doesn't count, after 1.2 it does.
  TapOn(middle, 0.8);
  EXPECT_EQ(Taken(), Names{});
  TapOn(middle, 0.4);
  EXPECT_FALSE(Taken().empty());
}

TEST_F(PointerTest, ADragScrollsAndIsNoClick) {
  SceneObject& view = AddSquare(canvas, "View");
  view.Rect().SetSizeDelta({400, 400});
  SceneObject& content = view.AddChild("Content");
  // Hangs the content from the upper edge of the view. With 1200 units in a view of 400 it can
  // scroll, and position 1 is the top.
  content.Rect().SetAnchors({0, 1}, {1, 1});
  content.Rect().SetPivot({0.5F, 1});
  content.Rect().SetSizeDelta({0, 1200});
  ScrollView& scroll = view.Add<ScrollView>([&](ScrollView& s) { s.content = content; });
  auto& trigger = view.Add<EventTrigger>();
  for (auto [type, name] : {std::pair{TriggerType::DragBegin, "begin"}, {TriggerType::DragEnd, "end"}})
    trigger.On(type).Add({this, [this, name = name](const PointerEvent&) { trace.push_back(name); }});
  AddButton(content, "Cell", {0, 500});
  Frames();
  ASSERT_EQ(scroll.VerticalPosition(), 1);

  Drag("Cell", {0, 60});
  EXPECT_EQ(Taken(), (Names{"begin", "end"}));
  // Dragging up moves the content up, so the position falls below 1. The trace has no "Cell",
  // because the drag has taken the press away from the button.
  EXPECT_LT(scroll.VerticalPosition(), 1);
  scroll.SetVerticalPosition(1);
  Wait(0.5);  // otherwise the next tap would count as a double tap on something new
  // A finger always moves a little.
  Drag("Cell", {5, 8});
  // A move of 5 and 8 is about 9.4 long, too short to begin a drag: the click counts, neither drag
  // event comes, and the content stays put.
  EXPECT_EQ(Taken(), (Names{"Cell"}));
  EXPECT_EQ(scroll.VerticalPosition(), 1);
}

// A slow phone draws only one or two frames during a flick.
TEST_F(PointerTest, AFlickScrollsHoweverFewFramesThereAreAndASlowDragDoesNotLeap) {
  SceneObject& view = AddSquare(canvas, "View");
  view.Rect().SetSizeDelta({400, 400});
  SceneObject& content = view.AddChild("Content");
  content.Rect().SetSizeDelta({400, 4000});
  ScrollView& scroll = view.Add<ScrollView>([&](ScrollView& s) { s.content = content; });
  const auto place = [&] { return content.Rect().AnchoredPosition().y; };
  Frames();
  for (const int frames : {1, 2, 10, 150}) {
    SCOPED_TRACE(frames);
    scroll.SetVerticalPosition(0.5F);
    // The finger always travels 150 in total, in one step of 150 or in up to 150 steps of 1. The
    // content is 3600 longer than the view, so from the middle there is ample room.
    const float start = place(), step = 150 / static_cast<float>(frames);
    Input::FeedPress(middle);
    Frames();
    for (int i = 1; i <= frames; i++) {
      const float before = place();
      Input::FeedMove(middle + Vec2{0, step * static_cast<float>(i)});
      Frames();
      // In no frame may the content move further than the finger, also when the drag begins and
      // the first distance is taken off.
      EXPECT_LE(place() - before, step + 0.1F);
    }
    const float end = place();
    EXPECT_NEAR(end - start, 150 - 24, 0.1F) << "all but what a finger shakes";
    // Released where the last move ended, so what follows comes from the throw alone.
    Input::FeedRelease(middle + Vec2{0, 150});
    Wait(1);
    EXPECT_EQ(place() > end + 100, frames <= 10) << "a quick one throws it";
  }
}

TEST_F(PointerTest, AnEditEndsBeforeThePressThatEndedIt) {
  Button& start = AddButton(canvas, "Start", {300, 0});
  InputField& name = AddSquare(canvas, "Name").Add<InputField>();
  name.onEndEdit.Add({this, [this](const std::string& text) { trace.push_back("name is " + text); }});
  auto& trigger = start.Object().Add<EventTrigger>();
  trigger.On(TriggerType::Press).Add({this, [this](const PointerEvent&) { trace.push_back("press"); }});
  Tap("Name");
  Type("Ann");
  Tap("Start");
  // The tap on "Start" ends the edit, and the name must be reported before the button hears of the
  // press, so that its listeners can rely on the new name.
  EXPECT_EQ(Taken(), (Names{"name is Ann", "press", "Start"}));
}

// Closes itself on any press, in the same frame in which the board asks whether the press was for it.
struct Dialog : Component {
  void OnUpdate() override {
    if (Input::WasPointerPressed()) Object().SetActive(false);
  }
};
struct Board : Component {
  static constexpr UpdateOrder updateOrder = UpdateOrder::Dialogs;
  int taps = 0;
  void OnUpdate() override {
    if (Input::WasPointerPressed() && !Interface::IsPointerOver()) taps++;
  }
};

TEST_F(PointerTest, WhetherTheFingerIsOverTheInterfaceWasSettledWhenTheFrameBegan) {
  AddSquare(canvas, "Dialog").Add<Dialog>();
  Board& board = Scenes::Root().AddChild("Board").Add<Board>();
  TapAt(middle);
  // The dialog has hidden itself on the press, yet the tap must still count as one on the
  // interface. Only the second tap, with nothing there, reaches the board.
  EXPECT_FALSE(IsShown("Dialog"));
  EXPECT_EQ(board.taps, 0);
  TapAt(middle);
  EXPECT_EQ(board.taps, 1);
}

TEST_F(PointerTest, AFailingListenerCostsOnlyItself) {
  Button& button = AddButton(canvas, "Play");
  // Removes the listener from AddButton, which would add "Play" to the trace.
  button.onClick.Clear();
  button.onClick.Add([] { throw std::runtime_error("no"); });
  button.onClick.Add({this, [this] { trace.push_back("second"); }});
  Tap("Play");
  EXPECT_EQ(Taken(), (Names{"second"}));
  // The error is logged with the name of the object whose listener failed.
  EXPECT_EQ(errors, (Names{"[Play] no"}));
}

TEST_F(PointerTest, TheCanvasFillsTheScreenAndStaysInFrontOfTheCamera) {
  struct Case {
    Vec2 screen, canvas;
  };
  Camera& camera = Scenes::Root().AddChild("Camera").Add<Camera>();
  SceneObject& corner = AddSquare(canvas, "Corner");
  // Puts the square into the upper right corner, so that its right and top edges must meet those
  // of the screen.
  corner.Rect().Place({1, 1}, {100, 100});
  for (const Case& one :
       {Case{{1080, 1920}, {1080, 1920}}, {{1080, 2400}, {1080, 2400}}, {{1536, 2048}, {1440, 1920}}, {{540, 960}, {1080, 1920}}}) {
    Screen::Set(one.screen);
    // The moves below stay in effect, so the camera is put back for each screen.
    camera.Object().SetPosition({0, 0});
    camera.SetSize(9.6F);
    // The canvas keeps at least 1080 x 1920 units and grows on the side with room to spare. For
    // 1536 x 2048 the smaller ratio is 2048 / 1920 = 1.067, so the width is 1536 / 1.067 = 1440.
    EXPECT_EQ(canvas.Rect().Size(), one.canvas);
    // However the camera changes, the interface keeps its place on the screen, even before the next frame.
    for (auto move : {+[](Camera&) {}, +[](Camera& c) { c.Object().SetPosition({3, -2}); }, +[](Camera& c) { c.SetSize(12); }}) {
      move(camera);
      Rect seen = corner.Rect().BoundsIn(Camera::View());
      EXPECT_NEAR(seen.Right(), one.screen.x, 0.01);
      EXPECT_NEAR(seen.Top(), one.screen.y, 0.01);
      EXPECT_NEAR(seen.width, 100 * Canvas::PixelsPerUnit(), 0.01);
    }
  }
}

}  // namespace
}  // namespace ludo
