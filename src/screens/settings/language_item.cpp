/*
 * Shows one language as a row and passes a tap on it to the settings dialog. `SetData` ties the
 * row to a language and derives its marks from the current one, and `RefreshCellView` repeats that
 * with the stored language.
 */
#include "screens/settings/language_item.h"

#include "accounts/dialogs/account_look.h"
#include "core/localisation/localize.h"
#include "platform/base/unicode.h"
#include "screens/settings/setting_dialog.h"

namespace ludo {

LanguageItem& LanguageItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "LanguageItem", {600, Height});
  SceneObject& card = theme::Box(object, "Select");
  card.Rect().Stretch({0, 0, 3, 3});
  theme::Backing(card, "ui/card");
  return object.Add<LanguageItem>([&](LanguageItem& item) {
    // The chosen row's button is disabled, but `greyOutObj` already marks that row, so the button
    // must not dim it as well.
    item.selectBtn = card.Add<Button>([](Button& button) { button.dimsWhenDisabled = false; });
    item.greyOutObj = theme::Backing(card, "ui/card_selected").Object();
    item.languageNameText = theme::Text(card, "Name", "", 40);
    item.languageNameText->Object().Rect().Stretch({100, 100, 0, 6});
    item.checkObj = theme::Picture(card, "Check", "ui/check").Object();
    item.checkObj->Rect().Place({1, 0.5F}, {68, 68}, {-28, 2});
  });
}

// The key is built from the enum's name in capitals, so "English" is looked up as "!!ENGLISH".
// Renaming an enum value therefore changes the key.
std::string LanguageItem::NameOf(Language language) { return Localize::GetText("!!" + ToUpper(EnumName(language))); }

void LanguageItem::OnCreate() { selectBtn->onClick.Add({this, &LanguageItem::OnBtnClick}); }

// Compares codes, not `Language` values, so `langCode` must be set first, as `SetData` does.
bool LanguageItem::IsChosenLanguage() const { return langCode == Localize::CurrentLanguage(); }

void LanguageItem::SetData(Language language) {
  languageName = language;
  langCode = Localize::GetLanguageCode(language, LanguageCode::EN);
  Object().SetName(EnumName(language));
  languageNameText->SetText(NameOf(language));
  greyOutObj->SetActive(IsChosenLanguage());
  checkObj->SetActive(IsChosenLanguage());
  selectBtn->SetInteractable(!IsChosenLanguage());
}

void LanguageItem::OnBtnClick() {
  // The button's state dates from the last `SetData`, so the current language is checked again at
  // the tap.
  if (IsChosenLanguage()) return;
  // Without a settings dialog to be found, the tap does nothing.
  if (auto* settings = DialogManager::Instance()->Get<SettingDialog>()) settings->OnLanguageConfirmed(langCode);
}

}  // namespace ludo
