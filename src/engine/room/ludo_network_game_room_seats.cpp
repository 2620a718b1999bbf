#include <cmath>

#include "core/util/string_extension.h"
#include "data/records/config_data.h"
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

// --- how seats change ---

// `make` is called at once, and again whenever another device has changed the seats first. So it has to find everything anew each time.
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

// No two devices ever make the same.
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
  }
  if (state.gameStarted && GetActivePlayers().empty()) table[PropertyName(Property::GameFinished)] = true;
  change.places = GetPlaces();
  // Outside the room no other device gets it. When this device returns, it reads the seats as they are.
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

// The start of a match does so too, but the service takes the list only from the master. A friends' host who was in another app is the
// master no more.
void LudoNetworkGameRoom::NamePlayers() {
  if (!IsOffline() && IsLocalPlayerMaster()) SetCustomProperties({{RoomProperty::Players, NumbersOfPlayers()}});
}

// The change that has led to these seats, if this device has made it. It has shown them since.
std::optional<LudoNetworkGameRoom::SeatsChange> LudoNetworkGameRoom::TakeConfirmedSeatsChange(const PropertyTable& changes) {
  const Scalar* version = changes.Find(PropertyName(Property::SeatsVersion));
  if (!version || unconfirmedSeatsChanges.empty() || *version != Scalar(unconfirmedSeatsChanges.front().version)) return {};
  SeatsChange confirmed = std::move(unconfirmedSeatsChanges.front());
  unconfirmedSeatsChanges.pop_front();
  return confirmed;
}

// The service has refused what was made from other seats than those that have just been read, and what waited for the start is due.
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

// Generator, logic and seats change the records in place. Others may have changed other members of them meanwhile.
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
  // A device can announce only its own player: the first announcement decides whose seat it is.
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

bool LudoNetworkGameRoom::TakeSeat(const PlayerStaticData& player, int goldenDiceCount, int rerollPrice) {
  const auto take = [=, this, isStarted = state.gameStarted] {
    // Two masters of one moment may have added the same bot.
    if (GetPlayerStaticByActorNumber(player.ActorNumber) || PlayerLeftTheGame(player.ActorNumber) || state.gameStarted != isStarted)
      return false;
    // Where it isn't known how many will come, the next one always gets the place that is free then.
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
