#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "base/yaml.h"

namespace game {

/// The lines at which the values of messages were written. A value is known by its place, the path that leads to it:
/// "entities.sEntities[3].sComponents[0].sSpeed". The fields of a packed message follow the `Any` directly.
class SourceLines {
 public:
  void Set(const std::string& place, const SourceLine& line) { lines_[place] = line; }

  /// The line of the value. For one that wasn't written, the line of the nearest value that would contain it.
  SourceLine Find(std::string_view place) const;

 private:
  std::map<std::string, SourceLine, std::less<>> lines_;
};

}  // namespace game
