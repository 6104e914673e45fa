/*
 * Keeps the state of one GET request while a client reports its progress. The header is checked
 * first, then each chunk goes either to the sink or into the body, and completion or failure ends
 * the request. The first outcome stands: later reports can't change the error, and the sink is
 * released with it.
 */
#include "engine/device/http_request.h"

#include <fmt/format.h>

#include <exception>
#include <iterator>
#include <limits>
#include <utility>

#include "base/log.h"

namespace game {

HttpRequest::HttpRequest(std::string url, int64_t maxBytes) : url_(std::move(url)), maxBytes_(maxBytes) {}

HttpRequest::HttpRequest(std::string url, std::shared_ptr<IHttpSink> sink)
    : url_(std::move(url)), maxBytes_(std::numeric_limits<int64_t>::max()), sink_(std::move(sink)) {}

template <class Call>
void HttpRequest::CallSink(Call call) {
  // The copy keeps the sink alive if it aborts this request.
  const std::shared_ptr<IHttpSink> sink = sink_;
  if (!sink) return;
  try {
    call(*sink);
  } catch (const std::exception& error) {
    // If the sink aborted the request before it threw, this changes nothing and the error remains
    // Aborted.
    Fail(HttpError::Rejected, "The body could not be stored");
    Log::Write(LogType::Exception, fmt::format("[HttpRequest] The sink failed: {}", error.what()));
  }
}

void HttpRequest::ReceiveHeader(int status, int64_t contentLength) {
  if (isDone_) return;
  status_ = status;
  if (status < 200 || status > 299) {
    Fail(HttpError::Status, fmt::format("HTTP status {}", status));
  } else if (contentLength >= 0) {
    CallSink([&](IHttpSink& sink) { sink.ReceiveContentLength(contentLength); });
  }
}

void HttpRequest::ReceiveData(std::string_view chunk) {
  if (isDone_) return;
  bytesReceived_ += std::ssize(chunk);
  // With a limit of 100, chunks of 60 and 40 bytes are accepted; one more byte fails the request
  // and discards the body.
  if (bytesReceived_ > maxBytes_) {
    Fail(HttpError::Rejected, fmt::format("The body is larger than {} bytes", maxBytes_));
  } else if (sink_) {
    CallSink([&](IHttpSink& sink) {
      if (!sink.ReceiveData(chunk)) Fail(HttpError::Rejected, "The body was refused");
    });
  } else {
    body_ += chunk;
  }
}

void HttpRequest::Complete() {
  // The sink is told before the request counts as done, so a throw here still turns the success
  // into a failure. After an earlier failure there is no sink left to tell.
  CallSink([](IHttpSink& sink) { sink.CompleteContent(); });
  isDone_ = true;
  sink_.reset();
}

void HttpRequest::Fail(HttpError error, std::string text) {
  if (isDone_) return;
  isDone_ = true;
  error_ = error;
  errorText_ = std::move(text);
  body_.clear();
  sink_.reset();
}

}  // namespace game
