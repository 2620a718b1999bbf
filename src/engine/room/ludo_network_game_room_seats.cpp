#include <cmath>

#include "core/util/string_extension.h"
#include "data/records/config_data.h"
#include "data/records/player_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "platform/base/log.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// The event code of the one event that the game sends.
constexpr uint8_t playerIsReady = 0;

}  // namespace

// --- how seats change ---

// Calls `make` at once, or after the start if the match is just starting. Calls it again whenever another device has changed the seats
// first. So `make` must look up the present seats each time.
bool LudoNetworkGameRoom::ChangeSeats(std::function<bool()> make, Callback<void()> onConfirmed, PropertyTable others) {
  if (IsStarting()) {
    unconfirmedSeatsChanges.push_back({std::move(make), std::move(onConfirmed), std::move(others)});
    return false;
  }
  if (!make()) return false;
  if (IsOffline()) {
    RememberSeats();
    PublishLongText(Property::PlayersDynamics, WriteJson(*state.playersDynamics, JsonForm::Keyed));
    if (!state.gameStarted) PublishLongText(Property::PlayersStatics, WriteJson(*state.playersStatics, JsonForm::Keyed));
    return true;
  }
  SendSeats({std::move(make), std::move(onConfirmed), std::move(others)});
  TellOf(Property::PlayersDynamics);
  TellOf(Property::PlayersStatics);
  return true;
}

// The version that follows this one. It contains the number of this device's player, so no two devices ever make the same one.
int64_t LudoNetworkGameRoom::VersionAfter(int64_t version) const {
  constexpr int64_t actors = 1 << 20;
  const auto self = std::ranges::find_if(Players(), [](auto& entry) { return entry.second->IsLocal(); });
  return (version / actors + 1) * actors + (self == Players().end() ? 0 : self->first % actors);
}

void LudoNetworkGameRoom::SendSeats(SeatsChange change) {
  RememberSeats();
  change.version = VersionAfter(seatsVersion);
  const auto packed = [](const auto& seats) { return StringExtension::CompressGZip(WriteJson(*seats, JsonForm::Keyed)); };
  PropertyTable table = change.others;
  table[PropertyName(Property::SeatsVersion)] = change.version;
  table[PropertyName(Property::PlayersDynamics)] = packed(state.playersDynamics);
  table[PropertyName(Property::PlayersStatics)] = packed(state.playersStatics);
  if (change.startsGame) {
    table[PropertyName(Property::FirstPlayerSlot)] = DrawFirstPlayerSlot();
    table[PropertyName(Property::GameStarted)] = true;
    table[RoomProperty::Players] = NumbersOfPlayers();
    // The same change closes the room, because the service keeps only closed rooms for players who are all away. If this came later and all
    // phones lost their connections before, the match and the stakes would be gone.
    table[RoomProperty::EmptyRoomTtl] = emptyRoomLiveTime;
    table[RoomProperty::IsVisible] = false;
    table[RoomProperty::IsOpen] = false;
  }
  if (state.gameStarted && GetActivePlayers().empty()) table[PropertyName(Property::GameFinished)] = true;
  change.places = GetPlaces();
  // A device outside the room can't send the change. When it returns, it reads the room's present seats.
  const Scalar expected = seatsVersion ? Scalar(seatsVersion) : Scalar();
  if (!AskForCustomProperties(table, {{PropertyName(Property::SeatsVersion), expected}})) {
    agreedPlaces = change.places;
    return;
  }
  seatsVersion = change.version;
  unconfirmedSeatsChanges.push_back(std::move(change));
}

std::string LudoNetworkGameRoom::NumbersOfPlayers() const {
  std::string numbers;
  for (const auto& player : *state.playersStatics)
    if (player && !player->IsBot) numbers += (numbers.empty() ? "" : ",") + std::to_string(player->ActorNumber);
  return numbers;
}

