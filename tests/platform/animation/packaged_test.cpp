/*
 * Loads the packaged clips, skeletons and effects and checks that the pictures they name can be
 * found in the sprite library. Names turns the files below a folder into resource names, and the
 * single test loads each of them and hands the picture ids to ExpectPicture. The log is compared
 * last, so that whatever loading reported also fails the test.
 */
#include "platform/animation/animation_fixture.h"
#include "platform/animation/animator_controller.h"
#include "platform/animation/skeleton_data.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/effect_file.h"

namespace ludo {
namespace {

// All packaged animations, by their folders.
class PackagedTest : public AnimationTest {
 protected:
  void SetUp() override { Resources::Packaged().SetRoot(packaged); }
  Words Names(const std::string& kind) {
    Words names;
    // canonical throws if the folder doesn't exist, so a wrong path fails the test here.
    std::filesystem::path root = std::filesystem::canonical(packaged / kind);
    for (auto& entry : std::filesystem::recursive_directory_iterator(root))
      if (entry.is_regular_file()) names.push_back(std::filesystem::relative(entry.path(), root).replace_extension().generic_string());
    // Without this an empty folder would pass, as the loops over the names would do nothing.
    EXPECT_FALSE(names.empty());
    return names;
  }
  void ExpectPicture(const std::string& id, const std::string& where) {
    EXPECT_TRUE(id.empty() || SpriteLibrary::Packaged().Find(id)) << where << " shows " << id << ", which does not exist";
  }
};

TEST_F(PackagedTest, ClipsSkeletonsAndEffectsAreWhole) {
  for (const std::string& name : Names("clips"))
    for (auto& state : AnimatorController::Get(name)->States())
      for (const Track& track : state.clip->tracks)
        for (const Track::Key& key : track.keys) ExpectPicture(key.picture, name);
  for (const std::string& name : Names("skeletons")) {
    std::shared_ptr<const SkeletonData> figure = SkeletonData::Get(name);
    std::set<std::string> pictures;
    for (auto& part : figure->Parts()) pictures.insert(part.picture);
    for (auto& animation : figure->Animations())
      for (const Track& track : animation.clip.tracks)
        for (const Track::Key& key : track.keys) pictures.insert(key.picture);
    for (const std::string& picture : pictures) {
      // Without skins the id is looked up as it stands. With skins it is translated by each of
      // them, so a gap in one skin is reported with that skin's name.
      if (figure->Skins().empty()) ExpectPicture(picture, name);
      for (auto& skin : figure->Skins()) ExpectPicture(skin.PictureOf(picture), name + " as " + skin.name);
    }
  }
  for (const std::string& name : Names("effects"))
    for (auto& [system, settings] : EffectFile::Get(name).systems)
      for (const std::string& picture : settings.pictures) ExpectPicture(picture, name);
  EXPECT_EQ(log, Words{});
}

}  // namespace
}  // namespace ludo
