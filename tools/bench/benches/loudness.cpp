/*
 * Plays whole matches with a recording audio device in place of the speakers and measures the
 * loudness and peak of what it collected. Whenever the device is advanced, Recorder mixes the
 * current voices for that stretch of time, sends the mix through the limiter and appends it to the
 * sound. The recorder has to be in use before the game starts, and is emptied after the lobby so
 * that the match alone is measured.
 */
#include <algorithm>
#include <fstream>

#include "bench.h"
#include "core/ui/dialog_manager.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/audio/audio_device.h"
#include "platform/audio/limiter.h"
#include "render.h"
#include "support/game_stage.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

// Records what the speakers would play.
class Recorder : public NullAudioDevice {
 public:
  Stereo sound;

  void Advance(int64_t micros) override {
    const auto at = [](int64_t time) { return static_cast<size_t>(time * AudioClip::SampleRate / 1'000'000); };
    // Subtracting two rounded positions, instead of rounding each step, keeps the lost fractions
    // from adding up over a long match.
    const size_t frames = at(now + micros) - at(now);
    now += micros;
    std::vector<int> sum(frames * 2);
    for (const Playing& voice : Voices()) {
      const std::vector<uint8_t>& bytes = voice.clip->Samples();
      const auto* samples = reinterpret_cast<const int16_t*>(bytes.data());
      const size_t length = bytes.size() / 2;
      // Samples alternate between left and right, hence the doubled start. A looping voice wraps
      // around at its end, while another one falls silent there.
      for (size_t i = 0, from = at(voice.elapsed) * 2; i < sum.size() && (voice.loop || from + i < length); i++)
        sum[i] += static_cast<int>(static_cast<float>(samples[(from + i) % length]) * voice.volume);
    }
    std::vector<int16_t> mixed(sum.size());
    // Voices are summed as int because several together can leave the 16-bit range; a sum of
    // 40,000 becomes 32,767.
    std::ranges::transform(sum, mixed.begin(), [](int sample) { return static_cast<int16_t>(std::clamp(sample, -32768, 32767)); });
    limiter.Process(mixed.data(), frames);
    for (size_t i = 0; i < mixed.size(); i++) (i % 2 ? sound.right : sound.left).push_back(static_cast<float>(mixed[i]) / 32768);
    NullAudioDevice::Advance(micros);
  }

 private:
  Limiter limiter;
  int64_t now = 0;
};

const Bench loudness("loudness", "how loud a whole match is; a file's name after the count keeps the recording", [](int count) {
  for (int seed = 1; seed <= std::max(count, 1); seed++) {
    const auto recorder = std::make_shared<Recorder>();
    AudioDevice::Use(recorder);
    GameStage game;
    game.StartInLobby({.finishedMatches = 30, .isOnline = false});
    recorder->sound = {};
    game.StartMatch({.playersCount = 4, .seed = static_cast<uint64_t>(seed)});
    TappingPlayer(game).PlayUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; });
    // Four more seconds catch what sounds once the finish dialog is there.
    game.Wait(4);
    Bench::Print("match_seconds", static_cast<double>(recorder->sound.Size()) / AudioClip::SampleRate);
    Bench::Print("match_lufs", IntegratedLoudness(recorder->sound));
    Bench::Print("match_peak_db", Peak(recorder->sound));
    // Each seed overwrites the file, so the recording of the last one remains.
    if (!Bench::arguments.empty()) std::ofstream(Bench::arguments[0], std::ios::binary) << WavBytes(recorder->sound);
    AudioDevice::Use(nullptr);
  }
});

}  // namespace
}  // namespace ludo
