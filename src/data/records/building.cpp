/*
 * Finds records in the current configuration and loads their pictures. While a configuration is
 * being built, a ConfigUnderConstruction object puts it in front of the one of DataManager, so
 * that new records refer to each other and not to old ones. The lookups go through CurrentConfig
 * and give null when there is no configuration.
 */
#include "data/records/building.h"

#include "data/data_manager.h"
#include "data/models/content_models.h"
#include "net/images/asset_management_service.h"
#include "platform/base/app_static.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {

namespace {
// Null except while a ConfigUnderConstruction object has set it.
AppStatic<std::shared_ptr<ConfigData>> underConstruction;
}

Color ReadColor(const MaybeText& hex) { return Color::Parse("#" + Text(hex)).value_or(colors::White); }

void PreloadImage(const std::string& url, bool isEmbedded) {
  auto* service = AssetManagementService::Instance();
  if (!service) return;
  service->TrustHostOf(url);
  service->LoadImage(url, {}, isEmbedded, false);
}

void LoadImage(Data& record, const std::string& url, std::function<void(SpritePtr)> store, bool isEmbedded, ImagePriority priority) {
  auto* service = AssetManagementService::Instance();
  if (!service) return;
  // The picture may arrive in a later frame, when the service is already gone. So the callback
  // asks for the instance again and doesn't keep the pointer from above.
  auto completed = [store = std::move(store)](const std::string& path) {
    if (auto* loaded = AssetManagementService::Instance()) store(loaded->GetSprite(path));
  };
  service->TrustHostOf(url);
  service->LoadImage(url, {&record, completed}, isEmbedded, priority == ImagePriority::Important);
}

void ReportDataError(const std::string& message) { ErrorReportingService::Notify(message); }

std::shared_ptr<ConfigData> CurrentConfig() {
  if (*underConstruction) return *underConstruction;
  DataManager* manager = DataManager::Instance();
  return manager ? manager->configData : nullptr;
}

// Remembers the previous configuration, so these objects can be nested: if B is set inside A,
// lookups use B, then A again once B's object ends. They must end in reverse order.
ConfigUnderConstruction::ConfigUnderConstruction(std::shared_ptr<ConfigData> config)
    : before(std::exchange(*underConstruction, std::move(config))) {}

ConfigUnderConstruction::~ConfigUnderConstruction() { *underConstruction = std::move(before); }

std::shared_ptr<CollectionItemData> FindConfiguredItem(CollectionItemType type, const std::string& id) {
  // This pointer keeps the configuration alive while `items` points into it.
  std::shared_ptr<ConfigData> config = CurrentConfig();
  const DataList<CollectionItemData>* items = config ? config->collectionItemsData.Find(type) : nullptr;
  return items ? FindById(*items, id) : nullptr;
}

std::shared_ptr<CollectionItemData> FindConfiguredItem(const std::string& id) {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (!config) return nullptr;
  // If two types have an item with the same id, the type that comes first wins.
  for (const auto& [type, items] : config->collectionItemsData)
    if (auto item = FindById(items, id)) return item;
  return nullptr;
}

DataList<CollectionItemData> FindItems(const RecordList<ItemModel>& models) {
  DataList<CollectionItemData> items;
  // Null models are skipped, but unknown items leave a null: a known, a null and an unknown model
  // give two entries, the second of them null.
  for (const auto& model : models)
    if (model) items.push_back(FindConfiguredItem(static_cast<CollectionItemType>(model->ItemType), Text(model->Id)));
  return items;
}

}  // namespace ludo
