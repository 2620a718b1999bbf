#pragma once

#include <optional>
#include <string>

#include "net/web/web_response.h"
#include "platform/web/http.h"

namespace ludo {

// One attempt of a send: what is asked and, once it has ended, what was answered.
struct WebAttempt {
  HttpRequest request;
  bool expectsTexture = false;  // the body is a picture whatever its content type says, and may come from a "file://" address
  HttpResponse response;
};

// Makes the request for each attempt of a send.
class IWebRequestBuilder {
 public:
  virtual ~IWebRequestBuilder() = default;
  virtual std::string GetWebRequestMethod() const = 0;
  // Throws ArgumentError for an address that this kind of request can't go to.
  virtual WebAttempt CreateWebRequest(const std::string& url) const = 0;
};

// The parameters are not escaped: pass only ids, codes and versions.
class GetWebRequestBuilder : public IWebRequestBuilder {
 public:
  explicit GetWebRequestBuilder(std::optional<WebFields> parameters = {}) : parameters(std::move(parameters)) {}
  std::string GetWebRequestMethod() const override { return "GET"; }
  WebAttempt CreateWebRequest(const std::string& url) const override;

 private:
  std::optional<WebFields> parameters;
};

class GetTextureWebRequestBuilder : public IWebRequestBuilder {
 public:
  static constexpr std::string_view FileScheme = "file://";

  std::string GetWebRequestMethod() const override { return "GET"; }
  WebAttempt CreateWebRequest(const std::string& url) const override;
};

// Posts a text or, when there is none, a form.
class PostWebRequestBuilder : public IWebRequestBuilder {
 public:
  explicit PostWebRequestBuilder(std::string data) : data(std::move(data)) {}
  explicit PostWebRequestBuilder(WebFields form) : form(std::move(form)) {}
  std::string GetWebRequestMethod() const override { return "POST"; }
  WebAttempt CreateWebRequest(const std::string& url) const override;

 private:
  std::string data;
  WebFields form;
};

}  // namespace ludo
