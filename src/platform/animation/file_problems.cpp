#include "platform/animation/file_problems.h"

#include "platform/base/log.h"

namespace ludo {

void FileProblems::Add(std::string_view field, std::string_view what) {
  // Removes the name and number with which the JSON library begins its messages.
  if (what.starts_with("[json.")) what.remove_prefix(std::min(what.size(), what.find("] ") + 2));
  lines.push_back((field.empty() ? "" : std::string(field) + ": ") + std::string(what));
}

FileProblems::~FileProblems() {
  if (lines.empty()) return;
  std::string text = file + " is broken: ";
  for (const std::string& line : lines) text += (&line == &lines.front() ? "" : "; ") + line;
  Log::Error(text);
}

}  // namespace ludo
