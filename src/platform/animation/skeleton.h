#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animation_loop.h"
#include "platform/animation/skeleton_data.h"
#include "platform/scene/visual.h"

namespace ludo {

// Shows a figure made of parts and plays its animations. On an interface object it stands at the rectangle's pivot in canvas units and is
// drawn in the order of the tree. In the world, 100 of its units are one world unit, and it is sorted by layer and order. Its animation
// pauses while it is hidden.
class Skeleton : public Visual, public Animated {
 public:
  // --- authored fields; changes of the first three take effect with `Initialize` ---
  std::string initialSkin;  // empty: the first one
  std::string startingAnimation;
  bool startingLoop = true;
  float timeScale = 1;  // 0 freezes it
  Color color;
  bool flipX = false;
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  // Raised for each event of the running animation, with the object that `Data().FindEvent` returns for it.
  Event<const SkeletonEvent*> onEvent;
  // Raised with the name of an animation that has ended, and after each pass of a looped one. Listeners may set the next animation.
  Event<std::string> onComplete;

  // Changes to another figure, from `assets/skeletons/<name>.json`, and initialises it.
  void SetData(std::string_view name);
  const SkeletonData& Data() const { return *data; }

  // Starts over: initial skin, starting animation from its first moment.
  void Initialize();
  // Plays an animation from the start in place of the current one. Returns false and changes nothing if there is none of that name.
  bool SetAnimation(std::string_view name, bool loop, float animationTimeScale = 1);
  // The animation set last; empty when there was none.
  const std::string& CurrentAnimation() const;

  // Changes the skin. An unknown name is logged and changes nothing.
  void SetSkin(std::string_view name);
  // Replaces the picture that the figure uses under this name, in every skin. None brings the skin's own picture back.
  void SetPicture(std::string_view name, SpritePtr picture);
  // Gives one part another colour than it was built with.
  void SetPartColor(std::string_view part, Color partColor);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void AdvanceAnimation() override;
  void Draw(DrawContext& context) override;

 private:
  void Begin(const SkeletonData::Animation* newAnimation, bool loop, float newTimeScale);
  // Returns false when a listener has set another animation meanwhile.
  bool RaiseUntil(int64_t end);
  const SpritePtr& FindPicture(const std::string& name);

  std::shared_ptr<const SkeletonData> data = SkeletonData::Get("");
  const SkeletonData::Skin* skin = nullptr;
  std::map<std::string, SpritePtr, std::less<>> skinPictures, ownPictures;  // those found for this skin, and those from `SetPicture`
  std::map<std::string, Color, std::less<>> partColors;

  const SkeletonData::Animation* animation = nullptr;
  bool isLooped = false;
  float trackTimeScale = 1;
  int64_t time = 0, updatedAt = 0;
  size_t nextEvent = 0;
  uint32_t begun = 0;  // grows with each animation that begins

  // Used while drawing.
  std::vector<PartPose> poses;
  struct Placed {
    Affine place;
    bool isShown = true;
  };
  std::vector<Placed> placed;
};

}  // namespace ludo
