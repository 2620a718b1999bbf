#pragma once

#include "platform/record/record.h"

namespace ludo {

// A chat reaction that a bot has sent, so that no bot repeats it too soon.
struct UsedBotReactionData : Record {
  LUDO_RECORD(UsedBotReactionData)
  UsedBotReactionData() = default;
  UsedBotReactionData(std::string reactionId, std::string groupId, std::string categoryId)
      : ReactionId(std::move(reactionId)), GroupId(std::move(groupId)), CategoryId(std::move(categoryId)) {}

  std::string ReactionId, GroupId, CategoryId;
};

using UsedBotReactions = std::vector<std::shared_ptr<UsedBotReactionData>>;

}  // namespace ludo
