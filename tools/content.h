#pragma once

#include <filesystem>
#include <ostream>

namespace game {

/// Validates the sources of the content and, unless they have errors, writes the documents that the game loads. Reports
/// each finding on a line of its own, as "file:line: error: text" or "file:line: warning: text". Returns whether the
/// documents were written. Throws `SourceError` if a source can't be read as its message.
///
/// Beside them it writes documents.d, a depfile that tells the build system which documents there are.
bool BuildContent(const std::filesystem::path& sources, const std::filesystem::path& output, std::ostream& report);

}  // namespace game
