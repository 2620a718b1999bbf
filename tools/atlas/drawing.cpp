/*
 * Turns the text of an SVG file into premultiplied pixels, and refuses files that would come out
 * incomplete. Drawing::Load reads the whole file and hands it to Checker, whose Check returns the
 * attributes of the outermost element. Length and Numbers take size, scale, border and pivot from
 * these. SDL_image then draws the same text at twice the final size, and Average folds four pixels
 * into one. Failures go through Complain, which throws, so a Drawing is returned only when each
 * step has worked.
 */
#include "drawing.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace {

using Attributes = std::map<std::string, std::string>;

[[noreturn]] void Complain(const std::string& why) { throw std::runtime_error(why); }

// The rasteriser silently leaves out what it doesn't know. This reader finds such files: it follows the tags, refuses broken ones and
// elements that would be missing from the picture, and returns the attributes of the outermost element.
class Checker {
 public:
  explicit Checker(const std::string& text) : text(text) {}

  // Jumps from one '<' to the next and ignores the text between. Elements that don't close
  // themselves go onto `open`, and a closing tag must name the last of them, so <svg><g></svg> is
  // refused at </svg>.
  Attributes Check() {
    Attributes root;
    while ((at = text.find('<', at)) != std::string::npos) {
      // The order matters: "<!" also matches comments and CDATA, and would end at the first '>'
      // inside them.
      if (Skip("<!--", "-->") || Skip("<?", "?>") || Skip("<![CDATA[", "]]>") || Skip("<!", ">")) continue;
      const bool closing = text.compare(at, 2, "</") == 0;
      at += closing ? 2 : 1;
      const std::string name = Name();
      if (name.empty()) Complain("has a '<' without a name at character " + std::to_string(at));
      Attributes attributes;
      const bool empty = ReadAttributes(name, attributes);
      if (closing) {
        if (open.empty() || open.back() != name) Complain("closes <" + name + "> where it is not open");
        open.pop_back();
        continue;
      }
      if (open.empty() && name != "svg") Complain("does not begin with <svg>");
      if (open.empty()) root = attributes;
      for (const char* missing : {"text", "tspan", "filter", "use", "image", "mask", "clipPath", "pattern", "symbol", "foreignObject"})
        if (name == missing) Complain("uses <" + name + ">, which is not supported");
      if (!empty) open.push_back(name);
    }
    if (!open.empty()) Complain("never closes <" + open.back() + ">");
    if (root.empty()) Complain("is not an SVG drawing");
    return root;
  }

 private:
  bool Skip(const char* begin, const std::string& end) {
    if (text.compare(at, std::char_traits<char>::length(begin), begin) != 0) return false;
    const size_t found = text.find(end, at);
    if (found == std::string::npos) Complain("never ends a comment or declaration");
    at = found + end.size();
    return true;
  }
  std::string Name() {
    const size_t begin = at;
    while (at < text.size() &&
           (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == ':' || text[at] == '-' || text[at] == '_'))
      at++;
    return text.substr(begin, at - begin);
  }
  void Spaces() {
    while (at < text.size() && std::isspace(static_cast<unsigned char>(text[at]))) at++;
  }
  // Reads to the end of the tag and tells whether it closes itself.
  bool ReadAttributes(const std::string& element, Attributes& attributes) {
    while (true) {
      Spaces();
      if (at >= text.size()) Complain("ends inside <" + element + ">");
      if (text[at] == '>') return at++, false;
      if (text.compare(at, 2, "/>") == 0) return at += 2, true;
      const std::string name = Name();
      Spaces();
      if (name.empty() || at >= text.size() || text[at] != '=') Complain("has a broken attribute in <" + element + ">");
      at++;
      Spaces();
      const char quote = at < text.size() ? text[at] : ' ';
      // Looks for the same quote that began the value, so a '>' or the other kind of quote inside
      // it doesn't end anything. A missing quote and the end of the text both lead to the
      // complaint below.
      const size_t end = quote == '"' || quote == '\'' ? text.find(quote, at + 1) : std::string::npos;
      if (end == std::string::npos) Complain("has no quoted value for " + name + " in <" + element + ">");
      attributes[name] = text.substr(at + 1, end - at - 1);
      at = end + 1;
    }
  }

  // Only a reference, so the string must outlive the checker.
  const std::string& text;
  size_t at = 0;
  std::vector<std::string> open;
};

// Returns nothing when the attribute is absent, otherwise exactly `count` numbers, so that callers
// may copy them without a check. Commas count as spaces.
std::vector<float> Numbers(const Attributes& attributes, const std::string& name, size_t count) {
  auto found = attributes.find(name);
  if (found == attributes.end()) return {};
  std::string list = found->second;
  std::replace(list.begin(), list.end(), ',', ' ');
  std::istringstream in(list);
  std::vector<float> numbers{std::istream_iterator<float>(in), {}};
  // Reading stops at the first word that isn't a number, and then eof isn't set. So "1 2 3 4 x" is
  // refused although it begins with four numbers.
  if (numbers.size() != count || !in.eof()) Complain("needs " + std::to_string(count) + " numbers in " + name);
  return numbers;
}

