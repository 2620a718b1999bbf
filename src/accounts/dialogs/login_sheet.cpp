/*
 * Asks the player for a name and a phrase, and tells the caller through a task whether they signed
 * in. Ask hands over a question, SetParameters stores it, and SignIn can be tried again after a
 * failure. The stored question ties these together: Answer takes it out and completes its task.
 */
#include "accounts/dialogs/login_sheet.h"

#include <utility>

#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/theme/theme.h"
#include "platform/base/unicode.h"

namespace ludo {

static std::string_view ProblemKey(StandInLogin::Outcome outcome) {
  switch (outcome) {
    case StandInLogin::Outcome::WrongPhrase:
      return "!!STAND_IN_WRONG_PHRASE";
    case StandInLogin::Outcome::TooManyTries:
      return "!!STAND_IN_TOO_MANY_TRIES";
    case StandInLogin::Outcome::NoConnection:
      return LocalizeConstant::NO_INTERNET_ERROR;
    default:
      return LocalizeConst::LOGINFAILEDMESSAGE;
  }
}

Task<bool> LoginSheet::Ask(const StandInLogin& login) {
  const Question asked(login);
  DialogManager::Instance()->Show<LoginSheet>(asked);
  // Without a sheet, nothing would complete the task, so the caller gets an exception instead of
  // waiting forever.
  if (!DialogManager::Instance()->Get<LoginSheet>()) throw InvalidOperationError("This scene has no log-in sheet");
  return asked.answer.Task();
}

void LoginSheet::OnCreate() {
  ADialog::OnCreate();
  closeButton->onClick.Add({this, &LoginSheet::Hide});
  signInButton->onClick.Add({this, [this] { SignIn().RunWithoutAwait(); }});
  for (const auto& field : {nameField, phraseField}) field->onValueChanged.Add({this, [this](const std::string&) { UpdateButtons(); }});
}

void LoginSheet::OnDestroy() {
  ADialog::OnDestroy();
  Answer(false);
}

void LoginSheet::SetParameters(const ADialogParameters& parameters) {
  // A question still open from before is answered with false, or its caller would go on waiting.
  Answer(false);
  question = parameters.As<Question>();
  note->SetText(Localize::Format("!!STAND_IN_LOGIN_NOTE", {question->login.Title()}));
  problem->SetText("");
  nameField->SetText("");
  UpdateButtons();
}

// A name of blanks alone isn't enough. The phrase is measured in UTF-16 units, so a character
// outside the basic plane, such as many emoji, counts as two.
void LoginSheet::UpdateButtons() {
  const bool isComplete = nameField->Text().find_first_not_of(' ') != std::string::npos &&
                          Utf16Length(phraseField->Text()) >= static_cast<size_t>(StandInLogin::ShortestPhrase);
  theme::SetUsable(*signInButton, Tone::Green, isComplete && !isSigningIn);
  spinner->SetActive(isSigningIn);
}

Task<> LoginSheet::SignIn() {
  // This is a copy, because `question` can be emptied or replaced during the wait below.
  const Question asked = question.value();
  isSigningIn = true;
  problem->SetText("");
  UpdateButtons();
  const StandInLogin::Outcome outcome = co_await asked.login.SignIn(nameField->Text(), phraseField->Text());
  isSigningIn = false;
  if (!IsDestroyed()) UpdateButtons();
  if (asked.answer.Task().IsCompleted()) {
    // The player closed the sheet before the answer came. Without the sign-out, the next log-in would sign them in without asking.
    if (outcome == StandInLogin::Outcome::SignedIn) asked.login.SignOut();
  } else if (outcome == StandInLogin::Outcome::SignedIn) {
    Close(true);
  } else {
    problem->SetText(Localize::GetText(ProblemKey(outcome)));
  }
}

void LoginSheet::Close(bool isSignedIn) {
  phraseField->SetText("");
  ADialog::Hide();
  Answer(isSignedIn);
}

void LoginSheet::Answer(bool isSignedIn) {
  // The question is taken out before its result is set, so a second call does nothing and no
  // question is answered twice.
  if (const std::optional<Question> asked = std::exchange(question, std::nullopt)) asked->answer.SetResult(isSignedIn);
}

}  // namespace ludo
