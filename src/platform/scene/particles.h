#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/animation/animation_loop.h"
#include "platform/scene/visual.h"

namespace ludo {

// How a particle system throws out its particles. Lengths are in picture units, as for sprites. For a `Range`, each particle gets a random
// value between `min` and `max`.
struct ParticleSettings {
  struct Range {
    float min = 0, max = 0;
  };
  enum class Shape : uint8_t { Point, Circle, Edge, Box };

  std::vector<std::string> pictures;  // each particle shows one of them; if empty, a soft dot
  std::array<Color, 2> color;         // each particle gets a colour between these two
  Range size{20, 20};                 // length of the picture's larger side
  Range lifetime{1, 1};               // seconds
  Range speed;                        // units per second
  Range angle{0, 360};                // direction of flight in degrees, counterclockwise from the right; from a circle, always outwards
  Range turn;                         // rotation at the start, in degrees
  Range spin;                         // degrees per second
  Vec2 gravity;                       // added to the speed every second
  float drag = 0;                     // air resistance: after a second, exp(-drag) of the speed is left
  // If not 0, a particle points in its direction of flight, and is longer by the distance that it flies in this many seconds.
  float stretch = 0;
  AnimationCurve sizeOverLife = AnimationCurve::Linear(1, 1), alphaOverLife = AnimationCurve::Linear(1, 1);

  int burst = 0;       // particles thrown out at once when a round starts
  float rate = 0;      // particles per second
  float delay = 0;     // seconds before the first round
  float duration = 1;  // seconds of a round
  bool loop = false;   // starts another round after each one
  bool playsOnShow = true;

  Shape shape = Shape::Point;
  Vec2 shapeSize;  // circle: x is the radius; edge: x is the length; box: width and height
  Blend blend = Blend::Normal;
  bool staysInWorld = false;  // particles in flight don't follow when the object moves
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
};

// Throws out many small pictures. It starts each time its object is shown, and stops by itself unless it loops. On an interface object it
// is drawn in the order of the tree, in the world by its layer and order. It has its own random numbers, so that drawing never changes
// those of the game. The same seed gives the same picture.
class ParticleSystem : public Visual, public Animated {
 public:
  ParticleSettings settings;

  // Starts from the beginning. Particles in flight stay.
  void Play();
  // Stops throwing out particles. Those in flight live on to their end.
  void Stop();
  // Removes all particles.
  void Clear();
  // Whether the system still throws out particles, or some are still in flight.
  bool IsAlive() const;

  void SetStartColor(Color color) { settings.color = {color, color}; }
  // Each particle gets a random colour between the two.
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
    float unit = 1;  // converts picture units to world units for a particle that stays in the world, otherwise 1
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
  double owed = 0;  // how many particles are due; less than 1 between frames
  bool isEmitting = false, hasBurst = false;
};

// Builds an effect below `parent`: an object that is named like the effect and carries its particle system. If the file has several systems
// (`"systems"`), the object has a child for each of them.
SceneObject& BuildEffect(SceneObject& parent, std::string_view effect);

}  // namespace ludo
