/*
 * Plays small JSON clips on scene objects and checks events, states, poses and error messages. A
 * test writes its clip first, because the animator loads it by name, then runs frames and compares
 * what the handlers recorded through Say with what Heard returns. Make builds the usual object,
 * with a listener and a child for tracks that address "part", while tests of poses build their own
 * objects to control the starting values.
 */
#include "platform/animation/animator.h"

#include "platform/animation/animation_events.h"
#include "platform/animation/animation_fixture.h"
#include "platform/animation/tween.h"
#include "platform/scene/sprite_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

class AnimatorTest : public AnimationTest {
 protected:
  // Adds an object that plays `controller`, and records which of these events it gets.
  Animator& Make(const std::string& controller, const Words& events = {}) {
    SceneObject& object = SceneObject::New("Animated");
    object.AddChild("part");
    auto& listener = object.Add<AnimationEvents>();
    // The handlers are registered before the animator is added, so an event at time 0 already
    // finds its listener.
    for (const std::string& event : events) listener.On(event, {&listener, [this, event] { Say(event); }});
    return object.Add<Animator>([&](Animator& animator) { animator.SetController(controller); });
  }
};

TEST_F(AnimatorTest, EventsFireOnceWhateverTheFramesAre) {
  // One round lasts 0.2 s, so two seconds hold ten rounds of four events. The last "start" belongs
  // to the eleventh round, which begins exactly at the end.
  Write("clips/loop.json", R"({"length": 0.2, "loop": true, "events": {"start": 0, "twice": [0.05, 0.15], "end": 0.2}})");
  Words expected;
  for (int i = 0; i < 10; i++) expected.insert(expected.end(), {"start", "twice", "twice", "end"});
  expected.push_back("start");
  for (int frame : {5'000, 10'000, 80'000, 250'000}) {
    clock->SetFrameMicros(frame);
    Animator& animator = Make("loop", {"start", "twice", "end"});
    // The frame lengths all divide two seconds evenly, giving 400, 200, 25 and 8 frames. A frame
    // of 250 ms is longer than a whole round, so events of two rounds can fall into it.
    Frames(2'000'000 / frame);
    EXPECT_EQ(Heard(), expected) << frame;
    // Whole rounds are counted too: 2 s / 0.2 s is 10, not 0.
    EXPECT_FLOAT_EQ(animator.NormalizedTime(), 10);
    // Without this the animator would go on playing and add its events to the next frame length.
    animator.Object().DestroyNow();
  }
}

TEST_F(AnimatorTest, NothingAdvancesWhileHiddenAndShowingBeginsAnew) {
  // "Show" has no length of its own. It ends with its last event at 0.1 s and then gives way to
  // "Idle".
  Write("clips/box.json",
        R"({"states": {"Show": {"events": {"shown": 0.1}, "then": "Idle"}, "Idle": {}, "Other": {"events": {"other": 0.1}}}})");
  Animator& animator = Make("box", {"shown", "other"});
  Pass(0.05);
  animator.Object().SetActive(false);
  Pass(1);
  EXPECT_EQ(Heard(), Words{});
  animator.Object().SetActive(true);
  // The 0.05 s from before the hiding must not count. If they did, "shown" would be heard within
  // these 0.09 s.
  Pass(0.09);
  EXPECT_EQ(Heard(), Words{});
  Pass(0.01);
  EXPECT_EQ(Heard(), Words{"shown"});
  EXPECT_EQ(animator.State(), "Idle");
  // Hiding and showing the object within one call also restarts its animation.
  animator.Object().SetActive(false);
  animator.Object().SetActive(true);
  EXPECT_EQ(animator.State(), "Show");
  // A state that is chosen while the object is hidden is the one shown next.
  animator.Object().SetActive(false);
  animator.Play("Other");
  animator.Object().SetActive(true);
  Pass(0.1);
  EXPECT_EQ(Heard(), Words{"other"});
}

