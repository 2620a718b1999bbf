#pragma once

#include <vector>

#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

struct LudoGameLogicSetup;

// What the player has invented so far, on the page of the rules sandbox: the board in small, with its special tiles, and beside it the
// pictures of all other rules that are on.
class BoardSketch : public Component {
 public:
  static constexpr float Height = 448;
  static BoardSketch& Build(SceneObject& parent);

  Ref<Image> panel, light;  // take the city's colours

  // `chosen` is what was chosen of each of `CustomRules()`, 0 where a rule doesn't apply.
  void Show(const LudoGameLogicSetup& rules, const std::vector<int>& chosen, int playersCount);

 private:
  void BuildBoard(SceneObject& parent);
  void BuildSigns(SceneObject& parent);

  Ref<SceneObject> longBoard, shortBoard, invitation;
  std::vector<Ref<SceneObject>> seats, stars;  // one for each arm of the board
  struct Sign {
    std::vector<Ref<SceneObject>> tiles;  // of a special tile
    Ref<Image> picture;                   // of every other rule
    Ref<Label> number;
  };
  std::vector<Sign> signs;  // of each rule
};

}  // namespace ludo
