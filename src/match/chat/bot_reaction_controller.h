#pragma once

#include "core/singletons/mono_singleton.h"
#include "persistence/prefs/used_bot_reaction_data.h"

namespace ludo {

enum class ChatMessageType;
enum class EBotReactionCategoryType;
enum class EBotReactionContentType;

// A chat message that was sent in this match.
struct AChatMessageMetadata {
  virtual ~AChatMessageMetadata() = default;

  const int AuthorActorNumber;
  const std::string ReactionId;  // the message's text

 protected:
  AChatMessageMetadata(int authorActorNumber, std::string reactionId)
      : AuthorActorNumber(authorActorNumber), ReactionId(std::move(reactionId)) {}
};

struct PlayerChatMessageMetadata final : AChatMessageMetadata {
  PlayerChatMessageMetadata(int authorActorNumber, std::string reactionId, ludo::ChatMessageType type)
      : AChatMessageMetadata(authorActorNumber, std::move(reactionId)), ChatMessageType(type) {}

  const ludo::ChatMessageType ChatMessageType;
};

struct BotChatMessageMetadata final : AChatMessageMetadata {
  BotChatMessageMetadata(int authorActorNumber, std::string reactionId, EBotReactionContentType content, EBotReactionCategoryType category)
      : AChatMessageMetadata(authorActorNumber, std::move(reactionId)), ContentType(content), CategoryType(category) {}

  const EBotReactionContentType ContentType;
  const EBotReactionCategoryType CategoryType;
};

// What the bots of a match remember together: who said what, and which reactions have been used. With `useStorage`, the used reactions are
// stored on the device and count for later matches too.
class BotReactionController : public AController<BotReactionController> {
 public:
  using Conversation = std::vector<std::shared_ptr<const AChatMessageMetadata>>;

  void Initialize() override;

  // The messages of this match, in the order of their arrival.
  const Conversation& ConversationContext() const { return conversationContext; }
  void AddMessage(std::shared_ptr<const AChatMessageMetadata> metadata) { conversationContext.push_back(std::move(metadata)); }
  // Whether this bot has said something of that kind.
  bool CheckBotReactionCategoryPreviouslyUsed(int authorActorNumber, EBotReactionCategoryType category) const;

  void StoreUsedBotReactions(bool useStorage, const std::string& reactionId, const std::string& groupId, const std::string& categoryId);
  void ClearUsedBotReactions(bool useStorage, const std::string& groupId, const std::string& categoryId);
  std::vector<std::string> GetUsedBotReactionsIds(bool useStorage, const std::string& groupId, const std::string& categoryId);

 private:
  UsedBotReactions& Used(bool useStorage) { return useStorage ? usedBotReactionsFromStorage : usedBotReactions; }

  Conversation conversationContext;
  UsedBotReactions usedBotReactions, usedBotReactionsFromStorage;
};

}  // namespace ludo
