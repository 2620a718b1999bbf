/*
 * Plays generated WAV files through audio sources and looks at the voices that sound on the
 * device. Most tests use a NullAudioDevice, whose time passes only when Advance is called, so the
 * moment a sound ends can be checked exactly. One test opens the real mixer on SDL's dummy driver.
 * The limiter is tested alone on blocks of samples, and it carries its state from one block to the
 * next.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/audio/audio_source.h"
#include "platform/audio/limiter.h"
#include "platform/base/log.h"
#include "platform/storage/resources.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// A folder of packaged sounds. "short" lasts 0.1 s and "long" 1 s. Both have one channel at half the usual rate. "broken" is no sound file.
class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    std::filesystem::create_directories(folder);
    Write("short.wav", Wav(2205));
    Write("long.wav", Wav(22050));
    // 30 bytes end within the header of 44 bytes, so the file starts like a sound but has no
    // samples.
    Write("broken.wav", Wav(2205).substr(0, 30));
    Resources::Packaged().SetRoot(folder);
  }
  ~AudioTest() override { Resources::Packaged().SetRoot(rootBefore); }

  void Write(const std::string& name, const std::string& bytes) { std::ofstream(folder / name, std::ios::binary) << bytes; }

  // Builds a 16 bit PCM file with one channel at 22050 frames per second. A frame takes 2 bytes,
  // so 2205 frames are 4410 bytes of data and 0.1 s. The size after "RIFF" counts the 36 further
  // bytes of the header as well.
  static std::string Wav(uint32_t frames) {
    // Writes the lowest byte first, as the format demands: 22050 in 4 bytes becomes 34, 86, 0, 0.
    auto number = [](uint32_t value, int size) {
      std::string out;
      for (int i = 0; i < size; ++i) out += static_cast<char>(value >> 8 * i & 255);
      return out;
    };
    return "RIFF" + number(36 + frames * 2, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(22050, 4) +
           number(44100, 4) + number(2, 2) + number(16, 2) + "data" + number(frames * 2, 4) + std::string(frames * 2, '\1');
  }

  // Lists the paths of the voices in the order of the device, with " muted" added when the volume
  // is 0. A muted voice is still listed, as its time goes on.
  std::vector<std::string> Sounding() const {
    std::vector<std::string> names;
    for (const auto& playing : device->Voices()) names.push_back(playing.clip->Path() + (playing.volume > 0 ? "" : " muted"));
    return names;
  }

  using Names = std::vector<std::string>;
  const TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path;
  // Read before the body of the constructor changes the root, so that the destructor can put it
  // back for other tests.
  std::filesystem::path rootBefore = Resources::Packaged().Root();
  std::shared_ptr<NullAudioDevice> device = std::make_shared<NullAudioDevice>();
  std::shared_ptr<AudioClip> brief = std::make_shared<AudioClip>("short.wav"), lasting = std::make_shared<AudioClip>("long");
};

TEST_F(AudioTest, PlaysItsClipAndSingleSoundsOnTheTimeOfTheLoop) {
  AudioSource source(device);
  source.SetClip(brief);
  source.SetLoop(true);
  source.Play();
  source.PlayOneShot(lasting);
  source.PlayOneShot(brief);
  EXPECT_EQ(source.Clip(), brief);
  EXPECT_EQ(Sounding(), (Names{"short.wav", "long", "short.wav"}));

  // The loop of 0.1 s is in its second round, and the long sound has 0.85 s left.
  device->Advance(150'000);
  EXPECT_EQ(Sounding(), (Names{"short.wav", "long"})) << "the loop goes on, the short single sound is over";
  source.SetMute(true);
  EXPECT_EQ(Sounding(), (Names{"short.wav muted", "long muted"}));
  device->SetSuspended(true);
  device->Advance(5'000'000);
  device->SetSuspended(false);
  EXPECT_EQ(Sounding().size(), 2U) << "no time passes in the background";
  source.SetMute(false);
  // Without the suspended time the long sound has now had 0.15 + 0.9 = 1.05 s, so it is over.
  device->Advance(900'000);
  EXPECT_EQ(Sounding(), Names{"short.wav"});

  source.PlayOneShot(lasting);
  source.SetClip(lasting);
  EXPECT_FALSE(source.IsPlaying()) << "another clip waits to be played";
  source.SetLoop(false);
  source.Play();
  source.Play();
  // One of the two is the single sound from before. The second Play has replaced the voice of the
  // first instead of adding another.
  EXPECT_EQ(Sounding(), (Names{"long", "long"})) << "playing again starts the clip over";
  source.Stop();
  EXPECT_EQ(Sounding(), Names{}) << "single sounds end too";
}

TEST_F(AudioTest, EndsWithItsSourceAndLeavesOthersAlone) {
  AudioSource other(device);
  other.PlayOneShot(lasting);
  {
    AudioSource source(device);
    source.SetClip(lasting);
    source.Play();
    source.PlayOneShot(lasting);
  }
  // The source stopped its clip and its single sound when it went out of scope. The sound of the
  // other source on the same device goes on.
  EXPECT_EQ(Sounding(), Names{"long"});
}

TEST_F(AudioTest, ReportsABrokenFileOnceAndPlaysSilence) {
  std::vector<std::string> lines;
  int listener = Log::Listen([&](LogLevel, const std::string& line) { lines.push_back(line); });
  for (const char* path : {"broken.wav", "missing.wav"}) {
    lines.clear();
    auto clip = std::make_shared<AudioClip>(path);
    AudioSource source(device);
    source.PlayOneShot(clip);
    // After 1 ms the first sound still counts as playing, so a clip that can't be read has a
    // length, though a short one. That is why two voices are expected below.
    device->Advance(1000);
    source.PlayOneShot(clip);
    EXPECT_EQ(Sounding().size(), 2U);
    device->Advance(200'000);
    EXPECT_EQ(Sounding(), Names{});
    // Two plays of the same clip give one line, as the failure is remembered.
    ASSERT_EQ(lines.size(), 1U) << path;
    EXPECT_NE(lines[0].find(path), std::string::npos);
  }
  Log::StopListening(listener);
}

TEST_F(AudioTest, PlaysThroughTheMixer) {
  // Must be set before the speakers are opened. The dummy driver needs no sound hardware.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  auto speakers = AudioDevice::OpenSpeakers();
  // If this were the silent device, the rest would say nothing about the mixer.
  ASSERT_EQ(dynamic_cast<NullAudioDevice*>(speakers.get()), nullptr);
  auto looped = speakers->Start(brief, true, 0.5F);
  // There are more single sounds than the mixer has channels. The latest ones are heard, and the loop is never dropped for them.
  std::vector<AudioDevice::Voice> shots;
  for (int i = 0; i < 40; ++i) shots.push_back(speakers->Start(lasting, false, 1));
  EXPECT_TRUE(speakers->IsPlaying(looped));
  EXPECT_FALSE(speakers->IsPlaying(shots.front()));
  EXPECT_TRUE(speakers->IsPlaying(shots.back()));
  speakers->Stop(looped);
  EXPECT_FALSE(speakers->IsPlaying(looped));
  unsetenv("SDL_AUDIODRIVER");
}

// Quiet sounds are only made louder. A loud peak is compressed and not cut off, and has no effect on the sounds that follow soon after.
TEST(Limiter, MakesLoudWithoutClipping) {
  Limiter limiter;
  const auto play = [&](int sample, int frames) {
    std::vector<int16_t> sound;
    // A frame has a left and a right sample. The left one alternates between plus and minus the
    // sample, starting with plus, and the right one is silent.
    for (int i = 0; i < frames; i++) sound.insert(sound.end(), {static_cast<int16_t>(i % 2 ? -sample : sample), 0});
    limiter.Process(sound.data(), static_cast<size_t>(frames));
    return sound;
  };
  const int loud = static_cast<int>(1000 * Limiter::Gain);
  EXPECT_EQ(play(1000, 2), (std::vector<int16_t>{static_cast<int16_t>(loud), 0, static_cast<int16_t>(-loud), 0}));
  const auto blow = play(32767, 400);
  EXPECT_LT(*std::ranges::max_element(blow), 31000);
  EXPECT_GT(*std::ranges::min_element(blow), -31000);
  // Frame 398 has an even number, so its left sample is a positive peak. It is lowered, but must
  // stay loud.
  EXPECT_GT(blow[798 - 2], 20000);
  // Directly after the peak the gain is still reduced, so the quiet sound comes out at less than
  // two thirds of its usual level.
  EXPECT_LT(play(1000, 1)[0], loud * 2 / 3);
  // By the end of 44100 further frames the gain has recovered to within 2 percent. The fourth
  // sample from the end is the left one of an even frame, so it is positive.
  EXPECT_NEAR(play(1000, 44100).end()[-4], loud, loud / 50);
}

}  // namespace
}  // namespace ludo
