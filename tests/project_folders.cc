#include "tests/project_folders.h"

namespace game {

std::filesystem::path SourceFolder() { return SOURCE_FOLDER; }

}  // namespace game
