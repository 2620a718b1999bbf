#pragma once

#include <optional>

#include "accounts/stand_in_login.h"
#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"

namespace ludo {

// The log-in page that StandInLogin shows instead of the real one of Facebook or Google. The page says that it is a stand-in, and asks for
// a name and a phrase. It stays until the player is signed in or closes it.
class LoginSheet : public ADialog {
 public:
  static LoginSheet& Build(SceneObject& parent);
  // Shows the page, and returns whether the player signed in. Throws in a scene that has no such page.
  static Task<bool> Ask(const StandInLogin& login);

  void OnCreate() override;
  void OnDestroy() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Hide() override { Close(false); }

 private:
  struct Question : ADialogParameters {
    explicit Question(const StandInLogin& login) : login(login) {}
    StandInLogin login;
    TaskSource<bool> answer;
  };

  void UpdateButtons();
  Task<> SignIn();
  void Close(bool isSignedIn);
  void Answer(bool isSignedIn);

  Ref<Label> note, problem;
  Ref<InputField> nameField, phraseField;
  Ref<Button> signInButton, closeButton;
  Ref<SceneObject> spinner;

  std::optional<Question> question;
  bool isSigningIn = false;
};

}  // namespace ludo
