#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// What people and bots say in a match. The numbers are stored and sent: never change them.

enum class ChatMessageType { Custom, Emoji, QuickText };
LUDO_ENUM_NAMES(ChatMessageType, Custom, Emoji, QuickText)

enum class EBotPersonalityType { Silent, Passive, Normal, Responsive, Spammy };
LUDO_ENUM_NAMES(EBotPersonalityType, Silent, Passive, Normal, Responsive, Spammy)

enum class EBotReactionCategoryType {
  Greeting,
  PlayFast,
  CapturesByEnemy,
  CapturesByBot,
  LuckyEnemy,
  LuckyBot,
  ResponseToPlayer,
  OpportunityForEnemy,
  OpportunityForBot
};
LUDO_ENUM_NAMES(EBotReactionCategoryType, Greeting, PlayFast, CapturesByEnemy, CapturesByBot, LuckyEnemy, LuckyBot, ResponseToPlayer,
                OpportunityForEnemy, OpportunityForBot)

enum class EBotReactionContentType { Emoji, CustomText };
LUDO_ENUM_NAMES(EBotReactionContentType, Emoji, CustomText)

}  // namespace ludo
