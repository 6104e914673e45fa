/*
 * Runs a NetworkHttpClient against a real server on the loopback address. The fixture starts the
 * server on a thread of its own, with routes that answer, redirect, break off or stall. The tests
 * then call Update until a condition holds, and look at the request or at the sink that recorded a
 * download. Stalling routes keep requests open while the tests abort them, drop them or destroy
 * the client.
 */
#include "engine/device/network_http_client.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <httplib.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "base/log.h"
#include "tests/engine/device/scoped_variable.h"

namespace game {
namespace {

struct TracingSink final : IHttpSink {
  void ReceiveContentLength(int64_t bytes) override { Trace += fmt::format("[{}]", bytes); }
  bool ReceiveData(std::string_view chunk) override {
    // The chunk is noted before OnData decides, so refused data shows up in the trace as well.
    Trace += chunk;
    return OnData();
  }
  void CompleteContent() override { Trace += "[complete]"; }

  std::string Trace;
  std::function<bool()> OnData = [] { return true; };
};

class Http : public testing::Test {
 protected:
  Http() {
    // Consecutive numbers reveal a lost, doubled or swapped part, and the null bytes reveal code
    // that takes the body for a C string.
    for (int i = 0; large_.size() < 3'000'000; ++i) large_ += std::to_string(i) + '\0';
    AddRoutes();
    // Binding before the thread starts makes the port known here, and the routes are complete
    // before a request can arrive. The loop below waits until the server runs.
    port_ = server_.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_.listen_after_bind(); });
    while (!server_.is_running()) std::this_thread::yield();
  }
  ~Http() override {
    // A stalled handler lasts until its client hangs up, so the client goes first. The thread must
    // be joined, as destroying a joinable one ends the process.
    client_.reset();
    server_.stop();
    thread_.join();
  }

  std::string Url(std::string_view path) const { return fmt::format("http://127.0.0.1:{}{}", port_, path); }

