#include "engine/room/ludo_network_game_room.h"

#include <algorithm>

#include "core/util/string_extension.h"
#include "data/enums/game_types.h"
#include "data/enums/tiles.h"
#include "platform/base/random.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

template <class T>
RecordArray<T> NewArray(std::vector<std::shared_ptr<T>> records = {}) {
  return std::make_shared<std::vector<std::shared_ptr<T>>>(std::move(records));
}

// How an array is written as JSON. `Typed` names the class of each element. That is needed where elements can have derived classes, or
// where other readers expect it.
template <class T>
constexpr JsonForm ArrayForm =
    std::is_same_v<T, PlayerStaticData> || std::is_same_v<T, PlayerDynamicData> || std::is_same_v<T, TokenData> ? JsonForm::Keyed
                                                                                                                : JsonForm::Typed;

// The next number. Other devices can send any number, so after the largest one it goes on at the smallest instead of overflowing.
template <class T>
T Next(T number) {
  return static_cast<T>(static_cast<std::make_unsigned_t<T>>(number) + 1);
}

}  // namespace

LudoNetworkGameRoom::State::State(int maxPlayers)
    : remainingDynamicTiles(EnumMembers<BoardTileActionType>().size()),
      playersStatics(NewArray(std::vector<std::shared_ptr<PlayerStaticData>>(static_cast<size_t>(maxPlayers)))),
      playersDynamics(NewArray(std::vector<std::shared_ptr<PlayerDynamicData>>(static_cast<size_t>(maxPlayers)))),
      tokens(NewArray<TokenData>()),
      dynamicTiles(NewArray<DynamicTileData>()),
      playerClaimes(NewArray<PlayerClaimedData>()),
      unplayedSteps(NewArray<AStep>()) {}

LudoNetworkGameRoom::LudoNetworkGameRoom(std::string roomName, const NetworkRoomOptions& options,
                                         NetworkGameEventHandler networkGameEventHandler, bool isOffline, int emptyRoomLiveTime,
                                         float botInitializationBuffer)
    : ANetworkGameRoom(std::move(roomName), options, std::move(networkGameEventHandler), isOffline),
      state(options.MaxPlayers),
      emptyRoomLiveTime(emptyRoomLiveTime),
      botInitializationBuffer(botInitializationBuffer) {}

// --- writing ---

template <class T>
void LudoNetworkGameRoom::SetArray(RecordArray<T> State::*field, Property property, std::type_identity_t<RecordArray<T>> array) {
  if (state.*field == array) return;
  state.*field = array;
  PublishLongText(property, WriteJson(*array, ArrayForm<T>));
}

void LudoNetworkGameRoom::SetGameStartTimer(float seconds) {
  // The field changes only when the published value is read back, because ReadGameStartTimer compares the new value with the old one.
  if (seconds != state.gameStartTimer) Publish(Property::GameStartTimer, seconds);
}

// Ignores whether the write succeeds. It fails on a device outside the room, and that device reads the room's state when it returns.
void LudoNetworkGameRoom::Publish(Property property, const Scalar& value) {
  if (!IsOffline()) {
    SetCustomProperties({{PropertyName(property), value}});
    return;
  }
  offlineCustomProperties.Set(property, value);
  SetCustomPropertiesOffline(property, value);
}

bool LudoNetworkGameRoom::SetCustomProperties(const PropertyTable& changes) {
  if (!collected) return ANetworkGameRoom::SetCustomProperties(changes);
  MergeInto(*collected, changes);
  return true;
}

void LudoNetworkGameRoom::PublishLongText(Property property, std::string text) {
  if (!IsOffline()) {
    SetCustomProperties({{PropertyName(property), StringExtension::CompressGZip(text)}});
    return;
  }
  offlineCustomProperties.SetLongText(property, std::move(text));
  SetCustomPropertiesOffline(property, nullptr);
}

void LudoNetworkGameRoom::PublishTurnHolder(const TurnHolderPlayerData& record) { Publish(Property::TurnHolder, WriteJson(record)); }

void LudoNetworkGameRoom::SetCustomPropertiesOffline(Property property, const Scalar& value) {
  Raise(&IRoomEventListener::RoomPropertyUpdated);
  InternalCachePropertiesOffline(property, value);
}

int64_t LudoNetworkGameRoom::GenerateNextStepId() {
  const int64_t id = state.nextStepId;
  Set(&State::nextStepId, Property::NextStepId, Next(id));
  return id;
}

void LudoNetworkGameRoom::UpdateTurnHolder() {
  if (state.turnHolder) PublishTurnHolder(*state.turnHolder);
}

void LudoNetworkGameRoom::UpdateTokens() { SetArray(&State::tokens, Property::Tokens, NewArray(*state.tokens)); }

