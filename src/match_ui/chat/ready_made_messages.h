#pragma once

#include "data/records/bots.h"
#include "data/records/collection_items.h"
#include "net/chat/network_chat_message.h"

namespace ludo {

// Quick texts and emojis are sent as ids. Both functions return null for an id that the configuration lacks; any device can send one.
std::shared_ptr<ChatQuickTextData> FindQuickText(std::string_view key);
std::shared_ptr<CollectionItemData> FindEmoji(const std::string& id);

// Whether the message is a quick text or an emoji of the configuration. Any other message is text that its sender wrote, whatever type it
// claims to have.
bool IsReadyMade(const NetworkChatMessage& message);

}  // namespace ludo
