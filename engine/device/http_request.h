#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace game {

enum class HttpError {
  None,
  Network,     // The host can't be reached, or the connection broke or stalled. Trying again may help.
  Status,      // The host answered with a status other than 2xx.
  InvalidUrl,  // The URL or a redirect is malformed or isn't http or https, or there are too many redirects.
  Rejected,    // The body exceeds the size limit, or the sink refused it or threw.
  Aborted,
};

/// Receives a body piece by piece. It never sees the body of an answer with an error status.
class IHttpSink {
 public:
  virtual ~IHttpSink() = default;

  /// Called before the first chunk, if the host tells the length.
  virtual void ReceiveContentLength(int64_t /*bytes*/) {}
  /// Returning false ends the request.
  virtual bool ReceiveData(std::string_view chunk) = 0;
  /// Called only if the whole body has arrived.
  virtual void CompleteContent() {}
};

/// One GET request, made by `IHttpClient`. Poll it until it is done. Dropping it aborts it.
class HttpRequest {
 public:
  /// Collects the body in memory.
  HttpRequest(std::string url, int64_t maxBytes);
  /// Hands the body to a sink, which is released when the request is done.
  HttpRequest(std::string url, std::shared_ptr<IHttpSink> sink);

  const std::string& Url() const { return url_; }
  bool IsDone() const { return isDone_; }
  bool Succeeded() const { return isDone_ && error_ == HttpError::None; }
  HttpError Error() const { return error_; }
  /// Never contains the URL, because that may hold an access token.
  const std::string& ErrorText() const { return errorText_; }
  /// 0 until the host has answered.
  int Status() const { return status_; }
  int64_t BytesReceived() const { return bytesReceived_; }
  /// Empty if the request has a sink or has failed.
  const std::string& Body() const { return body_; }

  void Abort() { Fail(HttpError::Aborted, "Request aborted"); }

  // The client reports the progress with these, in this order. They do nothing once the request is done.

  /// `contentLength` is negative if the host doesn't tell it.
  void ReceiveHeader(int status, int64_t contentLength);
  void ReceiveData(std::string_view chunk);
  void Complete();
  void Fail(HttpError error, std::string text);

 private:
  template <class Call>
  void CallSink(Call call);

  std::string url_;
  int64_t maxBytes_;
  std::shared_ptr<IHttpSink> sink_;
  std::string body_;
  int64_t bytesReceived_ = 0;
  int status_ = 0;
  bool isDone_ = false;
  HttpError error_ = HttpError::None;
  std::string errorText_;
};

}  // namespace game