// The change that starts the match already names the players, but the service accepts that only from the master. The host of a friends'
// room stops being the master while in another app, and can still start the match later. So the master names the players again.
void LudoNetworkGameRoom::NamePlayers() {
  if (!IsOffline() && IsLocalPlayerMaster()) SetCustomProperties({{RoomProperty::Players, NumbersOfPlayers()}});
}

// The change that led to these seats, if this device made it. In that case the device shows these seats already.
std::optional<LudoNetworkGameRoom::SeatsChange> LudoNetworkGameRoom::TakeConfirmedSeatsChange(const PropertyTable& changes) {
  const Scalar* version = changes.Find(PropertyName(Property::SeatsVersion));
  if (!version || unconfirmedSeatsChanges.empty() || *version != Scalar(unconfirmedSeatsChanges.front().version)) return {};
  SeatsChange confirmed = std::move(unconfirmedSeatsChanges.front());
  unconfirmedSeatsChanges.pop_front();
  return confirmed;
}

// Makes all unconfirmed changes again on the present seats. The service has refused them because another device changed the seats first, or
// they have waited for the start of the match.
void LudoNetworkGameRoom::RemakeSeatsChanges() {
  RememberSeats();
  for (SeatsChange& change : std::exchange(unconfirmedSeatsChanges, {})) {
    if (IsStarting())
      unconfirmedSeatsChanges.push_back(std::move(change));
    else if (change.make())
      SendSeats(std::move(change));
  }
}

void LudoNetworkGameRoom::RememberSeats() {
  publishedDynamics.clear();
  for (const auto& seat : *state.playersDynamics) publishedDynamics.push_back(seat ? *seat : PlayerDynamicData());
}

// The step generator, the logic and the seats change these records in place. Other devices may have changed other members meanwhile, so
// this writes only the members that this device has changed.
void LudoNetworkGameRoom::UpdatePlayerDynamic() {
  std::vector<PlayerDynamicData> before = publishedDynamics, after;
  for (const auto& seat : *state.playersDynamics) after.push_back(seat ? *seat : PlayerDynamicData());
  before.resize(after.size());
  const auto make = [this, before = std::move(before), after = std::move(after)] {
    bool hasChanged = false;
    for (size_t slot = 0; slot < std::min(after.size(), state.playersDynamics->size()); slot++) {
      PlayerDynamicData* seat = (*state.playersDynamics)[slot].get();
      const auto change = [&](auto PlayerDynamicData::*member) {
        if (!seat || before[slot].*member == after[slot].*member) return;
        seat->*member = after[slot].*member;
        hasChanged = true;
      };
      change(&PlayerDynamicData::GoldenDiceCount);
      change(&PlayerDynamicData::IsHomeOpen);
      change(&PlayerDynamicData::RerollPrice);
      change(&PlayerDynamicData::Verified);
      change(&PlayerDynamicData::RubberBandingActive);
      change(&PlayerDynamicData::CaptureCount);
    }
    return hasChanged;
  };
  if (!ChangeSeats(make)) TellOf(Property::PlayersDynamics);
}

PropertyTable LudoNetworkGameRoom::Collect(const Callback<void()>& write) {
  struct End {
    PropertyTable*& collected;
    ~End() { collected = nullptr; }
  } end{collected};
  PropertyTable written;
  collected = &written;
  write();
  return written;
}

void LudoNetworkGameRoom::BuyReroll(int playerSlotIndex, const Callback<void()>& roll, Callback<void()> onBought) {
  const auto raise = [=, this] {
    const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(playerSlotIndex);
    // Another device may have ended the match before the service heard of the reroll.
    if (!seat || state.gameFinished) return false;
    seat->RerollPrice *= 2;
    return true;
  };
  if (IsOffline()) {
    roll();
    if (ChangeSeats(raise)) onBought();
    return;
  }
  ChangeSeats(raise, std::move(onBought), Collect(roll));
}

// --- players announce themselves ---

void LudoNetworkGameRoom::InitializeLocalPlayer(const PlayerIsReadyEventData& player) {
  if (IsOffline()) return Raise(&IRoomEventListener::PlayerIsReadyInRoom, player);
  RaiseEvent({playerIsReady, WriteJson(player, JsonForm::FieldNames)});
}

