#pragma once

#include <map>
#include <memory>

#include "platform/draw/draw_list.h"

namespace ludo {

// Puts finished draw lists on a surface. `ImageRenderer` draws into memory and needs no display, `Window` draws on screen; both show the
// same picture.
class Renderer {
 public:
  virtual ~Renderer() = default;

  // Draws one frame over a plain background. A list that was not finished is finished first.
  virtual void Render(DrawList& list, Color background) = 0;

  // The pixels of a picture are freed after this many frames that don't show it.
  static constexpr uint64_t KeptFrames = 300;
};

// Draws with the processor into a texture, on all its cores.
class ImageRenderer : public Renderer {
 public:
  ImageRenderer();
  ~ImageRenderer() override;

  void Render(DrawList& list, Color background) override;
  // The last frame. The next one is drawn into the same texture.
  const std::shared_ptr<Texture>& Image() const { return image; }

 private:
  class Workers;
  struct Shown {
    std::weak_ptr<const Texture> texture;
    uint64_t frame;
  };
  void UnloadUnseen(const DrawList& list);

  uint64_t frame = 0;
  std::map<uint64_t, Shown> shown;  // by the id of the texture
  std::unique_ptr<Workers> workers;
  std::shared_ptr<Texture> image;
};

}  // namespace ludo
