#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/scene/particles.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

// Maps the layer of an object to the layer to which it is lifted. Objects on other layers are lifted to Highlight_Default.
using HighlightLayersMap = std::map<SortingLayer, SortingLayer>;

// Makes its object known to tutorial scripts under a key:
//   button.Add<UIActionableObject>().SetKey(tutorial_targets::Play);
class AActionableObject : public Component {
 public:
  std::string key;

  // Registers the object under this key. It stays registered under an earlier key, too.
  void SetKey(std::string newKey);
  // Registers the object in the scene's TutorialConfig, unless the key is empty.
  virtual void AddActionableObject() = 0;

  void OnCreate() override { AddActionableObject(); }
};

// An object that tutorial scripts can name, and that a step can lift above the tutorial's overlay.
class AHighlightActionableObject : public AActionableObject {
 public:
  virtual void Highlight(const HighlightLayersMap& highlightLayersMap, bool allowClick) = 0;
  // Undoes `Highlight`.
  virtual void Reset() = 0;
};

// A target in the interface. A tutorial step can point at it, or let taps through to it alone, but can't lift it above the overlay.
class UIActionableObject : public AActionableObject {
 public:
  void AddActionableObject() override;
};

// A target on the board. A tutorial step can point at it, or let taps through to the board, but can't lift it above the overlay.
class WorldActionableObject : public AActionableObject {
 public:
  void AddActionableObject() override;
};

// A target in the interface that can be lifted above the overlay. Only its `images` are lifted, each in front of the one before.
class UIHighlightActionableObject : public AHighlightActionableObject {
 public:
  std::vector<Ref<SceneObject>> images;
  int defaultSortingOrder = 0;

  void SetImages(std::vector<Ref<SceneObject>> parts) { images = std::move(parts); }
  void AddActionableObject() override;
  void Highlight(const HighlightLayersMap& highlightLayersMap, bool allowClick) override;
  void Reset() override;
};

// A target on the board that can be lifted above the overlay. `SetKey` remembers the layers on which its parts are, and `Reset` puts them
// back there. So set the parts before the key.
class WorldHighlightActionableObject : public AHighlightActionableObject {
 public:
  // Makes `object` a target together with everything that is drawn on and below it, unless it already is the target for this key.
  static void AddTo(SceneObject& object, const std::string& key);

  void SetSpriteRenderers(const std::vector<SpriteRenderer*>& parts) { spriteRenderers.assign(parts.begin(), parts.end()); }
  void SetParticleSystemRenderer(const std::vector<ParticleSystem*>& parts) { particleSystems.assign(parts.begin(), parts.end()); }
  void SetSortingGroups(const std::vector<SortingGroup*>& parts) { sortingGroups.assign(parts.begin(), parts.end()); }
  void AddActionableObject() override;
  void Highlight(const HighlightLayersMap& highlightLayersMap, bool allowClick) override;
  void Reset() override;

 private:
  template <class T>
  struct Part {
    Part(T* drawn) : drawn(drawn) {}
    Ref<T> drawn;
    SortingLayer ownLayer = SortingLayer::Default;
  };
  // Calls `visit(layer, ownLayer)` for each part that still exists.
  template <class Visit>
  void ForEachPart(Visit visit);

  std::vector<Part<SpriteRenderer>> spriteRenderers;
  std::vector<Part<ParticleSystem>> particleSystems;
  std::vector<Part<SortingGroup>> sortingGroups;
};

}  // namespace ludo
