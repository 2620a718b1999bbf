/*
 * Checks helpers for texts, times, chances, tasks, picture paths, fades and scene objects against
 * worked values. The UtilTest cases share a virtual clock, so time passes when a test runs frames
 * or moves the clock, and waits and fades end at known frames. Server time, random seed, data
 * folder and first start are set through global calls, so they must be set before the helper that
 * reads them is asked.
 */
#include "services/util/util.h"

#include <gtest/gtest.h>

#include "core/util/geometry.h"
#include "core/util/time_stamp.h"
#include "core/util/util_extensions.h"
#include "data/data_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas_group.h"

namespace ludo {
namespace {

class UtilTest : public testing::Test {
 protected:
  // A frame lasts 15'625 µs, so 64 frames make a second. A started frame counts in full: 0.15 s is
  // 9.6 frames, so 10 are run.
  void Seconds(double seconds) {
    for (int i = 0; i < seconds * 64; i++) engine.RunFrame();
  }
  // Must stay above engine, because members are initialised in the order of declaration and the
  // engine takes this clock.
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>(15'625);
  Engine engine{clock};
};

TEST_F(UtilTest, WritesAmounts) {
  // From 100'000 on the text is shortened. 123'456 is cut to 123.4k, not rounded up, and a tenth
  // of zero is left out, so 1'099'999 becomes 1kk.
  const std::pair<int, const char*> cases[] = {
      {0, "0"},           {999, "999"},         {1000, "1 000"},     {1005, "1 005"},       {99'999, "99 999"},
      {100'000, "100k"},  {100'099, "100k"},    {123'456, "123.4k"}, {999'999, "999.9k"},   {1'000'000, "1kk"},
      {1'099'999, "1kk"}, {1'500'000, "1.5kk"}, {-250, "-250"},      {99'999'999, "100kk"}, {2'147'483'647, "2.1kkk"}};
  for (const auto& [amount, text] : cases) EXPECT_EQ(Util::NumberToFormattedTextWithSpace(amount), text);
  EXPECT_EQ(Util::NumberToFormattedText(1500, "."), "1.500");
}

TEST_F(UtilTest, WritesDurations) {
  const std::pair<int, const char*> timers[] = {{90'061, "1d 1h "}, {86'400, "1d "}, {3660, "1h 1m"}, {3600, "1h "},
                                                {61, "1m 1s "},     {60, "1m "},     {59, "59s "},    {0, "0s "}};
  for (const auto& [seconds, text] : timers) EXPECT_EQ(Util::IntToTimer(seconds), text);

  // The larger unit begins one second later than in IntToTimer: 86'400 is still "24h 0m" here, and
  // 86'401 is "1d 0h".
  const std::pair<int, const char*> stamps[] = {{183'600, "2d 3h"}, {86'401, "1d 0h"}, {86'400, "24h 0m"}, {3601, "1h 0m"},
                                                {3600, "60m "},     {61, "1m "},       {45, "0m "}};
  for (const auto& [seconds, text] : stamps) EXPECT_EQ(TimeStamp::GetTimeString(seconds), text);
  EXPECT_EQ(TimeStamp::GetTimeString(61, true, true), "1m1s");
  EXPECT_EQ(TimeStamp::GetTimeString(45, true), "0m 0s");
  EXPECT_EQ(TimeStamp::GetTimeString(90'000, false, true), "1d1h");
}

TEST_F(UtilTest, CountsDaysOnTheRightClock) {
  // The clock counts in microseconds. The time is 20'454 × 86'400, so it is the very start of a
  // UTC day.
  constexpr int64_t second = 1'000'000, midnight = 1'767'225'600;
  DataManager::Instance()->SetServerTime(midnight);
  EXPECT_EQ(Util::GetRemainingTimeInSecondsTillEndOfDay(), 86'400);
  DataManager::Instance()->SetServerTime(midnight + 1.9);
  EXPECT_EQ(Util::GetRemainingTimeInSecondsTillEndOfDay(), 86'399);

  clock->SetUtc(midnight * second);
  clock->SetLocalOffset(3600);
  EXPECT_EQ(TimeStamp::SecondUTC(), midnight);
  EXPECT_EQ(TimeStamp::Second(), midnight + 3600);
  // A time of 0 gives 0, not the span since 1970. Other times are in milliseconds, and 2500 ms ago
  // gives 2 whole seconds.
  EXPECT_EQ(TimeStamp::CompareTimeInSecondsUTC(0), 0);
  EXPECT_EQ(TimeStamp::CompareTimeInSecondsUTC(midnight * 1000 - 2500), 2);

  EXPECT_FALSE(Util::CheckIsDayZeroPassed());  // the time of the first start isn't stored yet
  PreferenceManager::SetFirstAppLaunchTime(TimeStamp::Second());
  // Stops one second short of a day, so that the next step shows that exactly 86'400 s are enough.
  clock->Advance(86'399 * second);
  EXPECT_FALSE(Util::CheckIsDayZeroPassed());
  clock->Advance(second);
  EXPECT_TRUE(Util::CheckIsDayZeroPassed());
  EXPECT_FALSE(Util::CheckIsXDayPassed(2));
}

TEST_F(UtilTest, DrawsByWeight) {
  Random::Seed(7);
  int drawn[4] = {};
  const std::vector<float> weights = {1, 0, 3};
  // The result is an index, or -1 for an empty list. Adding 1 keeps even -1 inside the array, so
  // weight 0 is counted in drawn[1].
  for (int i = 0; i < 4000; i++) drawn[Util::CalculatePossibilityByWeight(weights) + 1]++;
  // The weights add up to 4, so 4000 draws give about 1000, 0 and 3000. The margin of 120 is over
  // four standard deviations.
  EXPECT_NEAR(drawn[1], 1000, 120);
  EXPECT_EQ(drawn[2], 0);
  EXPECT_NEAR(drawn[3], 3000, 120);
  EXPECT_EQ(Util::CalculatePossibilityByWeight({}), -1);

  int hits = 0;
  for (int i = 0; i < 4000; i++) {
    EXPECT_TRUE(Util::CalculatePossibilityByPercent(100));
    hits += Util::CalculatePossibilityByPercent(25);
  }
  EXPECT_NEAR(hits, 1000, 120);
  EXPECT_EQ(Util::FindMissingNumbers(std::vector{3, 1}, 1, 4), (std::vector{2, 4}));
  EXPECT_TRUE(Util::FindMissingNumbers(std::vector{1}, 1, 1).empty());
}

TEST_F(UtilTest, WaitsForTasksAndPredicates) {
  int asked = 0;
  Task<> wait = Util::WaitUntil([&asked] { return ++asked == 3; });
  // The predicate is asked once at the call itself, before a frame has run. Later it is asked at
  // intervals: ten frames bring one more question.
  EXPECT_EQ(asked, 1);
  Seconds(0.15);
  EXPECT_EQ(asked, 2);
  Seconds(0.15);
  EXPECT_TRUE(wait.HasSucceeded());

  TaskSource<> good, bad;
  Task<bool> both = Util::TaskWhenAll({good.Task(), bad.Task()});
  // The error arrives while the other task is still open. It turns into a false result and isn't
  // thrown again by Result().
  bad.SetError(std::make_exception_ptr(DataError("broken")));
  good.SetResult();
  EXPECT_FALSE(both.Result());
  EXPECT_TRUE(Util::TaskWhenAll({good.Task(), good.Task()}).Result());
}

TEST_F(UtilTest, KeepsPicturesInTheirFolderWhateverTheAddressSays) {
  Device::SetDataFolder("/data");
  const std::string own = "https://images.ludo-game.example/";
  // The game's own host is left out of the path, while other hosts become a folder. Segments of
  // ".." are dropped, not resolved, so "a/../../../etc" keeps its "a". An empty path is the answer
  // when an address yields no file.
  const std::pair<std::string, const char*> cases[] = {
      {own + "cities/lagos/icon.png", "/data/images/cities/lagos/icon.png"},
      {own + "a//b.png?v=2", "/data/images/a/b.png?v=2"},
      {"https://faces.example/u/7/face.jpg?size=9", "/data/images/faces.example/u/7/face.jpg"},
      {"https://faces.example/123/picture?type=large", "/data/images/faces.example/123picturetypelarge.png"},
      // Players choose the addresses of their own pictures.
      {own + "../../game.db", "/data/images/game.db"},
      {own + "..\\..\\game.db", "/data/images/game.db"},
      {own + "%2e%2e/%2E./..%2f..%2fgame.db", ""},
      {"https://x.example/a/../../../etc/passwd.txt", "/data/images/x.example/a/etc/passwd.txt"},
      {"https://x.example/?next=" + own + "../../game.db", "/data/images/x.example/nexthttpsimagesludogameexamplegamedb.png"},
      {"https://../game.db", "/data/images/game.db"},
      {"file:///etc/passwd.txt", ""},
      {"https://x.example/", ""},
      {"no address", ""},
      {"", ""},
  };
  for (const auto& [url, path] : cases) EXPECT_EQ(Util::GetLocalPathFromUrl(url), path) << url;
}

TEST_F(UtilTest, TheLatestFadeOfAnObjectCounts) {
  SceneObject& panel = SceneObject::New("Panel");
  Util::SetActiveWithFade(panel, false, 1);
  Seconds(0.5);
  EXPECT_NEAR(panel.Get<CanvasGroup>()->alpha, 0.5F, 0.05F);
  EXPECT_TRUE(panel.IsActive());
  // Ends 1.1 s after the start. The object is hidden only once the fade is over, and the group
  // that the fade added is gone again.
  Seconds(0.6);
  EXPECT_FALSE(panel.IsActive());
  EXPECT_EQ(panel.Get<CanvasGroup>(), nullptr);

  panel.SetActive(true);
  Util::SetActiveWithFade(panel, false, 1);
  Seconds(0.5);
  Util::SetActiveWithFade(panel, true, 0.25F);
  // Runs past the moment when the first fade would have hidden the panel, so a fade that wasn't
  // cancelled would show up here.
  Seconds(1);
  EXPECT_TRUE(panel.IsActive());
  EXPECT_EQ(panel.Get<CanvasGroup>(), nullptr);
  EXPECT_TRUE(panel.Components().empty());

  // A group that was there before the fade must survive it, so the same address is expected
  // afterwards.
  auto& own = panel.Add<CanvasGroup>();
  Util::SetActiveWithFade(panel, true, 0);
  Seconds(0.1);
  EXPECT_EQ(panel.Get<CanvasGroup>(), &own);
  EXPECT_EQ(own.alpha, 1);
}

TEST_F(UtilTest, EmptiesListsOfSceneObjects) {
  std::vector<Ref<CanvasGroup>> cells;
  for (int i = 0; i < 3; i++) cells.emplace_back(SceneObject::New("Cell").Add<CanvasGroup>());
  // The list is emptied by the call, so the copy is needed to see what became of the objects. One
  // of them is already destroyed, which the helper has to tolerate.
  const auto copy = cells;
  cells[1]->Object().DestroyNow();
  Util::RemoveObjectsAndClearList(cells);
  EXPECT_TRUE(cells.empty());
  Seconds(0.02);
  EXPECT_FALSE(copy[0] || copy[2]);
  EXPECT_EQ(Scenes::FindActive("Cell"), nullptr);
}

TEST(SmallHelpers, WorkOnNumbersTextsTreesAndPictures) {
  EXPECT_EQ(Util::FindMissingNumbers(std::vector{5, 2, 3}), std::vector{4});
  EXPECT_THROW(Util::FindMissingNumbers({}), NoElementsError);
  EXPECT_EQ(BinomialCoefficient(10, 4), 210);
  EXPECT_TRUE(IsBetweenRange(5, 5, 1));
  EXPECT_LT(Distance(RotatePointAroundPivot({3, 1}, {2, 1}, 90), {2, 2}), 1e-5);
  EXPECT_EQ(ListToString(std::vector{7, 8}, [](int item, int index) { return std::to_string(item * index); }), "[0, 8]");
  for (auto [url, ending] : {std::pair{"https://a.b/c.d/e.png?x=1.2", ".png"}, {"https://a.b/c.d/e", ""}, {"https://a.b", ""}})
    EXPECT_EQ(Util::GetExtensionFromUrl(url), ending) << url;

  Engine engine(std::make_shared<VirtualClock>());
  SceneObject& top = Scenes::Root().AddChild("top");
  // The deeper "twig" comes first in the tree, yet the direct child is found, so the search goes
  // level by level. The recursive list goes branch by branch and also accepts "twig 1".
  SceneObject &deep = top.AddChild("twig 1").AddChild("twig"), &near = top.AddChild("twig");
  EXPECT_EQ(FindDeepChild(top, "twig"), &near);
  EXPECT_EQ(GetAllChildrenRecursive(top, "twig"), (std::vector{deep.Parent(), &deep, &near}));

  // The cut starts at (10, 5) and is 4 by 3, so its pixel (0, 0) is pixel (10, 5) of the source.
  const auto cut = ToTexture2D(*Sprite::Cut(Texture::Missing(), {10, 5, 4, 3}));
  EXPECT_EQ(cut->Size(), (Vec2{4, 3}));
  for (int x : {0, 1}) EXPECT_EQ(cut->PixelAt(x, 0), Texture::Missing()->PixelAt(10 + x, 5));
}

}  // namespace
}  // namespace ludo
