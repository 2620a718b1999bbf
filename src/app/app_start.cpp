#include "app/app_start.h"

#include "app/scenes/scenes.h"
#include "core/localisation/localize.h"
#include "core/managers/startup_service.h"
#include "core/theme/finger_mark.h"
#include "net/backend/request_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/object/scenes.h"
#include "services/ads/placeholder_ads.h"
#include "services/purchases/placeholder_store.h"
#include "services/sound/ui_button_sound.h"

namespace ludo {

void StartApp() {
  Localize::Connect(PreferenceManager::Store(), RequestManager::GetLocalizeDataAsync);
  Localize::Init(LanguageCode::EN);
  Outside<VideoAds>::UseByDefault(std::make_shared<PlaceholderAds>());
  Outside<PurchaseStore>::UseByDefault(std::make_shared<PlaceholderStore>());
  // No other code would create it early enough.
  StartupService::Instance();
  UIButtonSound::GiveToAll();
  FingerMark::AddToApp();
  RegisterScenes();
  Scenes::Load("Consent");
}

}  // namespace ludo
