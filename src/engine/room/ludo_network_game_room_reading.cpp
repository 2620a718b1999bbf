/*
 * Turns room properties, which come from other devices or a stored match, into the room's state
 * and tells the listeners. InternalCacheProperties stores what it can read in a fixed order, then
 * reconciles the seats with this device's own unconfirmed changes, and only then lets TellOf raise
 * events, so that those listeners see the whole update. Offline, InternalCachePropertiesOffline
 * handles one written property at a time and mostly just raises its event. RestoreOfflineRoom
 * sends a stored match through the same path as an update from the network, and falls back to a
 * fresh state if that fails.
 */
#include <algorithm>
#include <array>
#include <cfloat>
#include <cmath>

#include "core/util/string_extension.h"
#include "engine/room/ludo_network_game_room.h"
#include "platform/base/log.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// All values that are read here may come from another device or an old file. So a value that doesn't fit its property throws a DataError.

constexpr float longestCountdown = 3600;  // seconds
// A property of a real match has a few thousand bytes, and its lists a few dozen records. Without these limits, a small compressed text
// from another device could fill the memory.
constexpr size_t longestPropertyText = 64 << 10, mostRecords = 1000;

// Listeners rely on this order when several properties come at once.
constexpr auto readingOrder = [] {
  using enum ECustomRoomProperties;
  // Storing relies on this order too. Tokens are filtered by gameStarted and the players' static
  // records, so both must be read before them. TurnHolder raises its event while it is being
  // stored, so seats and tokens have to be in place by then.
  return std::array{Initialized,           BoardInitialized,     SeatsVersion,  PlayersDynamics,  PlayersStatics,
                    TutorialMatch,         FirstPlayerSlot,      GameStarted,   GameFinished,     GameRound,
                    PlayerModeId,          GameTypeId,           GameRuleId,    GameModeId,       GameRoomId,
                    TimersUpdateFrequency, GameStartTimer,       AddBotTimer,   PrizedPlaceCount, BoardPartsCount,
                    IsRandomRoom,          HasPreDeployedTokens, Tokens,        DynamicTiles,     PlayerClaimes,
                    RemainingDynamicTiles, TurnHolder,           UnplayedSteps, NextStepId,       Receipt};
}();

// Refuses a number outside the range of the field instead of cutting it: 300 for an 8-bit field
// throws, where a plain cast would give 44. Flags, fractions and texts have their own overloads
// below.
template <class T>
void Read(const Scalar& value, T& field) {
  if (!value.IsInteger() || !std::in_range<T>(value.AsInteger())) throw DataError("A room property is no such number");
  field = static_cast<T>(value.AsInteger());
}

void Read(const Scalar& value, bool& field) {
  if (!value.IsFlag()) throw DataError("A room property is no flag");
  field = value.AsFlag();
}

void Read(const Scalar& value, float& field) {
  // Stored tables write 3.0 as the whole number 3.
  const bool isNumber = value.IsInteger() || value.IsFraction();
  // The comparison is negated because NaN fails every comparison: this form refuses it, while a
  // test for "greater than FLT_MAX" would let it through.
  if (!isNumber || !(std::abs(value.AsNumber()) <= FLT_MAX)) throw DataError("A room property is no number");
  field = static_cast<float>(value.AsNumber());
}

// A property without a value counts as an empty text, not as an error.
void Read(const Scalar& value, std::string& field) {
  if (!value.IsText() && !value.IsNone()) throw DataError("A room property is no text");
  field = value.AsText().value_or("");
}

// Unpacks the text and parses it in one go. Nothing is written to the state here, so a failure
// leaves the old list in place.
template <class T>
T ReadPacked(const Scalar& value, JsonForm form) {
  std::string envelope;
  Read(value, envelope);
  return ReadJson<T>(std::string_view(StringExtension::DecompressGZip(envelope, longestPropertyText)), form);
}

template <class T>
void DropNone(std::vector<std::shared_ptr<T>>& records) {
  std::erase(records, nullptr);
}

// Reads a list of records, and leaves out the empty ones.
template <class T>
void ReadRecords(const Scalar& value, JsonForm form, RecordArray<T>& field) {
  // The limit counts empty records too, since it is checked before they are dropped.
  auto records = ReadPacked<std::vector<std::shared_ptr<T>>>(value, form);
  if (records.size() > mostRecords) throw DataError("No match has so many records");
  DropNone(records);
  // Puts a new list in place of the old one instead of refilling it, so code that still holds the
  // old list keeps it unchanged.
  field = std::make_shared<std::vector<std::shared_ptr<T>>>(std::move(records));
}

