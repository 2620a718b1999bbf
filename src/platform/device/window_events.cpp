/*
 * Translates SDL's events into calls of `Input`, `Screen` and the engine. Each round first
 * compares the window's size with the screen's, then empties SDL's queue. Fingers and mouse end in
 * the same pointer functions, in pixels counted from the lower left corner, and `Input` keeps what
 * it gets until its next `Latch`.
 */
#include "platform/device/window_events.h"

#include <SDL.h>

#include <optional>

#include "platform/device/input.h"
#include "platform/device/screen.h"
#include "platform/draw/window.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

std::optional<Key> KeyOf(const SDL_Keysym& key) {
  // With Ctrl or the Command key held, only these four shortcuts count. Ctrl+Left, for example,
  // gives no key at all.
  if (key.mod & (KMOD_CTRL | KMOD_GUI)) {
    switch (key.sym) {
      case SDLK_a:
        return Key::SelectAll;
      case SDLK_c:
        return Key::Copy;
      case SDLK_x:
        return Key::Cut;
      case SDLK_v:
        return Key::Paste;
      default:
        return {};
    }
  }
  switch (key.sym) {
    case SDLK_ESCAPE:
    // The back key of Android.
    case SDLK_AC_BACK:
      return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_TAB:
      return Key::Tab;
    default:
      return {};
  }
}

void HandleFinger(const SDL_TouchFingerEvent& finger) {
  // The first finger on the screen is the pointer. Other fingers are ignored until it is lifted.
  static std::optional<SDL_FingerID> pointer;
  // SDL gives finger positions as fractions from the upper left corner, so y is turned over: 0.25
  // on a screen 1920 pixels high becomes 1440.
  Vec2 position{finger.x * Screen::Size().x, (1 - finger.y) * Screen::Size().y};
  if (finger.type == SDL_FINGERDOWN && !pointer) {
    pointer = finger.fingerId;
    Input::FeedPress(position);
  } else if (pointer == finger.fingerId) {
    if (finger.type == SDL_FINGERMOTION) Input::FeedMove(position);
    if (finger.type == SDL_FINGERUP) {
      Input::FeedRelease(position);
      // Frees the place, so that the next finger to touch down becomes the pointer. Fingers that
      // were already resting on the screen don't take over.
      pointer.reset();
    }
  }
}

}  // namespace

// Without a place to store it, SDL leaves the event in its queue, where `HandleWindowEvents` finds
// it. The time is cut to whole milliseconds: 0.0165 seconds become 16.
void WaitForWindowEvent(double longest) { SDL_WaitEventTimeout(nullptr, static_cast<int>(longest * 1000)); }

void HandleWindowEvents(const Window& window) {
  Vec2 size{static_cast<float>(window.PixelWidth()), static_cast<float>(window.PixelHeight())};
  // Done before the events, because finger positions are scaled by the screen's size. A size of
  // zero is passed over and the last one stays.
  if (size != Screen::Size() && size.x > 0 && size.y > 0) Screen::Set(size, Screen::Dpi());
  Engine& engine = Engine::Get();
  for (SDL_Event event; SDL_PollEvent(&event);) {
    switch (event.type) {
      case SDL_QUIT:
        engine.Quit();
        break;
      case SDL_APP_DIDENTERBACKGROUND:
        engine.SetSuspended(true);
        break;
      case SDL_APP_WILLENTERFOREGROUND:
        engine.SetSuspended(false);
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) engine.SetSuspended(true);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) engine.SetSuspended(false);
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        HandleFinger(event.tfinger);
        break;
      case SDL_MOUSEMOTION:
        // SDL can also report touches as mouse events. They are skipped here and below, or a tap
        // would arrive twice.
        if (event.motion.which != SDL_TOUCH_MOUSEID)
          Input::FeedMove(window.ToPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP: {
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
        Vec2 position = window.ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
        event.type == SDL_MOUSEBUTTONDOWN ? Input::FeedPress(position) : Input::FeedRelease(position);
        break;
      }
      case SDL_MOUSEWHEEL:
        // The precise value keeps the fractions of a step that touchpads and fine wheels send.
        Input::FeedWheel(event.wheel.preciseY);
        break;
      case SDL_KEYDOWN:
        // SDL sends this event again while a key is held, which is how repeats reach `Input`.
        if (std::optional<Key> key = KeyOf(event.key.keysym)) Input::FeedKey(*key);
        break;
      case SDL_TEXTINPUT:
        Input::FeedText(event.text.text);
        break;
      default:
        break;
    }
  }
}

}  // namespace ludo
