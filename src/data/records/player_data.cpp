/*
 * Fills the records of seats in three layers, each adding to the one below. The Init of the user's
 * seat fixes the player type and passes the rest to LudoPlayerData, which hands name, type and
 * avatar on to PlayerData and then sets colour, skins and the numbers of the seat.
 */
#include "data/records/player_data.h"

#include "data/enums/match.h"
#include "data/records/look_records.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(PlayerData, Data) { return {FIELD(playerType), FIELD(playerName), FIELD(avatarUrl), FIELD(isAvatarEmbedded)}; }

// playerId, actorNumber and slotIndex aren't in this list, so code that goes by the listed fields
// doesn't see them.
LUDO_FIELDS(LudoPlayerData, PlayerData) { return {FIELD(color), FIELD(tokenSkin), FIELD(diceSkin)}; }

LUDO_FIELDS(LudoUserPlayerData, LudoPlayerData) { return {}; }

void PlayerData::Init(EPlayerType type, const std::string& name, const std::string& url, bool isEmbedded) {
  playerType = type;
  playerName = name;
  avatarUrl = url;
  isAvatarEmbedded = isEmbedded;
}

void LudoPlayerData::Init(EPlayerType type, const std::string& name, const std::string& url, bool isEmbedded, Color seatColor,
                          std::shared_ptr<SkinData> token, std::shared_ptr<SkinData> dice, const std::string& playerPublicId, int actor,
                          int slot) {
  PlayerData::Init(type, name, url, isEmbedded);
  color = seatColor;
  tokenSkin = std::move(token);
  diceSkin = std::move(dice);
  playerId = playerPublicId;
  actorNumber = actor;
  slotIndex = slot;
}

void LudoUserPlayerData::Init(const std::string& name, const std::string& url, bool isEmbedded, Color seatColor,
                              std::shared_ptr<SkinData> token, std::shared_ptr<SkinData> dice, const std::string& playerPublicId, int actor,
                              int slot) {
  // The base has to be named here: the Init of this struct hides the inherited ones, and this call
  // with its leading player type wouldn't match it.
  LudoPlayerData::Init(EPlayerType::Human, name, url, isEmbedded, seatColor, std::move(token), std::move(dice), playerPublicId, actor,
                       slot);
}

}  // namespace ludo
