// atlas PICTURES GROUP LIST OUT
// Draws the SVG files of one group (the paths below the folder PICTURES that the file LIST names, one a line), packs them into pages
// and writes OUT/GROUP-N.png and the table OUT/GROUP.json that the game's sprite library reads.

#include <SDL_image.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "drawing.h"
#include "packer.h"

namespace {

constexpr int LargestSide = 2048;
// To show one picture, the game loads its whole page. So pages are small, and hold pictures with neighbouring names, which are usually
// shown together.
constexpr int PageSize = 512;
// The edge pixels of each picture are repeated around it, so that filtering and smaller copies never mix in a neighbour.
constexpr int Padding = 4;
constexpr int Alignment = 8;  // the size of a pixel in the smallest copy the game makes

struct Entry {
  std::string id;
  Drawing drawing;
  int left = 0, top = 0, width = 0, height = 0;  // what is left of the drawing without its transparent margins
  int page = 0;
  Packer::Place place;
};

int Align(int length) { return (length + Alignment - 1) / Alignment * Alignment; }

// Cuts off transparent margins, except for one row of pixels, which keeps the edges of rotated pictures smooth. Sliced pictures keep their
// margins, because their borders are counted from the outside.
void Trim(Entry& entry) {
  const Drawing& drawing = entry.drawing;
  int left = drawing.width, right = -1, top = drawing.height, bottom = -1;
  for (int y = 0; y < drawing.height; y++)
    for (int x = 0; x < drawing.width; x++)
      if (drawing.pixels[(static_cast<size_t>(y) * drawing.width + x) * 4 + 3] != 0)
        left = std::min(left, x), right = std::max(right, x), top = std::min(top, y), bottom = std::max(bottom, y);
  if (right < 0) throw std::runtime_error("shows nothing");
  if (drawing.sliced) left = top = 0, right = drawing.width - 1, bottom = drawing.height - 1;
  // Starts at a multiple of `Padding`. Smaller copies then average the same pixels as if they were made from the drawing itself, and are
  // just as sharp.
  entry.left = std::max(0, left - 1) / Padding * Padding, entry.top = std::max(0, top - 1) / Padding * Padding;
  entry.width = std::min(drawing.width, right + 2) - entry.left;
  entry.height = std::min(drawing.height, bottom + 2) - entry.top;
}

std::vector<Entry> LoadAll(const std::filesystem::path& folder, const std::string& list) {
  std::ifstream in(list);
  if (!in) throw std::runtime_error("can't read " + list);
  std::vector<Entry> entries;
  bool broken = false;
  for (std::string line; std::getline(in, line);) {
    if (line.empty()) continue;
    const std::string file = (folder / line).string();
    try {
      Entry entry;
      entry.id = std::filesystem::path(line).replace_extension().generic_string();
      entry.drawing = Drawing::Load(file, 0, LargestSide - 2 * Padding);
      Trim(entry);
      entries.push_back(std::move(entry));
    } catch (const std::runtime_error& error) {
      std::fprintf(stderr, "%s: error: the drawing %s\n", file.c_str(), error.what());
      broken = true;
    }
  }
  if (broken) throw std::runtime_error("some drawings are broken");
  return entries;
}

void Paint(const Entry& entry, SDL_Surface& page) {
  const Drawing& drawing = entry.drawing;
  for (int y = -Padding; y < entry.height + Padding; y++)
    for (int x = -Padding; x < entry.width + Padding; x++) {
      const int fromX = entry.left + std::clamp(x, 0, entry.width - 1), fromY = entry.top + std::clamp(y, 0, entry.height - 1);
      const uint8_t* from = &drawing.pixels[(static_cast<size_t>(fromY) * drawing.width + fromX) * 4];
      uint8_t* to = static_cast<uint8_t*>(page.pixels) + static_cast<ptrdiff_t>(entry.place.y + Padding + y) * page.pitch +
                    static_cast<ptrdiff_t>(entry.place.x + Padding + x) * 4;
      const unsigned alpha = from[3];
      for (int c = 0; c < 3; c++) to[c] = alpha == 0 ? 0 : static_cast<uint8_t>(std::min(255U, (from[c] * 255 + alpha / 2) / alpha));
      to[3] = from[3];
    }
}

// The table counts from the lower left corner, as the game does.
nlohmann::json Describe(const Entry& entry, int pageHeight) {
  const Drawing& drawing = entry.drawing;
  const float unitX = drawing.unitsWide / static_cast<float>(drawing.width), unitY = drawing.unitsHigh / static_cast<float>(drawing.height);
  return {{"page", entry.page},
          {"pixels", {entry.place.x + Padding, pageHeight - entry.place.y - Padding - entry.height, entry.width, entry.height}},
          {"size", {drawing.unitsWide, drawing.unitsHigh}},
          {"trim",
           {static_cast<float>(entry.left) * unitX, static_cast<float>(drawing.height - entry.top - entry.height) * unitY,
            static_cast<float>(entry.width) * unitX, static_cast<float>(entry.height) * unitY}},
          {"pivot", drawing.pivot},
          {"border", drawing.border}};
}

// Puts the pictures on one page and says how large it is; none when they don't fit. A single one fits, however large it is.
std::optional<Packer::Page> PackOnOnePage(std::span<Entry> entries, int page) {
  std::vector<Entry*> byHeight;
  for (Entry& entry : entries) byHeight.push_back(&entry);
  std::ranges::stable_sort(byHeight, std::greater(), [](const Entry* entry) { return std::pair(entry->height, entry->width); });
  Packer packer(entries.size() == 1 ? LargestSide : PageSize);
  for (Entry* entry : byHeight) {
    const std::optional<Packer::Place> place = packer.Add(Align(entry->width + 2 * Padding), Align(entry->height + 2 * Padding));
    if (!place) return std::nullopt;
    entry->place = *place;
    entry->page = page;
  }
  return packer.Used();
}

// Puts as many pictures as possible on each page, in their order.
std::vector<Packer::Page> Pack(std::span<Entry> entries) {
  std::vector<Packer::Page> pages;
  while (!entries.empty()) {
    const int page = static_cast<int>(pages.size());
    size_t count = 1;
    while (count < entries.size() && PackOnOnePage(entries.first(count + 1), page)) count++;
    pages.push_back(PackOnOnePage(entries.first(count), page).value());
    entries = entries.subspan(count);
  }
  return pages;
}

void Run(const std::filesystem::path& folder, const std::string& group, const std::string& list, const std::filesystem::path& out) {
  std::vector<Entry> entries = LoadAll(folder, list);
  const std::vector<Packer::Page> pages = Pack(entries);

  nlohmann::json table{{"pages", nlohmann::json::array()}, {"sprites", nlohmann::json::object()}};
  std::filesystem::create_directories(out);
  for (size_t i = 0; i < pages.size(); i++) {
    const auto [width, height] = pages[i];
    SDL_Surface* page = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!page) throw std::runtime_error("no memory for a page");
    for (const Entry& entry : entries)
      if (entry.page == static_cast<int>(i)) {
        Paint(entry, *page);
        table["sprites"][entry.id] = Describe(entry, height);
      }
    const std::string name = group + "-" + std::to_string(i) + ".png";
    if (IMG_SavePNG(page, (out / name).c_str()) != 0) throw std::runtime_error("can't write " + name);
    SDL_FreeSurface(page);
    table["pages"].push_back({{"file", name}, {"width", width}, {"height", height}});
  }
  // Deletes the pages that are left over from a time when the group was larger.
  for (size_t i = pages.size(); std::filesystem::remove(out / (group + "-" + std::to_string(i) + ".png")); i++) continue;
  std::ofstream file(out / (group + ".json"));
  file << table.dump() << '\n';
  if (!file.flush()) throw std::runtime_error("can't write the table of " + group);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    if (count != 5) throw std::runtime_error("usage: atlas PICTURES GROUP LIST OUT");
    Run(arguments[1], arguments[2], arguments[3], arguments[4]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "atlas: %s\n", error.what());
    return 1;
  }
}
