#pragma once

#include <memory>
#include <vector>

#include "data/records/features.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/toggle.h"

namespace ludo {

enum class GameModeType : uint8_t;

// The card of one player mode on a set-up screen. The screen builds the cards anew each time it is shown. `onSelect` isn't called for the
// card that is selected from the start.
class PlayerModeItem : public Component {
 public:
  static constexpr Vec2 Size{400, 250};
  static PlayerModeItem& Build(SceneObject& parent);

  void OnCreate() override;
  void Init(std::shared_ptr<PlayerModeData> modeData, ToggleGroup& group, bool selected, Callback<void(PlayerModeItem&)> onSelect,
            bool unlocked);
  // Selects the card as a tap would.
  void Select() { toggle->SetOn(true); }
  const std::shared_ptr<PlayerModeData>& Data() const { return data; }

 private:
  size_t TypeIndex() const { return static_cast<size_t>(data->playerModeType); }
  void ShowState(bool isOn);
  void ToggleChanged(bool isOn);

  Ref<Toggle> toggle;
  Ref<Label> nameText, unlockLevel;
  Ref<SceneObject> lockMark, activeBackground, passiveBackground, pointingEffect;
  // One entry for each player mode type. The last types may have no activation effect.
  std::vector<Ref<Animator>> imageHolders;
  std::vector<Ref<SceneObject>> activationEffects;

  std::shared_ptr<PlayerModeData> data;
  Callback<void(PlayerModeItem&)> onSelected;
};

// The look of one kind of game mode inside a GameModeItem, and its toggle.
class GameModeItemEffects : public Component {
 public:
  static GameModeItemEffects& Build(SceneObject& parent, GameModeType type);

  GameModeType ModeType{};
  Ref<Image> ModeImage, LockedShape;  // show a packaged picture until the mode's own has been loaded
  Ref<SceneObject> ActiveFrame, PassiveFrame, LockContainer;
  Ref<Animator> ModeImageAnimator;
  Ref<Label> PassiveName, UnlockLevel;  // written on the passive frame, and on the lock

  void OnCreate() override;
  void Init(ToggleGroup& group, bool selected, Callback<void(bool)> onToggleValueChangedHandler);
  void SetPicture(const std::string& url, bool isEmbedded);
  void SetLockedState(bool locked);
  Event<>& OnRefused() const { return toggle->onRefused; }
  void PlayBounceAnimation() { ModeImageAnimator->Replay(); }

 private:
  Ref<Toggle> toggle;
  Callback<void(bool)> onToggleValueChanged;
};

// The card of one game mode on a set-up screen; only the selected one shows its name.
class GameModeItem : public Component {
 public:
  static constexpr Vec2 Size{230, 240};
  static GameModeItem& Build(SceneObject& parent);

  void Init(std::shared_ptr<GameModeData> modeData, ToggleGroup& group, bool selected, Callback<void(GameModeItem&)> onSelect,
            bool unlocked);
  const std::shared_ptr<GameModeData>& Data() const { return data; }

 private:
  GameModeItemEffects& Effects() const { return *modeEffects.at(static_cast<size_t>(data->GameModeType)); }
  void ShowState(bool isOn, bool firstShow);
  void ToggleChanged(bool isOn);

  Ref<Label> nameText;
  Ref<SceneObject> activationEffect;
  std::vector<Ref<GameModeItemEffects>> modeEffects;  // by game mode type

  std::shared_ptr<GameModeData> data;
  Callback<void(GameModeItem&)> onSelected;
};

// The arrow of the game modes' panel. It points at the selected player mode, and swings over when another one is selected.
class PlayerModeSwitchArrow : public Component {
 public:
  float moveDuration = 0.28F;  // seconds
  float flexOffset = 1.7F;     // above 1 it overshoots

  // Moves the arrow, but only sideways.
  void MoveToPosition(Vec2 position, bool immediately);

 private:
  Routine Move(Vec2 target, bool immediately);

  RoutineHandle moving;
};

}  // namespace ludo
