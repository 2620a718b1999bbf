#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

class Database;

// The small facts that outlive the app: whole numbers, fractions and texts under fixed keys. All values live in memory, so that reading and
// writing cost nothing. Their owner reads them from a database at the start, and writes the changes there at the end of each frame. Used on
// the main thread only.
class Preferences {
 public:
  // The value under `key`, or the default when there is none of this kind.
  int GetInt(std::string_view key, int defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  std::string GetText(std::string_view key, std::string_view defaultValue = "") const;
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  // For a long text that changes often. `make` runs only when the text is read or saved, so at most once a frame.
  void SetTextLater(std::string_view key, std::function<std::string()> make);

  bool Has(std::string_view key) const { return values.Contains(key); }
  void Delete(std::string_view key);
  void DeleteAll();

  // Takes over the values of a database, except under keys that have changed here before. False when the database has never held
  // preferences.
  bool ReadFrom(Database& database);
  // The same with a text from `ShortValues`. Throws DataError and changes nothing when it is damaged.
  void ReadFrom(std::string_view json);
  // A JSON text of all values but the long texts.
  std::string ShortValues() const;
  // The values that have changed since the last call, by key; none for a deleted one.
  using Changes = OrderedMap<std::string, Scalar>;
  Changes TakeChanges();
  // Marks all values as changed, so that they are written to a database that lacks them.
  void ChangeAll();
  static void Write(Database& database, const Changes& changes);

 private:
  void Set(std::string_view key, Scalar value);

  mutable OrderedMap<std::string, Scalar> values;
  mutable OrderedMap<std::string, std::function<std::string()>> unmadeTexts;  // `values` has an empty text for each
  OrderedMap<std::string, bool> changedKeys;
};

}  // namespace ludo
