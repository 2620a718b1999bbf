#pragma once

#include <vector>

#include "core/ui/popup.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "screens/setup/mode_items.h"

namespace ludo {

// One game mode in the tooltip: its name and what it is about.
class GameModeInfoItem : public Component {
 public:
  static GameModeInfoItem& Build(SceneObject& parent);
  void Init(const GameModeData& gameModeData);

 private:
  Ref<Image> picture;
  Ref<Label> title, description;
};

// Explains the game modes that a set-up screen offers. It always stands in the middle of the screen.
class TooltipPopup : public APopup {
 public:
  struct TooltipPopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    std::vector<Ref<GameModeItem>> gameModeItems;
  };
  static TooltipPopupParameters ConstructParameters(Vec2 position, bool isWorldPosition, std::vector<Ref<GameModeItem>> gameModeItems);
  static TooltipPopup& Build(SceneObject& parent);

  void OnCreate() override;
  void SetPosition(Vec2 /*position*/, bool /*isWorldPosition*/) override {}
  void SetParameters(const APopupParameters& parameters) override;

 private:
  Ref<Button> closeButton;
  Ref<SceneObject> infoParent;
  Template<GameModeInfoItem> infoTemplate{&GameModeInfoItem::Build};
  std::vector<Ref<GameModeInfoItem>> infoItems;
};

}  // namespace ludo
