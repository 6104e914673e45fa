// cpp-httplib reads and answers the requests, but Asio moves their bytes. The library's own server gives each
// connection a thread, so a handful of silent clients would stop all others.
#include "server/network/http_host.h"

#include <httplib.h>
#include <netinet/tcp.h>

#include <array>
#include <asio/read_until.hpp>
#include <asio/write.hpp>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "server/public_profile.h"

namespace game::server {
namespace {

constexpr size_t MAX_REQUEST_SIZE = 4 << 10;
/// How much may wait in the system's memory. With more, a client on a slow link would seem to stand still.
constexpr int MAX_UNSENT = 32 << 10;
constexpr size_t PIECE_SIZE = 64 << 10;

struct HttpResponse {
  std::string Head;
  std::string_view Body;  // not copied, so that a client that never reads costs no memory
};

/// Feeds the library a request that has arrived, and collects what it writes.
class RequestStream final : public httplib::Stream {
 public:
  RequestStream(std::string_view request, std::string* response) : request_(request), response_(response) {}

  bool is_readable() const override { return true; }
  bool is_writable() const override { return true; }
  ssize_t read(char* bytes, size_t size) override {
    size = request_.copy(bytes, size);
    request_.remove_prefix(size);
    return static_cast<ssize_t>(size);
  }
  ssize_t write(const char* bytes, size_t size) override {
    response_->append(bytes, size);
    return static_cast<ssize_t>(size);
  }
  void get_remote_ip_and_port(std::string&, int&) const override {}
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return 0; }

 private:
  std::string_view request_;
  std::string* response_;
};

class Responder final : private httplib::Server {
 public:
  explicit Responder(const ContentHost& content) {
    set_pre_routing_handler([this, &content](const httplib::Request& request, httplib::Response& response) {
      std::optional<std::string_view> body;
      if (request.method == "GET") {
        profileOwner_ = GetProfileOwner(request.path);
        body = profileOwner_ ? profile_ : content.Get(request.path);
      }
      body_ = body.value_or("");
      response.status = body ? 200 : 404;
      response.set_header("Content-Type", "application/octet-stream");
      response.set_header("Content-Length", std::to_string(body_.size()));
      return HandlerResponse::Handled;
    });
  }

  /// The response to a request for a profile has the given one.
  HttpResponse Respond(std::string_view request, std::optional<std::string_view> profile = std::nullopt) {
    profileOwner_.reset();
    profile_ = profile;
    HttpResponse response;
    RequestStream stream(request, &response.Head);
    bool isClosed = false;
    process_request(stream, true, isClosed, [](httplib::Request& parsed) { parsed.ranges.clear(); });
    response.Body = std::exchange(body_, {});
    return response;
  }
  /// Whose profile the last request was for.
  const std::optional<std::string>& ProfileOwner() const { return profileOwner_; }

 private:
  std::string_view body_;
  std::optional<std::string_view> profile_;
  std::optional<std::string> profileOwner_;
};

struct HttpExchange : Listener::Guest {
  explicit HttpExchange(asio::ip::tcp::socket socket) : Tcp(std::move(socket)) { Socket = &Tcp; }

  asio::ip::tcp::socket Tcp;
  std::string Request;
  std::optional<std::string> Profile;
  HttpResponse Response;
};

class HttpHost final : public std::enable_shared_from_this<HttpHost> {
 public:
  HttpHost(const ContentHost& content, std::function<void(ProfileRequest)> askForProfile)
      : responder_(content), askForProfile_(std::move(askForProfile)) {}

  void Answer(const std::shared_ptr<HttpExchange>& exchange) {
    exchange->Response = responder_.Respond(exchange->Request);
    if (!responder_.ProfileOwner()) return Send(exchange);
    waiting_[++lastNumber_] = exchange;
    // The answer may come, or be dropped, when this host and its sockets are gone. So it must not own them.
    askForProfile_({exchange->Address, *responder_.ProfileOwner(),
                    [weak = weak_from_this(), number = lastNumber_](std::optional<std::string> profile) {
                      if (const auto host = weak.lock()) host->AnswerWithProfile(number, std::move(profile));
                    }});
  }

 private:
  void AnswerWithProfile(uint64_t number, std::optional<std::string> profile) {
    const std::shared_ptr<HttpExchange> exchange = std::move(waiting_.extract(number).mapped());
    exchange->Profile = std::move(profile);
    exchange->Response = responder_.Respond(exchange->Request, exchange->Profile);
    Send(exchange);
  }

  static void Send(const std::shared_ptr<HttpExchange>& exchange) {
    setsockopt(exchange->Tcp.native_handle(), IPPROTO_TCP, TCP_NOTSENT_LOWAT, &MAX_UNSENT, sizeof(MAX_UNSENT));
    const std::array<asio::const_buffer, 2> buffers = {asio::buffer(exchange->Response.Head),
                                                       asio::buffer(exchange->Response.Body)};
    const auto nextPiece = [exchange](asio::error_code error, size_t) {
      exchange->LastProgress = Listener::Clock::now();
      return error ? 0 : PIECE_SIZE;
    };
    asio::async_write(exchange->Tcp, buffers, nextPiece, [exchange](asio::error_code, size_t) {});
  }

  Responder responder_;
  std::function<void(ProfileRequest)> askForProfile_;
  std::map<uint64_t, std::shared_ptr<HttpExchange>> waiting_;  // for profiles
  uint64_t lastNumber_ = 0;
};

}  // namespace

Listener::Handler AcceptHttp(const ContentHost& content, std::function<void(ProfileRequest)> askForProfile) {
  return [host = std::make_shared<HttpHost>(content, std::move(askForProfile))](asio::ip::tcp::socket socket) {
    const auto exchange = std::make_shared<HttpExchange>(std::move(socket));
    asio::async_read_until(exchange->Tcp, asio::dynamic_buffer(exchange->Request, MAX_REQUEST_SIZE), "\r\n\r\n",
                           [exchange, host](asio::error_code error, size_t) {
                             if (!error) host->Answer(exchange);
                           });
    return exchange;
  };
}

}  // namespace game::server
