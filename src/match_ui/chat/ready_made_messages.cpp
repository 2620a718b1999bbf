/*
 * Looks up quick texts and emojis in the configuration by the id that a message carries, and tells
 * them from text that a sender wrote.
 */
#include "match_ui/chat/ready_made_messages.h"

#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "data/records/building.h"
#include "data/records/config_data.h"

namespace ludo {

std::shared_ptr<ChatQuickTextData> FindQuickText(std::string_view key) {
  return FindFirst(DataManager::Instance()->configData->chatQuickTexts, [&](const auto& text) { return text.textKey == key; });
}

std::shared_ptr<CollectionItemData> FindEmoji(const std::string& id) {
  return FindById(DataManager::Instance()->configData->collectionItemsData.Get(CollectionItemType::Emoji), id);
}

bool IsReadyMade(const NetworkChatMessage& message) {
  if (message.Type == ChatMessageType::QuickText) return FindQuickText(message.Text) != nullptr;
  // The type is tested first, so plain text that happens to equal an emoji's id doesn't count as
  // ready-made.
  return message.Type == ChatMessageType::Emoji && FindEmoji(message.Text);
}

}  // namespace ludo
