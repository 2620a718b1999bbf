#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <list>
#include <thread>

namespace ludo {

// Connects a port of this machine to another port, with a delay, as if the other end were far away.
class FarLine {
 public:
  FarLine(uint16_t target, std::chrono::milliseconds oneWay) : target(target), oneWay(oneWay) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    (void)bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    (void)listen(listener, 1000);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    accepting = std::jthread([this] { Accept(); });
  }
  ~FarLine() {
    shutdown(listener, SHUT_RDWR);
    accepting.join();
    for (const int one : sockets) shutdown(one, SHUT_RDWR);
    pipes.clear();
    for (const int one : sockets) close(one);
    close(listener);
  }

  uint16_t Port() const { return port; }

 private:
  void Accept() {
    for (int near; (near = accept(listener, nullptr, nullptr)) >= 0;) {
      const int far = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
      const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(target), .sin_addr = {htonl(INADDR_LOOPBACK)}};
      (void)connect(far, reinterpret_cast<const sockaddr*>(&address), sizeof address);
      sockets.insert(sockets.end(), {near, far});
      pipes.emplace_back([this, near, far] { Carry(near, far); });
      pipes.emplace_back([this, near, far] { Carry(far, near); });
    }
  }
  // Messages that are sent while another is under way arrive together with it. That is good enough for requests and their answers.
  void Carry(int from, int to) const {
    char bytes[1 << 14];
    for (ssize_t count; (count = recv(from, bytes, sizeof bytes, 0)) > 0;) {
      std::this_thread::sleep_for(oneWay);
      send(to, bytes, static_cast<size_t>(count), MSG_NOSIGNAL);
    }
    shutdown(to, SHUT_WR);
  }

  const uint16_t target;
  const std::chrono::milliseconds oneWay;
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  uint16_t port = 0;
  std::list<int> sockets;
  std::list<std::jthread> pipes;
  std::jthread accepting;
};

}  // namespace ludo
