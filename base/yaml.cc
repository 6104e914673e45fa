#include "base/yaml.h"

#include <fmt/format.h>
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <set>
#include <utility>

#include "base/files.h"

namespace game {
namespace {

// An alias may refer to a value that contains it, and a few lines of aliases of aliases can stand for billions of
// values. Both limits are far above what real files need.
constexpr int MAX_YAML_DEPTH = 100;
constexpr size_t MAX_YAML_VALUES = 200'000;

class YamlConverter {
 public:
  explicit YamlConverter(const std::string& fileName) : file_(std::make_shared<const std::string>(fileName)) {}

  SourceLine GetLine(const YAML::Mark& mark) const { return {file_, std::max(mark.line, 0) + 1}; }

  YamlNode Convert(const YAML::Node& from, const SourceLine& line, int depth) {
    if (depth > MAX_YAML_DEPTH) line.Fail("this contains itself");
    if (++values_ > MAX_YAML_VALUES) line.Fail("the file has too many values; do its aliases multiply each other?");
    YamlNode node;
    node.Source = line;
    if (from.IsScalar()) {
      node.Type = YamlNode::Kind::Scalar;
      node.Scalar = from.Scalar();
    } else if (from.IsSequence()) {
      node.Type = YamlNode::Kind::List;
      for (const YAML::Node& element : from) {
        node.Children.push_back(Convert(element, GetLine(element.Mark()), depth + 1));
      }
    } else if (from.IsMap()) {
      node.Type = YamlNode::Kind::Map;
      node.Children = Merge(ConvertEntries(from, depth));
    }
    return node;
  }

 private:
  std::vector<YamlNode> ConvertEntries(const YAML::Node& map, int depth) {
    std::vector<YamlNode> entries;
    std::set<std::string> keys;
    for (const auto& entry : map) {
      const SourceLine line = GetLine(entry.first.Mark());
      if (!entry.first.IsScalar()) line.Fail("expected a name");
      const std::string& key = entry.first.Scalar();
      if (!keys.insert(key).second) line.Fail(fmt::format("'{}' is here twice", key));
      entries.push_back(Convert(entry.second, line, depth + 1));
      entries.back().Key = key;
    }
    return entries;
  }

  /// Replaces `<<` by the entries of the maps that it names. The map's own entries win, then the earlier map's.
  static std::vector<YamlNode> Merge(std::vector<YamlNode> entries) {
    const auto merge = std::ranges::find(entries, "<<", &YamlNode::Key);
    if (merge == entries.end()) return entries;
    const YamlNode merged = std::move(*merge);
    auto place = entries.erase(merge);
    for (const YamlNode& map : merged.IsList() ? merged.Children : std::vector{merged}) {
      if (!map.IsMap()) merged.FailExpecting("a map or a list of maps");
      for (const YamlNode& entry : map.Children) {
        if (std::ranges::count(entries, entry.Key, &YamlNode::Key) == 0) place = entries.insert(place, entry) + 1;
      }
    }
    return entries;
  }

  std::shared_ptr<const std::string> file_;
  size_t values_ = 0;
};

}  // namespace

std::string SourceLine::ToString() const { return fmt::format("{}:{}", File ? *File : "?", Line); }

void SourceLine::Fail(std::string_view problem) const { throw SourceError(fmt::format("{}: {}", ToString(), problem)); }

const YamlNode* YamlNode::Find(std::string_view key) const {
  if (!IsMap()) return nullptr;
  const auto found = std::ranges::find(Children, key, &YamlNode::Key);
  return found == Children.end() ? nullptr : &*found;
}

const std::string& YamlNode::AsText() const {
  if (!IsScalar()) FailExpecting("a text");
  return Scalar;
}

bool YamlNode::AsBool() const {
  if (Scalar != "true" && Scalar != "false") FailExpecting("true or false");
  return Scalar == "true";
}

const std::vector<YamlNode>& YamlNode::AsMap() const {
  if (!IsMap() && !IsNull()) FailExpecting("names with values");
  return Children;
}

const std::vector<YamlNode>& YamlNode::AsList() const {
  if (!IsList()) FailExpecting("a list");
  return Children;
}

void YamlNode::FailExpecting(std::string_view what) const {
  Fail(Key.empty() ? fmt::format("expected {}", what) : fmt::format("'{}' expects {}", Key, what));
}

YamlNode ParseYaml(const std::string& text, const std::string& fileName) {
  YamlConverter converter(fileName);
  try {
    const std::vector<YAML::Node> documents = YAML::LoadAll(text);
    if (documents.size() > 1) converter.GetLine(documents[1].Mark()).Fail("a file can't hold a second document");
    const YAML::Node root = documents.empty() ? YAML::Node() : documents[0];
    return converter.Convert(root, converter.GetLine(root.Mark()), 0);
  } catch (const YAML::Exception& error) {
    converter.GetLine(error.mark).Fail(error.msg);
  }
}

YamlNode LoadYaml(const std::filesystem::path& file) { return ParseYaml(ReadFile(file), file.string()); }

}  // namespace game
