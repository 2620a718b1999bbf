/*
 * Reads the scene tree of the running device and lists what a finger could touch and which screens
 * are open. One walk through the active objects fills both lists, and each target's name is put
 * together from the screen around it, which is how other code recognises it. Whether a target can
 * really be hit is worked out later, when Reach is asked. The census uses the same classification
 * of parts to learn which screens a scene holds, and ticks them off as they open.
 */
#include "support/monkey/sight.h"

#include <typeindex>
#include <unordered_map>

#include "core/ui/dialog.h"
#include "core/ui/popup.h"
#include "core/ui/system_sheet.h"
#include "core/ui/view.h"
#include "match/board/token_holder.h"
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"
#include "platform/ui/tap_search.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// These exist in the lobby, but are never shown: the shop sells no chests, a city is opened on its island, and there is only one language
// to choose.
const std::set<std::string> NeverOpened = {"ShopItemPreview", "PurchasePreview", "ChestDialog", "RoomUnlockDialog", "Languages"};
// Dialogs that are none of the known classes, by the name of the object that exists while they are open.
const std::set<std::string> PlainPanels = {"ConsentForm", "StoreSheet",     "PlaceholderAd", "LoginFBConfirmPopup",
                                           "LoginResult", "LogoutQuestion", "Languages"};

enum class PartKind { Other, View, Dialog, Popup, Sheet, Widget, Pressable, Draggable, Tile };

// Remembered by class, because casting every part of the scene at every look would cost more than the game does.
PartKind KindOfPart(Component& part) {
  static std::unordered_map<const std::type_info*, PartKind> known;
  // Inserts and looks up in one step. A new entry holds Other until the casts below have decided.
  const auto [entry, isNew] = known.try_emplace(&typeid(part));
  if (!isNew) return entry->second;
  // The first cast that succeeds wins. A Selectable that is also a PressTarget counts as a widget,
  // so Walk asks whether it is interactable.
  return entry->second = dynamic_cast<AView*>(&part)         ? PartKind::View
                         : dynamic_cast<ADialog*>(&part)     ? PartKind::Dialog
                         : dynamic_cast<APopup*>(&part)      ? PartKind::Popup
                         : dynamic_cast<SystemSheet*>(&part) ? PartKind::Sheet
                         : dynamic_cast<Selectable*>(&part)  ? PartKind::Widget
                         : dynamic_cast<DragTarget*>(&part)  ? PartKind::Draggable
                         : dynamic_cast<PressTarget*>(&part) ? PartKind::Pressable
                         : dynamic_cast<TokenHolder*>(&part) ? PartKind::Tile
                                                             : PartKind::Other;
}

}  // namespace

// Case matters, and a word may stand anywhere in the text. An empty list matches nothing.
bool HasAny(std::string_view text, const Words& words) {
  return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
}

std::optional<Vec2> Target::Reach() const {
  if (!object->RectOrNone() || name == Hand) {
    const Vec2 point = Camera::WorldToScreen(object->Position());
    // A place on the board counts only if no tappable object lies over it. The hand's point is
    // taken even then, because it points at such objects.
    return name == Hand || !TapSearch::At(point) ? std::optional(point) : std::nullopt;
  }
  // Clipped to the screen, so that a widget that is half outside is touched on its visible part.
  // On a screen 1000 wide, one from 900 to 1100 is tapped at 950.
  const Rect seen = object->Rect().BoundsIn(Camera::View()).Intersect({0, 0, Screen::Size().x, Screen::Size().y});
  if (seen.width <= 0 || seen.height <= 0) return std::nullopt;
  const SceneObject* hit = TapSearch::At(seen.Center());
  // A button is often hit through its label or icon, so children count as the object itself.
  // Anything else at this point covers it.
  return hit && (hit == object || hit->IsChildOf(*object)) ? std::optional(seen.Center()) : std::nullopt;
}