  void UpdateUntil(const std::function<bool()>& condition) {
    // The deadline only keeps a broken client from hanging the tests.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > deadline) throw std::runtime_error("The condition never came true");
      client_->Update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  // The parameter keeps the request alive during the wait, even if the caller passed its only
  // reference; a dropped request would be cancelled.
  std::shared_ptr<HttpRequest> Finished(std::shared_ptr<HttpRequest> request) {
    UpdateUntil([&] { return request->IsDone(); });
    return request;
  }

  // A proxy that doesn't exist, which requests to this machine have to bypass.
  ScopedVariable proxy_{"http_proxy", "http://127.0.0.1:1"};
  // An exception list from the user's environment would hide a client that sends local requests to
  // the proxy.
  ScopedVariable noProxy_{"no_proxy", nullptr};
  ScopedVariable upperCaseNoProxy_{"NO_PROXY", nullptr};
  // Declared after the variables, so they are in place when the client is created. With an hour of
  // patience, a stall doesn't end a request by itself.
  std::optional<NetworkHttpClient> client_{std::chrono::hours(1)};
  std::shared_ptr<TracingSink> sink_ = std::make_shared<TracingSink>();
  std::string large_;
  // Counted on the server's threads and read by the test.
  std::atomic<int> hangUps_ = 0;

 private:
  void AddRoutes() {
    using httplib::DataSink, httplib::Request, httplib::Response;
    server_.Get("/small", [](const Request&, Response& response) { response.set_content("hello", "a/b"); });
    server_.Get("/large", [this](const Request&, Response& response) { response.set_content(large_, "a/b"); });
    server_.Get("/empty", [](const Request&, Response&) {});
    server_.Get("/loop", [](const Request&, Response& response) { response.set_redirect("/loop"); });
    server_.Get("/redirect", [](const Request& request, Response& response) {
      response.set_redirect(request.get_param_value("to"));
      // This body belongs to the redirect and must not reach the sink, which should see just the
      // target's.
      response.set_content("moved", "a/b");
    });
    server_.Get("/busy", [](const Request&, Response& response) {
      response.status = 503;
      response.set_content("an error page", "a/b");
    });
    server_.Get("/cut", [](const Request&, Response& response) {
      // The response promises 100 bytes, but after a successful write of 4 the provider returns
      // false, which breaks the connection off.
      response.set_content_provider(100, "a/b", [](size_t, size_t, DataSink& sink) { return !sink.write("half", 4); });
    });
    // Sends the first few bytes, if asked to, and then nothing until the client hangs up.
    server_.Get("/stall", [this](const Request& request, Response& response) {
      const auto provide = [start = request.get_param_value("after")](size_t offset, size_t, DataSink& sink) {
        // The offset counts the bytes already sent, so "half" goes out once at 0 and no more at 4.
        // With an empty start, 0 < 0 is false and nothing is sent.
        if (offset < start.size()) sink.write(start.data(), start.size());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return sink.is_writable();
      };
      // The provider ends when the connection is no longer writable, and this callback then counts
      // the hang-up.
      response.set_content_provider(100, "a/b", provide, [this](bool) { ++hangUps_; });
    });
  }

  httplib::Server server_;
  int port_ = 0;
  std::thread thread_;
};

TEST_F(Http, FetchesSeveralBodiesAtOnceWhileAnotherStalls) {
  const auto stalled = client_->Get(Url("/stall"));
  const auto large = client_->Get(Url("/large"), std::ssize(large_));
  const auto empty = client_->Get(Url("/empty"));
  const auto streamed = client_->Download(Url("/redirect?to=/small"), sink_);

  // Compared outside EXPECT_EQ, which would print both bodies of 3 MB on failure.
  EXPECT_TRUE(Finished(large)->Body() == large_);
  EXPECT_TRUE(Finished(empty)->Succeeded());
  EXPECT_EQ(empty->Status(), 200);
  EXPECT_TRUE(Finished(streamed)->Succeeded());
  EXPECT_EQ(streamed->BytesReceived(), 5);
  EXPECT_EQ(sink_->Trace, "[5]hello[complete]");
  EXPECT_FALSE(stalled->IsDone());
}

TEST_F(Http, TellsFailuresApartWithoutQuotingTheUrl) {
  // Each URL contains "token", which stands for private data that must not appear in an error
  // text. The trace shows that error pages are kept from the sink, and that a body cut short
  // delivers its part but no completion.
  const struct {
    std::string url;
    HttpError error;
    int status;
    std::string trace;
  } cases[] = {
      {Url("/busy?token"), HttpError::Status, 503, ""},
      {Url("/token"), HttpError::Status, 404, ""},
      {Url("/cut?token"), HttpError::Network, 200, "[100]half"},
      {"http://127.0.0.1:1/token", HttpError::Network, 0, ""},
      {"http://[token", HttpError::InvalidUrl, 0, ""},
      {"file:///token", HttpError::InvalidUrl, 0, ""},
      {Url("/redirect?to=file:///token"), HttpError::InvalidUrl, 0, ""},
      {Url("/redirect?to=ftp://127.0.0.1:1/token"), HttpError::InvalidUrl, 0, ""},
      {Url("/loop?token"), HttpError::InvalidUrl, 0, ""},
  };
  for (const auto& [url, error, status, trace] : cases) {
    SCOPED_TRACE(url);
    sink_->Trace.clear();
    const auto request = Finished(client_->Download(url, sink_));
    EXPECT_EQ(request->Error(), error);
    EXPECT_EQ(request->Status(), status);
    EXPECT_EQ(sink_->Trace, trace);
    EXPECT_NE(request->ErrorText(), "");
    EXPECT_THAT(request->ErrorText(), testing::Not(testing::ContainsRegex("token|127")));
  }
}

TEST_F(Http, RejectsABodyAboveTheLimit) {
  // One byte less than the body. The exact size is accepted in the test of several bodies.
  const auto request = Finished(client_->Get(Url("/large"), std::ssize(large_) - 1));
  EXPECT_EQ(request->Error(), HttpError::Rejected);
  EXPECT_TRUE(request->Body().empty());
}

TEST_F(Http, GivesUpOnAHostThatStalls) {
  // This destroys the patient client of the fixture and creates one that waits a second.
  client_.emplace(std::chrono::seconds(1));
  EXPECT_EQ(Finished(client_->Get(Url("/stall")))->Error(), HttpError::Network);
}

TEST_F(Http, HangsUpWhenARequestIsAbortedOrDropped) {
  const auto aborted = client_->Get(Url("/stall?after=half"));
  auto dropped = client_->Download(Url("/stall?after=half"), sink_);
  // Both responses must have begun, or the server would have no connection on which to notice a
  // hang-up.
  UpdateUntil([&] { return aborted->BytesReceived() == 4 && dropped->BytesReceived() == 4; });
  aborted->Abort();
  dropped.reset();
  EXPECT_EQ(aborted->Error(), HttpError::Aborted);
  // The count is back to the test's own reference, so dropping the request released the sink
  // without another Update.
  EXPECT_EQ(sink_.use_count(), 1);
  UpdateUntil([&] { return hangUps_ == 2; });
}

TEST_F(Http, AbortsRequestsThatOutliveTheClient) {
  const auto running = client_->Get(Url("/stall?after=half"));
  UpdateUntil([&] { return running->BytesReceived() > 0; });
  // No Update follows, so this request is still waiting when the client ends.
  const auto queued = client_->Get(Url("/small"));
  client_.reset();
  EXPECT_EQ(running->Error(), HttpError::Aborted);
  EXPECT_EQ(queued->Error(), HttpError::Aborted);
}

TEST_F(Http, EndsARequestWhoseSinkRefusesOrThrows) {
  const LogRedirect quiet([](LogType, const std::string&) {});
  const std::function<bool()> reactions[] = {[] { return false; }, []() -> bool { throw std::runtime_error("full"); }};
  for (const auto& reaction : reactions) {
    sink_->OnData = reaction;
    EXPECT_EQ(Finished(client_->Download(Url("/small"), sink_))->Error(), HttpError::Rejected);
    EXPECT_THAT(sink_->Trace, testing::Not(testing::HasSubstr("complete")));
  }
}

TEST_F(Http, LetsASinkAbortAndReplaceItsOwnRequest) {
  std::shared_ptr<HttpRequest> request;
  sink_->OnData = [&] {
    request->Abort();
    // The assignment drops the test's last reference to the request whose data is just being
    // delivered, so the client has to keep it alive through the callback.
    request = client_->Get(Url("/small"));
    return true;
  };
  request = client_->Download(Url("/large"), std::move(sink_));
  // The lambda reads the variable anew each time and so follows the replacement. Finished would
  // hold on to the aborted request.
  UpdateUntil([&] { return request->IsDone(); });
  EXPECT_EQ(request->Body(), "hello");
}

}  // namespace
}  // namespace game
