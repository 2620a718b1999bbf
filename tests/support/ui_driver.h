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

// Runs one app life on a virtual clock without a window, and uses it as a person does, by what is on the screen. A widget is named by its
// object ("Play", or "Shop/Close" for one below another) or by a text that it shows. An action that a person couldn't do, such as tapping
// something hidden or covered, fails the test with the reason.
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
  // The object, whether it is shown or not; null if it doesn't exist.
  SceneObject* Find(const std::string& widget) const;
  // Whether the object exists, and it and all its parents are switched on.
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
  // Taps, and waits until what the tap opens stands still.
  void TapAndWait(const std::string& widget, double seconds = 0.4) {
    Tap(widget);
    Wait(seconds);
  }
  void TapAt(Vec2 screenPoint);
  // Taps on in one place, five times a second, as somebody does who is impatient. Returns the names of the widgets that it has pressed,
  // each with its parent's name, and several taps on the same one as one.
  std::vector<std::string> TapOn(Vec2 screenPoint, double seconds);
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
  // The middle of a widget's visible part, if a finger can tap it there. Otherwise fails the test and returns none.
  std::optional<Vec2> Reach(const std::string& widget) const;
  std::vector<SceneObject*> Candidates(const std::string& widget, bool onlyShown = false) const;

  int logListener;
};

}  // namespace ludo