Sight::Sight() : place(Scenes::ActiveName()) {
  Walk(Scenes::Root(), nullptr);
  Walk(Scenes::Kept(), nullptr);
  // The set is sorted, so the same open screens give the same text in whatever order the walk
  // found them.
  for (const std::string& name : screens) place += " " + name;
  if (const TutorialManager* tutorial = TutorialManager::InstanceIfAny(); tutorial && tutorial->PlayingStep())
    place += " \"" + tutorial->PlayingStep()->stepName + "\"";
}

// Goes depth first. The screen is passed on to the children but not to siblings, so a target gets
// the name of the innermost screen around it.
void Sight::Walk(SceneObject& object, const std::string* screen) {
  if (!object.IsActive()) return;
  const auto enter = [&](const std::string& name, bool isOpen) {
    // Only the address is kept, so the name must live on while the children are walked. A closed
    // screen still gives its name to what is inside.
    screen = &name;
    if (isOpen) screens.insert(name);
  };
  const auto add = [&](bool isDraggable) {
    const std::string& parent = object.Parent()->Name();
    targets.push_back({&object, (screen ? *screen + "/" : "") + parent + "/" + object.Name(), isDraggable});
  };
  if (object.Name() == "Hand") targets.push_back({&object, Target::Hand});
  if (PlainPanels.contains(object.Name())) enter(object.Name(), true);
  for (Component* part : object.Components()) {
    // A part that is switched off counts as Other, even if its object is active.
    const PartKind kind = part->IsActive() ? KindOfPart(*part) : PartKind::Other;
    if (kind == PartKind::Other) continue;
    if (kind == PartKind::View) enter(ClassNameOf(*part), static_cast<AView*>(part)->IsShowing());
    if (kind == PartKind::Dialog) enter(ClassNameOf(*part), static_cast<ADialog*>(part)->IsOpen());
    if (kind == PartKind::Popup) enter(ClassNameOf(*part), static_cast<APopup*>(part)->IsOpen());
    if (kind == PartKind::Sheet) enter(object.Name(), true);
    if (kind == PartKind::Pressable || (kind == PartKind::Widget && static_cast<Selectable*>(part)->IsInteractable())) add(false);
    if (kind == PartKind::Draggable) add(true);
    if (kind == PartKind::Tile && static_cast<TokenHolder*>(part)->TakesTapAt(object.Position()))
      targets.push_back({&object, Target::Token});
  }
  for (SceneObject* child : object.Children()) Walk(*child, screen);
}

// Plain panels are no parts of a known class, so the search of a scene in Note can't find them.
// They are entered here as unseen.
ScreenCensus::ScreenCensus() {
  for (const std::string& panel : PlainPanels)
    if (!NeverOpened.contains(panel)) isSeen[panel] = false;
}

std::optional<std::string> ScreenCensus::Note(const Sight& sight) {
  if (Scenes::ActiveName().empty()) return std::nullopt;
  // Marks the scene and tells whether it was marked before, so the costly search runs once per
  // scene. try_emplace then leaves screens alone that have already been seen.
  if (!std::exchange(isSeen[Scenes::ActiveName()], true)) {
    for (const std::string& scene : Scenes::Names()) isSeen.try_emplace(scene);
    for (SceneObject* top : {&Scenes::Root(), &Scenes::Kept()})
      for (Component* part : top->GetAllInChildren<Component>(true)) {
        const PartKind kind = KindOfPart(*part);
        const bool isScreen = kind == PartKind::View || kind == PartKind::Dialog || kind == PartKind::Popup;
        if (isScreen && !NeverOpened.contains(ClassNameOf(*part))) isSeen.try_emplace(ClassNameOf(*part));
      }
  }
  for (const std::string& screen : sight.screens) {
    if (NeverOpened.contains(screen)) return screen;
    isSeen[screen] = true;
  }
  return std::nullopt;
}

}  // namespace ludo
