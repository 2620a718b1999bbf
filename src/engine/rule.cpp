/*
 * Lets rules reach the running match's logic without keeping a pointer themselves.
 */
#include "engine/rule.h"

#include "engine/game_logic.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(Rule, Data) { return {}; }

GameLogic* Rule::GameLogic() { return GameLogic::Running(); }

}  // namespace ludo
