/*
 * Keeps what has been said in a match and two lists of used reactions, one in memory and one that
 * goes to the preferences. `useStorage` selects the list, so a caller must pass the same value
 * when it stores, reads and clears. `Initialize` loads the stored list, and each later change
 * hands that list as a whole to the preferences.
 */
#include "match/chat/bot_reaction_controller.h"

#include <algorithm>

#include "persistence/prefs/preference_manager.h"

namespace ludo {

void BotReactionController::Initialize() {
  try {
    usedBotReactionsFromStorage = PreferenceManager::GetUsedBotReactions();
    // The filters below read each entry without a check, so none may be null.
    std::erase(usedBotReactionsFromStorage, nullptr);
  } catch (const std::exception& error) {
    // Start with an empty list. The only consequence is that a bot may repeat itself.
    Log::Warning(std::string("The bots' used reactions can't be read: ") + error.what());
    PreferenceManager::ClearUsedBotReactions();
  }
}

bool BotReactionController::CheckBotReactionCategoryPreviouslyUsed(int authorActorNumber, EBotReactionCategoryType category) const {
  return std::ranges::any_of(conversationContext, [&](const auto& said) {
    // The cast gives null for a player's message, which is thereby passed over.
    const auto* reaction = dynamic_cast<const BotChatMessageMetadata*>(said.get());
    return reaction && reaction->AuthorActorNumber == authorActorNumber && reaction->CategoryType == category;
  });
}

void BotReactionController::StoreUsedBotReactions(bool useStorage, const std::string& reactionId, const std::string& groupId,
                                                  const std::string& categoryId) {
  Used(useStorage).push_back(std::make_shared<UsedBotReactionData>(reactionId, groupId, categoryId));
  if (useStorage) PreferenceManager::SetUsedBotReactions(usedBotReactionsFromStorage);
}

void BotReactionController::ClearUsedBotReactions(bool useStorage, const std::string& groupId, const std::string& categoryId) {
  // Both ids must match, so used reactions of other groups in the category stay remembered.
  std::erase_if(Used(useStorage), [&](const auto& used) { return used->GroupId == groupId && used->CategoryId == categoryId; });
  if (useStorage) PreferenceManager::SetUsedBotReactions(usedBotReactionsFromStorage);
}

std::vector<std::string> BotReactionController::GetUsedBotReactionsIds(bool useStorage, const std::string& groupId,
                                                                       const std::string& categoryId) {
  std::vector<std::string> ids;
  for (const auto& used : Used(useStorage))
    if (used->GroupId == groupId && used->CategoryId == categoryId) ids.push_back(used->ReactionId);
  return ids;
}

}  // namespace ludo