// Each seat lies at the index of its slot; an empty seat is null.
template <class T>
void ReadSeats(const Scalar& value, RecordArray<T>& field) {
  auto seats = ReadPacked<std::vector<std::shared_ptr<T>>>(value, JsonForm::Keyed);
  if (seats.size() > UINT8_MAX) throw DataError("No board has so many seats");
  // The position in the list decides the slot, whatever the record itself says. Empty seats must
  // stay in the list for this reason: dropping one would move all later players to a wrong slot.
  for (size_t slot = 0; slot < seats.size(); slot++)
    if (seats[slot]) seats[slot]->SlotIndex = static_cast<int>(slot);
  field = std::make_shared<std::vector<std::shared_ptr<T>>>(std::move(seats));
}

}  // namespace

// Throws only at the end, after all readable properties are stored and told.
void LudoNetworkGameRoom::InternalCacheProperties(const PropertyTable& changes) {
  if (changes.empty()) return;
  // If this device made the seats change, its seats are skipped below, because newer changes may
  // already lie on top. Example: player 3 sends version 1048579 and then 2097155. Reading the
  // seats when the first is confirmed would undo the second and set the version back.
  const std::optional<SeatsChange> confirmed = TakeConfirmedSeatsChange(changes);
  const bool hasOwnSeats = confirmed.has_value(), wasStarted = state.gameStarted;
  // Copied before the loop, because storing PlayersDynamics overwrites agreedPlaces.
  const std::vector<int> placesBefore = agreedPlaces;
  const int writer = Writer();
  std::exception_ptr firstError;
  bool hasSeatsAndTokens = true;
  std::vector<Property> read;
  for (const Property property : readingOrder) {
    const bool isSeats =
        property == Property::SeatsVersion || property == Property::PlayersDynamics || property == Property::PlayersStatics;
    const Scalar* value = hasOwnSeats && isSeats ? nullptr : changes.Find(PropertyName(property));
    if (!value) continue;
    try {
      Store(property, *value);
    } catch (const std::runtime_error&) {
      // A device that enters the room gets all properties at once. If one property can't be read, the device still needs all others.
      if (!firstError) firstError = std::current_exception();
      if (property == Property::PlayersStatics || property == Property::PlayersDynamics || property == Property::Tokens)
        hasSeatsAndTokens = false;
      continue;
    }
    // A property that failed never gets here, so TellOf isn't called for a value that wasn't
    // stored.
    read.push_back(property);
  }
  const bool hasOthersSeats = !hasOwnSeats && changes.Contains(PropertyName(Property::PlayersDynamics));
  if (hasOthersSeats) RefuseUnearnedPlaces(placesBefore, writer);
  // The match isn't over while a seat still plays, whatever another device says.
  if (!GetActivePlayers().empty()) state.gameFinished = false;
  if (state.gameStarted && !wasStarted && !changes.Contains(RoomProperty::Players)) NamePlayers();
  // Own seats weren't read above, so their places become the agreed ones here, once the change is
  // confirmed. The exchange gives back the old places to show whether anything is new.
  const bool hasNewPlaces = confirmed && std::exchange(agreedPlaces, confirmed->places) != confirmed->places;
  // Changes made while the match was starting have waited in the queue, so an own confirmed change
  // remakes them only if it started the match. Seats from another device have replaced the ones
  // shown here, so all unconfirmed changes must be made again on top of them.
  if (hasOwnSeats ? state.gameStarted && !wasStarted : changes.Contains(PropertyName(Property::PlayersDynamics))) RemakeSeatsChanges();
  if (confirmed && confirmed->onConfirmed) confirmed->onConfirmed();
  if (hasNewPlaces) TellOf(Property::PlayersDynamics);
  for (const Property property : read) {
    TellOf(property);
    // TellOf has no case for this property, so the event is raised only here and not for offline
    // writes.
    if (property == Property::HasPreDeployedTokens && state.hasPreDeployedTokens)
      Raise(&IRoomEventListener::BoardInitializedWithPredeployedTokens, true);
  }
  // Before the start, a player who has left gives up the seat. This comes before CheckGameStarted,
  // so that the check sees the seats without them.
  if (state.initialized && !state.gameStarted) {
    RemoveLeftPlayers();
    if (!IsOffline()) CheckGameStarted();  // the master that filled the last seat may be gone before it could start the match
  }
  // Comes before the other error, so unreadable seats or tokens are reported as such even if
  // another property failed first.
  if (!hasSeatsAndTokens) throw UnreadableRoomError("The room's seats or tokens can't be read");
  if (firstError) std::rethrow_exception(firstError);
}

