#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace ludo {

class LudoNetworkGameRoom;

// Notices on one device when two play for the same seat. Both number their steps from the state that they know, so a number stands for two
// steps.
class StepWatch {
 public:
  // To be called after every frame of a match. Says which steps share a number; empty: none.
  std::string Look(const LudoNetworkGameRoom& room);

 private:
  std::weak_ptr<const void> stay;    // in the room
  std::shared_ptr<const void> last;  // list of steps that was seen there
  std::map<int64_t, std::string> byNumber;
};

}  // namespace ludo
