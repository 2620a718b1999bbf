#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/device/input.h"
#include "platform/loop/clock.h"
#include "platform/loop/engine.h"
#include "platform/object/scene_object.h"

namespace ludo {

// Runs one app life on a virtual clock without a window, and plays it the way a person does: by what stands on the screen. Widgets are
// named by their object ("Play", or "Shop/Close" for one below another) or by a text they show. What can't be done, such as tapping
// something hidden or covered, fails the test and says why.
class AppTest : public testing::Test {
 public:
  explicit AppTest(Vec2 screenSize = {1080, 1920}, std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>());
  ~AppTest() override;

  // --- time ---
  virtual void Frames(int count = 1);
  void Wait(double seconds);
  // Runs frames until `condition` holds; fails the test and returns false when that takes longer than `limit` seconds.
  bool WaitUntil(const std::function<bool()>& condition, double limit = 30, std::string_view what = "a condition");
  bool WaitFor(const std::string& widget, double limit = 30);

  // --- eyes ---
  // The object, shown or not; none when there is none.
  SceneObject* Find(const std::string& widget) const;
  // Whether it is there and switched on, with everything above it.
  bool IsShown(const std::string& widget) const;
  // The text of a label, or of the first shown label below the widget.
  std::string TextOf(const std::string& widget) const;
  // The part T of a widget or the first one below it. Throws when there is none.
  template <class T>
  T& Get(const std::string& widget) const {
    SceneObject* object = Find(widget);
    T* part = object ? object->GetInChildren<T>() : nullptr;
    if (!part) throw std::runtime_error("there is no such part: " + widget);
    return *part;
  }
  // Writes what the screen shows to a PNG file.
  void SavePicture(const std::string& path) const;

  // --- fingers ---
  void Tap(const std::string& widget);
  // The same, and then long enough for what it opens to stand still.
  void TapAndWait(const std::string& widget, double seconds = 0.4) {
    Tap(widget);
    Wait(seconds);
  }
  void TapAt(Vec2 screenPoint);
  // Moves a finger from the middle of a widget by so many canvas units, then lifts it.
  void Drag(const std::string& widget, Vec2 units, double seconds = 0.2);
  // Types into the field that is being edited.
  void Type(std::string_view text);
  void Press(Key key);

  // Error lines that were logged since the start.
  std::vector<std::string> errors;

  std::shared_ptr<VirtualClock> clock;
  Engine engine{clock};

 protected:
  // Ends the app life and begins another, in which nothing has happened yet.
  void NewLife();

 private:
  void BeginLife(Vec2 screenSize);
  // The middle of what is to be seen of a widget, where a finger would land on it. None, after failing the test, when none would.
  std::optional<Vec2> Reach(const std::string& widget) const;
  std::vector<SceneObject*> Candidates(const std::string& widget, bool onlyShown = false) const;

  int logListener;
};

}  // namespace ludo
