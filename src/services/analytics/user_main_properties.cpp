/*
 * Copies id, level and name out of the player record at the moment of the call; later changes need
 * a new call.
 */
#include "services/analytics/user_main_properties.h"

#include "data/data_manager.h"
#include "data/records/user_data.h"

namespace ludo {

UserMainProperties UserMainProperties::OfPlayer() {
  const DataManager* manager = DataManager::InstanceIfAny();
  if (!manager || !manager->userData) return {};
  const UserData& user = *manager->userData;
  return {user.UserPublicId(), std::to_string(user.level), user.playerName};
}

}  // namespace ludo
