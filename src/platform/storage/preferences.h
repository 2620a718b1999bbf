#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

class Database;

// Small values that the game keeps from one start to the next: whole numbers, fractions and texts under fixed keys. All of them live in
// memory, so that reading and writing cost nothing. The owner of this object reads them from a database at the start, and writes the
// changes there at the end of each frame. Used on the main thread only.
class Preferences {
 public:
  // The value under `key`, or `defaultValue` when there is none of this type.
  int GetInt(std::string_view key, int defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  std::string GetText(std::string_view key, std::string_view defaultValue = "") const;
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  // Sets a long text that changes often. `make` runs only when the text is read or saved, so that changes in between cost nothing.
  void SetTextLater(std::string_view key, std::function<std::string()> make);

  bool Has(std::string_view key) const { return values.Contains(key); }
  void Delete(std::string_view key);
  void DeleteAll();

  // Takes over the values of a database, except under keys that have already changed here. Returns false when the database has never held
  // preferences.
  bool ReadFrom(Database& database);
  // Takes over the values of a text from `ShortValues`, except under keys that have already changed here. Throws DataError and changes
  // nothing when the text is damaged.
  void ReadFrom(std::string_view json);
  // A JSON text of all values but the long texts.
  std::string ShortValues() const;
  // The new values of changed keys. A deleted key has an empty Scalar. `TakeChanges` returns the changes since its last call.
  using Changes = OrderedMap<std::string, Scalar>;
  Changes TakeChanges();
  // Marks all values as changed, so that they are written to a database that lacks them.
  void ChangeAll();
  static void Write(Database& database, const Changes& changes);

 private:
  void Set(std::string_view key, Scalar value);

  mutable OrderedMap<std::string, Scalar> values;
  mutable OrderedMap<std::string, std::function<std::string()>> unmadeTexts;  // texts not made yet; `values` has an empty text for each
  OrderedMap<std::string, bool> changedKeys;
};

}  // namespace ludo
