#pragma once

#include <mutex>

#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/log.h"
#include "platform/object/scenes.h"

namespace ludo {

// What all singletons have in common, whatever their class.
class ASingleton : public Component {
 public:
  // A restart of the game, as after a log-out, ends all singletons, because they may know things of the former player. A class that returns
  // true here stays.
  virtual bool OutlivesRestart() const { return false; }
};

// Root of everything that exists at most once: services, app-wide managers, per-scene controllers. T is the deriving class itself.
// `Instance` finds the component placed in a scene or makes one; a second one destroys its whole object when it is created. Authored
// tables are filled by the class, never by a scene, because a restart makes the instance anew.
template <class T>
class AMonoSingleton : public ASingleton {
 public:
  // The live T. If there is none yet, this call makes it. None (a null pointer) once the app is quitting, and for an abstract T that no
  // scene holds.
  static T* Instance() {
    if (statics->shuttingDown) {
      Log::Warning("[Singleton] Instance '" + ClassName<T>() + "' already destroyed. Returning null.");
      return nullptr;
    }
    std::scoped_lock lock(statics->lock);
    if (!statics->instance) statics->instance = Scenes::Find<T>();
    if constexpr (!std::is_abstract_v<T>) {
      if (!statics->instance) {
        SceneObject& object = SceneObject::New("");
        // The creation callback calls `Instance()` again. It finds the new component and sees that it is the instance.
        statics->instance = object.Add<T>();
        object.SetName(ClassName<T>() + " (Singleton)");
      }
    }
    return statics->instance.Get();
  }
  // The live T, or none; never makes one.
  static T* InstanceIfAny() { return statics->instance.Get(); }

  void OnCreate() override {
    if (Instance() == this)
      OnInstanceCreated();
    else
      Object().DestroyNow();
  }
  void OnAppQuit() override { statics->shuttingDown = true; }
  // Runs once, when this component has become the instance.
  virtual void OnInstanceCreated() {}

 private:
  struct Statics {
    Ref<T> instance;
    std::recursive_mutex lock;
    bool shuttingDown = false;
  };
  static AppStatic<Statics> statics;
};

template <class T>
AppStatic<typename AMonoSingleton<T>::Statics> AMonoSingleton<T>::statics;

// Base of services: kept across scene loads and initialised once, when created.
template <class T>
class AService : public AMonoSingleton<T> {
 public:
  void OnInstanceCreated() override {
    this->Object().KeepAcrossScenes();
    Initialize();
  }
  virtual void Initialize() { isInitialized = true; }
  bool IsInitialized() const { return isInitialized; }

 private:
  bool isInitialized = false;
};

// Base of app-wide managers: kept across scene loads.
template <class T>
class AManager : public AMonoSingleton<T> {
 public:
  void OnInstanceCreated() override { this->Object().KeepAcrossScenes(); }
};

// Base of controllers that live as long as their scene.
template <class T>
class AController : public AMonoSingleton<T> {
 public:
  void OnInstanceCreated() override { Initialize(); }
  virtual void Initialize() {}
};

}  // namespace ludo
