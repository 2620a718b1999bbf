/*
 * Builds the consent dialogs and turns a click into one yes or no. Both forms start from the same
 * sheet, with the question at the top and the note at the bottom, and add their own controls
 * between them. Each button gets a function that works out the answer at the click, so the forms
 * differ in their controls and not in how they close or report.
 */
#include "services/consent/consent_form.h"

#include "core/localisation/localize.h"
#include "core/localisation/localize_alignment.h"
#include "core/theme/theme.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

constexpr Vec2 ConsentPanelSize{920, 1140};
constexpr float ConsentTextWidth = 760;

// What both forms have: the explanation above, the small print below.
struct ConsentSheet {
  SceneObject& sheet;
  SceneObject& panel;

  static ConsentSheet Build() {
    // A form that is still open gives way to the new one, and its `onChoice` isn't called.
    if (SceneObject* open = Scenes::FindActive("ConsentForm")) open->Destroy();
    Canvas& canvas = Canvas::New(Scenes::Root(), "ConsentForm");
    canvas.sortingOrder = 5000;
    theme::DialogFrame frame = theme::Dialog(theme::Box(canvas.Object(), "Form"), ConsentPanelSize, Localize::GetText("!!GDPRCONSENT"));
    frame.container.SetActive(true);
    theme::Picture(frame.panel, "Shield", "start/shield", {240, 240}).Object().Rect().Place({0.5F, 1}, {240, 240}, {0, -120});
    Label& question = theme::Shrinking(theme::Text(frame.panel, "Question", Localize::GetText("!!CONSENT_QUESTION"), 42));
    question.Object().Rect().Place({0.5F, 1}, {ConsentTextWidth, 300}, {0, -375});
    Label& note = theme::Text(frame.panel, "Note", Localize::GetText("!!CONSENT_STAND_IN"), 28);
    note.color = theme::InkSoft;
    note.Object().Rect().Place({0.5F, 0}, {ConsentTextWidth, 84}, {0, 58});
    return {canvas.Object(), frame.panel};
  }

  // Makes the button close the form and report the answer that `choice` returns at that moment.
  void Answers(Button& button, std::function<bool()> choice, const ConsentForm::Choice& onChoice) const {
    // Each button keeps its own copy of `onChoice`, because any of them may be the one that
    // answers.
    button.onClick.Add({&sheet, [form = Ref<SceneObject>(sheet), choice = std::move(choice), onChoice] {
                          // The answer must be read before the form is destroyed, because the
                          // switch it may come from is part of the form.
                          const bool hasConsented = choice();
                          form->Destroy();
                          onChoice(hasConsented);
                        }});
  }
  // `height` is measured from the bottom edge of the panel. Accept at 304 and Decline at 158 are
  // 146 apart, which leaves a gap of 18 between buttons that are 128 high.
  Button& AddButton(std::string name, Tone tone, std::string_view textKey, float height) const {
    Button& button = theme::TextButton(panel, std::move(name), tone, Localize::GetText(textKey), {620, 128});
    button.Object().Rect().Place({0.5F, 0}, {620, 128}, {0, height});
    return button;
  }
};

}  // namespace

void ConsentForm::AskForConsent(Choice onChoice) {
  const ConsentSheet form = ConsentSheet::Build();
  form.Answers(
      form.AddButton("Accept", Tone::Green, "!!CONSENT_ACCEPT", 304), [] { return true; }, onChoice);
  form.Answers(
      form.AddButton("Decline", Tone::Blue, "!!CONSENT_DECLINE", 158), [] { return false; }, onChoice);
}

// The switch starts at the present answer, and moving it changes nothing until Save is clicked.
void ConsentForm::OfferOptions(bool hasConsented, Choice onChoice) {
  const ConsentSheet form = ConsentSheet::Build();
  SceneObject& row = theme::Picture(form.panel, "Option", "ui/panel_inset", {ConsentTextWidth, 128}).Object();
  row.Rect().Place({0.5F, 0}, {ConsentTextWidth, 128}, {0, 314});
  Label& name = theme::Shrinking(theme::Text(row, "Name", Localize::GetText("!!CONSENT_OPTION")));
  name.SetAnchor(TextAnchor::MiddleLeft);
  name.Object().Add<LocalizeAlignment>();
  name.Object().Rect().Place({0, 0.5F}, {520, 110}, {40, 0});
  Toggle& option = theme::Switch(row, "Switch");
  option.Object().Rect().Place({1, 0.5F}, option.Object().Rect().Size(), {-32, 0});
  option.SetOn(hasConsented);
  form.Answers(
      form.AddButton("Save", Tone::Green, "!!SAVE", 158), [toggle = Ref<Toggle>(option)] { return toggle->IsOn(); }, onChoice);
  // Returns the value the form was opened with, whatever the switch shows. If it opened with true
  // and the player turned the switch off, closing reports true and Save reports false.
  form.Answers(
      theme::CloseButton(form.panel), [hasConsented] { return hasConsented; }, onChoice);
}

}  // namespace ludo
