#include "platform/storage/preferences.h"

#include "platform/base/log.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
  auto text = ReadFile(file);
  if (!text) return;
  try {
    values = ReadJson<OrderedMap<std::string, Scalar>>(std::string_view(*text));
  } catch (const DataError& error) {
    std::filesystem::path aside = file;
    aside += ".damaged";
    std::error_code ignored;
    std::filesystem::rename(file, aside, ignored);
    Log::Warning("The preferences were damaged and start anew; the old file is now " + aside.string() + ". " + error.what());
  }
}

int Preferences::GetInt(std::string_view key, int defaultValue) const {
  const Scalar* value = values.Find(key);
  return value && value->IsInteger() ? static_cast<int>(value->AsInteger()) : defaultValue;
}

float Preferences::GetFloat(std::string_view key, float defaultValue) const {
  const Scalar* value = values.Find(key);
  return value && value->IsFraction() ? static_cast<float>(value->AsNumber()) : defaultValue;
}

std::string Preferences::GetText(std::string_view key, std::string_view defaultValue) const {
  if (auto* make = unmadeTexts.Find(key)) {
    values[key] = (*make)();
    unmadeTexts.Erase(key);
  }
  const Scalar* value = values.Find(key);
  return value && value->IsText() ? *value->AsText() : std::string(defaultValue);
}

void Preferences::SetTextLater(std::string_view key, std::function<std::string()> make) {
  values[key] = std::string();
  unmadeTexts[key] = std::move(make);
  isChanged = true;
}

void Preferences::Set(std::string_view key, Scalar value) {
  unmadeTexts.Erase(key);
  Scalar& place = values[key];
  if (place == value) return;
  place = std::move(value);
  isChanged = true;
}

void Preferences::Delete(std::string_view key) {
  unmadeTexts.Erase(key);
  isChanged |= values.Erase(key);
}

void Preferences::DeleteAll() {
  isChanged |= !values.empty();
  values.clear();
  unmadeTexts.clear();
}

std::optional<std::string> Preferences::TakeChanges() {
  isSaveAsked = false;
  isChanged |= writing->hasFailed.exchange(false);
  if (!isChanged || file.empty()) return {};
  isChanged = false;
  for (auto& [key, make] : std::exchange(unmadeTexts, {})) values[key] = make();
  return WriteJson(values);
}

void Preferences::Write(const std::filesystem::path& file, std::string_view text, Writing& writing) {
  try {
    ReplaceFile(file, text);
  } catch (const std::filesystem::filesystem_error& error) {
    Log::Error(std::string("The preferences can't be saved: ") + error.what());
    writing.hasFailed = true;
  }
}

void Preferences::Flush() {
  if (const auto text = TakeChanges()) Write(file, *text, *writing);
}

void Preferences::FlushInBackground() {
  if (writing->isUnderWay) return;
  auto text = TakeChanges();
  if (!text) return;
  writing->isUnderWay = true;
  Engine::Get().QueueWork([file = file, text = std::move(*text), writing = writing] {
    Write(file, text, *writing);
    writing->isUnderWay = false;
  });
}

}  // namespace ludo
