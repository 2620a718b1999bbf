#include "accounts/share_sheet.h"

#include "core/localisation/localize.h"
#include "core/ui/toast_message_manager.h"
#include "platform/device/device.h"

namespace ludo {
namespace {

class ClipboardShareSheet : public ShareSheet {
 public:
  void Open(const Content& content) override {
    Device::SetClipboardText(content.url);
    ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!LINK_COPIED"));
  }
};

}  // namespace

std::shared_ptr<ShareSheet> ShareSheet::StandIn() { return std::make_shared<ClipboardShareSheet>(); }

}  // namespace ludo
