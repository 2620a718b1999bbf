/*
 * Turns a rolled value into the matching picture of dots, and gives the die a key of its own while
 * the tutorial is active.
 */
#include "match_ui/dice/dice_result_item.h"

#include "data/enums/match.h"
#include "platform/object/scene_object.h"
#include "tutorial/actionable_object.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void DiceResultItem::Init(const ludo::DiceResult& result) {
  diceResult = result;
  // Index 0 stands for the value 1, so a 4 switches on index 3 and switches off the rest.
  for (size_t i = 0; i < diceSides.size(); i++) diceSides[i]->SetActive(static_cast<int>(i) + 1 == result.Value);
  if (result.Type == DiceType::Golden) diceImage->color = Color::Hex(0xFFEB04);
  if (!TutorialManager::Instance()->IsTutorialActive()) return;
  auto& target = Object().GetOrAdd<UIHighlightActionableObject>();
  target.SetImages({Object()});
  target.SetKey("DiceResult_" + std::to_string(result.Value));
}

}  // namespace ludo