void LudoNetworkGameRoom::UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles) {
  SetArray(&State::dynamicTiles, Property::DynamicTiles, NewArray(std::move(dynamicTiles)));
}

void LudoNetworkGameRoom::UpdateRemainingDynamicTiles(std::vector<int> remainingDynamicTiles) {
  remainingDynamicTiles.resize(state.remainingDynamicTiles.size(), -1);
  state.remainingDynamicTiles = std::move(remainingDynamicTiles);
  PublishLongText(Property::RemainingDynamicTiles, WriteJson(state.remainingDynamicTiles, JsonForm::Typed));
}

void LudoNetworkGameRoom::AddPlayerReward(int playerSlotIndex, RewardType type, int value, std::optional<RewardType> bagType) {
  auto claims = NewArray(*state.playerClaimes);
  if (bagType)
    claims->push_back(std::make_shared<PlayerClaimedBagData>(playerSlotIndex, type, value, *bagType));
  else
    claims->push_back(std::make_shared<PlayerClaimedData>(playerSlotIndex, type, value));
  SetArray(&State::playerClaimes, Property::PlayerClaimes, std::move(claims));
}

void LudoNetworkGameRoom::AddTurnHolder(const std::shared_ptr<TurnHolderPlayerData>& turnHolderPlayerData) {
  if (turnHolderPlayerData && turnHolderPlayerData != state.turnHolder) PublishTurnHolder(*turnHolderPlayerData);
}

void LudoNetworkGameRoom::IncreaseGameRound() { Set(&State::gameRound, Property::GameRound, Next(state.gameRound)); }

void LudoNetworkGameRoom::AddSteps(Steps steps) {
  auto array = NewArray(std::move(steps));
  if (!IsOffline()) return SetArray(&State::unplayedSteps, Property::UnplayedSteps, std::move(array));
  // Steps are played at once and never stored, because the stored table already contains what they change.
  state.unplayedSteps = array;
  Raise(&IRoomEventListener::NewStepsReceived, *array);
}

void LudoNetworkGameRoom::WriteTogether(const Callback<void()>& write) {
  if (collected || IsOffline()) return write();
  const PropertyTable written = Collect(write);
  if (!written.empty()) SetCustomProperties(written);
}

// The service answers only changes that name a condition, in the order in which it accepts them. So this sends a change with a condition
// that always holds, and waits for the answer to it.
void LudoNetworkGameRoom::WhenTaken(Callback<void()> then) {
  if (IsOffline()) return then();
  const int64_t receipt = VersionAfter(awaitedReceipts.empty() ? lastReceipt : awaitedReceipts.back().first);
  if (AskForCustomProperties({{PropertyName(Property::Receipt), receipt}}, {{PropertyName(Property::Initialized), true}}))
    awaitedReceipts.emplace_back(receipt, std::move(then));
}

// --- set-up of settings and board ---

void LudoNetworkGameRoom::InitializeEventListener(IOwnerProvider& owner, IRoomLocalState& networkGameRoomLocalState,
                                                  IRoomEventListener& networkGameRoomEventListener) {
  ownerProvider = owner;
  localState = networkGameRoomLocalState;
  eventListener = networkGameRoomEventListener;
}

void LudoNetworkGameRoom::InitializeGame(const MatchRoomSettings& settings) {
  Set(&State::isRandomRoom, Property::IsRandomRoom, settings.gameType != EGameType::MultiplayerWithFriends);
  Set(&State::hasPreDeployedTokens, Property::HasPreDeployedTokens, settings.hasPreDeployedTokens);
  Set(&State::playerModeId, Property::PlayerModeId, static_cast<uint8_t>(settings.playerMode));
  Set(&State::gameTypeId, Property::GameTypeId, static_cast<int>(settings.gameType));
  Set(&State::gameRuleId, Property::GameRuleId, settings.gameRuleId);
  Set(&State::gameModeId, Property::GameModeId, settings.gameModeId);
  Set(&State::gameRoomId, Property::GameRoomId, settings.gameRoomId);
  Set(&State::prizedPlaceCount, Property::PrizedPlaceCount, static_cast<uint8_t>(settings.prizedPlaceCount));
  Set(&State::timersUpdateFrequency, Property::TimersUpdateFrequency, settings.timersUpdateFrequency);
  SetGameStartTimer(settings.gameStartTimer);
  Set(&State::addBotTimer, Property::AddBotTimer, settings.addBotTimer);
  Set(&State::boardPartsCount, Property::BoardPartsCount, static_cast<uint8_t>(settings.boardPartsCount));

  const State empty(settings.boardPartsCount);
  SetArray(&State::playersStatics, Property::PlayersStatics, empty.playersStatics);
  SetArray(&State::playersDynamics, Property::PlayersDynamics, empty.playersDynamics);
  SetArray(&State::playerClaimes, Property::PlayerClaimes, empty.playerClaimes);
  UpdateRemainingDynamicTiles(settings.remainingDynamicTiles);

  Set(&State::tutorialMatch, Property::TutorialMatch, settings.tutorialMatch);
  Set(&State::gameRound, Property::GameRound, 0);
  Set(&State::firstPlayerSlot, Property::FirstPlayerSlot, uint8_t(0));
  // The controller sets up player, board and countdown inside this write. So the start timer, which can bring the bots at once, must come
  // after it.
  Set(&State::initialized, Property::Initialized, true);
  if (settings.hideGameStartTimer) SetGameStartTimer(0);
}

