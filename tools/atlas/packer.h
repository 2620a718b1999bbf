#pragma once

#include <cstddef>
#include <vector>

// Places rectangles on square pages without overlap, keeping a growing skyline and putting each where it ends lowest.
class Packer {
 public:
  struct Place {
    int page = 0, x = 0, y = 0;
  };
  struct Page {
    int width = 0, height = 0;  // what is in use
  };

  explicit Packer(int pageSize) : pageSize(pageSize) {}
  // Packs well when the highest rectangles come first. Nothing larger than a page may be passed.
  Place Add(int width, int height);
  const std::vector<Page>& Pages() const { return pages; }

 private:
  struct Step {
    int x, y, width;
  };
  bool AddTo(size_t page, int width, int height, Place& place);

  int pageSize;
  std::vector<Page> pages;
  std::vector<std::vector<Step>> skylines;
};
