// Turns sound recipes into WAV files: sounds [-v] FOLDER RECIPE...
// A recipe with one take gives "name.wav", one with several "name_1.wav" and so on. docs/sounds.md tells how to write recipes.

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "render.h"
#include "synth.h"

namespace {

std::string ReadFile(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw std::runtime_error(path + ": cannot be read");
  return {std::istreambuf_iterator<char>(in), {}};
}

void WriteFile(const std::filesystem::path& path, const std::string& bytes) {
  std::ofstream out(path, std::ios::binary);
  // Flushed before the check, so that a full disk is noticed here and not lost when the stream
  // closes.
  out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
  if (!out) throw std::runtime_error(path.string() + ": cannot be written");
}

void Make(const std::filesystem::path& folder, const std::string& file, bool tell) {
  ludo::Recipe recipe = ludo::ReadRecipe(file, ReadFile(file));
  // Each take is rendered and written before the next, so files that are done stay if a later one
  // fails.
  for (size_t take = 0; take < recipe.takes.size(); ++take) {
    ludo::Stereo sound = Render(recipe, take);
    std::string name = recipe.ClipName(take) + ".wav";
    WriteFile(folder / name, WavBytes(sound));
    // Loudness and peak are only worked out when they are to be printed.
    if (!tell) continue;
    std::printf("%-46s %6.2f s  loudness %6.1f dB  peak %6.1f dB\n", name.c_str(), static_cast<double>(sound.Size()) / ludo::SampleRate,
                Loudness(sound, recipe.loop), Peak(sound));
  }
}

}  // namespace

// Returns 0 when all recipes are done, 1 after an error and 2 for wrong arguments.
int main(int count, char** arguments) {
  try {
    int next = 1;
    bool tell = next < count && std::string(arguments[next]) == "-v";
    if (tell) ++next;
    // A folder and at least one recipe must be left after the option. "sounds -v out" has a count
    // of 3 and `next` at 2, which leaves 1, so it prints the usage.
    if (count - next < 2) {
      std::fprintf(stderr, "usage: sounds [-v] FOLDER RECIPE...\n");
      return 2;
    }
    std::filesystem::path folder = arguments[next++];
    std::filesystem::create_directories(folder);
    // The first recipe that throws ends the run, and those after it aren't made.
    for (; next < count; ++next) Make(folder, arguments[next], tell);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
