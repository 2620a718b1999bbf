/*
 * Gives record code the three ids of a sent reaction as fields.
 */
#include "persistence/prefs/used_bot_reaction_data.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(UsedBotReactionData, Record) { return {FIELD(ReactionId), FIELD(GroupId), FIELD(CategoryId)}; }

}  // namespace ludo
