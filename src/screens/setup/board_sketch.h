#pragma once

#include <vector>

#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

struct LudoGameLogicSetup;

// Shows the rules that the player has chosen so far on the page of the rules sandbox: a small board with its special tiles, and beside it
// the pictures of all other rules that are on.
class BoardSketch : public Component {
 public:
  static constexpr float Height = 448;
  static BoardSketch& Build(SceneObject& parent);

  Ref<Image> panel, light;  // take the city's colours

  // `chosen` holds the chosen value of each of `CustomRules()`, and 0 for a rule that doesn't apply.
  void Show(const LudoGameLogicSetup& rules, const std::vector<int>& chosen, int playersCount);

 private:
  void BuildBoard(SceneObject& parent);
  void BuildSigns(SceneObject& parent);

  Ref<SceneObject> longBoard, shortBoard, invitation;
  std::vector<Ref<SceneObject>> seats, stars;  // one for each arm of the board
  struct Sign {
    std::vector<Ref<SceneObject>> tiles;  // for a rule about special tiles
    Ref<Image> picture;                   // for every other rule
    Ref<Label> number;
  };
  std::vector<Sign> signs;  // one for each rule
};

}  // namespace ludo
