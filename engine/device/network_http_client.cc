/*
 * Runs HTTP requests on libcurl's multi interface, driven by the caller's updates. Sending only
 * queues a request; the next update wraps it in a transfer, lets libcurl move data for a limited
 * number of rounds, and then removes the transfers that are over. Received data reaches the
 * request through a callback inside those rounds. Transfers hold their requests weakly, so a
 * request that its owner drops ends its transfer.
 */
#include "engine/device/network_http_client.h"

#include <curl/curl.h>

#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "base/scope_exit.h"

namespace game {
namespace {

constexpr const char* ALLOWED_PROTOCOLS = "http,https";
constexpr long MAX_REDIRECTS = 8;
// libcurl reads one buffer of each transfer in a round. Together these limit a download to 2 MiB in a frame.
constexpr long RECEIVE_BUFFER_BYTES = 64 << 10;
constexpr int MAX_ROUNDS_PER_UPDATE = 32;

bool IsLoopbackUrl(const std::string& url) {
  CURLU* parts = curl_url();
  char* host = nullptr;
  const ScopeExit release([&] {
    curl_free(host);
    curl_url_cleanup(parts);
  });
  // Guessing the scheme lets an address such as "localhost/x" be recognised as well.
  if (curl_url_set(parts, CURLUPART_URL, url.c_str(), CURLU_GUESS_SCHEME) != CURLUE_OK) return false;
  if (curl_url_get(parts, CURLUPART_HOST, &host, 0) != CURLUE_OK) return false;
  const std::string_view name = host;
  // libcurl returns an IPv6 host with its brackets. The comparison is exact, so other names for
  // this machine go through the proxy.
  return name == "localhost" || name == "127.0.0.1" || name == "[::1]";
}

HttpError ToHttpError(CURLcode code) {
  // Everything else counts as a network error, time-outs included.
  const bool isUrlAtFault =
      code == CURLE_UNSUPPORTED_PROTOCOL || code == CURLE_URL_MALFORMAT || code == CURLE_TOO_MANY_REDIRECTS;
  return isUrlAtFault ? HttpError::InvalidUrl : HttpError::Network;
}

}  // namespace

/// Owns the multi handle, which runs the transfers and keeps their connections for reuse.
class NetworkHttpClient::Session {
 public:
  Session() {
    if (curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK) multi_ = curl_multi_init();
    if (!multi_) throw std::runtime_error("[NetworkHttpClient] Can't initialise libcurl");
  }
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;
  // No transfer may still be attached here. The client declares its transfers after the session,
  // so they are destroyed first.
  ~Session() {
    curl_multi_cleanup(multi_);
    curl_global_cleanup();
  }

  CURLM* Handle() const { return multi_; }

  /// Does what can be done without waiting.
  void Perform() {
    for (int round = 0; round < MAX_ROUNDS_PER_UPDATE; ++round) {
      int running = 0;
      int readySockets = 0;
      curl_multi_perform(multi_, &running);
      // The time-out of 0 only asks which sockets are ready. With none ready, or no transfer
      // running, the loop ends before its limit.
      if (running > 0) curl_multi_poll(multi_, nullptr, 0, 0, &readySockets);
      if (readySockets == 0) return;
    }
  }

