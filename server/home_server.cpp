#include "server/home_server.h"

#include <curl/curl.h>

#include <stdexcept>

#include "platform/web/http.h"

namespace ludo {

HomeServer::HomeServer(const std::string& url) : transfer(curl_easy_init(), curl_easy_cleanup) {
  curl_easy_setopt(transfer.get(), CURLOPT_URL, (url + Path).c_str());
  curl_easy_setopt(transfer.get(), CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(transfer.get(), CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(transfer.get(), CURLOPT_TIMEOUT, 5L);
  curl_easy_setopt(
      transfer.get(), CURLOPT_WRITEFUNCTION, +[](char*, size_t size, size_t count, void*) { return size * count; });
}

bool HomeServer::MaySpeakAs(const std::string& deviceSecret, const std::string& publicId) {
  // Both are a stranger's words; real ones need no escapes.
  curl_slist* headers = curl_slist_append(nullptr, ("ludo-device: " + Http::Escape(deviceSecret)).c_str());
  headers = curl_slist_append(headers, ("ludo-player: " + Http::Escape(publicId)).c_str());
  curl_easy_setopt(transfer.get(), CURLOPT_HTTPHEADER, headers);
  const CURLcode outcome = curl_easy_perform(transfer.get());
  curl_slist_free_all(headers);
  long code = 0;
  curl_easy_getinfo(transfer.get(), CURLINFO_RESPONSE_CODE, &code);
  if (outcome == CURLE_OK && (code == 204 || code == 403)) return code == 204;
  throw std::runtime_error("The home server: " + (outcome == CURLE_OK ? "status " + std::to_string(code) : curl_easy_strerror(outcome)));
}

}  // namespace ludo
