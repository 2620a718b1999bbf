/*
 * Decides which author ids a player's device may put on chat messages, and supplies the chat
 * service with the game's manager and settings. `Load` reads the packaged settings, these hand out
 * the builder, and the builder makes a manager for a given runner.
 */
#include "match/chat/ludo_network_chat.h"

#include "match_ui/chat/ready_made_messages.h"
#include "net/chat/network_chat_service.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"

namespace ludo {

void LudoNetworkChatManager::OnDebugError(const std::string& message) { Log::Error("Chat Debug Error : [" + message + "]"); }

bool LudoNetworkChatManager::MaySend(const std::string& sender, const NetworkChatMessage& message) const {
  const std::string& author = message.AuthorId;
  // A bot's id is a minus sign followed by digits alone: "-12" is one, "-1a" and "12" are not. The
  // size test keeps out a lone "-", in which the search would find nothing wrong.
  const bool isBot = author.size() > 1 && author[0] == '-' && author.find_first_not_of("0123456789", 1) == std::string::npos;
  // Bots never type, so no player can let a bot say words of their own.
  return author == sender || (isBot && IsReadyMade(message));
}

std::shared_ptr<ANetworkChatManager> LudoNetworkChatBuilder::CreateNetworkChatManager(NetworkChatRunner& runner) {
  return std::make_shared<LudoNetworkChatManager>(runner);
}

LUDO_FIELDS(LudoNetworkChatSettings, ANetworkChatSettingsAsset) { return {}; }

std::shared_ptr<LudoNetworkChatSettings> LudoNetworkChatSettings::Load() {
  const std::optional<std::string> text = Resources::Packaged().ReadText(NetworkChatService::NetworkChatSettingsName);
  if (!text) throw DataError("The settings of the chat service are missing");
  return ReadRecord<LudoNetworkChatSettings>(std::string_view(*text));
}

}  // namespace ludo
