#pragma once

#include <cstdint>

#include "platform/base/enum_names.h"

namespace ludo {

// The states of a rooms client, from its creation to its stay in a room.
enum class ENetworkClientState : int32_t {
  PeerCreated,
  Authenticating,
  Authenticated,
  JoiningLobby,
  JoinedLobby,
  DisconnectingFromMasterServer,
  ConnectingToGameServer,
  ConnectedToGameServer,
  Joining,
  Joined,
  Leaving,
  DisconnectingFromGameServer,
  ConnectingToMasterServer,
  Disconnecting,
  Disconnected,
  ConnectedToMasterServer,
  ConnectingToNameServer,
  ConnectedToNameServer,
  DisconnectingFromNameServer,
  ConnectWithFallbackProtocol
};

// Why a connection ended. A connection that could not be opened is an `ExceptionOnConnect`, one that broke an `Exception` or a time-out.
enum class EDisconnectionReason : int32_t {
  None,
  ExceptionOnConnect,
  DnsExceptionOnConnect,
  ServerAddressInvalid,
  Exception,
  ServerTimeout,
  ClientTimeout,
  DisconnectByServerLogic,
  DisconnectByServerReasonUnknown,
  InvalidAuthentication,
  CustomAuthenticationFailed,
  AuthenticationTicketExpired,
  MaxCcuReached,
  InvalidRegion,
  OperationNotAllowedInCurrentState,
  DisconnectByClientLogic,
  DisconnectByOperationLimit,
  DisconnectByDisconnectMessage,
  ApplicationQuit,
  GameTooOld,  // the service and this version of the game no longer speak the same language
  ServiceTooOld
};
LUDO_ENUM_NAMES(EDisconnectionReason, None, ExceptionOnConnect, DnsExceptionOnConnect, ServerAddressInvalid, Exception, ServerTimeout,
                ClientTimeout, DisconnectByServerLogic, DisconnectByServerReasonUnknown, InvalidAuthentication, CustomAuthenticationFailed,
                AuthenticationTicketExpired, MaxCcuReached, InvalidRegion, OperationNotAllowedInCurrentState, DisconnectByClientLogic,
                DisconnectByOperationLimit, DisconnectByDisconnectMessage, ApplicationQuit, GameTooOld, ServiceTooOld)

// Why a room could not be entered; the numbers are the service's codes.
enum class EFailToJoinReason : int16_t {
  Unknown = 1,
  RoomOfNewerVersion = 32740,
  RoomOfOlderVersion = 32741,   // this version of the game can no longer play it
  GameUndecided = 32742,        // the service has removed the room before the match in it had ended
  FoundActiveJoiner = 32746,    // the same user is still in the room
  FoundExcludedUserId = 32747,  // the user may not enter this room
  RejoinerNotFound = 32748,     // the room has no seat of this user
  FoundInactiveJoiner = 32749,  // the user has a seat there and must return to it instead
  PeerAlreadyJoined = 32750,    // this connection is in a room already
  PluginReportedError = 32752,
  GameDoesNotExist = 32758,
  GameWasRemoved = 32759,  // the room ended while the user was entering
  GameClosed = 32764,
  GameFull = 32765,
  GameIdAlreadyExists = 32766
};
LUDO_ENUM_NAMES(EFailToJoinReason, Unknown, RoomOfNewerVersion, RoomOfOlderVersion, GameUndecided, FoundActiveJoiner, FoundExcludedUserId,
                RejoinerNotFound, FoundInactiveJoiner, PeerAlreadyJoined, PluginReportedError, GameDoesNotExist, GameWasRemoved, GameClosed,
                GameFull, GameIdAlreadyExists)

}  // namespace ludo
