#pragma once

#include <cstdint>
#include <string_view>

#include "platform/base/enum_names.h"

namespace ludo {

// The custom properties of a match room. Their names are the keys under which they travel and are stored, so names never change.
enum class ECustomRoomProperties : uint8_t {
  Initialized = 1,
  BoardInitialized,
  FirstPlayerSlot,
  GameRound,
  PlayerModeId,
  GameTypeId,
  GameRuleId,
  GameModeId,
  GameRoomId,
  TimersUpdateFrequency,
  GameStartTimer,
  AddBotTimer,
  RemainingDynamicTiles,
  PrizedPlaceCount,
  BoardPartsCount,
  GameStarted,
  TutorialMatch,
  GameFinished,
  PlayersStatics,
  PlayersDynamics,
  Tokens,
  DynamicTiles,
  PlayerClaimes,
  BoardRewards,  // never written, and ignored when another device sends it
  TurnHolder,
  UnplayedSteps,
  NextStepId,
  HasPreDeployedTokens,
  IsRandomRoom,
  SeatsVersion,  // of PlayersStatics and PlayersDynamics, which change together; online only
  Receipt        // written by a device that wants to know when the service has taken its changes; online only
};
LUDO_ENUM_NAMES(ECustomRoomProperties, Initialized, BoardInitialized, FirstPlayerSlot, GameRound, PlayerModeId, GameTypeId, GameRuleId,
                GameModeId, GameRoomId, TimersUpdateFrequency, GameStartTimer, AddBotTimer, RemainingDynamicTiles, PrizedPlaceCount,
                BoardPartsCount, GameStarted, TutorialMatch, GameFinished, PlayersStatics, PlayersDynamics, Tokens, DynamicTiles,
                PlayerClaimes, BoardRewards, TurnHolder, UnplayedSteps, NextStepId, HasPreDeployedTokens, IsRandomRoom, SeatsVersion,
                Receipt)

// The custom properties of a player in a room.
enum class ECustomActorProperties : uint8_t { JoinedFirstTime = 1 };
LUDO_ENUM_NAMES(ECustomActorProperties, JoinedFirstTime)

// The key of a property. This relies on both enums beginning at 1 and having no gaps.
template <NamedEnum E>
std::string_view PropertyName(E property) {
  return EnumMembers<E>()[static_cast<size_t>(property) - 1].name;
}

}  // namespace ludo
