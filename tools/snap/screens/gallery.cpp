// An example of how a screen is built. It shows every widget in each state, the fonts in all our scripts, sprites and particles on the
// sorting layers, a running clip, a skeleton with two skins, and a scroll list.

#include "core/theme/theme.h"
#include "platform/animation/animator.h"
#include "platform/animation/skeleton.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/scene/particles.h"
#include "platform/scene/sprite_renderer.h"
#include "platform/ui/canvas.h"
#include "services/sound/ui_button_sound.h"
#include "snap.h"

namespace ludo {
namespace {

// A titled panel across the screen, `top` units below its upper edge.
SceneObject& Section(SceneObject& canvas, std::string name, float top, float height) {
  SceneObject& panel = theme::Box(canvas, name);
  // The negative insets let the shadow reach out beyond the panel on all four sides.
  theme::Picture(panel, "Shadow", "ui/shadow").Object().Rect().Stretch({-28, -28, -16, -40});
  theme::Backing(panel, "ui/panel");
  panel.Rect().SetAnchors({0, 1}, {1, 1});
  // Both anchors lie on the canvas's upper edge, so the offsets count from there. With `top` 160
  // and `height` 500 the panel runs from 160 to 660 below the edge, with 40 free on the left and
  // right.
  panel.Rect().SetOffsets({40, -top - height}, {-40, -top});
  Label& title = theme::Text(panel, "Title", name, 30);
  title.color = theme::InkSoft;
  title.SetAnchor(TextAnchor::MiddleLeft);
  title.Object().Rect().Place({0, 1}, {500, 40}, {36, -20});
  return panel;
}

void BuildWidgets(SceneObject& panel) {
  Button& play = theme::TextButton(panel, "Play", Tone::Green, "Play", {330, 128});
  // Place takes the anchor, the size and the offset from that anchor. {0, 1} is the upper left
  // corner, so x grows inwards and y has to be negative. The button "Off" hangs on the right
  // corner, and its x is negative as well.
  play.Object().Rect().Place({0, 1}, {330, 128}, {36, -76});
  theme::TextButton(panel, "Claim", Tone::Gold, "Claim", {280, 128}).Object().Rect().Place({0, 1}, {280, 128}, {390, -76});
  Button& off = theme::TextButton(panel, "Off", Tone::Blue, "Off", {260, 128});
  off.Object().Rect().Place({1, 1}, {260, 128}, {-36, -76});
  // Shows how a button looks when it can't be pressed, next to two that can.
  off.SetInteractable(false);

  theme::Switch(panel, "Music").Object().Rect().SetAnchoredPosition({-400, -26});
  Toggle& on = theme::Switch(panel, "Sound");
  on.Object().Rect().SetAnchoredPosition({-240, -26});
  // The first switch stays as it was built and this one is turned on, so that the two can be
  // compared.
  on.SetOn(true);
  Slider& progress = theme::Progress(panel, "Progress", Tone::Gold, {360, 52});
  progress.Object().Rect().SetAnchoredPosition({36, -26});
  progress.SetValue(0.62F);
  theme::RoundButton(panel, "Settings", Tone::Purple, "settings").Object().Rect().SetAnchoredPosition({412, -26});
  theme::RoundButton(panel, "Exit", Tone::Red, "exit").Object().Rect().SetAnchoredPosition({300 + 4, -26});

  theme::Field(panel, "Name", "Your name", {440, 104}).Object().Rect().Place({0, 0}, {440, 104}, {36, 36});
  InputField& filled = theme::Field(panel, "Filled", "", {440, 104});
  filled.Object().Rect().Place({1, 0}, {440, 104}, {-36, 36});
  // The letters carry marks above and below, which shows whether the field's font has them and
  // leaves them enough room.
  filled.SetText("Ọláídé");
}

void BuildTexts(SceneObject& panel) {
  struct Sample {
    const char *name, *text;
    bool heading;
  };
  // `heading` decides three things further down: the kind of label, its size and the distance to
  // the next line.
  static constexpr Sample samples[] = {{"Heading", "Roll the dice!", true},
                                       {"Latin", "Capture a token and race home.", false},
                                       {"Yoruba", "Ẹ káàbọ̀! Jù ọ̀pẹ́lẹ́, kí o sì ṣẹ́gun.", false},
                                       {"Hausa", "Ƙwallo ɗaya, ƴan wasa huɗu, ɓoye sauri.", false},
                                       {"Igbo", "Tụba dais, merie ụlọ gị ọsọ ọsọ.", false},
                                       {"Arabic", "ارمِ النرد 6 مرات واربح!", true}};
  // `y` is the place of the next line and goes down by 74 after a heading and by 56 after a text.
  // The six lines stand at -64, -138, -194, -250, -306 and -362, which fits into the section's
  // 470. Another sample needs a taller section.
  float y = -64;
  for (const Sample& sample : samples) {
    Label& label = sample.heading ? theme::Heading(panel, sample.name, sample.text, 50) : theme::Text(panel, sample.name, sample.text, 38);
    label.Object().Rect().Place({0.5F, 1}, {920, 66}, {0, y});
    y -= sample.heading ? 74 : 56;
  }
}

struct Row : Component {
  Ref<Label> text;
};

void BuildList(SceneObject& panel) {
  ScrollView& scroll = theme::Scroll(panel, "List", {420, 300});
  scroll.Object().Rect().Place({1, 0.5F}, {420, 320}, {-30, -20});
  // Twelve rows of 92 come to 1104, far more than the list's height of 320, so there is something
  // to scroll. The rows get no position here; they only become children of the content.
  for (int i = 1; i <= 12; i++) {
    SceneObject& row = theme::Box(*scroll.content, "Row " + std::to_string(i), {400, 92});
    // Only the second row is shown as selected, so both kinds of card can be seen together.
    theme::Backing(row, i == 2 ? "ui/card_selected" : "ui/card");
    // Odd rows get "nia" and even ones "kofi".
    Image& avatar = theme::Picture(row, "Avatar", "avatars/" + std::string(i % 2 ? "nia" : "kofi"));
    avatar.cornerRadius = 36;
    avatar.Object().Rect().Place({0, 0.5F}, {72, 72}, {14, 2});
    // The text begins at 104 and so clears the avatar, which ends at 14 + 72 = 86.
    theme::Text(row, "Name", "Player " + std::to_string(i), 34).Object().Rect().Stretch({104, 20, 8, 12});
  }
}

// World pictures on every sorting layer, each layer in front of the one before, with glitter between them.
void BuildWorld(SceneObject& root, Vec2 at) {
  SceneObject& group = root.AddChild("Layers");
  // Everything below is placed relative to this group. The gallery puts it at {-3.4, -8.3}, so the
  // coins at {5, -0.2} end up at {1.6, -8.5}. Moving `at` moves the whole picture.
  group.SetLocalPosition(at);
  static constexpr const char* seats[] = {"red", "green", "yellow", "blue"};
  for (int i = 0; i < 4; i++) {
    SceneObject& token = group.AddChild(seats[i]);
    // The tokens stand closer together than they are wide and go up and down in turn, which makes
    // them overlap visibly.
    token.SetLocalPosition({static_cast<float>(i) * 0.85F, i % 2 ? 0.12F : -0.12F});
    token.Add<SpriteRenderer>([&](SpriteRenderer& shown) {
      shown.sprite = SpriteLibrary::Packaged().Get("tokens/" + std::string(seats[i]));
      shown.layer = SortingLayer::Highlight_Default;
      // All four share a layer, so their order has to differ, or it would be open which one covers
      // the other. It runs from 10 down to 7.
      shown.order = 10 - i;
    });
  }
  SceneObject& coins = BuildEffect(group, "coin_burst");
  coins.SetLocalPosition({5, -0.2F});
  // An effect can consist of several particle systems. Each is moved to the layer, as otherwise
  // some of the burst would stay on the layer it was built with.
  for (ParticleSystem* burst : coins.GetAllInChildren<ParticleSystem>()) burst->settings.layer = SortingLayer::Highlight_UI;
}

// Builds the whole scene from nothing: a camera, a background in the world, a canvas with three
// sections, and the world pictures. Scenes calls it when the scene "Gallery" is loaded.
void BuildGallery(SceneObject& root) {
  root.AddChild("Camera").Add<Camera>();
  SceneObject& background = root.AddChild("Background");
  background.Add<SpriteRenderer>([](SpriteRenderer& picture) {
    picture.sprite = SpriteLibrary::Packaged().Get("board/background");
    picture.layer = SortingLayer::Background;
    picture.drawnSize = Vec2{16, 24};
  });

  SceneObject& canvas = Canvas::New(root).Object();
  theme::Heading(canvas, "Title", "Gallery", 76).Object().Rect().Place({0.5F, 1}, {800, 110}, {0, -36});
  // The sections are stacked by hand with a gap of 40: 160 + 500 + 40 = 700, and 700 + 470 + 40 =
  // 1210. Whoever changes a height has to move the sections below it.
  BuildWidgets(Section(canvas, "Widgets", 160, 500));
  BuildTexts(Section(canvas, "Texts", 700, 470));
  SceneObject& moving = Section(canvas, "Moving", 1210, 400);
  BuildList(moving);
  for (int i = 0; i < 2; i++) {
    SceneObject& chest = theme::Box(moving, i ? "Royal chest" : "Wooden chest");
    // The chests stand at -355 and -105, which keeps the right side free for the list.
    chest.Rect().SetAnchoredPosition({-355 + static_cast<float>(i) * 250, -30});
    chest.SetLocalScale(0.6F);
    // The skin and the first animation are set while the component is being added, so the skeleton
    // begins with them.
    chest.Add<Skeleton>([i](Skeleton& skeleton) {
      skeleton.SetData("chest");
      skeleton.initialSkin = i ? "royal" : "wooden";
      skeleton.startingAnimation = i ? "opening" : "idleClosed";
      // The closed chest repeats its idle clip. The royal one opens only once, so it doesn't loop.
      skeleton.startingLoop = !i;
    });
  }
  BuildWorld(root, {-3.4F, -8.3F});
}

// Takes an AppTest instead of a GameStage, because the gallery needs neither a player nor a lobby.
const Snap gallery("gallery", "every widget in its states, the fonts, layers, particles, a clip and a skeleton", [](AppTest& app) {
  UIButtonSound::GiveToAll();
  // Load finds a scene by its name, so the scene has to be registered first.
  Scenes::Register("Gallery", BuildGallery);
  Scenes::Load("Gallery");
  // Long enough for the particles and the opening chest to be under way, and short enough that
  // they haven't finished.
  app.Wait(0.55);
});

}  // namespace
}  // namespace ludo
