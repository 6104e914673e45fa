#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"

namespace game {

struct CsvRow {
  SourceLine Start;
  std::vector<std::string> Fields;
};

/// Reads comma-separated values in UTF-8, with or without a byte order mark. A field in quotes may hold commas, line
/// breaks and doubled quotes. Every kind of line break reads as "\n". Rows with only empty fields are left out.
/// Throws a `SourceError` for a mistake.
std::vector<CsvRow> ParseCsv(std::string_view text, std::string_view fileName);

}  // namespace game
