#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <utility>

namespace game {

enum class LogType { Error, Assert, Warning, Log, Exception };

/// The log for developers. Any thread may write to it.
namespace Log {

/// Hands a line to this thread's newest `LogRedirect`. Without one, the line is printed.
void Write(LogType type, const std::string& text);
/// Writes a line to the error output, with the time of day.
void Print(LogType type, const std::string& text);

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args) {
  Write(LogType::Log, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args) {
  Write(LogType::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args) {
  Write(LogType::Error, fmt::format(format, std::forward<Args>(args)...));
}

}  // namespace Log

/// Takes all lines that its thread logs while it exists. It belongs on the stack, because redirects nest. What the
/// handler itself logs goes to the redirect before it.
class LogRedirect {
 public:
  using Handler = std::function<void(LogType type, const std::string& text)>;

  explicit LogRedirect(Handler handler);
  LogRedirect(const LogRedirect&) = delete;
  LogRedirect& operator=(const LogRedirect&) = delete;
  ~LogRedirect();

 private:
  friend void Log::Write(LogType type, const std::string& text);

  Handler handler_;
  LogRedirect* previous_;
};

}  // namespace game
