/*
 * Runs tweens on scene objects against the test clock and compares the values they leave behind,
 * the callbacks heard and whether they still run. The sequences check timing, the rule for tweens
 * that want the same value, the effect of destroyed objects, loops, delays and shakes. The last
 * test calls the curves, eases and paths directly, without a clock, and then moves an object along
 * a path. Many tweens are made from temporaries, as a tween goes on after its Tween object is
 * gone.
 */
#include "platform/animation/tween.h"

#include "platform/animation/animation_fixture.h"

namespace ludo {
namespace {

class TweenTest : public AnimationTest {
 protected:
  SceneObject& object = SceneObject::New("Moved");
};

TEST_F(TweenTest, SequenceRunsInOrderWhateverTheFramesAre) {
  for (int frame : {10'000, 70'000, 330'000}) {
    clock->SetFrameMicros(frame);
    object.SetLocalPosition({0, 0});
    object.SetLocalScale(1);
    object.SetActive(false);  // tweens also run on hidden objects
    Tween run(object);
    // The move ends at 0.1 s, but the joined scale lasts until 0.2 s, so "moved" is called then
    // and the next move runs from 0.2 s to 0.3 s. Insert takes a time from the start of the
    // sequence: MoveY runs from 0.05 s to 0.15 s and doesn't make it longer.
    run.Append(tween::MoveX(object, 10, 0.1)).Join(tween::Scale(object, 2, 0.2)).Call([&] { Say("moved"); });
    run.Append(tween::MoveX(object, 4, 0.1, Ease::Linear)).Insert(0.05, tween::MoveY(object, 7, 0.1)).OnEnd([&] { Say("end"); });
    int frames = 0;
    while (run.IsRunning() && frames < 100) Frames(1), frames++;
    // 0.3 s rounded up to whole frames: 30 of 10 ms, 5 of 70 ms, 1 of 330 ms.
    EXPECT_EQ(frames, (300'000 + frame - 1) / frame);
    EXPECT_EQ(object.LocalPosition(), Vec2(4, 7));
    EXPECT_EQ(object.LocalScale(), Vec2(2, 2));
    EXPECT_EQ(Heard(), (Words{"moved", "end"}));
  }
}

TEST_F(TweenTest, TheTweenMadeLaterWins) {
  // A panel is closed, and opened again before it is gone.
  Tween(object).Append(tween::Scale(object, 0, 1, Ease::InBack));
  // The closing tween is half way. Left alone it would reach 0 at 1 s, after the opening one has
  // finished at 0.7 s.
  Pass(0.5);
  Tween(object).Append(tween::Scale(object, 1, 0.2, Ease::OutBack));
  Pass(2);
  EXPECT_EQ(object.LocalScale(), Vec2(1, 1));

  // An older sequence doesn't take a value back from a newer tween, but keeps control of its other values.
  Tween(object).Wait(0.1).Append(tween::Move(object, {5, 5}, 0.1));
  // This tween is made later but starts earlier than the move, which waits for 0.1 s. What counts
  // is the order of making, so x goes to -5.
  Tween(object).Append(tween::MoveX(object, -5, 0.5));
  Pass(1);
  EXPECT_EQ(object.LocalPosition().x, -5);
  Tween(object).Append(tween::MoveX(object, 1, 0.5)).Join(tween::MoveY(object, 1, 0.5));
  // Takes x from the sequence above, which still brings y to 1.
  Tween(object).Append(tween::MoveX(object, 2, 0.1));
  Pass(1);
  EXPECT_EQ(object.LocalPosition(), Vec2(2, 1));

  struct Bar : Component {
    float value = 0;
    void Set(float v) { value = v; }
  };
  Bar& bar = object.Add<Bar>();
  // The same rule holds for a value set through a method: both tweens name the same component and
  // method, so the first, which would end later at 1, must not write any more.
  Tween(object).Append(tween::Value(0, 1, 1, {&bar, &Bar::Set}));
  Tween(object).Append(tween::Value(5, 6, 0.1, {&bar, &Bar::Set}));
  Pass(2);
  EXPECT_EQ(bar.value, 6);
}

TEST_F(TweenTest, EndsWithItsOwnerAndSkipsWhatIsGone) {
  SceneObject& owner = SceneObject::New("Owner");
  SceneObject& other = SceneObject::New("Other");
  Tween(owner).Append(tween::MoveX(object, 10, 0.1)).OnEnd([&] { Say("never"); });
  // The first motion loses its object half way. It is skipped and the sequence goes on with the
  // second one up to its end.
  Tween(object).Append(tween::MoveX(other, 10, 0.1)).Append(tween::MoveY(object, 3, 0.1)).OnEnd([&] { Say("end"); });
  Tween looped(object);
  looped.Append(tween::Turn(object, 90, 0.1)).Loop(-1);
  Pass(0.05);
  owner.DestroyNow();
  other.DestroyNow();
  Pass(0.3);
  // This move belonged to the owner, so it stopped when the owner was destroyed, although the
  // moved object still exists.
  EXPECT_LT(object.LocalPosition().x, 10);
  EXPECT_EQ(object.LocalPosition().y, 3);
  EXPECT_EQ(Heard(), Words{"end"});
  EXPECT_TRUE(looped.IsRunning());
  Tween::KillAll(object);
  EXPECT_FALSE(looped.IsRunning());
  EXPECT_EQ(log, Words{});
}

TEST_F(TweenTest, LoopsEasesAndDelays) {
  // The three passes run 0 to 10, 10 to 0 and 0 to 10, so the object ends at 10. The call is made
  // once in each pass, the end once after the last.
  Tween(object).Append(tween::MoveX(object, 10, 0.1)).Call([&] { Say("pass"); }).Loop(3, Tween::LoopKind::BackAndForth).OnEnd([&] {
    Say("end");
  });
  Pass(0.1);
  EXPECT_EQ(object.LocalPosition().x, 10);
  Pass(0.1);
  EXPECT_EQ(object.LocalPosition().x, 0);
  Pass(0.5);
  EXPECT_EQ(object.LocalPosition().x, 10);
  EXPECT_EQ(Heard(), (Words{"pass", "pass", "pass", "end"}));

  // An ease for the whole tween swings its last motion beyond the end.
  object.SetLocalScale(0);
  Tween(object).Append(tween::Scale(object, 1, 0.2)).Delay(0.1).SetEase(Ease::OutBack);
  // The delay has just passed, so the scale is still at its start.
  Pass(0.1);
  EXPECT_EQ(object.LocalScale().x, 0);
  float highest = 0;
  for (int i = 0; i < 20; i++) {
    Frames(1);
    highest = std::max(highest, object.LocalScale().x);
  }
  EXPECT_GT(highest, 1.05F);
  EXPECT_EQ(object.LocalScale().x, 1);
}

TEST_F(TweenTest, ShakesEndExactlyWhereTheyBegan) {
  // Neither number can be held exactly in binary. Adding offsets and taking them off again could
  // miss the place by a rounding error, while the comparisons below are exact.
  const Vec2 place{0.1F, -0.7F};
  object.SetLocalPosition(place);
  float farthest = 0;
  auto watch = [&](double seconds) {
    for (int i = 0; i < seconds * 100; i++) {
      Frames(1);
      farthest = std::max(farthest, std::abs(object.LocalPosition().x - place.x));
      EXPECT_EQ(object.LocalPosition().y, place.y);
    }
  };
  Tween(object).Append(tween::Shake(object, 0.5, {0.5F, 0}));
  watch(0.3);
  EXPECT_GT(farthest, 0.2F);
  EXPECT_LE(farthest, 0.5F);
  // The first shake still has 0.2 s to go, so the object is probably displaced now. The second one
  // must end at the undisturbed place and not at the one it finds.
  Tween(object).Append(tween::Shake(object, 0.5, {0.5F, 0}));
  watch(0.6);
  EXPECT_EQ(object.LocalPosition(), place);
  // The tween is killed in the middle, and other code moves the object while it shakes.
  Tween shake(object);
  shake.Append(tween::Shake(object, 0.5, {0.5F, 0.5F}, 20, 90));
  Pass(0.13);
  EXPECT_NE(object.LocalPosition(), place);
  // The new position becomes the place to shake around, and the kill below brings the object back
  // to it and not to the old one.
  object.SetLocalPosition({3, 4});
  Frames(3);
  EXPECT_NE(object.LocalPosition(), Vec2(3, 4));
  shake.Kill();
  Frames(1);
  EXPECT_EQ(object.LocalPosition(), Vec2(3, 4));
}

TEST_F(TweenTest, CurvesAndPathsPassThroughTheirPoints) {
  AnimationCurve smooth;
  // The default curve is 3t² - 2t³, which gives 0.15625 for t = 0.25. Outside its keys a curve
  // keeps the value of the nearest one.
  EXPECT_FLOAT_EQ(smooth.Evaluate(0.25F), 3 * 0.0625F - 2 * 0.015625F);
  EXPECT_EQ(smooth.Evaluate(-1), 0);
  EXPECT_EQ(smooth.Evaluate(7), 1);
  AnimationCurve sloped({{0, 0, 0, 2}, {2, 1, -1, 0}});
  // Half way between two keys the value is their mean plus the difference of the slopes times the
  // distance in time / 8: 0.5 + 3 * 2 / 8 = 1.25.
  EXPECT_FLOAT_EQ(sloped.Evaluate(1), 0.5F + (2 - -1) * 2 / 8.0F);
  AnimationCurve through = AnimationCurve::Through({{0, 0}, {0.2F, 1}, {0.8F, 1}, {1, 0}});
  // Between the two keys at 1 a careless smooth curve would swing above 1.
  for (float t = 0; t < 1; t += 0.01F) EXPECT_LE(through.Evaluate(t), 1);

  // Relies on InOutBounce being the last ease in the enumeration. A new one added behind it would
  // not be tested.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); i++) {
    Ease ease = static_cast<Ease>(i);
    EXPECT_EQ(Evaluate(ease, 0), 0);
    EXPECT_EQ(Evaluate(ease, 1), 1);
    // Hold jumps by its nature, so it is left out of the test for small steps.
    if (ease == Ease::Hold) continue;
    float before = 0;
    for (float t = 0; t <= 1; t += 0.001F) {
      EXPECT_NEAR(Evaluate(ease, t), before, 0.05F) << i << " jumps at " << t;
      before = Evaluate(ease, t);
    }
  }
  EXPECT_EQ(FindEase("in-out-bounce"), Ease::InOutBounce);
  EXPECT_EQ(FindEase("out-quad"), Ease::OutQuad);
  EXPECT_GT(Evaluate(Ease::OutBack, 0.8F), 1);

  CatmullRomPath path({{0, 0}, {1, 2}, {5, 2}});
  EXPECT_EQ(path.At(0), Vec2(0, 0));
  EXPECT_EQ(path.At(1), Vec2(5, 2));
  // Equal steps of t must cover equal distances, although the second part of the path is almost
  // twice as long as the first.
  EXPECT_NEAR(Distance(path.At(0.1F), path.At(0.2F)), Distance(path.At(0.7F), path.At(0.8F)), 0.05);
  float nearest = 10;
  for (float t = 0; t < 1; t += 0.001F) nearest = std::min(nearest, Distance(path.At(t), {1, 2}));
  EXPECT_LT(nearest, 0.01F);
  BezierPath bent{{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  // Half way the weights are 1, 3, 3 and 1 eighths: x = (3 + 1) / 8 and y = (3 + 3) / 8.
  EXPECT_EQ(bent.At(0.5F), Vec2(0.5F, 0.75F));
  SceneObject& parent = SceneObject::New("Parent");
  parent.SetLocalPosition({10, 10});
  object.SetParent(parent);
  Tween(object).Append(tween::Follow(object, path, 0.1));
  Pass(0.2);
  // The path is followed in world coordinates. The parent's offset of 10, 10 isn't added to them.
  EXPECT_EQ(object.Position(), Vec2(5, 2));
}

}  // namespace
}  // namespace ludo