// Those two properties raise their events inside Store, as they need the old value for comparison;
// TellOf does nothing for them.
void LudoNetworkGameRoom::InternalCachePropertiesOffline(Property property, const Scalar& value) {
  // Only these two are set here. This device has set all others before it wrote them.
  if (property == Property::GameStartTimer || property == Property::TurnHolder) Store(property, value);
  TellOf(property);
}

void LudoNetworkGameRoom::Store(Property property, const Scalar& value) {
  switch (property) {
    case Property::Initialized:
      return Read(value, state.initialized);
    case Property::BoardInitialized:
      return Read(value, state.boardInitialized);
    case Property::GameStarted:
      return Read(value, state.gameStarted);
    case Property::GameFinished:
      return Read(value, state.gameFinished);
    case Property::TutorialMatch:
      return Read(value, state.tutorialMatch);
    case Property::FirstPlayerSlot:
      return Read(value, state.firstPlayerSlot);
    case Property::GameRound:
      return Read(value, state.gameRound);
    case Property::PlayerModeId:
      return Read(value, state.playerModeId);
    case Property::GameTypeId:
      return Read(value, state.gameTypeId);
    case Property::GameRuleId:
      return Read(value, state.gameRuleId);
    case Property::GameModeId:
      return Read(value, state.gameModeId);
    case Property::GameRoomId:
      return Read(value, state.gameRoomId);
    case Property::TimersUpdateFrequency:
      return Read(value, state.timersUpdateFrequency);
    case Property::GameStartTimer: {
      float seconds = 0;
      Read(value, seconds);
      return ReadGameStartTimer(seconds);
    }
    case Property::AddBotTimer:
      return Read(value, state.addBotTimer);
    case Property::PrizedPlaceCount:
      return Read(value, state.prizedPlaceCount);
    case Property::BoardPartsCount:
      return Read(value, state.boardPartsCount);
    case Property::IsRandomRoom:
      return Read(value, state.isRandomRoom);
    case Property::HasPreDeployedTokens:
      return Read(value, state.hasPreDeployedTokens);
    case Property::PlayersStatics:
      return ReadSeats(value, state.playersStatics);
    case Property::PlayersDynamics:
      ReadSeats(value, state.playersDynamics);
      // Seats from another device count as agreed at once. Own changes must first be confirmed.
      agreedPlaces = GetPlaces();
      return;
    case Property::SeatsVersion:
      Read(value, seatsVersion);
      // The limit is far below the largest number, so that later versions can't overflow.
      if (seatsVersion < 0 || seatsVersion > INT64_MAX / 2) throw DataError("The seats can't have such a version");
      return;
    case Property::Tokens:
      ReadRecords(value, JsonForm::Keyed, state.tokens);
      // The device that wrote the tokens may not have heard yet that a player has left.
      if (state.gameStarted)
        std::erase_if(*state.tokens, [&](auto& token) {
          // A token whose slot has no player stays, since nobody can be found who might have left.
          const auto player = GetPlayerStatic(token->PlayerSlotIndex);
          return player && PlayerLeftTheGame(player->ActorNumber);
        });
      return;
    case Property::DynamicTiles:
      return ReadRecords(value, JsonForm::Typed, state.dynamicTiles);
    case Property::PlayerClaimes:
      return ReadRecords(value, JsonForm::Typed, state.playerClaimes);
    case Property::RemainingDynamicTiles: {
      // Taken before the list is replaced, so its length never changes: with 5 kinds, a list of 3
      // gets two entries of -1, and a list of 7 loses its last two.
      const size_t kinds = state.remainingDynamicTiles.size();
      state.remainingDynamicTiles = ReadPacked<std::vector<int>>(value, JsonForm::Typed);
      return state.remainingDynamicTiles.resize(kinds, -1);
    }
    case Property::TurnHolder:
      return ReadTurnHolder(value);
    case Property::UnplayedSteps:
      return ReadRecords(value, JsonForm::Typed, state.unplayedSteps);
    case Property::NextStepId:
      return Read(value, state.nextStepId);
    case Property::Receipt:
      return Read(value, lastReceipt);
    case Property::BoardRewards:
      return;
  }
}

