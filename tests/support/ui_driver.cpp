#include "support/ui_driver.h"

#include <algorithm>
#include <fstream>

#include "platform/animation/animation_loop.h"
#include "platform/audio/audio_device.h"
#include "platform/base/log.h"
#include "platform/device/screen.h"
#include "platform/draw/renderer.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/scene/visual.h"
#include "platform/ui/canvas.h"
#include "platform/ui/interface.h"
#include "platform/ui/label.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/selectable.h"
#include "platform/ui/tap_search.h"

namespace ludo {
namespace {

// Skips everything that is switched off, which is most of a scene. Tests look for visible objects many times in each frame.
void VisitShown(SceneObject& object, const std::function<void(SceneObject&)>& visit) {
  if (!object.IsActive()) return;
  visit(object);
  for (SceneObject* child : object.Children()) VisitShown(*child, visit);
}

// Scrolls an object into the middle of its scroll view if it is out of sight, as a player would do before a tap.
void ScrollTo(SceneObject& object) {
  ScrollView* scroll = object.GetInParents<ScrollView>();
  if (!scroll || !scroll->vertical || !object.RectOrNone()) return;
  const auto bounds = [](SceneObject& one) { return one.Rect().BoundsIn(Camera::View()); };
  const Rect view = bounds(scroll->Viewport()), content = bounds(*scroll->content);
  const Vec2 middle = bounds(object).Center();
  const SceneObject* hit = view.Contains(middle) ? TapSearch::At(middle) : nullptr;
  if ((hit && hit->IsChildOf(scroll->Object())) || content.height <= view.height) return;
  scroll->SetVerticalPosition(std::clamp((middle.y - content.Bottom() - view.height / 2) / (content.height - view.height), 0.F, 1.F));
}

}  // namespace

AppTest::AppTest(Vec2 screenSize, std::shared_ptr<VirtualClock> clock)
    : clock(std::move(clock)), logListener(Log::Listen([this](LogLevel level, const std::string& line) {
        if (level == LogLevel::Error) errors.push_back(line);
      })) {
  BeginLife(screenSize);
}

void AppTest::NewLife() {
  const Vec2 screenSize = Screen::Size();
  std::destroy_at(&engine);
  std::construct_at(&engine, clock);
  BeginLife(screenSize);
}

void AppTest::BeginLife(Vec2 screenSize) {
  Screen::Set(screenSize);
  AnimationLoop::Start(engine);
  AudioDevice::Follow(engine);
}

AppTest::~AppTest() { Log::StopListening(logListener); }

void AppTest::Frames(int count) {
  while (count-- > 0) engine.RunFrame();
}

void AppTest::Wait(double seconds) {
  for (double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end && !engine.HasQuit();) Frames();
}

bool AppTest::WaitUntil(const std::function<bool()>& condition, double limit, std::string_view what) {
  for (double end = Time::UnscaledNow() + limit; !condition(); Frames()) {
    if (Time::UnscaledNow() < end && !engine.HasQuit()) continue;
    ADD_FAILURE() << "waited " << limit << " s in vain for " << what;
    return false;
  }
  return true;
}

bool AppTest::WaitFor(const std::string& widget, double limit) {
  return WaitUntil([&] { return IsShown(widget); }, limit, "\"" + widget + "\"");
}

// The shown objects come first. Both groups are in the order of the tree.
std::vector<SceneObject*> AppTest::Candidates(const std::string& widget, bool onlyShown) const {
  std::vector<SceneObject*> found;
  size_t slash = widget.rfind('/');
  std::string name = slash == std::string::npos ? widget : widget.substr(slash + 1);
  auto isBelowPath = [&](const SceneObject& object) {
    std::string path = slash == std::string::npos ? "" : widget.substr(0, slash);
    for (const SceneObject* above = object.Parent(); above && !path.empty(); above = above->Parent()) {
      size_t cut = path.rfind('/');
      if (above->Name() == (cut == std::string::npos ? path : path.substr(cut + 1)))
        path = cut == std::string::npos ? "" : path.substr(0, cut);
    }
    return path.empty();
  };
  const std::function<void(SceneObject&)> look = [&](SceneObject& object) {
    const bool isNamed = object.Name() == name && isBelowPath(object);
    const Label* label = isNamed ? nullptr : object.Get<Label>();
    if (isNamed || (label && label->IsEnabled() && label->Text() == widget)) found.push_back(&object);
  };
  for (SceneObject* top : {&Scenes::Root(), &Scenes::Kept()}) onlyShown ? VisitShown(*top, look) : top->Visit(look);
  std::stable_partition(found.begin(), found.end(), [](SceneObject* object) { return object->IsActive(); });
  return found;
}

SceneObject* AppTest::Find(const std::string& widget) const {
  std::vector<SceneObject*> found = Candidates(widget);
  return found.empty() ? nullptr : found.front();
}

bool AppTest::IsShown(const std::string& widget) const { return !Candidates(widget, true).empty(); }

std::string AppTest::TextOf(const std::string& widget) const {
  SceneObject* object = Find(widget);
  Label* label = object ? object->GetInChildren<Label>(false) : nullptr;
  if (!label) ADD_FAILURE() << "\"" << widget << "\" shows no text";
  return label ? label->Text() : "";
}

std::optional<Vec2> AppTest::Reach(const std::string& widget) const {
  std::string why = "there is no \"" + widget + "\"";
  for (SceneObject* object : Candidates(widget)) {
    if (!object->IsActive()) {
      why = "\"" + widget + "\" is hidden";
      continue;
    }
    Vec2 screen = Screen::Size();
    Rect seen = (object->RectOrNone() ? object->Rect().BoundsIn(Camera::View()) : Rect{}).Intersect({0, 0, screen.x, screen.y});
    if (seen.width <= 0 || seen.height <= 0) {
      why = "\"" + widget + "\" is outside the screen";
      continue;
    }
    SceneObject* hit = TapSearch::At(seen.Center());
    // For a text, a tap on the widget that contains it counts.
    Selectable* owner = object->GetInParents<Selectable>();
    SceneObject* wanted = owner ? &owner->Object() : object;
    if (hit && (hit == wanted || hit->IsChildOf(*wanted) || (!owner && wanted->IsChildOf(*hit)))) return seen.Center();
    why = "\"" + widget + "\" can't be touched: " + (hit ? "\"" + hit->Name() + "\" covers it" : "it takes no taps");
  }
  ADD_FAILURE() << why;
  return std::nullopt;
}

void AppTest::Tap(const std::string& widget) {
  if (SceneObject* object = Find(widget); object && object->IsActive()) ScrollTo(*object);
  if (std::optional<Vec2> point = Reach(widget)) TapAt(*point);
}

void AppTest::TapAt(Vec2 screenPoint) {
  Input::FeedPress(screenPoint);
  Input::FeedRelease(screenPoint);
  Frames(3);
}

std::vector<std::string> AppTest::TapOn(Vec2 screenPoint, double seconds) {
  std::vector<std::string> pressed;
  for (const double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end && !engine.HasQuit(); Wait(0.1)) {
    Input::FeedPress(screenPoint);
    Frames();
    if (const Selectable* widget = Interface::Pressed()) {
      const std::string name = widget->Object().Parent()->Name() + "/" + widget->Object().Name();
      if (pressed.empty() || pressed.back() != name) pressed.push_back(name);
    }
    Wait(0.08);
    Input::FeedRelease(screenPoint);
  }
  return pressed;
}

void AppTest::Drag(const std::string& widget, Vec2 units, double seconds) {
  std::optional<Vec2> from = Reach(widget);
  if (!from) return;
  Vec2 way = units * Canvas::PixelsPerUnit();
  Input::FeedPress(*from);
  Frames();
  int steps = std::max(2, static_cast<int>(seconds * 60));
  for (int i = 1; i <= steps; i++) {
    Input::FeedMove(*from + way * (static_cast<float>(i) / static_cast<float>(steps)));
    Frames();
  }
  Input::FeedRelease(*from + way);
  Frames(2);
}

void AppTest::Type(std::string_view text) {
  Input::FeedText(text);
  Frames();
}

void AppTest::Press(Key key) {
  Input::FeedKey(key);
  Frames();
}

void AppTest::SavePicture(const std::string& path) const {
  DrawList list;
  DrawScene(list);
  ImageRenderer renderer;
  renderer.Render(list, Camera::Main() ? Camera::Main()->background : Color::Hex(0x1B2A6B));
  std::vector<uint8_t> png = renderer.Image()->EncodePng();
  std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
}

}  // namespace ludo
