#pragma once

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <memory>

namespace ludo {

// What the processes of two players tell each other and their test, in a file that all of them have mapped.
struct SharedTable {
  struct Seat {
    std::atomic<int64_t> utc;  // by the player's own clock
    std::atomic<bool> isReady, isDone;
    // Of the running process.
    std::atomic<int> steps, heard, problems, place, coins;
    std::atomic<size_t> room;  // the hash of its name
  };
  Seat seats[2];

  static std::shared_ptr<SharedTable> Map(const std::filesystem::path& folder) {
    const int file = open((folder / "table").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    void* memory =
        ftruncate(file, sizeof(SharedTable)) ? MAP_FAILED : mmap(nullptr, sizeof(SharedTable), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    close(file);
    if (memory == MAP_FAILED) throw std::runtime_error("Can't share a table in " + folder.string());
    return {static_cast<SharedTable*>(memory), [](SharedTable* table) { munmap(table, sizeof *table); }};
  }
};

}  // namespace ludo
