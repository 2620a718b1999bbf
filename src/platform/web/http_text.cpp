/*
 * Finds headers by name and converts text to and from the percent escapes of URLs and forms, byte
 * by byte and without any state.
 */
#include <cctype>

#include "platform/base/unicode.h"
#include "platform/web/http.h"

// Headers, addresses and forms as text. These functions need no transfer, so the server uses them too.

namespace ludo {
namespace {

std::string FindHeader(const HttpHeaders& headers, std::string_view name) {
  // When a name occurs more than once, the first value wins.
  for (auto& [key, value] : headers)
    if (EqualsIgnoringCase(key, name)) return value;
  return "";
}

}  // namespace

std::string HttpRequest::Header(std::string_view name) const { return FindHeader(headers, name); }
std::string HttpResponse::Header(std::string_view name) const { return FindHeader(headers, name); }

std::string Http::Escape(std::string_view text) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string escaped;
  for (char c : text) {
    auto byte = static_cast<unsigned char>(c);
    if ((byte < 128 && std::isalnum(byte)) || std::string_view("-_.~").find(c) != std::string_view::npos) {
      escaped += c;
    } else {
      // A space, byte 0x20, becomes "%20". A character of several bytes gets one escape for each:
      // "é" in UTF-8 becomes "%C3%A9".
      escaped += '%';
      escaped += digits[byte >> 4];
      escaped += digits[byte & 15];
    }
  }
  return escaped;
}

std::string Http::Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); i++) {
    // A "%" without two hex digits after it stays, as in "100%". The loop skips the digits it has
    // used, so "%2541" becomes "%41" and isn't decoded again.
    const bool isEscape = text[i] == '%' && i + 2 < text.size() && std::isxdigit(static_cast<uint8_t>(text[i + 1])) &&
                          std::isxdigit(static_cast<uint8_t>(text[i + 2]));
    plain += isEscape ? static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16)) : text[i];
    if (isEscape) i += 2;
  }
  return plain;
}

std::string Http::EncodeForm(const HttpHeaders& fields) {
  std::string form;
  for (auto& [name, value] : fields) form += (form.empty() ? "" : "&") + Escape(name) + "=" + Escape(value);
  return form;
}

}  // namespace ludo