// Looks at the state and not at the received value, so the state must be set before the call.
// ChangeSeats also calls it directly, to show own changes before they are confirmed.
void LudoNetworkGameRoom::TellOf(Property property) {
  switch (property) {
    case Property::Initialized:
      if (state.initialized) Raise(&IRoomEventListener::RoomInitialized);
      return;
    case Property::BoardInitialized:
      if (state.boardInitialized) Raise(&IRoomEventListener::BoardInitialized);
      return;
    case Property::GameStarted:
      if (!state.gameStarted) return;
      SettleLeftPlayers();
      Raise(&IRoomEventListener::GameStarted, false);
      return CheckGameFinished(false);
    case Property::GameFinished:
      if (state.gameFinished) Raise(&IRoomEventListener::GameFinished, false);
      return;
    case Property::AddBotTimer:
      // The room is hidden some time before the bots come. At 0 both steps run, the hiding first.
      if (state.addBotTimer <= botInitializationBuffer) HideRoom();
      if (state.addBotTimer == 0) Raise(&IRoomEventListener::StartAddingBots, false);
      return;
    case Property::PlayersStatics: {
      Raise(&IRoomEventListener::PlayersStaticsUpdated);
      if (!localState) return;
      const std::string userId = localState->GetLocalPlayerUserId();
      // Later seat updates raise this again until the local slot is set, and no longer after that.
      if (!userId.empty() && IsLocalPlayerReady(userId) && !localState->IsLocalPlayerSlotIndexSet())
        Raise(&IRoomEventListener::LocalPlayerInitialized);
      return;
    }
    case Property::PlayersDynamics:
      return Raise(&IRoomEventListener::PlayersDynamicsUpdated);
    case Property::UnplayedSteps:
      return Raise(&IRoomEventListener::NewStepsReceived, Steps(*state.unplayedSteps));
    case Property::Receipt: {
      if (awaitedReceipts.empty() || awaitedReceipts.front().first != lastReceipt) return;
      // The entry leaves the queue before its callback runs, so the callback may safely wait for a
      // new receipt or cause another update.
      const Callback<void()> then = std::move(awaitedReceipts.front().second);
      awaitedReceipts.pop_front();
      return then();
    }
    default:
      return;
  }
}

void LudoNetworkGameRoom::ReadGameStartTimer(float seconds) {
  const float before = state.gameStartTimer;
  state.gameStartTimer = std::clamp(seconds, 0.F, longestCountdown);
  // Online, only a falling timer counts: going from 1 to 0 raises the event, a repeated 0 doesn't.
  // Offline, each 0 raises it, even if the timer stood at 0 before.
  if (state.gameStartTimer == 0 && (seconds < before || IsOffline())) Raise(&IRoomEventListener::StartAddingBots, true);
}

void LudoNetworkGameRoom::ReadTurnHolder(const Scalar& value) {
  std::string text;
  Read(value, text);
  auto record = ReadRecord<TurnHolderPlayerData>(std::string_view(text));
  if (!record) throw DataError("There is no turn holder in the room property");
  DropNone(record->DiceRolls);
  DropNone(record->UnusedDices);
  DropNone(record->LastRolledDice);
  // Compared before the old record is replaced, and by slot only: new dice for the same player
  // raise no event. The event follows the replacement, so listeners find the new holder.
  const bool hasChanged = !state.turnHolder || state.turnHolder->PlayerSlotIndex != record->PlayerSlotIndex;
  state.turnHolder = std::move(record);
  if (hasChanged) Raise(&IRoomEventListener::TurnHolderChanged);
}

void LudoNetworkGameRoom::RestoreOfflineRoom(const std::optional<RoomProperties>& table) {
  if (!table) return;
  PropertyTable properties;
  for (auto& [name, value] : *table) properties[name] = value;
  try {
    offlineCustomProperties = OfflineProperties(*table);
    InternalCacheProperties(properties);
  } catch (const std::exception& error) {
    // Otherwise the player could neither continue this match nor ever end it.
    Log::Error(std::string("The stored match can't be read, a new one starts: ") + error.what());
    // Reading may have failed halfway, with some old values already stored, so both the table and
    // the whole state are replaced.
    offlineCustomProperties = {};
    state = State(MaxPlayers());
  }
}

}  // namespace ludo
