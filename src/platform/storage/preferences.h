#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

// The small facts that outlive the app outside its database: whole numbers, fractions and texts under fixed keys. All values live in
// memory, so that reading and writing cost nothing; the app's loop flushes them at the end of a frame in which Save was asked for,
// when the app is paused and when it quits. Used on the main thread only.
class Preferences {
 public:
  // Keeps everything in memory, for tests and headless runs.
  Preferences() = default;
  // Reads `file` if there is one. A damaged one is set aside under another name, and the preferences start empty.
  explicit Preferences(std::filesystem::path file);

  // The value under `key`, or the default when there is none of this kind.
  int GetInt(std::string_view key, int defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  std::string GetText(std::string_view key, std::string_view defaultValue = "") const;
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  // A long text that changes much more often than it is needed: it is made when somebody reads it or the file is written.
  void SetTextLater(std::string_view key, std::function<std::string()> make);

  bool Has(std::string_view key) const { return values.Contains(key); }
  void Delete(std::string_view key);
  void DeleteAll();

  // Asks for the values to be written soon; what is not saved this way is written by the next Flush all the same.
  void Save() { isSaveAsked = true; }
  bool IsSaveAsked() const { return isSaveAsked; }
  // Writes what has changed. When that fails the old file stays as it was, and the next Flush tries again.
  void Flush();
  // The same, but the engine's worker does the slow part. While it is still busy with the last one, the save stays asked for.
  void FlushInBackground();

 private:
  // Shared with the worker while it writes.
  struct Writing {
    std::atomic<bool> isUnderWay = false, hasFailed = false;
  };
  void Set(std::string_view key, Scalar value);
  std::optional<std::string> TakeChanges();
  static void Write(const std::filesystem::path& file, std::string_view text, Writing& writing);

  std::filesystem::path file;
  mutable OrderedMap<std::string, Scalar> values;
  mutable OrderedMap<std::string, std::function<std::string()>> unmadeTexts;  // their places in values are empty texts
  bool isChanged = false, isSaveAsked = false;
  std::shared_ptr<Writing> writing = std::make_shared<Writing>();
};

}  // namespace ludo
