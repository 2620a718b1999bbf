#include "accounts/dialogs/account_look.h"
#include "accounts/dialogs/login_sheet.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"

namespace ludo {

static InputField& SheetField(SceneObject& column, std::string name, std::string_view glyph, std::string_view hintKey, int limit) {
  SceneObject& row = account_look::MirroredRow(column, name + "Row", {800, 108}, 20);
  account_look::Emblem(row, account_look::Violet, glyph, 88);
  InputField& field = theme::Field(row, std::move(name), "", {692, 108});
  field.characterLimit = limit;
  Localized(theme::Shrinking(*field.placeholder), hintKey);
  return field;
}

LoginSheet& LoginSheet::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "LoginSheet");
  const theme::DialogFrame frame = theme::Dialog(object, {920, 1080});
  Localized(frame.title, LocalizeConst::LOGIN);
  SceneObject& column = theme::Column(frame.panel, "Form", {}, 20).Object();
  column.Rect().Stretch({0, 0, 104, 52});
  return object.Add<LoginSheet>([&](LoginSheet& sheet) {
    sheet.container = frame.container;
    sheet.closeButton = theme::CloseButton(frame.panel);

    SceneObject& notice = theme::Picture(column, "Notice", "ui/card_selected", {800, 240}).Object();
    SceneObject& noticeRow = account_look::MirroredRow(notice, "Row", {800, 240}, 24);
    account_look::Emblem(noticeRow, theme::Blue, "info", 88);
    sheet.note = account_look::LeadingText(noticeRow, "Note", 34, {620, 204});

    Label& help = Localized(theme::Shrinking(theme::Text(column, "Help", "", 34)), "!!STAND_IN_LOGIN_HELP");
    help.color = theme::InkSoft;
    help.Object().Rect().SetSize({780, 120});
    sheet.nameField = SheetField(column, "Name", "user", "!!STAND_IN_NAME", StandInLogin::LongestName);
    sheet.phraseField = SheetField(column, "Phrase", "lock", "!!STAND_IN_PHRASE", StandInLogin::LongestPhrase);
    sheet.phraseField->isSecret = true;

    sheet.problem = theme::Shrinking(theme::Text(column, "Problem", "", 32));
    sheet.problem->color = theme::Red;
    sheet.problem->Object().Rect().SetSize({800, 88});
    Image& spinner = account_look::Circle(sheet.problem->Object(), 72);
    spinner.color = theme::Blue;
    sheet.spinner = spinner.Object();

    sheet.signInButton = theme::TextButton(column, "SignIn", Tone::Green, "", {480, 132});
    Localized(theme::Caption(*sheet.signInButton), LocalizeConst::LOGIN);
  });
}

}  // namespace ludo
