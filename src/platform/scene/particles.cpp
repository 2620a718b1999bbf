#include "platform/scene/particles.h"

#include <algorithm>
#include <cmath>

#include "platform/base/app_static.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"
#include "platform/scene/effect_file.h"

namespace ludo {
namespace {

// How many systems were made in this app life. Each one takes its number as the seed of its random numbers.
AppStatic<uint32_t> made;

const SpritePtr& SoftDot() {
  constexpr int size = 64;
  static const SpritePtr dot =
      Sprite::Whole(std::make_shared<Texture>(
                        size, size,
                        [] {
                          std::vector<uint8_t> pixels;
                          for (int i = 0; i < size * size; i++) {
                            Vec2 from{static_cast<float>(i % size) - size / 2 + 0.5F, static_cast<float>(i / size) - size / 2 + 0.5F};
                            float light = std::max(0.F, 1 - from.Length() / (size / 2));
                            pixels.insert(pixels.end(), 4, static_cast<uint8_t>(255 * light * light * (3 - 2 * light)));
                          }
                          return pixels;
                        }),
                    "soft dot");
  return dot;
}

Vec2 Direction(float degrees) { return Affine::From({}, degrees, {1, 1}).Apply({1, 0}); }

}  // namespace

void ParticleSystem::OnCreate() {
  if (chance == 0) SetSeed(++*made * 0x9E3779B1U);
}

void ParticleSystem::OnEnable() {
  AnimationLoop::Add(*this);
  if (settings.playsOnShow) Play();
}

void ParticleSystem::OnDisable() {
  AnimationLoop::Remove(*this);
  Stop();
  Clear();
}

void ParticleSystem::Play() {
  roundStart = emittedUntil = Time::ScaledMicros() + std::llround(static_cast<double>(settings.delay) * 1e6);
  owed = 0;
  isEmitting = true;
  hasBurst = false;
}

void ParticleSystem::Stop() { isEmitting = false; }
void ParticleSystem::Clear() { particles.clear(); }
bool ParticleSystem::IsAlive() const { return isEmitting || !particles.empty(); }

void ParticleSystem::AdvanceAnimation() {
  int64_t now = Time::ScaledMicros();
  std::erase_if(particles, [now](const Particle& one) { return one.dies <= now; });
  EmitUntil(now);
}

void ParticleSystem::EmitUntil(int64_t now) {
  const int64_t duration = std::max<int64_t>(10'000, std::llround(static_cast<double>(settings.duration) * 1e6));
  while (isEmitting && now >= roundStart) {
    if (!std::exchange(hasBurst, true))
      for (int i = 0; i < settings.burst; i++) Emit(roundStart);
    int64_t until = std::min(now, roundStart + duration);
    owed += static_cast<double>(settings.rate) * static_cast<double>(until - emittedUntil) / 1e6;
    for (; owed >= 1; owed--) Emit(until - std::llround((owed - 1) / static_cast<double>(settings.rate) * 1e6));
    emittedUntil = until;
    if (now < roundStart + duration) return;
    isEmitting = settings.loop;
    roundStart += duration;
    hasBurst = false;
  }
}

float ParticleSystem::Chance() {
  chance ^= chance << 13;
  chance ^= chance >> 17;
  chance ^= chance << 5;
  return static_cast<float>(chance >> 8) / static_cast<float>(1 << 24);
}

void ParticleSystem::Emit(int64_t at) {
  Particle one;
  one.born = at;
  one.dies = at + std::llround(static_cast<double>(Pick(settings.lifetime)) * 1e6);
  float angle = Pick(settings.angle), share = Chance(), otherShare = Chance();
  if (settings.shape == ParticleSettings::Shape::Circle)
    one.place = Direction(angle) * settings.shapeSize.x * std::sqrt(share);
  else if (settings.shape != ParticleSettings::Shape::Point)
    one.place = settings.shapeSize * Vec2{share - 0.5F, otherShare - 0.5F};
  one.velocity = Direction(angle) * Pick(settings.speed);
  one.turn = Pick(settings.turn);
  one.spin = Pick(settings.spin);
  one.size = Pick(settings.size);
  one.color = Lerp(settings.color[0], settings.color[1], Chance());
  one.picture = static_cast<uint32_t>(Chance() * static_cast<float>(std::max<size_t>(1, settings.pictures.size())));
  if (settings.staysInWorld) {
    float unit = Object().RectOrNone() ? 1 : 1 / Sprite::UnitsPerWorldUnit;
    Affine toWorld = Object().World() * Affine::From({}, 0, {unit, unit});
    one.place = toWorld.Apply(one.place);
    one.velocity = toWorld.ApplyVector(one.velocity);
    one.unit = toWorld.ApplyVector({1, 0}).Length();
  }
  if (one.dies > Time::ScaledMicros()) particles.push_back(one);
}

void ParticleSystem::Draw(DrawContext& context) {
  if (particles.empty()) return;
  if (sprites.empty()) {
    for (const std::string& picture : settings.pictures) sprites.push_back(SpriteLibrary::Packaged().Get(picture));
    if (sprites.empty()) sprites.push_back(SoftDot());
  }
  bool isInterface = Object().RectOrNone() != nullptr;
  const DrawList::SortingScope sorting(context.list);
  if (!isInterface) context.list.SetSorting(settings.layer, settings.order);
  float unit = isInterface ? 1 : 1 / Sprite::UnitsPerWorldUnit;
  Affine toScreen = settings.staysInWorld ? context.view : context.ToScreen(Object()) * Affine::From({}, 0, {unit, unit});
  int64_t now = Time::ScaledMicros();
  for (const Particle& one : particles) DrawOne(context, toScreen, one, now);
}

void ParticleSystem::DrawOne(DrawContext& context, const Affine& toScreen, const Particle& one, int64_t now) {
  float age = static_cast<float>(now - one.born) / 1e6F, share = age * 1e6F / static_cast<float>(one.dies - one.born);
  Color color = one.color;
  color.a *= Clamp01(settings.alphaOverLife.Evaluate(share)) * context.alpha;
  float size = one.size * one.unit * settings.sizeOverLife.Evaluate(share);
  if (color.a <= 0 || size <= 0) return;

  float slowed = settings.drag > 0 ? std::exp(-settings.drag * age) : 1;
  float flown = settings.drag > 0 ? (1 - slowed) / settings.drag : age;
  Vec2 pull = settings.gravity * one.unit;
  Vec2 place = one.place + one.velocity * flown + pull * (age * age / 2);
  const Sprite& sprite = *sprites[std::min<size_t>(one.picture, sprites.size() - 1)];
  float scale = size / std::max({sprite.size.x, sprite.size.y, 1.F});
  if (settings.stretch > 0) {
    Vec2 velocity = one.velocity * slowed + pull * age;
    float turn = std::atan2(velocity.y, velocity.x) * 180 / 3.14159265F;
    float length = scale + velocity.Length() * settings.stretch / std::max(sprite.size.x, 1.F);
    context.list.Picture(toScreen * Affine::From(place, turn, {length, scale}), sprite, color, settings.blend);
    return;
  }
  context.list.Picture(toScreen * Affine::From(place, one.turn + one.spin * age, {scale, scale}), sprite, color, settings.blend);
}

SceneObject& BuildEffect(SceneObject& parent, std::string_view effect) {
  const EffectFile& file = EffectFile::Get(effect);
  SceneObject& object = parent.AddChild(std::string(effect.substr(effect.rfind('/') + 1)));
  for (const auto& [name, settings] : file.systems) {
    SceneObject& own = name.empty() ? object : object.AddChild(name);
    own.Add<ParticleSystem>([&settings = settings](ParticleSystem& system) { system.settings = settings; });
  }
  return object;
}

}  // namespace ludo
