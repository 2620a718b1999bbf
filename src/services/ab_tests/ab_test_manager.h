#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/base/ordered_map.h"
#include "services/ab_tests/ab_test_info.h"

namespace ludo {

// Knows the game's A/B tests, enrols the player in them while the game loads, and puts their values in force. The backend's configuration
// says which tests run, the remote configuration gives the values, and the cache remembers who takes part: once in a test, always in it.
class ABTestManager : public AManager<ABTestManager> {
 public:
  static constexpr const char *DefaultGameModeKey = "defaultGameMode", *DefaultPlayerModeKey = "defaultPlayerMode",
                              *IsSimpleBoardKey = "isSimpleBoard", *HasZumvekModeBlockerKey = "hasZumvekModeBlocker",
                              *HasPreDeployedTokensKey = "preDeployedTokens", *PreDeployedTokenPositionsKey = "predeployedTokenPositions",
                              *HasBotPersonalityKey = "botPersonality", *GameLoopingKey = "gameLooping", *SkipTutorialKey = "skipTutorial",
                              *GameModeKey = "gameMode", *LeaderboardVariantKey = "leaderboardVariant",
                              *ABTestForCountDownKey = "countDownTimer", *BannerAdsPositionKey = "bannerAdsPosition";

  // Registers the tests. Must be called before the fetch starts.
  void InitABTests();
  const OrderedMap<std::string, Scalar>& Defaults() const { return defaults; }
  // Starts to listen for the end of the fetch. Must be called right after the fetch has started.
  void OnABTestServiceInit();
  // Called when the configuration has been loaded. Starts the tests that have waited for it.
  void OnDataFetched();

  // The remote value if the fetch has ended and the player is in the key's test, otherwise the default. Throws for an unknown key.
  std::string GetStringValue(const std::string& key) const;
  bool GetBoolValue(const std::string& key) const;
  int64_t GetLongValue(const std::string& key) const;
  bool ShouldUseDefaultValue(const std::string& key) const;

 private:
  // The default value of a key while it applies; none while the remote value does.
  const Scalar* DefaultInForce(const std::string& key) const;
  void SwitchOnTrials();
  void StartABTestsIfConfigDataInited(bool fetchSuccess);
  void StartABTests(bool fetchSucceed);
  void StartABTestFor(bool fetchSucceed, const ABTestInfo& aBTestInfo, bool isLoadingSceneCompleted);
  void SendABTestInited(bool fetchSucceed);
  void SendABTestStart(const std::string& eventName);

  void SetABTestDataForGameMode(const std::string& key);
  void SetABTestDataForPlayerMode(const std::string& key);
  void SetABTestDataForSimpleBoard(const std::string& key);
  void SetABTestDataForZumvekModeBlocker(const std::string& key);
  void SetABTestDataPreDeployedTokens(const std::string& key);
  void SetABTestDataPreDeployedTokenPositions(const std::string& key);
  void SetABTestDataBotPersonality(const std::string& key);
  void SetABTestDataForGameLoop(const std::string& key);
  void SetABTestDataForSkipTutorial(const std::string& key);
  void SetABTestGameMode(const std::string& key);
  void SetABTestDataLeaderboardVariant(const std::string& key);
  void SetABTestCountDownTime(const std::string& key);
  void SetABTestBannerAdsPosition(const std::string& key);

  std::vector<ABTestInfo> ABTests;
  OrderedMap<std::string, Scalar> defaults;
  Event<> onFetch;
  bool remoteConfigFetchCompleted = false;
};

}  // namespace ludo
