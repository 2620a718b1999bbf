#include "match_ui/chat/ready_made_messages.h"

#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"

namespace ludo {

std::shared_ptr<ChatQuickTextData> FindQuickText(std::string_view key) {
  for (const auto& text : DataManager::Instance()->configData->chatQuickTexts)
    if (text->textKey == key) return text;
  return nullptr;
}

std::shared_ptr<CollectionItemData> FindEmoji(std::string_view id) {
  for (const auto& emoji : DataManager::Instance()->configData->collectionItemsData.Get(CollectionItemType::Emoji))
    if (emoji->id == id) return emoji;
  return nullptr;
}

bool IsReadyMade(const NetworkChatMessage& message) {
  if (message.Type == ChatMessageType::QuickText) return FindQuickText(message.Text) != nullptr;
  return message.Type == ChatMessageType::Emoji && FindEmoji(message.Text);
}

}  // namespace ludo
