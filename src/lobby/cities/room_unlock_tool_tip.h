#pragma once

#include <memory>
#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/object/scene_object.h"

namespace ludo {

class Animator;
class Label;
class LobbyMainView;
class RoomSelection;
class RoomSelectionItem;
class Slider;
struct RoomData;

// Turns the full key bar into a new city: a token with the city pops out of the bar, the panels make way, the carousel travels on, the
// token bursts the lock, the city comes to life and gives its chest. It only shows this; the lobby screen, which switches it on and off,
// unlocks the city when it is told to. Steps follow each other through waits and the events of clips.
class RoomUnlockToolTip : public Component {
 public:
  // Parts of the lobby screen.
  Ref<LobbyMainView> lobbyMainView;
  Ref<RoomSelection> roomSelection;
  Ref<SceneObject> topPanel, navigationBar, playButton, playToUnlockButton, findButton;
  Ref<SceneObject> progressBar, progressBarText, progressBarIcon;
  Ref<Slider> progressBarSlider;
  Ref<Animator> progressBarBounce;

  // Fills its parent, and begins switched off.
  static RoomUnlockToolTip& Build(SceneObject& parent);

  // Begins. `onRoomSelectionOpen` is the moment to unlock the city, `onUnlockAnimationComplete` comes before the chest asks for taps.
  void Init(std::shared_ptr<RoomData> room, std::shared_ptr<RoomData> nextRoom, Callback<void()> onRoomSelectionOpen,
            Callback<void()> onUnlockAnimationComplete, Callback<void()> onFinish);
};

}  // namespace ludo
