#include <cmath>

#include "data/records/player_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// The event code of the one event that the game sends.
constexpr uint8_t playerIsReady = 0;

}  // namespace

// --- players announce themselves ---

void LudoNetworkGameRoom::InitializeLocalPlayer(int actorNumber, const MaybeText& userId, const MaybeText& playerName,
                                                const MaybeText& playerAvatarUrl, bool isAvatarEmbedded, int goldenDiceCount,
                                                int rerollPrice, const MaybeText& equippedDiceId, const MaybeText& equippedTokenId,
                                                const MaybeText& multiplierId, float botDiceWeightModifier, int botPersonality) {
  const PlayerIsReadyEventData player(actorNumber, userId, playerName, playerAvatarUrl, isAvatarEmbedded, goldenDiceCount, rerollPrice,
                                      equippedDiceId, equippedTokenId, multiplierId, botDiceWeightModifier, botPersonality);
  if (IsOffline()) return HandlePlayerJoined(player);
  RaiseEvent({playerIsReady, WriteJson(player, JsonForm::FieldNames)});
}

void LudoNetworkGameRoom::HandleEventRecived(int actorNumber, const NetworkEventData& eventData) {
  if (eventData.CustomCode != playerIsReady || !eventData.JsonData) return;
  const auto player = ReadRecord<PlayerIsReadyEventData>(std::string_view(*eventData.JsonData), JsonForm::FieldNames);
  if (!player) return;
  // Nobody announces anybody else: the first announcement decides whose seat it is.
  if (player->ActorNumber != actorNumber)
    return Log::Warning("Player " + std::to_string(actorNumber) + " announced player " + std::to_string(player->ActorNumber));
  HandlePlayerJoined(*player);
}

void LudoNetworkGameRoom::HandlePlayerJoined(const PlayerIsReadyEventData& player) {
  Raise(&IRoomEventListener::PlayerIsReadyInRoom, player.ActorNumber, player.UserId, player.PlayerName, player.PlayerAvatarUrl,
        player.IsAvatarEmbedded, player.GoldenDiceCount, player.RerollPrice, player.EquippedDiceId, player.EquippedTokenId,
        player.MultiplierId, player.BotDiceWeightModifier, player.BotPersonality);
}

// --- and take their seats ---

bool LudoNetworkGameRoom::InitializeNewPlayer(int actorNumber, const MaybeText& userId, const MaybeText& playerName,
                                              const MaybeText& playerAvatarUrl, bool isAvatarEmbedded, int goldenDiceCount, int rerollPrice,
                                              const MaybeText& equippedDiceId, const MaybeText& equippedTokenId,
                                              const MaybeText& multiplierId, float botDiceWeightModifier, int botPersonality) {
  return TakeSeat(std::make_shared<PlayerStaticData>(userId, actorNumber, 0, playerName, playerAvatarUrl, isAvatarEmbedded, equippedDiceId,
                                                     equippedTokenId, multiplierId, false, botDiceWeightModifier, botPersonality),
                  goldenDiceCount, rerollPrice);
}

bool LudoNetworkGameRoom::InitializeNewBot(const MaybeText& equippedDiceId, const MaybeText& equippedTokenId, int goldenDiceCount,
                                           int rerollPrice, float botDiceWeightModifier, int botPersonality,
                                           std::shared_ptr<PlayerData> predefinedBot) {
  if (!predefinedBot && localState) {
    const std::vector<int> slots = SlotOrder(MaxPlayers());
    const auto free = std::find_if(slots.begin(), slots.end(), [&](int slot) { return !GetPlayerStatic(slot); });
    predefinedBot = localState->GenerateRandomBotData(free == slots.end() ? 0 : *free);
  }
  int64_t lowest = 0;
  for (auto& player : *state.playersStatics)
    if (player) lowest = std::min<int64_t>(lowest, player->ActorNumber);
  if (lowest == INT32_MIN) return false;
  const int actorNumber = static_cast<int>(lowest - 1);
  MaybeText name = "Jack", avatar;
  if (!state.tutorialMatch) name = predefinedBot ? predefinedBot->playerName : "";
  if (predefinedBot) avatar = predefinedBot->avatarUrl;
  return TakeSeat(std::make_shared<PlayerStaticData>(std::to_string(actorNumber), actorNumber, 0, name, avatar, true, equippedDiceId,
                                                     equippedTokenId, "", true, botDiceWeightModifier, botPersonality),
                  goldenDiceCount, rerollPrice);
}

// The slots for so many players, in the order in which they are given: two sit opposite each other.
std::vector<int> LudoNetworkGameRoom::SlotOrder(int seatsCount) const {
  std::vector<int> slots;
  for (int n = 0; n < seatsCount; n++) {
    const float distance = static_cast<float>(state.boardPartsCount) / static_cast<float>(seatsCount);
    slots.push_back(state.tutorialMatch ? n : static_cast<int>(std::floor(distance * static_cast<float>(n))));
  }
  const int seats = static_cast<int>(std::min(state.playersStatics->size(), state.playersDynamics->size()));
  std::erase_if(slots, [&](int slot) { return slot >= seats; });
  return slots;
}

bool LudoNetworkGameRoom::TakeSeat(std::shared_ptr<PlayerStaticData> player, int goldenDiceCount, int rerollPrice) {
  if (GetPlayerStaticByActorNumber(player->ActorNumber)) return false;
  // Where it isn't known how many will come, the next one always gets the place that is free then.
  const std::vector<int> slots = SlotOrder(IsPlayWithFriends() || IsPlayWithBots() ? GetAllPlayersCount() + 1 : MaxPlayers());
  auto slot = std::find_if(slots.begin(), slots.end(), [&](int index) { return !GetPlayerStatic(index); });
  if (slot == slots.end() && !player->IsBot)
    slot = std::find_if(slots.begin(), slots.end(), [&](int index) { return GetPlayerStatic(index)->ActorNumber < 0; });
  if (slot == slots.end()) return false;

  player->SlotIndex = *slot;
  const auto index = static_cast<size_t>(*slot);
  (*state.playersDynamics)[index] = std::make_shared<PlayerDynamicData>(*slot, goldenDiceCount, rerollPrice, player->IsBot);
  (*state.playersStatics)[index] = std::move(player);
  UpdatePlayerDynamic();
  UpdatePlayersStatics();
  CheckGameStarted();
  return true;
}

void LudoNetworkGameRoom::FreeSeat(int slotIndex) {
  const auto index = static_cast<size_t>(slotIndex);
  if (index < state.playersStatics->size()) (*state.playersStatics)[index] = nullptr;
  if (index < state.playersDynamics->size()) (*state.playersDynamics)[index] = nullptr;
}

void LudoNetworkGameRoom::RemoveLeftPlayers() {
  bool hasChanged = false;
  for (size_t slot = 0; slot < state.playersStatics->size(); slot++) {
    const std::shared_ptr<PlayerStaticData>& player = (*state.playersStatics)[slot];
    if (!player || !PlayerLeftTheGame(player->ActorNumber)) continue;
    FreeSeat(static_cast<int>(slot));
    hasChanged = true;
  }
  if (!hasChanged) return;
  UpdatePlayersStatics();
  UpdatePlayerDynamic();
}

void LudoNetworkGameRoom::SetFirstPlayerSlot() {
  if (state.tutorialMatch) return;
  std::vector<int> slots;
  for (auto& player : *state.playersStatics)
    if (player) slots.push_back(player->SlotIndex);
  if (!slots.empty()) Set(&State::firstPlayerSlot, Property::FirstPlayerSlot, static_cast<uint8_t>(Random::Pick(slots)));
}

}  // namespace ludo
