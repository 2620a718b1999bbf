/*
 * Turns the JSON text of arriving chat messages into records, drops those that fail the checks in
 * Decode, and passes the rest to one listener. Outgoing messages go straight to the runner.
 */
#include "net/chat/network_chat_manager.h"

#include "net/chat/network_chat_runner.h"
#include "platform/base/errors.h"
#include "platform/record/record_json.h"

namespace ludo {

bool ANetworkChatManager::SendPublicMessage(const std::string& channel, const NetworkChatMessage& message) {
  return networkChatRunner.SendPublicMessage(channel, message);
}

void ANetworkChatManager::NewMessagesReceived(const std::string& channelName, const std::vector<std::string>& senders,
                                              const std::vector<std::string>& messages) {
  if (!messageListener) return;
  std::vector<NetworkChatMessage> decoded;
  // Sender i belongs to message i, so at() throws if there are fewer senders than messages. Of
  // three messages with one unreadable, the listener gets the other two in order.
  for (size_t i = 0; i < messages.size(); i++)
    if (auto message = Decode(senders.at(i), messages[i])) decoded.push_back(std::move(*message));
  if (!decoded.empty()) messageListener->OnMessagesReceived(channelName, decoded);
}

void ANetworkChatManager::NewIndividualMessageReceived(const std::string& sender, const std::string& message,
                                                       const std::string& channelName) {
  if (!messageListener) return;
  if (auto decoded = Decode(sender, message)) messageListener->OnIndividualMessageReceived(sender, channelName, *decoded);
}

std::optional<NetworkChatMessage> ANetworkChatManager::Decode(const std::string& sender, const std::string& text) const {
  // A DataError costs just this one message, so the rest of a batch still arrives; other
  // exceptions pass on to the caller.
  try {
    const auto message = ReadRecord<NetworkChatMessage>(std::string_view(text), JsonForm::FieldNames);
    if (message && MaySend(sender, *message)) return *message;
    Log::Warning("A chat message in another's name was left out");
  } catch (const DataError&) {
    Log::Warning("A chat message that can't be read was left out");
  }
  return std::nullopt;
}

}  // namespace ludo
