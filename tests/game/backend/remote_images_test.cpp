/*
 * Loads pictures through AssetManagementService from a LoopbackServer and checks which requests go
 * out, in what order, and what reaches the callers. The server notes each address in `asked` and
 * holds its answer back until `allowed` permits it, so a test can stop downloads halfway. Frames
 * have to run for answers to arrive, so the tests wait with Until. The data folder outlives
 * Restart, which lets a test tell the copy on disk from a new download.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

#include "app/local_backend.h"
#include "app/online.h"
#include "data/records/building.h"
#include "loopback_server.h"
#include "net/backend/config.h"
#include "net/images/asset_management_service.h"
#include "platform/device/device.h"
#include "platform/draw/sprite_library.h"
#include "platform/storage/files.h"
#include "support/temporary_folder.h"
#include "support/test_backend.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// The width shows where a picture came from: the server's are 7 wide, and files that a test writes
// itself have other widths.
std::string PngOfWidth(int width) {
  const std::vector<uint8_t> bytes = Texture(width, 2).EncodePng();
  return {bytes.begin(), bytes.end()};
}

class RemoteImages : private TemporaryFolder, public AppTest {
 protected:
  RemoteImages() { Device::SetDataFolder(folder); }
  // Releases the server threads that still wait for `allowed`. Otherwise the server's destructor
  // would wait for them for ever.
  ~RemoteImages() override { allowed = INT_MAX; }

  static AssetManagementService& Images() { return *AssetManagementService::Instance(); }
  // Notes "label width" in `arrived` when the picture comes.
  void Load(const std::string& url, const std::string& label, bool isImportant = false, bool isEmbedded = false) {
    const auto note = [this, label](const std::string& key) {
      arrived.push_back(label + " " + std::to_string(Images().GetSprite(key)->texture->Width()));
    };
    Images().TrustHostOf(server.url);
    Images().LoadImage(url.starts_with('/') ? server.url + url : url, note, isEmbedded, isImportant);
  }
  void Until(const std::function<bool()>& condition) {
    // The number of frames is bounded, so a picture that never comes fails the test and doesn't
    // hang it.
    for (int i = 0; i < 20'000 && !condition(); i++) Frames();
    ASSERT_TRUE(condition());
  }
  std::vector<std::string> Asked() {
    // The server's threads add to `asked` while the test runs, so a copy is made under the lock.
    std::scoped_lock lock(mutex);
    return asked;
  }
  void Restart() {
    NewLife();
    Device::SetDataFolder(folder);
    arrived.clear();
  }
  std::filesystem::path OnlyCachedFile() const {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "images"))
      if (entry.is_regular_file()) return entry;
    return {};
  }

  using Names = std::vector<std::string>;
  const std::filesystem::path folder = path;
  Names arrived, asked;
  std::mutex mutex;
  std::atomic<int> allowed = INT_MAX;  // how many answers the server may still give; later requests wait
  // Declared last, so it is destroyed first, while its threads can still use the mutex, `asked`
  // and `allowed`.
  LoopbackServer server{[this](const HttpRequest& request) {
    std::unique_lock lock(mutex);
    asked.push_back(request.url);
    const int number = static_cast<int>(asked.size());
    // Unlocked before the wait, or one delayed answer would block Asked and all other requests.
    // With `allowed` at 1, the first request is answered and the second waits.
    lock.unlock();
    while (number > allowed) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    if (request.url == "/missing.png") return HttpResponse{.code = 404};
    // The body of /page.png is a real picture as well, so only its content type says otherwise.
    return HttpResponse{
        .code = 200, .headers = {{"Content-Type", request.url == "/page.png" ? "text/html" : "image/png"}}, .body = PngOfWidth(7)};
  }};
};

TEST_F(RemoteImages, APictureIsDownloadedOnceForAllWhoAskAndForLaterRuns) {
  Images().TrustHostOf(server.url);
  // This caller asks first and throws. Those who wait for the same picture must still get it.
  Images().LoadImage(
      server.url + "/my face?size=9", [](const std::string&) { throw DataError("a broken caller"); }, false, false);
  Load("/my face?size=9", "first");
  Load("/my face?size=9", "second");
  Until([&] { return arrived.size() == 2; });
  Load("/my face?size=9", "at once");
  // No frame runs after the third Load, so a picture that is already in memory must arrive inside
  // the call.
  EXPECT_EQ(arrived, (Names{"first 7", "second 7", "at once 7"}));

  Restart();
  Load("/my face?size=9", "from disk");
  Until([&] { return !arrived.empty(); });
  // `asked` covers both lives, so a single entry means that the second one read the disk. The
  // space was sent as %20.
  EXPECT_EQ(Asked(), Names{"/my%20face?size=9"});
}

// Opponents choose the addresses of their pictures. A request to an opponent's own host would tell the opponent the player's IP address.
TEST_F(RemoteImages, OnlyHostsOfTheConfigurationAreAsked) {
  const std::string host = server.url.substr(server.url.find("://") + 3);
  const auto ask = [&](const std::string& url) { Images().LoadImage(url, {}, false, true); };
  // Nothing has made the server's host trusted yet, so LoadImage is called directly and not
  // through Load.
  ask(server.url + "/face.png");
  Images().TrustHostOf("https://pictures.example/a.png");
  // What stands before the @ is a user name, and the real host follows it. The next two addresses
  // also contain a trusted name in places where it isn't the host.
  ask("http://pictures.example@" + host + "/face.png");
  ask("http://" + host + "/pictures.example/face.png");
  ask(std::string(Config::AssetBaseUrl.substr(0, Config::AssetBaseUrl.size() - 1)) + "@" + host + "/face.png");
  Wait(1);
  EXPECT_EQ(Asked(), Names());
  // PreloadImage makes the host known, so the address that was ignored above is now requested: two
  // requests in all.
  PreloadImage(server.url + "/own.png", false);
  ask(server.url + "/face.png");
  Until([&] { return Asked().size() == 2; });
}

TEST_F(RemoteImages, ADamagedCopyIsReplaced) {
  Load("/a.png", "a");
  Until([&] { return !arrived.empty(); });
  // An empty file, and one cut after 30 bytes. The first chunk of a PNG ends at byte 33, so not
  // even the header is complete.
  for (const std::string& damaged : {std::string(), PngOfWidth(7).substr(0, 30)}) {
    Restart();
    ReplaceFile(OnlyCachedFile(), damaged);
    Load("/a.png", "again");
    Until([&] { return !arrived.empty(); });
    EXPECT_EQ(ReadFile(OnlyCachedFile()), PngOfWidth(7));
  }
}

TEST_F(RemoteImages, AnAddressTooLongForAFileNameIsShownAllTheSame) {
  // Common file systems allow 255 bytes for a name, and this one would need 300.
  Load("/" + std::string(300, 'a'), "signed");
  Until([this] { return !arrived.empty(); });
  EXPECT_TRUE(errors.empty());
}

TEST_F(RemoteImages, TenRunAtOnceAndTheOthersWaitInTheirOrder) {
  allowed = 0;
  // The fillers take all ten places and get no answer yet, so everything loaded after them has to
  // wait.
  for (int i = 0; i < 10; i++) Load("/" + std::to_string(i) + ".png", "filler");
  Until([&] { return Asked().size() == 10; });
  Load("/demoted1.png", "");
  Load("/demoted2.png", "");
  Load("/important1.png", "", true);
  // Affects only what is waiting at this moment: the demoted pictures fall behind those that are
  // asked for later.
  Images().ChangeDownloadDataPriority();
  Load("/plain.png", "");
  Load("/important2.png", "", true);
  Frames(30);
  EXPECT_EQ(Asked().size(), 10U);

  for (size_t answers = 1; answers <= 5; answers++) {
    // Each answer frees one place, and the next request is awaited before another is freed. So the
    // order in `asked` is the order of the queue.
    allowed++;
    Until([&] { return Asked().size() == 10 + answers; });
  }
  const Names order = Asked();
  // The later important picture goes first, and important1 stays ahead of the plain one although
  // it was already waiting at the change. The demoted ones keep their order.
  EXPECT_EQ(Names(order.begin() + 10, order.end()),
            (Names{"/important2.png", "/important1.png", "/plain.png", "/demoted1.png", "/demoted2.png"}));
}

TEST_F(RemoteImages, WhatCannotBeHadNeverCallsBackAndBlocksNothing) {
  ReplaceFile(folder / "private.png", PngOfWidth(3));
  Load("file://" + (folder / "private.png").string(), "a file of the device");
  Load("/page.png", "no picture");
  // Twelve failures are more than the ten places, so a failure that kept its place would block the
  // last ones. The exact count also shows that the first two pictures add no error line.
  for (size_t attempt = 1; attempt <= 12; attempt++) {
    Load("/missing.png", "missing");
    Until([&] { return errors.size() == attempt; });
  }
  Load("/../../../escape.png", "good");
  Until([&] { return !arrived.empty(); });
  EXPECT_EQ(arrived, Names{"good 7"});
  // The dots in the address must not lead out of the folder, and OnlyCachedFile looks only below
  // `images`.
  EXPECT_EQ(OnlyCachedFile().filename(), "escape.png");
}

TEST_F(RemoteImages, AnAnswerAfterTheServiceIsGoneIsDropped) {
  allowed = 0;
  Load("/late.png", "late");
  Until([&] { return Asked().size() == 1; });
  // The first request is still held back by the server here, so its answer comes when the service
  // that asked no longer exists.
  Images().Object().DestroyNow();
  allowed = INT_MAX;
  Load("/next.png", "next");
  Until([&] { return !arrived.empty(); });
  // Gives the late answer time to arrive, so that its absence means something.
  Wait(0.1);
  EXPECT_EQ(arrived, Names{"next 7"});
  EXPECT_EQ(errors, Names{});
}

TEST_F(RemoteImages, PublishedPicturesComeWithTheAppOrFromItsServer) {
  ReplaceFile(folder / "backend/pictures/cities/new.png", PngOfWidth(5));
  Online::UseLocal(std::make_shared<LocalBackend>(TestBackend::PackagedContent(), folder / "backend"), nullptr, nullptr);
  const std::string base(Config::AssetBaseUrl);
  SpritePtr packaged;
  Images().LoadImage(
      base + "avatars/amina.png", [&](const std::string& key) { packaged = Images().GetSprite(key); }, true, false);
  Load(base + "cities/new.png", "new", false, true);
  Until([&] { return !arrived.empty(); });
  // A width of 5 means the file in the local backend's folder, since the test's server would have
  // sent 7.
  EXPECT_EQ(arrived, Names{"new 5"});
  // The same sprite object as the packaged one, not just an equal picture.
  EXPECT_EQ(packaged, PackagedSprite("avatars/amina"));
}

}  // namespace
}  // namespace ludo
