/*
 * Picks another city when the present one is locked or its lowest stake exceeds the player's
 * coins, and names the new one in a toast. `MoveTo` sets the current room and `Announce` reads it.
 */
#include "match/controller/cheaper_city.h"

#include "core/localisation/format_text.h"
#include "core/localisation/localize.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

bool CheaperCity::MoveTo() {
  const DataManager& data = *DataManager::Instance();
  const auto hasRoomFor = [&](const RoomData& city) {
    return data.userData->IsRoomUlocked(city) && city.minEntryFee <= data.userData->coins;
  };
  // A reference, so the assignment below replaces the game's current room.
  auto& present = GameData::CurrentRoom();
  if (!present || hasRoomFor(*present)) return false;
  std::shared_ptr<RoomData> dearest;
  // With 500 coins and unlocked cities at 100, 400 and 1000, the one at 400 is chosen. Of equal
  // stakes the first stays.
  for (const auto& city : data.configData->roomsData)
    if (hasRoomFor(*city) && (!dearest || city->minEntryFee > dearest->minEntryFee)) dearest = city;
  if (!dearest) return false;
  present = dearest;
  PreferenceManager::SetRoom();
  return true;
}

void CheaperCity::Announce() {
  const RoomData& city = *GameData::CurrentRoom();
  ToastMessageManager::Instance()->ShowToastMassage(
      FormatText(Localize::GetText("!!CHEAPER_CITY"), {city.roomDisplayName, std::to_string(city.minEntryFee)}));
}

}  // namespace ludo
