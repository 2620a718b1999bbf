/*
 * Opens a list of options over the interface and turns a tap on one into the new value. `Open`
 * builds the items from the template and `Close` destroys them, so each opening shows the current
 * options. The blocker exists exactly while the list is open and thus serves as the open state.
 */
#include "platform/ui/dropdown.h"

#include <algorithm>

#include "platform/device/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

constexpr int listOrder = 30000;

// Brings an object in front of everything else, taps included.
void BringToFront(SceneObject& object, int order) {
  Canvas& canvas = object.GetOrAdd<Canvas>();
  canvas.overrideSorting = true;
  canvas.sortingLayer = SortingLayer::Highlight_UI;
  canvas.sortingOrder = order;
  object.GetOrAdd<TapReceiver>();
}

}  // namespace

void Dropdown::OnCreate() {
  if (list) list->SetActive(false);
  if (caption) caption->SetText(SelectedText());
}

void Dropdown::OnUpdate() {
  if (!IsOpen() || !Input::WasPressed(Key::Escape)) return;
  Input::Swallow();
  Close();
}

void Dropdown::OnDisable() {
  Selectable::OnDisable();
  Close();
}

void Dropdown::SetOptions(std::vector<std::string> texts) {
  Close();
  options = std::move(texts);
  // The inner maximum keeps the upper bound at 0 for an empty list. With value 4 and three options
  // left, the value becomes 2, without raising `onValueChanged`.
  value = std::clamp(value, 0, std::max(0, static_cast<int>(options.size()) - 1));
  if (caption) caption->SetText(SelectedText());
}

void Dropdown::SetValue(int index) {
  if (index == value || index < 0 || index >= static_cast<int>(options.size())) return;
  value = index;
  if (caption) caption->SetText(SelectedText());
  onValueChanged.RaiseGuarded([this] { return Object().Name(); }, value);
}

std::string Dropdown::SelectedText() const { return options.empty() ? "" : options[static_cast<size_t>(value)]; }

void Dropdown::Open() {
  Canvas* canvas = Canvas::Of(Object());
  if (IsOpen() || !IsActive() || !canvas || !list || !items || !itemTemplate) return;
  blocker = canvas->Object().AddChild("Dropdown Blocker");
  blocker->Rect().Stretch();
  // One order below the list, so that items win taps on the list and the blocker gets those beside
  // it.
  BringToFront(*blocker, listOrder - 1);
  blocker->Add<Image>();
  blocker->Add<Button>().onClick.Add({this, &Dropdown::Close});

  BringToFront(*list, listOrder);
  list->SetActive(true);
  for (int i = 0; i < static_cast<int>(options.size()); i++) {
    Button& item = itemTemplate.Instantiate(*items);
    if (Label* label = item.Object().GetInChildren<Label>()) label->SetText(options[static_cast<size_t>(i)]);
    item.onClick.Add({this, [this, i] {
                        // Closes first, so that listeners of `onValueChanged` already find the
                        // list shut and may open it again.
                        Close();
                        SetValue(i);
                      }});
  }
}

void Dropdown::Close() {
  if (!IsOpen()) return;
  blocker->Destroy();
  blocker = nullptr;
  if (list) list->SetActive(false);
  // Walks over a copy, as destroying items may change the children. Everything below `items` goes,
  // so nothing lasting may be kept there.
  if (items)
    for (SceneObject* item : std::vector(items->Children())) item->Destroy();
}

}  // namespace ludo
