#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/text.h"

namespace game {

/// A mistake in a file that designers write. Its text starts with the file and the line.
class SourceError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A line of a file that designers write.
struct SourceLine {
  std::shared_ptr<const std::string> File;
  int Line = 0;  // from 1

  /// "file:line"
  std::string ToString() const;
  /// Throws a `SourceError` about this line.
  [[noreturn]] void Fail(std::string_view problem) const;
};

/// A YAML value as a plain tree. Aliases are copied in, `<<` is merged, and no map has a key twice.
struct YamlNode {
  enum class Kind { Null, Scalar, List, Map };

  Kind Type = Kind::Null;
  std::string Key;                 // if it is an entry of a map
  std::string Scalar;              // the text of a scalar
  std::vector<YamlNode> Children;  // of a list or a map, in the file's order
  SourceLine Source;               // for an entry of a map, the line of its key

  bool IsNull() const { return Type == Kind::Null; }
  bool IsScalar() const { return Type == Kind::Scalar; }
  bool IsList() const { return Type == Kind::List; }
  bool IsMap() const { return Type == Kind::Map; }

  /// The entry of a map with that key, or none.
  const YamlNode* Find(std::string_view key) const;

  [[noreturn]] void Fail(std::string_view problem) const { Source.Fail(problem); }

  // These fail if the value is of another kind.

  const std::string& AsText() const;
  bool AsBool() const;
  template <class Number>
  Number AsNumber() const {
    const std::optional<Number> number = IsScalar() ? ParseNumber<Number>(Scalar) : std::nullopt;
    // "nan" and "inf" are parsed as numbers, but subtracting them from themselves doesn't give 0.
    if (!number || *number - *number != 0) FailExpecting("a number that fits");
    return *number;
  }
  /// The entries of a map. An empty value counts as a map without entries.
  const std::vector<YamlNode>& AsMap() const;
  const std::vector<YamlNode>& AsList() const;

  /// Fails with "'key' expects ...".
  [[noreturn]] void FailExpecting(std::string_view what) const;
};

/// Parses one YAML document. Throws `SourceError`, which calls the file by the given name.
YamlNode ParseYaml(const std::string& text, const std::string& fileName);
YamlNode LoadYaml(const std::filesystem::path& file);

}  // namespace game
