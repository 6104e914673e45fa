/*
 * Turns two macros, which must be defined before this compiles, into paths.
 */
#include "tests/project_folders.h"

namespace game {

std::filesystem::path SourceFolder() { return SOURCE_FOLDER; }

std::filesystem::path BuildFolder() { return BUILD_FOLDER; }

}  // namespace game
