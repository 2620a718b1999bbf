/*
 * Writes small effect files, builds scene objects from them and counts the particles after a known
 * stretch of time on the test clock. One test covers amounts, speeds, colours and repeatability by
 * seed, the other particles that stay in the world while their effect moves on.
 */
#include "platform/scene/particles.h"

#include "platform/animation/animation_fixture.h"
#include "platform/device/screen.h"

namespace ludo {
namespace {

using ParticlesTest = AnimationTest;

TEST_F(ParticlesTest, ThrowsOutWhatTheEffectSaysEachTimeItIsShown) {
  Write("effects/burst.json",
        R"({"color": ["#ff0000", "#0000ff"], "burst": 5, "rate": 100, "duration": 0.2, "lifetime": 0.5, "speed": [50, 100]})");
  SceneObject& effect = BuildEffect(Scenes::Root(), "burst");
  auto& system = *effect.Get<ParticleSystem>();
  system.SetSeed(7);
  Frames(1);
  // The burst gives 5 and one frame of 0.01 s at a rate of 100 gives 1 more.
  EXPECT_EQ(system.Particles().size(), 6U);
  Pass(0.3);
  // The duration of 0.2 s is over: 5 + 100 * 0.2 = 25. None has reached its lifetime of 0.5 s yet.
  EXPECT_EQ(system.Particles().size(), 25U);
  std::vector<Vec2> flights;
  for (auto& one : system.Particles()) {
    flights.push_back(one.velocity);
    EXPECT_GE(one.velocity.Length(), 49.9F);
    EXPECT_LE(one.velocity.Length(), 100.1F);
    EXPECT_NEAR(one.color.r + one.color.b, 1, 0.001);
  }
  // The last particle starts at 0.2 s and is gone at 0.7 s, and by now 0.81 s have passed.
  Pass(0.5);
  EXPECT_FALSE(system.IsAlive());
  // The same seed gives the same particles, whatever the frame rate is.
  effect.SetActive(false);
  system.SetSeed(7);
  effect.SetActive(true);
  // Two frames of 0.15 s also go past the duration, so the same 25 particles must exist.
  clock->SetFrameMicros(150'000);
  Frames(2);
  ASSERT_EQ(system.Particles().size(), flights.size());
  for (size_t i = 0; i < flights.size(); i++) EXPECT_EQ(system.Particles()[i].velocity, flights[i]);
  EXPECT_EQ(log, Words{});
}

TEST_F(ParticlesTest, TrailsStayBehindAndAreDrawn) {
  Write("effects/trail.json",
        R"({"systems": {"dots": {"rate": 100, "loop": true, "staysInWorld": true, "size": 100}, "odd": {"shape": "round"}}})");
  SceneObject& effect = BuildEffect(Scenes::Root(), "trail");
  EXPECT_EQ(log, Words{"The effect trail is broken: systems.odd.shape: a circle, an edge or a box is needed"});
  auto& dots = *effect.Find("dots")->Get<ParticleSystem>();
  for (int i = 0; i < 10; i++) {
    effect.SetLocalPosition({static_cast<float>(i), 0});
    Frames(1);
  }
  ASSERT_GE(dots.Particles().size(), 8U);
  // The effect moved from x = 0 to x = 9. The oldest particle is still near the start and the
  // newest near the end.
  EXPECT_LT(dots.Particles().front().place.x, 2);
  EXPECT_GT(dots.Particles().back().place.x, 7);
  Screen::Set({2000, 1000});
  DrawList list;
  DrawScene(list);
  EXPECT_GE(list.Vertices().size(), 4 * 8U);
}

}  // namespace
}  // namespace ludo
