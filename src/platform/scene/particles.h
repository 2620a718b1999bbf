#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/animation/animation_loop.h"
#include "platform/scene/visual.h"

namespace ludo {

// What a particle system throws out. Lengths are picture units, as for sprites; pairs are ranges from which each particle draws its own.
struct ParticleSettings {
  struct Range {
    float min = 0, max = 0;
  };
  enum class Shape : uint8_t { Point, Circle, Edge, Box };

  std::vector<std::string> pictures;  // each particle takes one; none: a soft dot
  std::array<Color, 2> color;         // each particle lies between the two
  Range size{20, 20};                 // the picture's larger side
  Range lifetime{1, 1};               // seconds
  Range speed;                        // per second
  Range angle{0, 360};                // direction of flight, degrees counterclockwise from the right; a circle counts it from its middle
  Range turn;                         // degrees at the start
  Range spin;                         // degrees per second
  Vec2 gravity;                       // per second and second
  float drag = 0;                     // share of the speed lost per second
  float stretch = 0;                  // turns a particle into its direction of flight, and lengthens it by the way of this many seconds
  AnimationCurve sizeOverLife = AnimationCurve::Linear(1, 1), alphaOverLife = AnimationCurve::Linear(1, 1);

  int burst = 0;       // at the start of each round
  float rate = 0;      // per second
  float delay = 0;     // seconds before the first round
  float duration = 1;  // seconds of a round
  bool loop = false;   // round after round
  bool playsOnShow = true;

  Shape shape = Shape::Point;
  Vec2 shapeSize;  // radius in x; length in x; width and height
  Blend blend = Blend::Normal;
  bool staysInWorld = false;  // thrown out particles stay behind when the object moves
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
};

// Throws out many small pictures. It starts each time its object is shown and stops by itself unless it loops. On an interface object it is
// drawn in the order of the tree, in the world by its layer and order. It has random numbers of its own, so that drawing never changes
// those of the game. The same seed gives the same picture.
class ParticleSystem : public Visual, public Animated {
 public:
  ParticleSettings settings;

  // Starts from the beginning; particles in flight stay.
  void Play();
  // Throws out no more; what flies ends its life.
  void Stop();
  // Removes all particles.
  void Clear();
  // Whether it still throws out particles, or some still fly.
  bool IsAlive() const;

  void SetStartColor(Color color) { settings.color = {color, color}; }
  // Each particle draws a colour between the two.
  void SetStartColor(Color one, Color other) { settings.color = {one, other}; }
  void SetSeed(uint32_t seed) { chance = seed | 1; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void AdvanceAnimation() override;
  void Draw(DrawContext& context) override;

  struct Particle {
    int64_t born = 0, dies = 0;
    Vec2 place, velocity;
    float turn = 0, spin = 0, size = 0;
    float unit = 1;  // the scale of its lengths in the space in which it flies
    Color color;
    uint32_t picture = 0;
  };
  const std::vector<Particle>& Particles() const { return particles; }

 private:
  float Chance();
  float Pick(ParticleSettings::Range range) { return range.min + (range.max - range.min) * Chance(); }
  void EmitUntil(int64_t now);
  void Emit(int64_t at);
  void DrawOne(DrawContext& context, const Affine& toScreen, const Particle& one, int64_t now);

  std::vector<Particle> particles;
  std::vector<SpritePtr> sprites;  // looked up when first drawn
  uint32_t chance = 0;
  int64_t roundStart = 0, emittedUntil = 0;
  double owed = 0;  // the part of the next particle that is already due
  bool isEmitting = false, hasBurst = false;
};

// Builds an effect below `parent`: an object named like the effect that carries its particle system, or, when the file has several
// (`"systems"`), one child for each by its name.
SceneObject& BuildEffect(SceneObject& parent, std::string_view effect);

}  // namespace ludo
