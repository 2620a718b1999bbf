/*
 * Builds a city's configuration by copying the template and replacing the names in its texts. Fill
 * walks down objects and lists and gives texts to FillText, which gets its values from Value.
 */
#include "data/models/city_template.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/base/errors.h"

namespace ludo {
namespace {

using Json = JsonTree;

struct Filler {
  const Json &shared, &city;

  Json Fill(const Json& part) const {
    if (part.is_string()) return FillText(part.get_ref<const std::string&>());
    Json filled = part;
    // A lone number or boolean is iterated as one element, itself. The test leaves it alone;
    // without it, Fill would call itself forever.
    for (Json& member : filled)
      if (member.is_structured() || member.is_string()) member = Fill(member);
    return filled;
  }

  Json FillText(const std::string& text) const {
    const size_t first = text.find('$');
    if (first == std::string::npos) return text;
    size_t end = EndOfName(text, first);
    if (first == 0 && end == text.size()) return Value(text.substr(1));
    // With a fee of 5, "$fee*0.5" gives 2.5 and so 2; with 7 it gives 3.5 and so 4.
    if (first == 0 && text[end] == '*') return std::llrint(Number(text.substr(1, end - 1)) * std::stod(text.substr(end + 1)));
    std::string filled;
    for (size_t at = 0; at < text.size(); at = end) {
      const size_t name = std::min(text.find('$', at), text.size());
      filled += text.substr(at, name - at);
      end = EndOfName(text, name);
      // Inside a longer text the value must itself be a text; for a number, get throws.
      if (name < text.size()) filled += Value(text.substr(name + 1, end - name - 1)).get<std::string>();
    }
    return filled;
  }

  // An underscore ends a name: "$id_big" looks up "id".
  static size_t EndOfName(const std::string& text, size_t dollar) {
    const auto isPart = [](unsigned char letter) { return std::isalnum(letter) != 0; };
    const auto from = text.begin() + static_cast<std::ptrdiff_t>(std::min(dollar + 1, text.size()));
    return static_cast<size_t>(std::find_if_not(from, text.end(), isPart) - text.begin());
  }

  double Number(const std::string& name) const {
    const Json value = Value(name);
    if (!value.is_number()) throw DataError("\"" + name + "\" is no number");
    return value.get<double>();
  }

  Json Value(const std::string& name) const {
    if (const auto own = city.find(name); own != city.end()) return *own;
    // Shared values may use further names, but not in a circle, or the recursion never ends.
    if (const auto common = shared.find(name); common != shared.end()) return Fill(*common);
    throw DataError("the city has no \"" + name + "\"");
  }
};

}  // namespace

Json MakeCity(const Json& cityTemplate, const Json& city) { return Filler{cityTemplate.at("shared"), city}.Fill(cityTemplate.at("city")); }

}  // namespace ludo
