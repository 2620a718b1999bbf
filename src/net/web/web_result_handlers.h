#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "net/web/web_request_builders.h"
#include "net/web/web_response.h"

namespace ludo {

// A link of the chain that finds out what the body of an answer is. Each link either recognises the body or asks the next link.
class IWebResultHandler {
 public:
  virtual ~IWebResultHandler() = default;
  // Returns the new link, so that calls can be chained.
  virtual IWebResultHandler& SetNext(std::unique_ptr<IWebResultHandler> handler) = 0;
  virtual std::optional<WebResult> Handle(const WebAttempt& attempt) const = 0;
};

class AWebResultHandler : public IWebResultHandler {
 public:
  static constexpr const char* KeyContentType = "Content-Type";

  IWebResultHandler& SetNext(std::unique_ptr<IWebResultHandler> handler) override { return *(next = std::move(handler)); }
  virtual std::vector<std::string_view> ContentTypes() const { return {}; }
  std::optional<WebResult> Handle(const WebAttempt& attempt) const override { return next ? next->Handle(attempt) : std::nullopt; }

 protected:
  bool MatchesContentType(const WebAttempt& attempt) const;

 private:
  std::unique_ptr<IWebResultHandler> next;
};

// For status 400: the body is the reason as text, whatever its content type says.
class CustomErrorResultHandler : public AWebResultHandler {
 public:
  std::optional<WebResult> Handle(const WebAttempt& attempt) const override;
};

class TextureResultHandler : public AWebResultHandler {
 public:
  std::vector<std::string_view> ContentTypes() const override { return {"image/jpeg", "image/png"}; }
  std::optional<WebResult> Handle(const WebAttempt& attempt) const override;
};

// For bodies that are a JSON object or list.
class JsonResultHandler : public AWebResultHandler {
 public:
  std::vector<std::string_view> ContentTypes() const override { return {"application/json"}; }
  std::optional<WebResult> Handle(const WebAttempt& attempt) const override;
};

class TextResultHandler : public AWebResultHandler {
 public:
  std::vector<std::string_view> ContentTypes() const override { return {"text/csv", "text/html", "text/xml"}; }
  std::optional<WebResult> Handle(const WebAttempt& attempt) const override;
};

// The end of the chain, for bodies that no other link has recognised.
class ResultHandler : public AWebResultHandler {
 public:
  std::optional<WebResult> Handle(const WebAttempt&) const override { return WebResult(); }
};

}  // namespace ludo
