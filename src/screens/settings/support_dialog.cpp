/*
 * Shows the player's id in a dialog with a button that copies it and another that opens the
 * privacy policy. Build lays out the widgets and passes them to the component, OnCreate connects
 * the buttons, and SetParameters fills in the id. The label is the dialog's one store of the id,
 * so copying reads it back from there.
 */
#include "screens/settings/support_dialog.h"

#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "core/ui/toast_message_manager.h"
#include "data/content/built_in_content.h"
#include "platform/device/device.h"

namespace ludo {

SupportDialog::SupportDialogParameters SupportDialog::ConstructParameters(std::string userId) {
  SupportDialogParameters parameters;
  parameters.UserId = std::move(userId);
  return parameters;
}

SupportDialog& SupportDialog::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "SupportDialog");
  const DialogFrame frame = Dialog(object, {920, 980});
  Localized(frame.title, LocalizeConst::SUPPORT);
  Hang(Localized(Shrinking(Text(frame.panel, "Message", "", 46)), "!!SUPPORT_MESSAGE"), {780, 130}, {0, 104});
  SceneObject& field = Hang(Picture(frame.panel, "Identity", "ui/panel_inset"), {816, 120}, {0, 248}).Object();
  // Empty until SetParameters puts the id in.
  Label& id = OneLine(Text(field, "UserId", "", 44));
  id.Object().Rect().Stretch({24, 24, 8, 8});
  Button& copy = Hang(SymbolButton(frame.panel, "Copy", Tone::Green, "copy", {560, 140}), {560, 140}, {0, 400});
  Localized(Caption(copy), "!!COPY");
  Label& address = Hang(Localized(Shrinking(Text(frame.panel, "Address", "", 42)), "!!SUPPORT_ADDRESS"), {780, 120}, {0, 610});
  address.color = InkSoft;
  Button& privacy = Hang(TextButton(frame.panel, "Privacy", Tone::Blue), {560, 128}, {0, 750});
  Localized(Caption(privacy), LocalizeConst::PRIVACY);
  // These references have to be filled before OnCreate runs, because it uses all three buttons.
  return object.Add<SupportDialog>([&](SupportDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.userId = id;
    dialog.closeButton = CloseButton(frame.panel);
    dialog.copyButton = copy;
    dialog.privacyButton = privacy;
  });
}

void SupportDialog::OnCreate() {
  ADialog::OnCreate();
  hideOnOutsideTap = true;
  closeButton->onClick.Add({this, &SupportDialog::Hide});
  copyButton->onClick.Add({this, &SupportDialog::CopyUserId});
  // The address is looked up at the tap, not when the dialog is created, so it comes from the
  // content as it is at that moment.
  privacyButton->onClick.Add({this, [] { Device::OpenUrl(ReadBuiltInContent()->privacyPolicyURL); }});
}

// The parameters must be the type that ConstructParameters returns.
void SupportDialog::SetParameters(const ADialogParameters& parameters) { userId->SetText(parameters.As<SupportDialogParameters>().UserId); }

void SupportDialog::CopyUserId() {
  Device::SetClipboardText(userId->Text());
  ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!ID_COPIED"));
}

}  // namespace ludo