void LudoNetworkGameRoom::InitializeBoard(std::vector<std::shared_ptr<TokenData>> tokensData,
                                          std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData) {
  SetArray(&State::tokens, Property::Tokens, NewArray(std::move(tokensData)));
  UpdateDynamicTiles(std::move(dynamicTilesData));
  Set(&State::boardInitialized, Property::BoardInitialized, true);
}

void LudoNetworkGameRoom::InitializeBoardWithPredeployedTokens(bool hasPredeployedTokens,
                                                               std::vector<std::shared_ptr<TokenData>> tokensData,
                                                               std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData) {
  if (!hasPredeployedTokens) return Raise(&IRoomEventListener::BoardInitializedWithPredeployedTokens, false);
  SetArray(&State::tokens, Property::Tokens, NewArray(std::move(tokensData)));
  UpdateDynamicTiles(std::move(dynamicTilesData));
  state.hasPreDeployedTokens = true;
  Publish(Property::HasPreDeployedTokens, true);  // even if it was true: the other devices lay the board when they read it
}

// Online every device takes the tokens off its own list when it hears that the player has left. A list published here could undo a move
// that another device is just making.
void LudoNetworkGameRoom::RemovePlayerTokens(int playerSlotIndex) {
  auto left = NewArray(*state.tokens);
  std::erase_if(*left, [&](auto& token) { return token->PlayerSlotIndex == playerSlotIndex; });
  if (IsOffline())
    SetArray(&State::tokens, Property::Tokens, std::move(left));
  else
    state.tokens = std::move(left);
}

// --- countdown and start ---

void LudoNetworkGameRoom::SyncGameStartCountdownTimer(float gameStartTimerValue, float addBotTimerValue) {
  const float gameStart = std::min(gameStartTimerValue, state.gameStartTimer), addBots = std::min(addBotTimerValue, state.addBotTimer);
  SetGameStartTimer(gameStart);
  Set(&State::addBotTimer, Property::AddBotTimer, addBots);
}

bool LudoNetworkGameRoom::CanStart() const {
  return !state.gameStarted && (IsPlayWithFriends() ? GetAllPlayersCount() > 1 : SlotsAreFull());
}

void LudoNetworkGameRoom::Start(Callback<void()> layBoard) {
  const auto prepare = [this, layBoard = std::move(layBoard)] {
    if (!CanStart()) return false;
    layBoard();
    return true;
  };
  if (IsStarting() || !prepare()) return;
  if (IsOffline()) {
    Set(&State::firstPlayerSlot, Property::FirstPlayerSlot, DrawFirstPlayerSlot());
    return Set(&State::gameStarted, Property::GameStarted, true);
  }
  // Nothing can take back what the start of a match sets off. So no device starts, this one included, before the service has agreed.
  SendSeats({.make = prepare, .startsGame = true});
}

bool LudoNetworkGameRoom::IsStarting() const { return std::ranges::any_of(unconfirmedSeatsChanges, &SeatsChange::startsGame); }

uint8_t LudoNetworkGameRoom::DrawFirstPlayerSlot() const {
  std::vector<int> slots;
  for (auto& player : *state.playersStatics)
    if (player) slots.push_back(player->SlotIndex);
  return state.tutorialMatch || slots.empty() ? state.firstPlayerSlot : static_cast<uint8_t>(Random::Pick(slots));
}

void LudoNetworkGameRoom::CheckGameStarted() {
  if (!IsPlayWithFriends() && (IsOffline() || IsLocalPlayerMaster())) Start();
}

void LudoNetworkGameRoom::StartGame(Callback<void()> layBoard) {
  if (IsPlayWithFriends()) Start(std::move(layBoard));
}

void LudoNetworkGameRoom::HideRoom() {
  if (!IsVisible() || (!IsOffline() && !IsJoined())) return;  // a device that is still entering can't change the room
  SetEmptyRoomTtl(emptyRoomLiveTime);
  SetVisible(false);
  SetOpen(false);
}

}  // namespace ludo