TEST_F(AnimatorTest, HandlersMayDoAnythingToTheAnimatedObject) {
  // "first" and "second" share a moment, so a handler of "first" acts while "second" is already
  // due.
  Write("clips/chain.json", R"({"states": {"A": {"events": {"first": 0.1, "second": 0.1, "third": 0.2}}, "B": {"events": {"b": 0.1}}},
                                "triggers": {"go": "B"}})");
  struct Case {
    const char* name;
    std::function<void(Animator&)> act;
    Words heard;
  };
  // The expected words show when an action takes effect. DestroyNow, hiding and Play cut off the
  // events still due, whereas Destroy and a trigger let "second" and "third" come first. An
  // exception in a handler stops neither of them.
  const Case cases[] = {
      {"destroy", [](Animator& a) { a.Object().DestroyNow(); }, {"first"}},
      {"destroy later", [](Animator& a) { a.Object().Destroy(); }, {"first", "second", "third"}},
      {"hide", [](Animator& a) { a.Object().SetActive(false); }, {"first"}},
      {"remove the animator", [](Animator& a) { a.DestroyNow(); }, {"first"}},
      {"other state", [](Animator& a) { a.Play("B"); }, {"first", "b"}},
      {"trigger", [](Animator& a) { a.SetTrigger("go"); }, {"first", "second", "third", "b"}},
      {"other clips", [](Animator& a) { a.SetController("chain"), a.Play("B"); }, {"first", "b"}},
      {"throw", [](Animator&) { throw std::runtime_error("no"); }, {"first", "second", "third"}},
  };
  for (const Case& one : cases) {
    Animator& animator = Make("chain", {"first", "second", "third", "b"});
    auto* events = animator.Object().Get<AnimationEvents>();
    // This handler joins the one from Make, which still records "first" before or after the
    // action.
    events->On("first", {events, [&] { one.act(animator); }});
    Frames(1);
    // One long frame passes several states at once.
    clock->SetFrameMicros(300'000);
    Frames(1);
    // Pass counts frames of 10 ms, so the length must be set back for 0.5 s to mean 50 frames.
    clock->SetFrameMicros(10'000);
    Pass(0.5);
    EXPECT_EQ(Heard(), one.heard) << one.name;
  }
}

TEST_F(AnimatorTest, TriggersStayPulledUntilAStateUsesThem) {
  // "open" and "close" each work from one state, while "shake" names just its target and works
  // from "Glow" as well. The bool leads from "Closed" to "Glow" when on, and back when off.
  Write("clips/door.json", R"({
    "states": {"Closed": {}, "Opening": {"length": 0.1, "then": "Open"}, "Open": {}, "Shake": {"length": 0.1, "then": "Closed"}, "Glow": {}},
    "triggers": {"open": {"Closed": "Opening"}, "close": {"Open": "Closed"}, "shake": "Shake"},
    "bools": {"Hint": {"off": "Closed", "on": "Glow"}}})");
  Animator& door = Make("door");
  // "Closed" has no use for this trigger, so it stays pulled and takes effect later, once "Open"
  // is reached.
  door.SetTrigger("close");
  Frames(3);
  EXPECT_EQ(door.State(), "Closed");
  door.SetTrigger("open");
  Frames(1);
  EXPECT_EQ(door.State(), "Opening");
  Pass(0.1);
  // The earlier "close" has waited for a state that reacts to it.
  EXPECT_EQ(door.State(), "Closed");
  door.SetTrigger("close");
  // With "close" taken back, nothing is waiting when "Opening" ends, and the door stays open.
  door.ResetTrigger("close");
  door.SetTrigger("open");
  Pass(0.3);
  EXPECT_EQ(door.State(), "Open");

  door.SetTrigger("close");
  door.SetBool("Hint", true);
  // Two steps are needed: "close" leads from "Open" to "Closed", and from there the bool leads to
  // "Glow".
  Frames(2);
  EXPECT_EQ(door.State(), "Glow");
  // The trigger interrupts the state, and the bool leads back to it.
  door.SetTrigger("shake");
  Frames(1);
  EXPECT_EQ(door.State(), "Shake");
  // Covers the 0.1 s of "Shake" and one frame more, in which the bool, still on, can lead from
  // "Closed" back to "Glow".
  Pass(0.11);
  EXPECT_EQ(door.State(), "Glow");
  door.SetBool("Hint", false);
  Frames(1);
  EXPECT_EQ(door.State(), "Closed");

  // A trigger that has to wait is no mistake, so nothing has been logged up to here.
  EXPECT_EQ(log, Words{});
  door.SetTrigger("opne");
  // The same unknown name is reported once, so the second call adds no line.
  door.SetTrigger("opne");
  door.Play("Opne");
  EXPECT_EQ(log, (Words{"The animator door has no trigger \"opne\"", "The animator door has no state \"Opne\""}));
}

