#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

/// The functions that were running. Noting them takes microseconds, and naming them much longer.
class StackTrace {
 public:
  static StackTrace OfCaller();

  /// One function on each line, the innermost first. Those of the log itself are left out.
  std::string ToText() const;

 private:
  std::vector<uintptr_t> addresses_;
};

}  // namespace game
