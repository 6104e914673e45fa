#include "client/developer/log/stack_trace.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <fmt/format.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace game {
namespace {

backtrace_state* GetState() {
  static backtrace_state* const state = backtrace_create_state(nullptr, true, nullptr, nullptr);
  return state;
}

void IgnoreError(void*, const char*, int) {}

/// "SceneGraph::Tick" for "game::SceneGraph::Tick(game::SceneComponent::Tick)".
std::string Shorten(std::string name) {
  for (const std::string_view part : {"game::", "(anonymous namespace)::"}) {
    for (size_t at = 0; (at = name.find(part, at)) != name.npos;) name.erase(at, part.size());
  }
  return name.substr(0, name.find('('));
}

std::string GetFunctionName(uintptr_t address) {
  std::string name;
  const auto receive = [](void* result, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
    if (symbol) *static_cast<std::string*>(result) = symbol;
  };
  backtrace_syminfo(GetState(), address, receive, IgnoreError, &name);
  const std::unique_ptr<char, void (*)(void*)> demangled(abi::__cxa_demangle(name.c_str(), nullptr, nullptr, nullptr),
                                                         std::free);
  return demangled ? Shorten(demangled.get()) : name;
}

}  // namespace

StackTrace StackTrace::OfCaller() {
  StackTrace trace;
  const auto add = [](void* addresses, uintptr_t address) {
    static_cast<std::vector<uintptr_t>*>(addresses)->push_back(address);
    return 0;
  };
  backtrace_simple(GetState(), 1, add, IgnoreError, &trace.addresses_);
  return trace;
}

std::string StackTrace::ToText() const {
  std::string text;
  for (const uintptr_t address : addresses_) {
    const std::string name = GetFunctionName(address);
    if (name.find("Log::") != name.npos) {
      text.clear();
    } else if (!name.empty()) {
      text += (text.empty() ? "" : "\n") + name;
    }
  }
  return text;
}

}  // namespace game
