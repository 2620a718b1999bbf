#include "data/embedded_data_manager.h"

#include "data/content/embedded_records.h"
#include "data/content/packaged_content.h"
#include "data/models/config_models.h"
#include "platform/base/guard.h"

namespace ludo {

void EmbeddedDataManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  Guarded("The packaged content", [&] {
    std::shared_ptr<ConfigDataModel> model = ReadGameContent();
    auto config = MakeEmbeddedConfig(*model, *ReadBuiltInContent());
    userData = MakeEmbeddedUser(*model, config);
    configData = config;
  });
}

}  // namespace ludo
