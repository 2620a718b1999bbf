#pragma once

#include <exception>
#include <memory>

#include "core/ui/problem_explanation_dialog.h"
#include "platform/loop/task.h"
#include "screens/loading/loading_bar.h"
#include "services/startup/scene_controller.h"

namespace ludo {

struct ConfigDataModel;
struct ServiceStatusesDataModel;
struct UserDataModel;

// Controls the scene "Loading". It gets the configuration and the player from the backend, or from the device if that fails, makes the
// game's records from them, starts the services and loads the next scene. If it can't go on, a dialog offers to try again. A player who is
// saved on the device is never replaced by a new one.
class LoadingController : public SceneController {
 public:
  // Adds the picture, the bar and the controller to a canvas.
  static LoadingController& Build(SceneObject& parent);

  void OnStart() override;

 private:
  using ConfigPtr = std::shared_ptr<ConfigDataModel>;
  using UserPtr = std::shared_ptr<UserDataModel>;
  static constexpr int DefaultRetryDelayInMilliseconds = 1000;
  static constexpr int ABTestFetchTimeOut = 20;  // seconds

  // --- the start, and the way to the models ---
  void StartEarlyServices();
  Task<> Load();
  void InitFirstSessionInfo();
  void InitAppVersion();
  Task<> CheckInternetConnectionAndInit();
  Task<bool> FetchBasicData(bool isForBackend);
  void ReInitDataTask();
  Task<> InitOffline();
  static void SaveUserData(const UserDataModel& userData);

  // --- when it can't go on ---
  // Whether the app has been restarted meanwhile. If so, this start must not store or show anything any more.
  bool IsSuperseded() const;
  // Runs the steps until they end, fail or are superseded.
  Routine Supervised(Routine steps);
  void Fail(const std::exception_ptr& error);
  void OfferRetry(EUnexpectedProblemType problem);
  Task<> Retry();

  // --- from the models to the records ---
  Routine InitData(ConfigPtr configDataModel, UserPtr userDataModel);
  // Puts the newest record of the player into `userDataModel`. The player's races must come from that record, too, or a prize could be
  // claimed twice.
  Routine InitUser(UserPtr& userDataModel);
  static Task<UserPtr> SyncUserDataModel(UserPtr userDataModel);
  static void InitServices(const ServiceStatusesDataModel& serviceStatusesDataModel);

  // --- the way out ---
  Routine LoadNextScene();
  void SendAppLaunchAnalyticsEvent() const;

  Ref<LoadingBar> bar;

  int loadingManualRetryCount = 0;
  bool areSessionFactsKnown = false;
  Task<UserPtr> getUserTask;
  Task<ConfigPtr> getConfigDataTask;
  Task<> getLocalizeDataTask;
  Task<bool> dataTask;  // true when both the player and the configuration have arrived
  Task<bool> checkInternet;
};

}  // namespace ludo
