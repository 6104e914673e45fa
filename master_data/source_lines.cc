#include "master_data/source_lines.h"

namespace game {

SourceLine SourceLines::Find(std::string_view place) const {
  while (true) {
    if (const auto found = lines_.find(place); found != lines_.end()) return found->second;
    const size_t lastStep = place.find_last_of(".[");
    if (lastStep == std::string_view::npos) return {};
    place = place.substr(0, lastStep);
  }
}

}  // namespace game
