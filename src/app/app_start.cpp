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
  // The service must exist from the start: its first frame clears the view that a match has asked the lobby to open.
  StartupService::Instance();
  UIButtonSound::GiveToAll();
  FingerMark::AddToApp();
  RegisterScenes();
  Scenes::Load("Consent");
}

}  // namespace ludo
