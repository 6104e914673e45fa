// cpp-httplib reads and answers the requests, but Asio moves their bytes. The library's own server gives each
// connection a thread, so a handful of silent clients would stop all others.
#include "server/network/http_host.h"

#include <httplib.h>
#include <netinet/tcp.h>

#include <array>
#include <asio/read_until.hpp>
#include <asio/write.hpp>
#include <string>
#include <utility>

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
      const std::optional<std::string_view> body = request.method == "GET" ? content.Get(request.path) : std::nullopt;
      body_ = body.value_or("");
      response.status = body ? 200 : 404;
      response.set_header("Content-Type", "application/octet-stream");
      response.set_header("Content-Length", std::to_string(body_.size()));
      return HandlerResponse::Handled;
    });
  }

  HttpResponse Respond(std::string_view request) {
    HttpResponse response;
    RequestStream stream(request, &response.Head);
    bool isClosed = false;
    process_request(stream, true, isClosed, [](httplib::Request& parsed) { parsed.ranges.clear(); });
    response.Body = std::exchange(body_, {});
    return response;
  }

 private:
  std::string_view body_;
};

struct HttpExchange : Listener::Guest {
  explicit HttpExchange(asio::ip::tcp::socket socket) : Tcp(std::move(socket)) { Socket = &Tcp; }

  asio::ip::tcp::socket Tcp;
  std::string Request;
  HttpResponse Response;
};

void SendResponse(const std::shared_ptr<HttpExchange>& exchange, Responder& responder) {
  exchange->Response = responder.Respond(exchange->Request);
  setsockopt(exchange->Tcp.native_handle(), IPPROTO_TCP, TCP_NOTSENT_LOWAT, &MAX_UNSENT, sizeof(MAX_UNSENT));
  const std::array<asio::const_buffer, 2> buffers = {asio::buffer(exchange->Response.Head),
                                                     asio::buffer(exchange->Response.Body)};
  const auto nextPiece = [exchange](asio::error_code error, size_t) {
    exchange->LastProgress = Listener::Clock::now();
    return error ? 0 : PIECE_SIZE;
  };
  asio::async_write(exchange->Tcp, buffers, nextPiece, [exchange](asio::error_code, size_t) {});
}

}  // namespace

Listener::Handler AcceptHttp(const ContentHost& content) {
  return [responder = std::make_shared<Responder>(content)](asio::ip::tcp::socket socket) {
    const auto exchange = std::make_shared<HttpExchange>(std::move(socket));
    asio::async_read_until(exchange->Tcp, asio::dynamic_buffer(exchange->Request, MAX_REQUEST_SIZE), "\r\n\r\n",
                           [exchange, responder](asio::error_code error, size_t) {
                             if (!error) SendResponse(exchange, *responder);
                           });
    return exchange;
  };
}

}  // namespace game::server
