#pragma once

#include <chrono>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/draw/sprite.h"
#include "platform/loop/routine.h"
#include "platform/loop/task.h"

namespace ludo {

class Graphic;
class Image;
class RectTransform;
class SceneObject;

// Rules that many screens and services share: how amounts and countdowns read, where the day ends, what chance decides, where pictures lie.
class Util {
 public:
  static constexpr int ShortBoardLegTileCount = 4;  // tiles on a leg of the small board
  static constexpr int SixDiceMaxCount = 3;         // sixes in a row that end a turn
  static constexpr int RerollPrice = 3;             // gems
  static constexpr int DiceMaxNumber = 6;
  static constexpr const char* CitiesSkeletalAnimations = "cities/";  // below assets/skeletons

  // --- texts ---
  // An amount as short as the screens need it: "999", "12 345", "123.4k", "1.5kk". `separator` stands between the groups.
  static std::string NumberToFormattedText(int number, std::string_view separator);
  static std::string NumberToFormattedTextWithSpace(int number) { return NumberToFormattedText(number, " "); }
  // An amount of money with a point and two decimals: "5.00".
  static std::string PriceText(double price);
  // A countdown in its two largest units, "1d 1h " or "5m 7s "; most end with a space.
  static std::string IntToTimer(int seconds);
  // How the name of a player reads on a screen. Strangers and log-in providers can have names that the fonts can't show, such as only
  // emojis. Such a player is shown as "Passenger", like new players. The stored name stays as it is.
  static std::string ShownName(std::string_view name);

  // --- days ---
  // From the server's present time to its next midnight (UTC): more than 0, at most a day.
  static double GetRemainingTimeInSecondsTillEndOfDay();
  static std::chrono::sys_seconds StartOfTheNextDay(std::chrono::sys_seconds date);
  static constexpr int HoursToSeconds(int hours) { return hours * 60 * 60; }
  // Whether so many whole days have passed since the app was first started on this device.
  static bool CheckIsXDayPassed(int days);
  static bool CheckIsDayZeroPassed() { return CheckIsXDayPassed(1); }

  // --- network and tasks ---
  // Whether there is any connection, without trying it.
  static bool IsInternetReachable();
  // Completes when `predicate` returns true. It is asked at once and then every `sleep` milliseconds. If it throws, the task fails.
  static Task<> WaitUntil(std::function<bool()> predicate, int sleep = 100);
  // Whether all tasks succeeded. Failures are logged.
  static Task<bool> TaskWhenAll(std::vector<Task<>> tasks);

  // --- chance ---
  // Draws an index with the chances that the weights give; -1 when there are no weights and, very rarely, also when there are.
  static int CalculatePossibilityByWeight(std::span<const float> weights);
  static bool CalculatePossibilityByPercent(float percent);
  // The numbers from `rangeMin` to `rangeMax` that are not in the list, in ascending order.
  static std::vector<int> FindMissingNumbers(std::span<const int> numbers, int rangeMin, int rangeMax);
  // The numbers between the smallest and the largest number of the list that are not in the list. Throws NoElementsError for an empty list.
  static std::vector<int> FindMissingNumbers(std::span<const int> numbers);
  // A random text from "000" to "999".
  static std::string GetRandomNumberFormatted();

  // --- pictures ---
  // Whether an address is not one of the game's own pictures.
  static bool IsExternalUrl(std::string_view url);
  // The ending of the file name in an address, such as ".png"; empty when the name has none.
  static std::string GetExtensionFromUrl(std::string_view url);
  // The file in which the picture of a web address is kept: under the picture folder of the device, whatever the address says. Empty, with
  // an error report, when the address names no file.
  static std::string GetLocalPathFromUrl(std::string_view url);
  // Loads the picture of a player and calls back with it, now or in a later frame, unless the callback's owner is gone by then. Never calls
  // back when there is no picture.
  static void SetPlayerAvatar(const std::string& avatarUrl, Callback<void(SpritePtr)> onImageReady, bool isAvatarEmbedded);
  // Loads the picture of an address into an image. The picture that was asked for last stays, also when an earlier one arrives later.
  static void ShowPicture(Image& image, const std::string& url, bool isEmbedded);
  // Makes a background so wide that its picture isn't distorted at the present height.
  static void AlignBackgroundSprite(const Image& backgroundImage, RectTransform& background);
  // The name of the skeleton that the configuration's map gives a city. Throws MissingKeyError when the app has none of that name.
  static std::string GetCitySkeletalAnimation(const std::string& path);

  // --- the clipboard ---
  static void CopyToClipboard(std::string_view textToCopy);
  static std::string GetClipboardText();

  // --- the screen ---
  // The screen's shorter side in inches, and its longer side divided by the shorter.
  static float GetScreenWidth();
  static float GetScreenAspectRatio();

  // --- scene objects ---
  enum class Removal { AtEndOfFrame, Immediate };
  // Destroys the scene objects of all entries, the last one first, and empties the list.
  template <class T>
  static void RemoveObjectsAndClearList(std::vector<Ref<T>>& list, Removal removal = Removal::AtEndOfFrame) {
    for (auto item = list.rbegin(); item != list.rend(); ++item) {
      if (!*item) continue;
      const auto remove = [removal](auto& object) { removal == Removal::Immediate ? object.DestroyNow() : object.Destroy(); };
      if constexpr (requires(T & component) { component.Object(); })
        remove((*item)->Object());
      else
        remove(**item);
    }
    list.clear();
  }
  // Switches an object on and lets it appear, or lets it disappear and switches it off, within so many seconds of game time. Goes on while
  // the object's parents are hidden, but ends with the scene. The latest call for an object counts.
  static void SetActiveWithFade(SceneObject& object, bool show, float time);
  // Moves the opacity of a graphic to a target, by `animationSpeed` a second of game time.
  static Routine LerpTransparencyCoroutine(Ref<Graphic> graphic, float targetAlpha, float animationSpeed, Callback<void()> onComplete);
};

}  // namespace ludo
