#include "platform/storage/preferences.h"

#include "platform/base/log.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {

Preferences::Preferences(std::filesystem::path file) : file_(std::move(file)) {
  auto text = ReadFile(file_);
  if (!text) return;
  try {
    values_ = ReadJson<OrderedMap<std::string, Scalar>>(std::string_view(*text));
  } catch (const DataError& error) {
    std::filesystem::path aside = file_;
    aside += ".damaged";
    std::error_code ignored;
    std::filesystem::rename(file_, aside, ignored);
    Log::Warning("The preferences were damaged and start anew; the old file is now " + aside.string() + ". " + error.what());
  }
}

int Preferences::GetInt(std::string_view key, int defaultValue) const {
  const Scalar* value = values_.Find(key);
  return value && value->IsInteger() ? static_cast<int>(value->AsInteger()) : defaultValue;
}

float Preferences::GetFloat(std::string_view key, float defaultValue) const {
  const Scalar* value = values_.Find(key);
  return value && value->IsFraction() ? static_cast<float>(value->AsNumber()) : defaultValue;
}

std::string Preferences::GetText(std::string_view key, std::string_view defaultValue) const {
  if (auto* make = unmadeTexts_.Find(key)) {
    values_[key] = (*make)();
    unmadeTexts_.Erase(key);
  }
  const Scalar* value = values_.Find(key);
  return value && value->IsText() ? *value->AsText() : std::string(defaultValue);
}

void Preferences::SetTextLater(std::string_view key, std::function<std::string()> make) {
  values_[key] = std::string();
  unmadeTexts_[key] = std::move(make);
  isChanged_ = true;
}

void Preferences::Set(std::string_view key, Scalar value) {
  unmadeTexts_.Erase(key);
  Scalar& place = values_[key];
  if (place == value) return;
  place = std::move(value);
  isChanged_ = true;
}

void Preferences::Delete(std::string_view key) {
  unmadeTexts_.Erase(key);
  isChanged_ |= values_.Erase(key);
}

void Preferences::DeleteAll() {
  isChanged_ |= !values_.empty();
  values_.clear();
  unmadeTexts_.clear();
}

void Preferences::Flush() {
  isSaveAsked_ = false;
  if (!isChanged_ || file_.empty()) return;
  for (auto& [key, make] : std::exchange(unmadeTexts_, {})) values_[key] = make();
  try {
    ReplaceFile(file_, WriteJson(values_));
    isChanged_ = false;
  } catch (const std::filesystem::filesystem_error& error) {
    Log::Error(std::string("The preferences can't be saved: ") + error.what());
  }
}

}  // namespace ludo
