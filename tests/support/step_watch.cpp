#include "support/step_watch.h"

#include "engine/room/ludo_network_game_room.h"

namespace ludo {

std::string StepWatch::Look(const LudoNetworkGameRoom& room) {
  const std::shared_ptr<const void> current = room.shared_from_this();
  if (stay.lock() != current) byNumber.clear();
  stay = current;
  if (std::exchange(last, room.UnplayedSteps()) == room.UnplayedSteps()) return "";
  std::string doubles;
  for (const auto& step : *room.UnplayedSteps()) {
    const std::string text = step->ToString(), before = std::exchange(byNumber[step->Number], text);
    if (!before.empty() && before != text) doubles += before + " and " + text + "\n";
  }
  return doubles;
}

}  // namespace ludo
