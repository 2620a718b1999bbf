/*
 * Collects input events as they arrive and hands them out frame by frame. The `Feed` functions
 * only fill the waiting half of the shared state; `Latch` moves it into the half that the queries
 * read. Until the next `Latch`, the queries therefore give steady answers, except that `Swallow`
 * empties some of them.
 */
#include "platform/device/input.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "platform/base/app_static.h"

namespace ludo {
namespace {

struct PointerChange {
  enum class Kind { Move, Press, Release } kind;
  Vec2 position;
};

struct InputState {
  // Pointer changes stay in a queue because their order matters and some must wait for later
  // frames. Wheel, keys and text are simply gathered until the next frame.
  std::deque<PointerChange> fed;
  float fedWheel = 0, wheel = 0;
  std::vector<Key> fedKeys, keys;
  std::string fedText, text;
  Vec2 position;
  bool isDown = false, pressed = false, released = false;
};

AppStatic<InputState> input;

}  // namespace

Vec2 Input::PointerPosition() { return input->position; }
bool Input::IsPointerDown() { return input->isDown; }
bool Input::WasPointerPressed() { return input->pressed; }
bool Input::WasPointerReleased() { return input->released; }
float Input::Wheel() { return input->wheel; }
const std::vector<Key>& Input::Keys() { return input->keys; }
bool Input::WasPressed(Key key) { return std::find(input->keys.begin(), input->keys.end(), key) != input->keys.end(); }
const std::string& Input::TypedText() { return input->text; }

void Input::FeedMove(Vec2 position) { input->fed.push_back({PointerChange::Kind::Move, position}); }
void Input::FeedPress(Vec2 position) { input->fed.push_back({PointerChange::Kind::Press, position}); }
void Input::FeedRelease(Vec2 position) { input->fed.push_back({PointerChange::Kind::Release, position}); }
void Input::FeedWheel(float steps) { input->fedWheel += steps; }
void Input::FeedKey(Key key) { input->fedKeys.push_back(key); }
void Input::FeedText(std::string_view text) { input->fedText += text; }

void Input::Swallow() {
  // `isDown` stays as it is, since `Latch` accepts a release only while the pointer is down.
  input->pressed = input->released = false;
  input->keys.clear();
}

void Input::Latch() {
  InputState& state = *input;
  state.pressed = state.released = false;
  // A press, a release and another press that arrive together take three frames. Moves ahead of a
  // press are used up in the same frame, moves behind it wait.
  while (!state.fed.empty()) {
    const PointerChange& event = state.fed.front();
    // Takes at most one press or release in a frame, and leaves the pointer where that happened. Later events wait for the next frame.
    if (state.pressed || state.released) break;
    state.position = event.position;
    // A press while the pointer is down, or a release while it is up, only moves the pointer.
    if (event.kind == PointerChange::Kind::Press && !state.isDown) state.isDown = state.pressed = true;
    if (event.kind == PointerChange::Kind::Release && state.isDown) state.isDown = false, state.released = true;
    // Comes last, because `event` refers to the element that is removed here.
    state.fed.pop_front();
  }
  state.wheel = std::exchange(state.fedWheel, 0.0F);
  // Swapping and then clearing drops the previous frame's keys. Keys and text don't wait, even if
  // pointer changes are left in the queue.
  state.keys.swap(state.fedKeys);
  state.fedKeys.clear();
  state.text.swap(state.fedText);
  state.fedText.clear();
}

}  // namespace ludo
