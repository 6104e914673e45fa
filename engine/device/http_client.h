#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "engine/device/http_request.h"

namespace game {

/// HTTP GET without blocking. Requests progress, and sinks are called, only inside `Update`. The client and its
/// requests may be destroyed in any order.
class IHttpClient {
 public:
  static constexpr int64_t DEFAULT_MAX_BYTES = 16 << 20;

  virtual ~IHttpClient() = default;

  /// Fetches into memory.
  [[nodiscard]] std::shared_ptr<HttpRequest> Get(std::string url, int64_t maxBytes = DEFAULT_MAX_BYTES) {
    auto request = std::make_shared<HttpRequest>(std::move(url), maxBytes);
    Send(request);
    return request;
  }

  /// Fetches into a sink.
  [[nodiscard]] std::shared_ptr<HttpRequest> Download(std::string url, std::shared_ptr<IHttpSink> sink) {
    auto request = std::make_shared<HttpRequest>(std::move(url), std::move(sink));
    Send(request);
    return request;
  }

  virtual void Update() = 0;

 private:
  /// Queues a request. It is to be given up as soon as it has expired or is done.
  virtual void Send(std::weak_ptr<HttpRequest> request) = 0;
};

}  // namespace game
