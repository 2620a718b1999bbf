#pragma once

#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One line of the game mode's explanation: a picture and a text.
class GoalItem : public Component {
 public:
  static GoalItem& Build(SceneObject& parent);

  Ref<Image> icon;
  Ref<Label> text;
  Ref<SceneObject> divider;

  void Init(const std::string& iconUrl, const std::string& hint, bool isEmbedded, bool hasDivider);
};

}  // namespace ludo
