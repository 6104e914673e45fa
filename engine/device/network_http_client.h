#pragma once

#include <chrono>
#include <memory>
#include <vector>

#include "engine/device/http_client.h"

namespace game {

/// The real HTTP client, on libcurl. It follows redirects, speaks only http and https, and uses the proxy of the
/// environment for all hosts except this machine.
class NetworkHttpClient final : public IHttpClient {
 public:
  /// A request fails if connecting takes longer than `stallTimeout`, or if nothing arrives for that long. This is real
  /// time, as the network's own time-outs are.
  explicit NetworkHttpClient(std::chrono::seconds stallTimeout = std::chrono::seconds(30));
  /// Aborts the requests that are not done.
  ~NetworkHttpClient() override;

  void Update() override;

 private:
  class Session;
  class Transfer;

  void Send(std::weak_ptr<HttpRequest> request) override;
  void FinishTransfers();

  std::chrono::seconds stallTimeout_;
  std::unique_ptr<Session> session_;  // made for the first request
  std::vector<std::unique_ptr<Transfer>> transfers_;
  // Requests wait here until the next update, because a sink may send one while libcurl must not be called.
  std::vector<std::weak_ptr<HttpRequest>> queued_;
};

}  // namespace game
