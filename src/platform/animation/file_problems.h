#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// Collects what is wrong in a data file while everything else in it is still read, and logs it in one line at the end.
class FileProblems {
 public:
  explicit FileProblems(std::string file) : file(std::move(file)) {}
  FileProblems(const FileProblems&) = delete;
  ~FileProblems();

  void Add(std::string_view field, std::string_view what);
  // Runs `read`. If it throws, the error is noted as a problem of this field.
  template <class F>
  void Try(std::string_view field, F&& read) {
    try {
      read();
    } catch (const std::exception& error) {
      Add(field, error.what());
    }
  }
  bool IsEmpty() const { return lines.empty(); }

 private:
  std::string file;
  std::vector<std::string> lines;
};

}  // namespace ludo