TEST_F(AnimatorTest, PosesStandOnHowTheObjectWasBuilt) {
  // Clip values are relative to the object. A scale of 1.5 on a built scale of 2 gives 3, an alpha
  // of 0.5 on 0.8 gives 0.4, and a move of 1000 is 10 units, which takes x from 5 to 15.
  Write("clips/pop.json", R"({
    "states": {
      "Pop": {"tracks": {"": {"scale": [[0, 1], [0.1, 1.5]], "move": [[0, [0, 0]], [0.1, [1000, 0]]]}, "part": {"active": [[0.05, false]], "alpha": 0.5}}},
      "Turn": {"tracks": {"": {"turn": 90}}}}})");
  SceneObject& object = SceneObject::New("Button");
  object.SetLocalScale(2);
  // The animator is created before its parts, and before the object has its final place.
  Animator& animator = object.Add<Animator>([](Animator& a) { a.SetController("pop"); });
  object.SetLocalPosition({5, 5});
  SceneObject& part = object.AddChild("part");
  auto& sprite = part.Add<SpriteRenderer>([](SpriteRenderer& s) { s.look.color = Color::Hex(0x336699, 0.8F); });
  Frames(1);
  // One frame is 0.01 s, and the part is switched off at 0.05 s. The constant alpha applies from
  // the start.
  EXPECT_TRUE(part.IsActiveSelf());
  EXPECT_FLOAT_EQ(sprite.look.color.a, 0.4F);
  // Runs longer than the 0.1 s of the tracks, so the last values must be held.
  Pass(0.2);
  EXPECT_EQ(object.LocalScale(), Vec2(3, 3));
  EXPECT_EQ(object.LocalPosition(), Vec2(15, 5));
  EXPECT_FALSE(part.IsActiveSelf());
  // When other code moves the object, the animation continues relative to the new place.
  object.SetLocalPosition({100, 0});
  Frames(2);
  // The new place becomes the base, and the held move is added to it: 100 + 10.
  EXPECT_EQ(object.LocalPosition(), Vec2(110, 0));

  // Values that the next state doesn't animate return to normal. So does everything when the animator is switched off.
  animator.Play("Turn");
  // No frame has run since Play, so the old values are taken back and the new pose is applied
  // within the call.
  EXPECT_EQ(object.LocalPosition(), Vec2(100, 0));
  EXPECT_EQ(object.LocalScale(), Vec2(2, 2));
  EXPECT_EQ(object.LocalRotation(), 90);
  EXPECT_TRUE(part.IsActiveSelf());
  EXPECT_FLOAT_EQ(sprite.look.color.a, 0.8F);
  animator.SetEnabled(false);
  EXPECT_EQ(object.LocalRotation(), 0);
}

TEST_F(AnimatorTest, RectanglesKeepTheirPlaceWhenTheirParentGrows) {
  // The size track is constant and adds 10 to the height, so 20 becomes 30. The x track runs from
  // 0 to 50 and starts over after 0.1 s.
  Write("clips/slide.json", R"({"loop": true, "tracks": {"": {"x": [[0, 0], [0.1, 50]], "size": [0, 10]}}})");
  RectTransform& panel = SceneObject::New("Panel").Rect().Place({0.5F, 0.5F}, {200, 200});
  SceneObject& icon = SceneObject::New("Icon");
  icon.SetParent(*Scenes::Root().Find("Panel"));
  icon.Rect().Place({1, 1}, {20, 20}, {-5, -5});
  icon.Add<Animator>([](Animator& a) { a.SetController("slide"); });
  for (int i = 0; i < 40; i++) {
    // The icon hangs on the corner of the panel, so it shifts as the panel widens. That shift must
    // not be mistaken for a move by other code, or the base of the animation would drift.
    panel.SetSizeDelta({200.0F + static_cast<float>(i), 200});
    Frames(1);
  }
  // 40 frames are 0.4 s, or four full rounds, so the offset is back at 0 and the built -5 remains.
  EXPECT_FLOAT_EQ(icon.Rect().AnchoredPosition().x, -5);
  EXPECT_EQ(icon.Rect().SizeDelta(), Vec2(20, 30));
}

