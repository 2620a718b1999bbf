/*
 * Lists the fields of a chat message that its JSON form carries.
 */
#include "net/chat/network_chat_message.h"

#include "data/enums/chat.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(NetworkChatMessage, Record) { return {FIELD(AuthorId), FIELD(AuthorNickname), FIELD(Type), FIELD(Text), FIELD(Time)}; }

}  // namespace ludo
