#include "engine/rule.h"

#include "match/controller/game_controller.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(Rule, Data) { return {}; }

GameLogic* Rule::GameLogic() {
  GameController* controller = GameController::InstanceIfAny();
  return controller ? controller->GameLogic.get() : nullptr;
}

}  // namespace ludo
