/*
 * Keeps a table of scene builders by name and replaces the contents of the root object when a
 * scene is requested. Load only notes the request in the engine; CarryOutSceneLoad later empties
 * the root and runs the builder on it. The root itself is reused, and the kept objects are not
 * touched.
 */
#include "platform/object/scenes.h"

#include <map>

#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"
#include "platform/object/build.h"

namespace ludo {

static AppStatic<std::map<std::string, Scenes::Builder>> builders;

void Scenes::Register(std::string name, Builder build) { (*builders)[std::move(name)] = std::move(build); }

std::vector<std::string> Scenes::Names() {
  std::vector<std::string> names;
  for (const auto& [name, build] : *builders) names.push_back(name);
  return names;
}

void Scenes::Load(std::string name) {
  // Checked here so that the caller gets the error. Entries are never removed, so the later lookup
  // finds the builder.
  if (!builders->contains(name)) throw MissingKeyError("there is no scene \"" + name + "\"");
  Engine& engine = Engine::Get();
  engine.requestedScene = std::move(name);
  engine.isSceneRequested = true;
}

bool Scenes::IsLoadRequested() { return Engine::Get().isSceneRequested; }
void Scenes::End() { Engine::Empty(Root()); }
const std::string& Scenes::ActiveName() { return Engine::Get().activeScene; }
SceneObject& Scenes::Root() { return *Engine::Get().root; }
SceneObject& Scenes::Kept() { return *Engine::Get().kept; }

SceneObject* Scenes::FindActive(std::string_view name) {
  SceneObject* found = nullptr;
  for (SceneObject* top : {&Root(), &Kept()})
    top->Visit([&](SceneObject& one) {
      // Visit cannot stop early, so the first match is held while the walk runs on.
      if (!found && one.IsActive() && one.Name() == name) found = &one;
    });
  return found;
}

void Engine::Empty(SceneObject& top) {
  // Destruction callbacks may create new objects here. These are destroyed as well.
  while (!top.Children().empty() || !top.Components().empty()) {
    if (top.Children().empty())
      top.Components().front()->DestroyNow();
    else
      top.Children().front()->DestroyNow();
  }
}

void Engine::CarryOutSceneLoad() {
  if (!isSceneRequested) return;
  // Cleared first, so that a Load called by the builder stays as a new request.
  isSceneRequested = false;
  Empty(*root);
  activeScene = requestedScene;
  root->SetName(activeScene);
  // A copy, so registering the same name during the build cannot replace the running function.
  Scenes::Builder build = builders->at(activeScene);
  Guarded("Scene " + activeScene, [&] { Build([&] { build(*root); }); });
  routines.SceneWasLoaded();
}

}  // namespace ludo
