#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/record/json_tree.h"
#include "platform/storage/resources.h"

namespace ludo {

struct Field;
class FieldType;
class RecordClass;

// Looks for mistakes in the files of the content, which people write by hand: members that no field has, values that don't fit, pictures
// that don't exist, and sections without which no game can be played. Only the people who publish these files are told of mistakes. An app
// leaves out what it doesn't know, because a newer version may know it.
class ContentFiles {
 public:
  // `published` is the folder of the pictures that a server adds to those of the game; none when it isn't known here.
  explicit ContentFiles(const Resources& resources, std::optional<std::filesystem::path> published = {});

  // Checks all files of the configuration and of the texts that servers publish.
  void CheckConfiguration();
  // Checks a file that holds a record of the class `expected`. With `member`, the file's member of this name must hold a list of such
  // records.
  void Check(const std::string& file, const RecordClass& expected, const std::string& member = "");
  // The mistakes found so far. Each begins with its file and line.
  const std::vector<std::string>& Mistakes() const { return mistakes; }

 private:
  JsonTree Read(const std::filesystem::path& file);
  // Only for files without other mistakes.
  void CheckNothingIsMissing();
  bool HasObject(const JsonTree& json, const std::string& member);
  void CheckCity(const JsonTree& cityTemplate, const JsonTree& city, const std::string& file);
  void CheckRecord(const RecordClass& expected, const JsonTree& json);
  void CheckValue(const Field& field, const FieldType& type, const JsonTree& json, const std::string& place);
  bool HasPicture(const std::string& name) const;
  void Note(const std::string& place, const std::string& mistake);

  const Resources& resources;
  const std::optional<std::filesystem::path> published;
  std::set<std::string, std::less<>> pictures;
  std::vector<std::string> mistakes;
  std::set<std::string> noted;  // the same without the names of cities
  std::string filling;          // the city's file that fills the template just now
};

}  // namespace ludo
