#pragma once

#include <algorithm>

#include "data/records/config_data.h"

namespace ludo {

struct ItemModel;

// Helpers for finding records, for copying them, and for making them from models. Only .cpp files include this header.

inline std::string Text(const MaybeText& text) { return text.value_or(""); }

// Reads a colour that a model gives without its "#". White when the text is no colour.
Color ReadColor(const MaybeText& hex);

enum class ImagePriority { Ordinary, Important };

// Loads a picture in advance, so that the screens have it at once.
void PreloadImage(const std::string& url, bool isEmbedded);
// Loads a picture and calls `store` with it, at once or in a later frame. If `record` is gone by then, `store` isn't called. An empty
// address loads nothing.
void LoadImage(Data& record, const std::string& url, std::function<void(SpritePtr)> store, bool isEmbedded = true,
               ImagePriority priority = ImagePriority::Ordinary);
// Loads a picture into a field of a record.
template <class T, class Base>
void LoadImage(T& record, SpritePtr Base::*field, const std::string& url, bool isEmbedded = true,
               ImagePriority priority = ImagePriority::Ordinary) {
  LoadImage(
      record, url, [&record, field](SpritePtr sprite) { record.*field = std::move(sprite); }, isEmbedded, priority);
}

// Reports wrong configuration data to the operators. The caller then goes on without it.
void ReportDataError(const std::string& message);

// The first element for which `test` holds; none when there is none.
template <class List, class Test>
auto FindFirst(const List& list, Test test) {
  using Element = std::remove_cvref_t<decltype(*list.begin())>;
  auto found = std::find_if(list.begin(), list.end(), [&](const Element& element) { return element && test(*element); });
  return found == list.end() ? Element() : *found;
}
template <class List>
auto FindById(const List& list, const std::string& id) {
  return FindFirst(list, [&](const auto& element) { return element.id == id; });
}

// The configuration in which records look each other up: the one that is being built at the moment, otherwise that of DataManager. Can be
// none.
std::shared_ptr<ConfigData> CurrentConfig();

// As long as this object exists, records look each other up in the given configuration.
class ConfigUnderConstruction {
 public:
  explicit ConfigUnderConstruction(std::shared_ptr<ConfigData> config);
  ~ConfigUnderConstruction();
  ConfigUnderConstruction(const ConfigUnderConstruction&) = delete;

 private:
  std::shared_ptr<ConfigData> before;
};

// The record of this id in a section of the current configuration.
template <class T>
std::shared_ptr<T> FindConfigured(DataList<T> ConfigData::*section, const std::string& id) {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  return config ? FindById((*config).*section, id) : nullptr;
}
// The configured collectible with this id. The first function looks only among items of one type, the second among all.
std::shared_ptr<CollectionItemData> FindConfiguredItem(CollectionItemType type, const std::string& id);
std::shared_ptr<CollectionItemData> FindConfiguredItem(const std::string& id);
// The collectibles that a model names, with null for each that is not configured.
DataList<CollectionItemData> FindItems(const RecordList<ItemModel>& models);

// A new record for each model, made by its Init.
template <class T, class Model>
DataList<T> MakeRecords(const RecordList<Model>& models) {
  DataList<T> records;
  for (const std::shared_ptr<Model>& model : models) {
    if (!model) continue;
    records.push_back(std::make_shared<T>());
    records.back()->Init(*model);
  }
  return records;
}
// Like `MakeRecords`, but for small records that are kept by value.
template <class T, class Model>
std::vector<T> MakeValues(const RecordList<Model>& models) {
  std::vector<T> values;
  for (const std::shared_ptr<Model>& model : models)
    if (model) values.emplace_back().Init(*model);
  return values;
}

}  // namespace ludo
