#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

namespace ludo::backend {

// A text that many answers contain, plain and compressed. It is compressed only once, when an answer first needs that. Any thread may use
// it.
class PackedText {
 public:
  PackedText() = default;
  explicit PackedText(std::string text) : text(std::move(text)) {}
  PackedText(PackedText&& other) noexcept : text(std::move(other.text)) {}
  PackedText& operator=(PackedText&& other) noexcept {
    text = std::move(other.text);
    return *this;
  }

  const std::string& Plain() const { return text; }

 private:
  friend class TextWriter;
  void Pack() const;

  std::string text;
  mutable std::once_flag isPacked;
  mutable std::string packed;  // whole deflate blocks that refer to nothing before them
  mutable uint32_t checksum = 0;
};

// Puts a text together, plain or as one gzip member, without compressing anything again.
class TextWriter {
 public:
  enum class Form { Plain, Gzip };
  explicit TextWriter(Form form);

  void Add(const PackedText& part);
  // Adds a few words between the packed texts. They are not compressed.
  void Add(std::string_view words);
  std::string Finish();

 private:
  void Count(uint32_t checksum, size_t bytes);

  const Form form;
  std::string out;
  uint32_t checksum = 0;
  size_t length = 0;
};

}  // namespace ludo::backend