float Length(const Attributes& attributes, const std::string& name) {
  auto found = attributes.find(name);
  if (found == attributes.end()) Complain("needs a " + name + " on <svg>");
  char* end = nullptr;
  const float value = std::strtof(found->second.c_str(), &end);
  const std::string unit = end;
  // Accepts "120" and "120px", and refuses "100%" and "10mm". Written as !(value > 0), the test
  // also catches NaN.
  if (!(value > 0) || (!unit.empty() && unit != "px")) Complain("needs a " + name + " in pixels, not \"" + found->second + "\"");
  return value;
}

// Vertically, the rasteriser only knows five steps of coverage. Drawing at twice the size and averaging makes flat curves smooth.
std::vector<uint8_t> Average(const SDL_Surface& large, int width, int height) {
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  const auto* from = static_cast<const uint8_t*>(large.pixels);
  uint8_t* to = pixels.data();
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++, to += 4) {
      std::array<unsigned, 4> sum{};
      for (int part = 0; part < 4; part++) {
        // The parts 0 to 3 are a block of two by two pixels, row by row. The limits repeat the
        // last column or row when the surface is smaller than twice the size.
        const int column = std::min(2 * x + part % 2, large.w - 1), row = std::min(2 * y + part / 2, large.h - 1);
        const uint8_t* pixel = from + static_cast<ptrdiff_t>(row) * large.pitch + static_cast<ptrdiff_t>(column) * 4;
        for (size_t c = 0; c < 3; c++) sum[c] += pixel[c] * pixel[3];
        sum[3] += pixel[3];
      }
      // Colours are weighted by opacity, so dividing by 1020 = 4 * 255 gives the premultiplied
      // average, and 510 rounds it. Two opaque white and two clear pixels give (130050 + 510) /
      // 1020 = 128, with an opacity of (510 + 2) / 4 = 128.
      for (size_t c = 0; c < 3; c++) to[c] = static_cast<uint8_t>((sum[c] + 510) / 1020);
      to[3] = static_cast<uint8_t>((sum[3] + 2) / 4);
    }
  return pixels;
}

}  // namespace

Drawing Drawing::Load(const std::string& file, int widthInPixels, int largest) {
  std::ifstream in(file, std::ios::binary);
  if (!in) Complain("can't be read");
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  const Attributes root = Checker(text).Check();

  Drawing drawing;
  drawing.unitsWide = Length(root, "width"), drawing.unitsHigh = Length(root, "height");
  const std::vector<float> scales = Numbers(root, "data-scale", 1);
  if (!scales.empty() && !(scales[0] > 0)) Complain("needs a data-scale above 0");
  float scale = widthInPixels > 0 ? static_cast<float>(widthInPixels) / drawing.unitsWide : scales.empty() ? 1 : scales[0];
  // Limits the longer side and keeps the proportions: 100 by 50 units at a scale of 2 and a
  // `largest` of 150 become 150 by 75 pixels. The clamps below keep a very thin drawing at least
  // one pixel wide and high.
  scale = std::min(scale, static_cast<float>(largest) / std::max(drawing.unitsWide, drawing.unitsHigh));
  drawing.width = std::clamp(static_cast<int>(std::lround(drawing.unitsWide * scale)), 1, largest);
  drawing.height = std::clamp(static_cast<int>(std::lround(drawing.unitsHigh * scale)), 1, largest);

  const std::vector<float> border = Numbers(root, "data-border", 4), pivot = Numbers(root, "data-pivot", 2);
  // An absent attribute gives an empty list, which copies nothing and leaves the defaults.
  // `sliced` only asks whether the attribute is there, so a border of four zeros counts too.
  std::copy(border.begin(), border.end(), drawing.border);
  std::copy(pivot.begin(), pivot.end(), drawing.pivot);
  drawing.sliced = !border.empty();
  if (drawing.border[0] + drawing.border[2] > drawing.unitsWide || drawing.border[1] + drawing.border[3] > drawing.unitsHigh)
    Complain("has a data-border larger than the drawing");

  using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;
  // The stream reads from `text` without copying it. Loading doesn't close it, so that happens
  // here, before the check for failure.
  SDL_RWops* input = SDL_RWFromConstMem(text.data(), static_cast<int>(text.size()));
  Surface raw(IMG_LoadSizedSVG_RW(input, 2 * drawing.width, 2 * drawing.height), SDL_FreeSurface);
  SDL_RWclose(input);
  if (!raw) Complain(std::string("can't be drawn: ") + IMG_GetError());
  // Gives the bytes the order red, green, blue, opacity, which Average relies on.
  Surface large(SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!large) Complain("is too large");
  drawing.pixels = Average(*large, drawing.width, drawing.height);
  return drawing;
}