void LudoNetworkGameRoom::HandleEventRecived(int actorNumber, const NetworkEventData& eventData) {
  if (eventData.CustomCode != playerIsReady || !eventData.JsonData) return;
  const auto player = ReadRecord<PlayerIsReadyEventData>(std::string_view(*eventData.JsonData), JsonForm::FieldNames);
  if (!player) return;
  // A device may announce only its own player. Otherwise it could take the seat of another player by announcing them first.
  if (player->ActorNumber != actorNumber)
    return Log::Warning("Player " + std::to_string(actorNumber) + " announced player " + std::to_string(player->ActorNumber));
  Raise(&IRoomEventListener::PlayerIsReadyInRoom, *player);
}

// --- and take their seats ---

bool LudoNetworkGameRoom::InitializeNewPlayer(const PlayerIsReadyEventData& player) {
  return TakeSeat(PlayerStaticData(player.UserId, player.ActorNumber, 0, player.PlayerName, player.PlayerAvatarUrl, player.IsAvatarEmbedded,
                                   player.EquippedDiceId, player.EquippedTokenId, player.MultiplierId, false, player.BotDiceWeightModifier,
                                   player.BotPersonality),
                  player.GoldenDiceCount, player.RerollPrice);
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
  MaybeText name = ConfigData::TutorialBotName, avatar;
  if (!state.tutorialMatch) name = predefinedBot ? predefinedBot->playerName : "";
  if (predefinedBot) avatar = predefinedBot->avatarUrl;
  return TakeSeat(PlayerStaticData(std::to_string(actorNumber), actorNumber, 0, name, avatar, true, equippedDiceId, equippedTokenId, "",
                                   true, botDiceWeightModifier, botPersonality),
                  goldenDiceCount, rerollPrice);
}

// The slots for this many players, in the order in which players get them. Two players sit opposite each other.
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

bool LudoNetworkGameRoom::TakeSeat(const PlayerStaticData& player, int goldenDiceCount, int rerollPrice) {
  const auto take = [=, this, isStarted = state.gameStarted] {
    // While the master changes, two devices may have added the same bot.
    if (GetPlayerStaticByActorNumber(player.ActorNumber) || PlayerLeftTheGame(player.ActorNumber) || state.gameStarted != isStarted)
      return false;
    // With friends or against bots, the number of players isn't fixed, so the slots are chosen as if this player were the last.
    const std::vector<int> slots = SlotOrder(IsPlayWithFriends() || IsPlayWithBots() ? GetAllPlayersCount() + 1 : MaxPlayers());
    auto slot = std::ranges::find_if(slots, [&](int index) { return !GetPlayerStatic(index); });
    if (slot == slots.end() && !player.IsBot)
      slot = std::ranges::find_if(slots, [&](int index) { return GetPlayerStatic(index)->ActorNumber < 0; });
    if (slot == slots.end()) return false;

    const auto index = static_cast<size_t>(*slot);
    auto seat = std::make_shared<PlayerStaticData>(player);
    seat->SlotIndex = *slot;
    (*state.playersStatics)[index] = std::move(seat);
    (*state.playersDynamics)[index] = std::make_shared<PlayerDynamicData>(*slot, goldenDiceCount, rerollPrice, player.IsBot);
    return true;
  };
  if (!ChangeSeats(take)) return false;
  CheckGameStarted();
  return true;
}

void LudoNetworkGameRoom::RemoveLeftPlayers() {
  ChangeSeats([this] {
    bool hasChanged = false;
    for (size_t slot = 0; slot < state.playersStatics->size(); slot++) {
      std::shared_ptr<PlayerStaticData>& player = (*state.playersStatics)[slot];
      if (state.gameStarted || !player || !PlayerLeftTheGame(player->ActorNumber)) continue;
      player = nullptr;
      if (slot < state.playersDynamics->size()) (*state.playersDynamics)[slot] = nullptr;
      hasChanged = true;
    }
    return hasChanged;
  });
}

}  // namespace ludo