 private:
  CURLM* multi_ = nullptr;
};

/// Connects a request with its easy handle.
class NetworkHttpClient::Transfer {
 public:
  Transfer(CURLM* multi, const std::shared_ptr<HttpRequest>& request, std::chrono::seconds stallTimeout)
      : multi_(multi), easy_(curl_easy_init()), request_(request) {
    // The option call is variadic and reads numbers as long, so the type matters here.
    const long seconds = stallTimeout.count();
    CURLcode result = CURLE_OK;
    // After the first failure the remaining options are skipped, and the check at the end sees
    // that first error.
    const auto set = [&](CURLoption option, auto value) {
      if (result == CURLE_OK) result = curl_easy_setopt(easy_, option, value);
    };
    set(CURLOPT_URL, request->Url().c_str());
    set(CURLOPT_PROTOCOLS_STR, ALLOWED_PROTOCOLS);
    set(CURLOPT_REDIR_PROTOCOLS_STR, ALLOWED_PROTOCOLS);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, MAX_REDIRECTS);
    set(CURLOPT_CONNECTTIMEOUT, seconds);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, seconds);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // Otherwise aborting would wait for a name look-up that hangs.
    set(CURLOPT_BUFFERSIZE, RECEIVE_BUFFER_BYTES);
    set(CURLOPT_WRITEFUNCTION, &Transfer::OnData);
    set(CURLOPT_WRITEDATA, this);
    // An empty proxy, unlike an unset one, makes libcurl ignore the proxy variables of the
    // environment.
    if (IsLoopbackUrl(request->Url())) set(CURLOPT_PROXY, "");
    if (result != CURLE_OK || curl_multi_add_handle(multi_, easy_) != CURLM_OK) {
      // The object stays valid but is over at once, so the same update removes it.
      request->Fail(HttpError::Network, "The request could not be started");
    }
  }
  // libcurl keeps this object's address for the data callback, so it must not move; the client
  // therefore holds transfers by pointer.
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;
  ~Transfer() {
    curl_multi_remove_handle(multi_, easy_);
    curl_easy_cleanup(easy_);
    // Changes nothing for a request that is done; it matters when the client is destroyed during a
    // transfer.
    if (const auto request = request_.lock()) request->Abort();
  }

  CURL* Handle() const { return easy_; }

  bool IsOver() const {
    const auto request = request_.lock();
    return !request || request->IsDone();
  }

  void Finish(CURLcode result) {
    const auto request = request_.lock();
    if (!request) return;
    if (result == CURLE_OK) {
      // An answer without a body never reaches the data callback, so its status is reported here.
      // For an empty 404 the request fails now, and the completion below leaves that error in
      // place.
      ReportHeader(*request);
      request->Complete();
    } else {
      // libcurl's detailed message would quote the URL, so we use its general one.
      request->Fail(ToHttpError(result), curl_easy_strerror(result));
    }
  }

 private:
  // An exception must not unwind through libcurl's C code; one that got this far would end the
  // process.
  static size_t OnData(char* data, size_t /*always 1*/, size_t size, void* context) noexcept {
    auto& transfer = *static_cast<Transfer*>(context);
    if (const auto request = transfer.request_.lock()) {
      transfer.ReportHeader(*request);
      request->ReceiveData({data, size});
    }
    // Checked after the lock is released, because the sink may have dropped the last reference to
    // the request. A 404 with a body stops here at its first chunk, and the write error that
    // libcurl then reports can't replace the status error.
    return transfer.IsOver() ? CURL_WRITEFUNC_ERROR : size;
  }

  /// Called when the body begins or the transfer ends, since only then is it certain that no redirect follows.
  void ReportHeader(HttpRequest& request) {
    if (std::exchange(hasReportedHeader_, true)) return;
    long status = 0;
    curl_off_t contentLength = -1;
    curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &contentLength);
    request.ReceiveHeader(static_cast<int>(status), contentLength);
  }

  CURLM* multi_;
  CURL* easy_;
  std::weak_ptr<HttpRequest> request_;
  bool hasReportedHeader_ = false;
};

NetworkHttpClient::NetworkHttpClient(std::chrono::seconds stallTimeout) : stallTimeout_(stallTimeout) {}

NetworkHttpClient::~NetworkHttpClient() {
  // Only requests without a transfer need this; the others are aborted as their transfers are
  // destroyed.
  for (const auto& queued : std::exchange(queued_, {})) {
    if (const auto request = queued.lock()) request->Abort();
  }
}

void NetworkHttpClient::Send(std::weak_ptr<HttpRequest> request) {
  // If this throws, the session stays unset and the next request tries again.
  if (!session_) session_ = std::make_unique<Session>();
  queued_.push_back(std::move(request));
}

void NetworkHttpClient::Update() {
  // The queue is emptied before the transfers run, so what a sink sends meanwhile waits for the
  // next update.
  for (const auto& queued : std::exchange(queued_, {})) {
    const auto request = queued.lock();
    if (!request || request->IsDone()) continue;
    transfers_.push_back(std::make_unique<Transfer>(session_->Handle(), request, stallTimeout_));
  }
  // Also covers a client that has had no request and so has no session.
  if (transfers_.empty()) return;
  session_->Perform();
  FinishTransfers();
}

void NetworkHttpClient::FinishTransfers() {
  int remaining = 0;
  while (const CURLMsg* message = curl_multi_info_read(session_->Handle(), &remaining)) {
    if (message->msg != CURLMSG_DONE) continue;
    // The search can't miss, because transfers are erased only after all messages have been read.
    const auto& transfer = *std::ranges::find(transfers_, message->easy_handle, &Transfer::Handle);
    transfer->Finish(message->data.result);
  }
  // Includes requests that were aborted or dropped, for which libcurl has sent no message.
  std::erase_if(transfers_, [](const auto& transfer) { return transfer->IsOver(); });
}

}  // namespace game
