/*
 * Keeps values in memory and notes under which keys they changed. `TakeChanges` hands these over
 * as plain values, and `Write` puts them into a database table, so the two can run at different
 * times. A text set by `SetTextLater` waits as a function until `GetText` or `TakeChanges` needs
 * it. Reading from a database or JSON fills in values without marking them as changed.
 */
#include "platform/storage/preferences.h"

#include "platform/record/record_json.h"
#include "platform/storage/database.h"

namespace ludo {

int Preferences::GetInt(std::string_view key, int defaultValue) const {
  // Types aren't converted: under a key that holds a fraction, this returns the default.
  const Scalar* value = values.Find(key);
  return value && value->IsInteger() ? static_cast<int>(value->AsInteger()) : defaultValue;
}

float Preferences::GetFloat(std::string_view key, float defaultValue) const {
  const Scalar* value = values.Find(key);
  return value && value->IsFraction() ? static_cast<float>(value->AsNumber()) : defaultValue;
}

std::string Preferences::GetText(std::string_view key, std::string_view defaultValue) const {
  // The text replaces its function, so later reads don't make it again. The key stays marked as
  // changed if it was.
  if (auto* make = unmadeTexts.Find(key)) {
    values[key] = (*make)();
    unmadeTexts.Erase(key);
  }
  const Scalar* value = values.Find(key);
  return value && value->IsText() ? *value->AsText() : std::string(defaultValue);
}

void Preferences::SetTextLater(std::string_view key, std::function<std::string()> make) {
  // The empty text holds the place, so that `Has` finds the key and `Delete` and `ChangeAll`
  // notice it.
  values[key] = std::string();
  unmadeTexts[key] = std::move(make);
  changedKeys[key] = true;
}

void Preferences::Set(std::string_view key, Scalar value) {
  // Otherwise the waiting function would later overwrite the new value.
  unmadeTexts.Erase(key);
  Scalar& place = values[key];
  // Setting the same value again causes no write to the database.
  if (place == value) return;
  place = std::move(value);
  changedKeys[key] = true;
}

void Preferences::Delete(std::string_view key) {
  unmadeTexts.Erase(key);
  if (values.Erase(key)) changedKeys[key] = true;
}

void Preferences::DeleteAll() {
  // Must come before the clearing, since it takes the keys from `values`.
  ChangeAll();
  values.clear();
  unmadeTexts.clear();
}

void Preferences::ChangeAll() {
  for (const auto& [key, value] : values) changedKeys[key] = true;
}

bool Preferences::ReadFrom(Database& database) {
  if (database.QueryRows("SELECT 1 FROM sqlite_master WHERE name='Preferences'").empty()) return false;
  for (Database::Row& row : database.QueryRows("SELECT Key, Value FROM Preferences")) {
    const std::string key = row[0].AsText().value_or("");
    if (!changedKeys.Contains(key)) values[key] = std::move(row[1]);
  }
  return true;
}

void Preferences::ReadFrom(std::string_view json) {
  // The whole text is parsed before the first value is set, so a damaged one leaves everything as
  // it was.
  for (auto& [key, value] : ReadJson<OrderedMap<std::string, Scalar>>(json))
    if (!changedKeys.Contains(key)) values[key] = std::move(value);
}

std::string Preferences::ShortValues() const {
  constexpr size_t longest = 256;
  OrderedMap<std::string, Scalar> shortValues;
  // A text of 256 bytes is still included, one of 257 isn't. Texts not made yet are left out
  // whatever their length, and stay unmade.
  for (const auto& [key, value] : values)
    if (value.Text().size() <= longest && !unmadeTexts.Contains(key)) shortValues[key] = value;
  return WriteJson(shortValues);
}

Preferences::Changes Preferences::TakeChanges() {
  Changes changes;
  // Empties `changedKeys` before any text is made, so the next call starts from nothing.
  for (const auto& [key, _] : std::exchange(changedKeys, {})) {
    if (auto* make = unmadeTexts.Find(key)) {
      values[key] = (*make)();
      unmadeTexts.Erase(key);
    }
    const Scalar* value = values.Find(key);
    // An empty Scalar tells `Write` to delete the row.
    changes[key] = value ? *value : Scalar();
  }
  return changes;
}

void Preferences::Write(Database& database, const Changes& changes) {
  // `Value` has no type, so SQLite stores whole numbers, fractions and texts as they come.
  // `GetInt` and `GetFloat` depend on getting back the same type.
  database.Execute("CREATE TABLE IF NOT EXISTS Preferences (Key TEXT PRIMARY KEY, Value)");
  for (const auto& [key, value] : changes) {
    if (value.IsNone())
      database.Execute("DELETE FROM Preferences WHERE Key=?", {key});
    else
      database.Execute("INSERT OR REPLACE INTO Preferences VALUES (?, ?)", {key, value});
  }
}

}  // namespace ludo
