#pragma once

#include "data/records/bots.h"
#include "data/records/collection_items.h"
#include "net/chat/network_chat_message.h"

namespace ludo {

// Quick texts and emojis travel as their ids. Both give none for an id that the configuration lacks, which any peer can send.
std::shared_ptr<ChatQuickTextData> FindQuickText(std::string_view key);
std::shared_ptr<CollectionItemData> FindEmoji(std::string_view id);

// Whether the message is one of them. All others are their sender's own words, whatever type they claim.
bool IsReadyMade(const NetworkChatMessage& message);

}  // namespace ludo