TEST_F(AnimatorTest, InterfaceAndWorldAreAnimatedAlike) {
  Write("clips/show.json", R"({"tracks": {"": {"tint": "#808080", "alpha": 0.5, "fade": 0.25, "fill": 0.75, "x": 100}}})");
  SceneObject& sprite = SceneObject::New("Sprite");
  sprite.Add<SpriteRenderer>();
  SceneObject& image = SceneObject::New("Image");
  image.Rect().SetAnchoredPosition({7, 7});
  image.Add<Image>();
  SceneObject& group = SceneObject::New("Group");
  group.Rect();
  group.Add<Label>();
  group.Add<CanvasGroup>();
  for (SceneObject* one : {&sprite, &image, &group}) {
    one->Add<Animator>([](Animator& a) { a.SetController("show"); });
    Frames(1);
    EXPECT_NEAR(ObjectLook::GetColor(*one).g, 0.5F, 0.01);
    // Without a group, alpha and fade are multiplied into the colour: 0.5 × 0.25 = 0.125. With a
    // CanvasGroup the fade goes to the group, and the colour keeps 0.5.
    EXPECT_EQ(ObjectLook::GetColor(*one).a, one == &group ? 0.5F : 0.125F) << one->Name();
  }
  // The same x of 100 is one unit in the world but 100 units in a rectangle, where it is added to
  // the 7 it was placed at.
  EXPECT_EQ(sprite.LocalPosition().x, 1);
  EXPECT_EQ(image.Rect().AnchoredPosition().x, 107);
  EXPECT_EQ(image.Get<Image>()->look.fillAmount, 0.75F);
  EXPECT_EQ(group.Get<CanvasGroup>()->alpha, 0.25F);
  // Switching off gives the group its alpha of 1 back, and from then on the tween can lead it to 0
  // without the clip setting it again.
  group.Get<Animator>()->SetEnabled(false);
  EXPECT_EQ(group.Get<CanvasGroup>()->alpha, 1);
  Tween(group).Append(tween::Fade(group, 0, 0.1)).Join(tween::Fade(image, 0, 0.1));
  Pass(0.2);
  EXPECT_EQ(group.Get<CanvasGroup>()->alpha, 0);
}

TEST_F(AnimatorTest, ReplayRebindAndPhase) {
  // A y of 10000 is 100 units, so the height in units equals the percentage of the round that has
  // passed.
  Write("clips/idle.json",
        R"({"length": 1, "loop": true, "tracks": {"": {"y": [[0, 0, "linear"], [1, 10000, "linear"]]}}, "events": {"half": 0.5}})");
  Animator& animator = Make("idle", {"half"});
  animator.SetEnabled(false);
  Pass(0.3);
  EXPECT_EQ(animator.Object().LocalPosition().y, 0);
  // Starts at three quarters of the round and sets the pose at once. It also gets the animator
  // going again after it was switched off.
  animator.Replay(0.75F);
  EXPECT_FLOAT_EQ(animator.Object().LocalPosition().y, 75);
  Pass(0.5);
  // From 0.75 the half second leads over the end of the round to 0.25, which doesn't touch the
  // event at 0.5.
  EXPECT_EQ(Heard(), Words{});
  EXPECT_NEAR(animator.Object().LocalPosition().y, 25, 0.01);
  animator.Rebind();
  EXPECT_EQ(animator.Object().LocalPosition().y, 0);
}

TEST_F(AnimatorTest, BrokenClipsLetTheFlowsGoOn) {
  Write("clips/half.json", R"({"length": 0.2, "tracks": {"part": {"move": "up", "turn": [[0, 0], [0.1, 9, "outback"]], "alpha": 0.5}},
                               "events": {"done": 0.1, "bad": "soon"}, "lenght": 3})");
  // The closing brace of the whole is missing, so the file can't be parsed.
  Write("clips/lost.json", R"({"length": 0.2, "events": {"done": 0.1})");
  Write("clips/one_lost.json",
        R"({"states": {"Good": {"events": {"good": 0}, "then": "Bad"}, "Bad": "lost", "Odd": {"then": "Nowhere"}}})");
  struct Case {
    const char* file;
    Words events, heard;
    std::string line;
  };
  // Events that an unreadable or absent clip would have sent are still heard, because the object
  // listens for them. A clip with some bad entries plays the rest, and an event with a bad time is
  // left out.
  const Case cases[] = {
      {"half",
       {"done", "bad"},
       {"done"},
       "tracks.part.move: two numbers are needed; tracks.part.turn: \"outback\" is no ease; events.bad: "},
      {"lost", {"done"}, {"done"}, "parse error"},
      {"missing", {"one", "two"}, {"one", "two"}, "there is no such file"},
      // Events of clips that can be read don't replace those of the missing clip.
      {"one_lost", {"good", "done"}, {"good", "done"}, "states.Odd.then: there is no state \"Nowhere\""},
  };
  for (const Case& one : cases) {
    // Makes sure that the last line belongs to this case.
    log.clear();
    Make(one.file, one.events);
    Pass(0.5);
    EXPECT_EQ(Heard(), one.heard) << one.file;
    // Has to end the test on failure, because back() on an empty list is undefined.
    ASSERT_FALSE(log.empty()) << one.file;
    EXPECT_NE(log.back().find(one.line), std::string::npos) << log.back();
    EXPECT_TRUE(log.back().starts_with("The clip " + std::string(one.file) + " is broken: "));
  }
}

TEST_F(AnimatorTest, ValuesReachComponents) {
  Write("clips/fill.json", R"({"tracks": {"part": {"value.alpha": [[0, 0, "linear"], [0.1, 1, "linear"]]}}})");
  Animator& animator = Make("fill");
  float alpha = -1;
  auto& values = animator.Object().Find("part")->Add<AnimationEvents>();
  values.OnValue("alpha", {&values, [&](float value) { alpha = value; }});
  Pass(0.06);
  // The value rises by 0.1 with each frame, so the margin allows for one frame more or less.
  EXPECT_NEAR(alpha, 0.5F, 0.11);
  Pass(0.1);
  EXPECT_EQ(alpha, 1);
}

}  // namespace
}  // namespace ludo
