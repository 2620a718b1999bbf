#pragma once

#include "core/localisation/language.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "platform/ui/recycling_list.h"

namespace ludo {

// A row of the settings' list of languages. The current language is greyed and checked, and can't be chosen.
class LanguageItem : public ListCell {
 public:
  static constexpr float Height = 100;

  static LanguageItem& Build(SceneObject& parent);
  // The name of a language in that language.
  static std::string NameOf(Language language);

  void OnCreate() override;
  void SetData(Language language);
  void RefreshCellView() override { SetData(languageName); }
  bool IsChosenLanguage() const;

 private:
  void OnBtnClick();

  Ref<Label> languageNameText;
  Ref<SceneObject> checkObj, greyOutObj;
  Ref<Button> selectBtn;

  Language languageName = Language::English;
  LanguageCode langCode = LanguageCode::EN;
};

}  // namespace ludo
