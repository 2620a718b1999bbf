#pragma once

#include <string>
#include <vector>

#include "platform/ui/canvas_group.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"

namespace ludo {

// One choice of how many bots play. It shows the number of all players, the user among them.
class BotCountItem : public Component {
 public:
  static BotCountItem& Build(SceneObject& parent);

  void OnCreate() override;
  void Init(int botsCount, ToggleGroup& group, bool selected, Callback<void(BotCountItem&)> onSelect);
  int Count() const { return count; }

 private:
  void ShowState(bool isOn);
  void ToggleChanged(bool isOn);

  Ref<Toggle> toggle;
  Ref<Label> number;
  Vec2 selectedNumberPosition;
  Ref<SceneObject> activeBackground, passiveBackground, playersLabel;

  int count = 0;
  Callback<void(BotCountItem&)> onSelected;
};

// One seat of a match against bots: the player's, or that of a bot, whose name can be changed.
class StaticBotItem : public Component {
 public:
  static StaticBotItem& Build(SceneObject& parent);

  void OnCreate() override;
  // Seat number 1 is the player's.
  void Init(int seatNumber, std::string id, std::string name, const std::string& avatarUrl, bool isAvatarEmbedded);
  // Shows whether the seat takes part in the match.
  void Activate();
  void Deactivate();

  int Number() const { return number; }
  const std::string& PlayerId() const { return playerId; }
  // The whole name, even if only a part of it is shown.
  const std::string& PlayerName() const { return playerName; }

 private:
  bool IsBot() const { return number != 1; }
  void NameEdited(const std::string& text);

  size_t playerNameCharactersLimit = 10;
  float activeAlpha = 1, passiveAlpha = 0.3F;
  Ref<CanvasGroup> graphics;
  Ref<Image> avatar, avatarFrame;
  std::vector<SpritePtr> avatarFrames;  // by seat
  Ref<SceneObject> pencilIcon;
  Ref<InputField> nameInput;
  Ref<EventTrigger> nameInputTrigger;

  int number = 0;
  std::string playerId, playerName;
};

}  // namespace ludo
