/*
 * Accepts connections on a free port of this machine and answers one request on each. The
 * constructor listens before it sets `url`, so a client may connect at once. The acceptor thread
 * gives each connection to a thread that reads the request, calls `answer`, sends the response and
 * closes. The destructor waits for answers in progress, so `answer` must not block for ever, and
 * what it uses must outlive the server.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "platform/web/http.h"

namespace ludo {

// A real HTTP server on this machine, with a thread for each connection. `answer` is called on several threads at once, and may be slow.
class LoopbackServer {
 public:
  explicit LoopbackServer(std::function<HttpResponse(const HttpRequest&)> answer) : answer(std::move(answer)) {
    // The port stays 0, so the system picks a free one, and getsockname reads it back for `url`.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 64) != 0) throw std::runtime_error("no port");
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    acceptor = std::jthread([this] {
      std::vector<std::jthread> connections;
      // Runs until accept fails. Leaving the thread then destroys `connections`, which joins each
      // thread.
      for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) connections.emplace_back([this, client] { Serve(client); });
    });
  }
  ~LoopbackServer() {
    // Shutting the socket down makes the waiting accept fail. It is closed only after the join, so
    // the acceptor never uses a descriptor that has been closed.
    shutdown(listener, SHUT_RDWR);
    acceptor.join();
    close(listener);
  }

  std::string url;

 private:
  static HttpRequest Read(FILE* stream) {
    const auto nextLine = [stream] {
      std::string line;
      for (int c; (c = fgetc(stream)) != EOF && c != '\n';)
        if (c != '\r') line += static_cast<char>(c);
      return line;
    };
    const std::string first = nextLine();
    const size_t space = first.find(' ');
    // In "GET /a.png HTTP/1.1" the spaces are at 3 and 10, so the address is the 6 characters from
    // 4 on.
    HttpRequest request{.method = first.substr(0, space), .url = first.substr(space + 1, first.rfind(' ') - space - 1)};
    for (std::string line; !(line = nextLine()).empty();)
      request.headers.emplace_back(line.substr(0, line.find(':')), line.substr(line.find(':') + 2));
    // The "0" in front makes a missing Content-Length count as 0 and leaves others as they are:
    // "012" is 12.
    request.body.resize(std::stoul("0" + request.Header("Content-Length")));
    request.body.resize(fread(request.body.data(), 1, request.body.size(), stream));
    return request;
  }

  void Serve(int client) {
    FILE* stream = fdopen(client, "r");
    const HttpResponse response = answer(Read(stream));
    std::string text = "HTTP/1.1 " + std::to_string(response.code) + " Status\r\nConnection: close\r\n";
    for (const auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
    text += "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n" + response.body;
    // MSG_NOSIGNAL keeps a client that has hung up from ending the process with SIGPIPE.
    send(client, text.data(), text.size(), MSG_NOSIGNAL);
    // Closes the client's descriptor too, since fdopen took it over.
    fclose(stream);
  }

  std::function<HttpResponse(const HttpRequest&)> answer;
  int listener = socket(AF_INET, SOCK_STREAM, 0);
  std::jthread acceptor;
};

}  // namespace ludo
