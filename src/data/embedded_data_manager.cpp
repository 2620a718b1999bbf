/*
 * Makes the packaged configuration first, because the packaged player is built from it. Both
 * members are assigned only after both objects exist, so a failure leaves neither set.
 */
#include "data/embedded_data_manager.h"

#include "data/content/built_in_content.h"
#include "data/content/embedded_records.h"
#include "data/models/config_document.h"
#include "platform/base/guard.h"

namespace ludo {

void EmbeddedDataManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  Guarded("The packaged content", [&] {
    std::shared_ptr<ConfigDataModel> model = ReadConfigDocument();
    auto config = MakeEmbeddedConfig(*model, *ReadBuiltInContent());
    userData = MakeEmbeddedUser(*model, config);
    configData = config;
  });
}

}  // namespace ludo
