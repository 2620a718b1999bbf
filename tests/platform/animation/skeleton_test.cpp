/*
 * Plays skeletons read from small JSON files and checks which events and endings are heard, where
 * the parts are drawn and what is logged for faulty data. The fixture writes one figure, "die",
 * and Make builds an object that shows it and notes its events and finished animations through
 * Say. The tests then move the clock and compare the notes with Heard, which also empties them, so
 * each comparison covers what happened since the one before.
 */
#include "platform/animation/skeleton.h"

#include "platform/animation/animation_fixture.h"
#include "platform/device/screen.h"

namespace ludo {
namespace {

class SkeletonTest : public AnimationTest {
 protected:
  void SetUp() override {
    AnimationTest::SetUp();
    Write("skeletons/die.json", R"({
      "parts": {"body": {"at": [0, 0]}, "face": {"on": "body", "picture": "face", "at": [10, 0]}},
      "skins": {"white": "dice/white_*", "golden": {"face": "dice/golden"}},
      "animations": {
        "from1": {"length": 0.125, "tracks": {"body": {"turn": [[0, 0], [0.125, 90]]}}},
        "to6": {"length": 0.255, "events": {"SimpleLanding": 0.2, "RollingSix": 0.25}},
        "static6": {},
        "idle": {"length": 0.1, "events": {"beat": 0.05}}
      }})");
  }
  Skeleton& Make() {
    Skeleton& skeleton = SceneObject::New("Die").Add<Skeleton>([](Skeleton& s) { s.SetData("die"); });
    skeleton.onEvent.Add({&skeleton, [this](const SkeletonEvent* event) { Say(event->name); }});
    skeleton.onComplete.Add({&skeleton, [this](const std::string& name) { Say(name + " over"); }});
    return skeleton;
  }
};

TEST_F(SkeletonTest, ChainedAnimationsKeepTheirTimeWhateverTheFramesAre) {
  // The frames range from much shorter than an animation to longer than from1 and to6 together
  // with what is left over, so one frame may have to finish several animations.
  for (int frame : {1'000, 10'000, 190'000, 330'000}) {
    clock->SetFrameMicros(frame);
    Skeleton& die = Make();
    // The next animation is started from within the callback of the one that ends. The time left
    // in that frame has to be carried over to it, or the chain would take longer with long frames.
    die.onComplete.Add({&die, [&](const std::string& name) {
                          if (name == "from1") die.SetAnimation("to6", false);
                          if (name == "to6") die.SetAnimation("static6", false);
                        }});
    EXPECT_TRUE(die.SetAnimation("from1", false));
    int frames = 0;
    while (die.CurrentAnimation() != "static6" && frames < 1000) Frames(1), frames++;
    // from1 and to6 last 0.125 + 0.255 = 0.38 s together, rounded up to whole frames: 38 frames of
    // 10 ms, but 2 of 190 ms and also 2 of 330 ms.
    EXPECT_EQ(frames, (380'000 + frame - 1) / frame);
    // static6 has no length. The extra frames give it the time to report its end too.
    Frames(200'000 / frame + 1);
    EXPECT_EQ(Heard(), (Words{"from1 over", "SimpleLanding", "RollingSix", "to6 over", "static6 over"})) << frame;
    // The figure of this round must be gone before the next one, or its handlers could add to the
    // notes.
    die.Object().DestroyNow();
  }
}

TEST_F(SkeletonTest, ReportsLoopsAndStandsStillWhenHiddenOrFrozen) {
  Skeleton& die = Make();
  EXPECT_EQ(die.Data().Duration("idle"), 0.1F);
  EXPECT_EQ(die.Data().Duration("none"), 0);
  EXPECT_FALSE(die.SetAnimation("none", true));
  EXPECT_NE(die.Data().FindEvent("beat"), nullptr);
  EXPECT_EQ(die.Data().FindEvent("none"), nullptr);
  // At double speed 0.1 s covers 0.2 s of the animation, which is two loops of 0.1 s.
  die.SetAnimation("idle", true, 2);
  Pass(0.1);
  EXPECT_EQ(Heard(), (Words{"beat", "idle over", "beat", "idle over"}));
  die.timeScale = 0;
  Pass(1);
  die.timeScale = 1;
  die.Object().SetActive(false);
  Pass(1);
  EXPECT_EQ(Heard(), Words{});
  die.Object().SetActive(true);
  die.startingAnimation = "idle";
  die.startingLoop = false;
  // Initialize starts the animation named in startingAnimation. As it doesn't loop, 0.5 s bring
  // its event and its end just once.
  die.Initialize();
  Pass(0.5);
  EXPECT_EQ(Heard(), (Words{"beat", "idle over"}));
}

TEST_F(SkeletonTest, PartsFollowTheirParentsAndWearSkins) {
  Skeleton& die = Make();
  auto texture = std::make_shared<Texture>(4, 4), own = std::make_shared<Texture>(4, 4);
  die.SetPicture("face", Sprite::Whole(texture));
  die.SetAnimation("from1", false);
  // from1 is over after 0.125 s. The body keeps the 90 degrees of its last key.
  Pass(0.2);
  Screen::Set({200, 200});
  DrawList list;
  DrawScene(list);
  ASSERT_EQ(list.Vertices().size(), 4U);
  EXPECT_EQ(list.Batches()[0].texture, texture.get());
  // The picture is ten units to the side and turned by 90 degrees, so it is above the middle.
  Vec2 middle;
  for (auto& vertex : list.Vertices()) middle += vertex.position / 4;
  EXPECT_NEAR(middle.x, 100, 0.01);
  // The middle of the screen is at 100, 100. The ten units come to 0.1 * 100 / 9.6, about 1.04
  // pixels, and the turn sends them into y instead of x.
  EXPECT_NEAR(middle.y, 100 + 0.1 * 100 / 9.6, 0.01);
  EXPECT_EQ(log, Words{});
  die.SetSkin("wooden");
  EXPECT_EQ(log, Words{"The skeleton die has no skin \"wooden\""});
}

TEST_F(SkeletonTest, AnimationsThatDifferInANumberAreWrittenOnce) {
  // "for" lists the numbers 1 and 6 and is not a range, so "to*" gives to1 and to6. The entry
  // "to6" adds its event to the one from the pattern, which makes two. "like" takes over tracks
  // and events, including the added one, and the length of 0.75 replaces 0.5.
  Write("skeletons/many.json", R"({"parts": {"pips": ""}, "animations": {
    "to*": {"for": [1, 6], "length": 0.5, "tracks": {"pips": {"picture": "dice/pips_*"}}, "events": {"Landing": 0.25}},
    "to6": {"events": {"Six": 0.25}},
    "opponent_to*": {"for": [1, 6], "like": "to*", "length": 0.75}
  }})");
  std::shared_ptr<const SkeletonData> figure = SkeletonData::Get("many");
  Words found;
  for (auto& one : figure->Animations())
    found.push_back(one.name + " " + one.clip.tracks.at(0).keys.at(0).picture + " " + std::to_string(one.events.size()));
  EXPECT_EQ(found, (Words{"to1 dice/pips_1 1", "to6 dice/pips_6 2", "opponent_to1 dice/pips_1 1", "opponent_to6 dice/pips_6 2"}));
  EXPECT_EQ(figure->Duration("opponent_to6"), 0.75F);
  EXPECT_EQ(log, Words{});
}

TEST_F(SkeletonTest, BrokenFigureStillPlaysItsEvents) {
  // The parts hang on each other in a circle, "at" is one number instead of two, and the track
  // names an unknown part. The animation has no length either, yet its event at 0.1 s must still
  // be heard before its end.
  Write("skeletons/odd.json", R"({"parts": {"a": {"on": "b"}, "b": {"on": "a", "at": 3}},
                                  "animations": {"go": {"tracks": {"c": {"turn": 9}}, "events": {"done": 0.1}}}})");
  Skeleton& odd = Make();
  odd.SetData("odd");
  odd.SetAnimation("go", false);
  Pass(0.2);
  EXPECT_EQ(Heard(), (Words{"done", "go over"}));
  // The faults of one file are joined into a single message.
  ASSERT_EQ(log.size(), 1U);
  EXPECT_EQ(log[0],
            "The skeleton odd is broken: parts.b.at: two numbers are needed; parts.a.on: the part hangs on itself; "
            "animations.go.tracks.c: there is no such part");
}

}  // namespace
}  // namespace ludo
