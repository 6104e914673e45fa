/*
 * Sends each line to the newest redirect of the calling thread, or else to the error output. The
 * redirects form a chain through previous_, whose head is thread-local, so one thread's redirects
 * don't catch another's lines.
 */
#include "base/log.h"

#include <spdlog/logger.h>
#include <spdlog/sinks/stdout_color_sinks.h>

#include <memory>

#include "base/scope_exit.h"

namespace game {
namespace {

thread_local LogRedirect* newestRedirect = nullptr;

spdlog::logger MakeOutput() {
  spdlog::logger output("", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
  output.set_pattern("%T.%e %^%l%$: %v");
  return output;
}

spdlog::level::level_enum GetLevel(LogType type) {
  if (type == LogType::Log) return spdlog::level::info;
  // Error, Assert and Exception all end up as err.
  return type == LogType::Warning ? spdlog::level::warn : spdlog::level::err;
}

}  // namespace

void Log::Write(LogType type, const std::string& text) {
  LogRedirect* redirect = newestRedirect;
  if (!redirect) return Print(type, text);
  // While the handler runs, its redirect is off the chain; otherwise a line logged by the handler
  // would call it again without end.
  newestRedirect = redirect->previous_;
  const ScopeExit restore([&] { newestRedirect = redirect; });
  redirect->handler_(type, text);
}

void Log::Print(LogType type, const std::string& text) {
  static spdlog::logger output = MakeOutput();
  output.log(GetLevel(type), spdlog::string_view_t(text));
}

LogRedirect::LogRedirect(Handler handler)
    : handler_(std::move(handler)), previous_(std::exchange(newestRedirect, this)) {}

LogRedirect::~LogRedirect() { newestRedirect = previous_; }

}  // namespace game
