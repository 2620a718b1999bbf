/*
 * Answers push requests on the next frame, with success or an exception as `works` says.
 */
#include "platform/outside/push.h"

#include <stdexcept>

namespace ludo {

std::shared_ptr<Push> Push::StandIn() { return std::make_shared<LocalPush>(); }

Task<> LocalPush::Subscribe(std::string topic) {
  // The topic is remembered at once, before the task ends.
  if (works) topics.push_back(std::move(topic));
  return Answer(works);
}

Task<> LocalPush::RequestPermission() { return Answer(works); }

Task<> LocalPush::Answer(bool succeeds) {
  Task<> nextFrame = Yield();
  co_await nextFrame;
  if (!succeeds) throw std::runtime_error("The push service can't be reached");
}

}  // namespace ludo
