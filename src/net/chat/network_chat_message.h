#pragma once

#include <string>

#include "platform/record/record.h"

namespace ludo {

enum class ChatMessageType;

// A message of a player or a bot. It travels as a JSON object with the names of these fields.
struct NetworkChatMessage : Record {
  LUDO_RECORD(NetworkChatMessage)
  NetworkChatMessage() = default;
  NetworkChatMessage(std::string authorId, std::string authorNickname, ChatMessageType type, std::string text, std::string time)
      : AuthorId(std::move(authorId)),
        AuthorNickname(std::move(authorNickname)),
        Type(type),
        Text(std::move(text)),
        Time(std::move(time)) {}

  std::string AuthorId;        // a person's public id, or a bot's actor number
  std::string AuthorNickname;  // as the sender claims it; never shown
  ChatMessageType Type{};
  std::string Text;  // what was typed, an emoji's id or a quick text's key
  std::string Time;  // by this a sender recognises their own messages when they come back
};

}  // namespace ludo
