/*
 * Splits CSV text into rows of fields, which may be quoted to hold commas, quotes and line breaks.
 * ParseCsv takes row after row from a CsvReader until the text is used up. The reader cuts what it
 * has read off the front of rest_ and counts lines in position_, for its errors. Rows whose fields
 * are all empty are left out.
 */
#include "engine/localization/csv.h"

#include <unicode/ustring.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>

namespace game {
namespace {

bool IsValidUtf8(std::string_view text) {
  UErrorCode status = U_ZERO_ERROR;
  // Without a buffer this only measures, and reports an overflow even for good text, so just the
  // one error means bad UTF-8.
  u_strFromUTF8(nullptr, 0, nullptr, text.data(), static_cast<int32_t>(text.size()), &status);
  return status != U_INVALID_CHAR_FOUND;
}

class CsvReader {
 public:
  CsvReader(std::string_view text, std::string_view fileName)
      : rest_(text), position_{std::make_shared<const std::string>(fileName), 1} {
    Skip("\xEF\xBB\xBF");
  }

  bool IsAtEnd() const { return rest_.empty(); }

  CsvRow ReadRow() {
    CsvRow row{position_, {}};
    do {
      row.Fields.push_back(Skip("\"") ? ReadQuotedField() : ReadPlainField());
    } while (Skip(","));
    if (!IsAtEnd() && !SkipLineBreak()) position_.Fail("text after a closing quote; write a quote in a field as \"\"");
    if (!std::ranges::all_of(row.Fields, IsValidUtf8)) row.Start.Fail("the text is not UTF-8");
    return row;
  }

 private:
  bool Skip(std::string_view text) {
    if (!rest_.starts_with(text)) return false;
    rest_.remove_prefix(text.size());
    return true;
  }

  bool SkipLineBreak() {
    // The pair is tried first, so that it counts as one line break and not two.
    if (!Skip("\r\n") && !Skip("\n") && !Skip("\r")) return false;
    ++position_.Line;
    return true;
  }

  std::string_view ReadUntilAnyOf(std::string_view characters) {
    const std::string_view text = rest_.substr(0, rest_.find_first_of(characters));
    rest_.remove_prefix(text.size());
    return text;
  }

  std::string ReadPlainField() { return std::string(ReadUntilAnyOf(",\r\n")); }

  std::string ReadQuotedField() {
    const SourceLine start = position_;
    std::string field;
    // The text "a""b" gives a"b: the doubled quote must be tried before the single one, which ends
    // the field.
    while (true) {
      field += ReadUntilAnyOf("\"\r\n");
      if (SkipLineBreak()) {
        field += '\n';
      } else if (Skip("\"\"")) {
        field += '"';
      } else if (Skip("\"")) {
        return field;
      } else {
        // Only the end of the text leads here. The loop relies on Fail not returning.
        start.Fail("a quote is never closed");
      }
    }
  }

  std::string_view rest_;
  SourceLine position_;
};

}  // namespace

std::vector<CsvRow> ParseCsv(std::string_view text, std::string_view fileName) {
  std::vector<CsvRow> rows;
  for (CsvReader reader(text, fileName); !reader.IsAtEnd();) {
    CsvRow row = reader.ReadRow();
    if (!std::ranges::all_of(row.Fields, &std::string::empty)) rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace game
