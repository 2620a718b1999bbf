/*
 * Joins the faces into one repeating texture, built once and shared by all seats, and scrolls
 * through it by moving `uv`.
 */
#include "match_ui/hud/player_avatar_scroll.h"

#include <cstring>

#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

constexpr int FaceSize = 128;

// The pixels of all faces, one below the other. Each face is `FaceSize` pixels high and wide.
std::vector<uint8_t> Join(const std::vector<SpritePtr>& faces) {
  std::vector<uint8_t> pixels(faces.size() * FaceSize * FaceSize * 4);
  uint8_t* target = pixels.data();
  for (const SpritePtr& face : faces) {
    // A face may be just a part of a larger texture, so its own offset and the texture's full
    // width are needed to find a pixel.
    const uint8_t* source = face->texture->Pixels();
    for (int y = 0; y < FaceSize; y++)
      for (int x = 0; x < FaceSize; x++, target += 4) {
        // Takes the nearest pixel at the middle of each target pixel: for a face 256 wide, x = 3
        // reads 3.5 * 256 / 128 = 7.
        const int fromX = static_cast<int>(face->pixels.x + (static_cast<float>(x) + 0.5F) * face->pixels.width / FaceSize);
        const int fromY = static_cast<int>(face->pixels.y + (static_cast<float>(y) + 0.5F) * face->pixels.height / FaceSize);
        std::memcpy(target, source + (fromY * face->texture->Width() + fromX) * 4, 4);
      }
  }
  return pixels;
}

}  // namespace

TexturePtr PlayerAvatarScroll::Faces() {
  if (*faces) return *faces;
  std::vector<SpritePtr> pictures;
  for (const std::string& id : SpriteLibrary::Packaged().List("avatars")) pictures.push_back(PackagedSprite(id));
  // The function holds its own copy of the sprite pointers, so the faces stay alive until `Join`
  // reads them.
  auto strip = std::make_shared<Texture>(FaceSize, FaceSize * static_cast<int>(pictures.size()), [pictures] { return Join(pictures); });
  strip->wrap = Texture::Wrap::Repeat;
  return *faces = strip;
}

// The shared start moves on by 0.38 of the strip each time: 0.38, 0.76, then 0.14.
void PlayerAvatarScroll::OnEnable() { avatar->uv.y = *beginning = std::fmod(*beginning + 0.38F, 1.0F); }

void PlayerAvatarScroll::OnUpdate() {
  avatar->uv.x += ScrollSpeedX * Time::Delta() * TimeCoefficient;
  // Runs 0.3 * 1.5 = 0.45 strips a second. The remainder keeps the value small, and the repeating
  // texture hides the jump.
  avatar->uv.y = std::fmod(avatar->uv.y + scrollSpeedY * Time::Delta() * TimeCoefficient, 1.0F);
}

}  // namespace ludo
