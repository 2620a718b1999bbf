#pragma once

#include <string>
#include <string_view>

#include "data/models/api_paths.h"
#include "platform/base/app_static.h"

namespace ludo {

// The addresses of the backend. The host is chosen once in an app life, before the first request.
class Config {
 public:
  // Scheme and host, without a slash at the end. Empty, because no public server exists: the app sets the host at its start.
  static constexpr std::string_view DEFAULT_DOMAIN_NAME = "";
  static constexpr std::string_view AssetBaseUrl = api::PublishedPictures;

  static const std::string& HOST_URL() { return *host; }
  static void SetHost(std::string url) { *host = std::move(url); }
  static std::string API_URL() { return *host + "/api/"; }
  // An address that answers without content while the backend can be reached.
  static std::string InternetCheckHostUrl() { return *host + "/generate_204"; }

 private:
  inline static AppStatic<std::string> host{[] { return std::string(DEFAULT_DOMAIN_NAME); }};
};

}  // namespace ludo
