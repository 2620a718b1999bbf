/*
 * Keeps small typed values in one Preferences object: the connected one or, until Connect is
 * called, one in memory. Each access picks the object anew through Store, and each setter changes
 * its value and then calls the store's Save. Connect copies nothing, so what was set before it
 * stays behind in memory.
 */
#include "persistence/preferences/preference_manager.h"

#include "platform/base/app_static.h"
#include "platform/base/scalar.h"

namespace ludo {

namespace {
AppStatic<Preferences> inMemory;
AppStatic<Preferences*> connected;
}  // namespace

// Only the address is kept, so the object must outlive all later calls.
void PreferenceManager::Connect(Preferences& preferences) { *connected = &preferences; }

Preferences& PreferenceManager::Store() { return *connected ? **connected : *inMemory; }

void PreferenceManager::SetLastPlaySetup(int gameType, int playersCount, bool isJoining, const std::string& roomName,
                                         const std::string& gameModeId, const std::string& feeMultiplierId, int playerModeType) {
  Preferences& store = Store();
  store.SetInt("preference_game_type", gameType);
  store.SetInt("preference_multiplayer_match_players_count", playersCount);
  store.SetInt("preference_multiplayer_match_join_type", isJoining ? 1 : 0);
  store.SetText("preference_multiplayer_match_room_name", roomName);
  store.SetText("preference_game_mode", gameModeId);
  store.SetInt("preference_player_mode", playerModeType);
  store.SetText("preference_fee_multiplier", feeMultiplierId);
  // One request covers all seven values.
  store.Save();
}

void PreferenceManager::SetBotDiceWeightModifier(float modifier) {
  Store().SetFloat("bot_dice_weight_modifier", modifier);
  Store().Save();
}

void PreferenceManager::Save(std::string_view key, int value) {
  Store().SetInt(key, value);
  Store().Save();
}

void PreferenceManager::Save(std::string_view key, const std::string& value) {
  Store().SetText(key, value);
  Store().Save();
}

// An empty text gives the default, so GetLastAppStartTime then returns -1.
double PreferenceManager::GetNumber(std::string_view key, double defaultValue) {
  std::string text = Store().GetText(key);
  return text.empty() ? defaultValue : Scalar(text).AsNumber();
}

}  // namespace ludo
