#pragma once

#include <optional>
#include <vector>

// Places rectangles on a square page without overlap, keeping a growing skyline and putting each where it ends lowest.
class Packer {
 public:
  struct Place {
    int x = 0, y = 0;
  };
  struct Page {
    int width = 0, height = 0;
  };

  explicit Packer(int pageSize) : pageSize(pageSize), skyline{{0, 0, pageSize}} {}
  // None when there is no room for it. Packs well when the highest rectangles come first.
  std::optional<Place> Add(int width, int height);
  // How much of the page is in use.
  Page Used() const { return used; }

 private:
  struct Step {
    int x, y, width;
  };

  int pageSize;
  Page used;
  std::vector<Step> skyline;
};
