// test-player SERVER FOLDER SEAT: the whole game without a window, as one of two who meet on a server and leave their seats to play by
// themselves. Its clock runs fast, but never away from the other's or from the server.

#include <chrono>
#include <cstdio>
#include <thread>

#include "app/online.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "data/enums/chat.h"
#include "data/enums/game_types.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/device/device.h"
#include "platform/realtime/chat_transport.h"
#include "platform/realtime/rooms_transport.h"
#include "shared_table.h"
#include "support/game_stage.h"
#include "support/match_setup.h"

namespace ludo {
namespace {

using namespace std::chrono_literals;
using RealTime = std::chrono::steady_clock;

// Holds the frame until each ping has its answer, so that a busy machine doesn't look like a dead line.
class PatientRooms : public IRoomsTransport {
 public:
  explicit PatientRooms(std::unique_ptr<IRoomsTransport> real) : real(std::move(real)) {}

  void FindRegions() override { real->FindRegions(); }
  void Open(const std::string& region) override { pings = 0, real->Open(region); }
  void Close() override { pings = 0, real->Close(); }
  void Flush() override { real->Flush(); }
  void Send(RoomsMessage message) override {
    pings += message.kind == RoomsMessage::Kind::Ping;
    real->Send(std::move(message));
  }
  std::vector<RoomsMessage> Receive() override {
    for (std::vector<RoomsMessage> all;; std::this_thread::sleep_for(200us)) {
      for (RoomsMessage& message : real->Receive()) {
        pings = message.kind == RoomsMessage::Kind::Disconnected ? 0 : pings - (message.kind == RoomsMessage::Kind::Pong);
        all.push_back(std::move(message));
      }
      if (pings <= 0) return all;
    }
  }

 private:
  std::unique_ptr<IRoomsTransport> real;
  int pings = 0;
};

// The pings of a fast clock would be a flood to the chat service: most are answered here.
class QuietChat : public IChatTransport {
 public:
  explicit QuietChat(std::unique_ptr<IChatTransport> real) : real(std::move(real)) {}

  void Open(const std::string& region) override { real->Open(region); }
  void Close() override { real->Close(); }
  void Send(ChatMessage message) override {
    if (message.kind == ChatMessage::Kind::Ping) {
      owesPong = true;
      if (RealTime::now() < nextPing) return;
      nextPing = RealTime::now() + 2s;
    }
    real->Send(std::move(message));
  }
  std::vector<ChatMessage> Receive() override {
    std::vector<ChatMessage> all = real->Receive();
    if (std::exchange(owesPong, false)) all.push_back({ChatMessage::Kind::Pong});
    return all;
  }

 private:
  std::unique_ptr<IChatTransport> real;
  RealTime::time_point nextPing;
  bool owesPong = false;
};

class RemotePlayer : public GameStage {
 public:
  RemotePlayer(const std::string& server, const std::filesystem::path& folder, int seat)
      : table(SharedTable::Map(folder)),
        own(table->seats[seat]),
        other(table->seats[1 - seat]),
        name(Names[seat]),
        otherName(Names[1 - seat]) {
    std::filesystem::create_directories(folder / name);
    Device::SetDataFolder(folder / name);
    clock->SetFrameMicros(Frame / 1us);
    onEveryLife = [server] {
      Online::UseServer(server);
      *makeRoomsTransport = [make = *makeRoomsTransport] { return std::make_unique<PatientRooms>(make()); };
      *makeChatTransport = [make = *makeChatTransport] { return std::make_unique<QuietChat>(make()); };
    };
  }

  void Play() {
    clock->SetUtc(own.isReady ? other.utc.load() : own.utc.load());
    own.isReady ? Start() : Meet();
    for (int round = 0; !own.place && !HasFailure(); round++) {
      Wait(1);
      Look();
      if (round % 15 == 0 && own.steps) Match()->ludoChatManager->SendChatMessage("Hello from " + name, ChatMessageType::Custom);
    }
    own.isDone = true;
    // The other's match ends through this device too.
    while (!other.isDone && !HasFailure()) Frames();
  }

  void Frames(int count = 1) override {
    for (; count > 0; count--) {
      const RealTime::time_point start = RealTime::now();
      const int64_t before = clock->Utc();
      GameStage::Frames();
      own.utc = clock->Utc();
      if (!own.isReady || own.utc == before) continue;
      // Whoever is ahead goes on at the pace of real time, as the server expects of everybody.
      while (own.utc > other.utc + 500ms / 1us && RealTime::now() < start + Frame) std::this_thread::sleep_for(500us);
      std::this_thread::sleep_until(start + Frame / TopSpeed);
    }
  }

 private:
  static constexpr const char* Names[] = {"Anna", "Ben"};
  static constexpr std::chrono::microseconds Frame = 100ms;
  static constexpr int TopSpeed = 25;  // at which a match stays below the server's limits

  static LudoGameController* Match() { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); }

  void Meet() {
    StartInLobby({.name = name, .seed = name.size()});
    own.isReady = true;
    while (!other.isReady) std::this_thread::sleep_for(5ms);
    Seek();
  }
  void Seek() { StartMatch({.playersCount = 2, .gameType = EGameType::Multiplayer, .seed = name.size()}); }

  void Look() {
    const auto room = Match() && Match()->IsGameStarted() ? Match()->CurrentRoom() : nullptr;
    if (room) own.room = std::hash<std::string>()(room->Name());
    own.steps = room ? static_cast<int>(room->NextStepId()) : 0;
    own.coins = User().coins;
    if (Match() && Match()->OwnerPlayer()) own.place = std::max(0, Match()->OwnerPlayer()->Place);
    own.heard += IsShown("Hello from " + otherName);
    // While the server is away, so much time passes here that the player is told of it.
    own.problems += IsShown("ProblemExplanationDialog/Panel") && !IsShown(Localize::GetText("!!MATCH_IS_OUT_OF_REACH"));
  }

  const std::shared_ptr<SharedTable> table;
  SharedTable::Seat &own, &other;
  const std::string name, otherName;
};

}  // namespace
}  // namespace ludo

int main(int count, char** arguments) {
  if (count != 4) return 2;
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  ludo::RemotePlayer player(arguments[1], arguments[2], std::atoi(arguments[3]));
  player.Play();
  return testing::Test::HasFailure() || !player.errors.empty();
}
