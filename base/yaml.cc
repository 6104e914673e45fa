/*
 * Turns YAML text into a tree of nodes that know their file and line, and gives checked access to
 * it. The yaml-cpp parser sends events to YamlBuilder, which keeps unfinished lists and maps on a
 * stack; a finished node goes through Add into the list or map on top, or becomes the root.
 * Anchored nodes are kept as copies for later aliases, whose values count towards the limit again.
 * Mistakes in the text are thrown as a SourceError that begins with the file and line.
 */
#include "base/yaml.h"

#include <fmt/format.h>
#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>
#include <utility>

#include "base/files.h"

namespace game {
namespace {

// A few lines of aliases of aliases can stand for billions of values. Both limits are far above what real files need.
constexpr size_t MAX_YAML_DEPTH = 100;
constexpr size_t MAX_YAML_VALUES = 200'000;

/// Builds the tree from the parser's events. `YAML::LoadAll` won't do: it never returns if a stray comma follows the
/// document, and `YAML::Load` silently ignores all that follows it.
class YamlBuilder final : public YAML::EventHandler {
 public:
  explicit YamlBuilder(const std::string& fileName) : file_(std::make_shared<const std::string>(fileName)) {}

  SourceLine GetLine(const YAML::Mark& mark) const { return {file_, std::max(mark.line, 0) + 1}; }
  YamlNode TakeRoot() { return root_ ? std::move(*root_) : MakeNode(YamlNode::Kind::Null, YAML::Mark()); }

  void OnDocumentStart(const YAML::Mark&) override {}
  void OnDocumentEnd() override {}
  void OnNull(const YAML::Mark& mark, YAML::anchor_t anchor) override {
    Add(MakeNode(YamlNode::Kind::Null, mark), anchor);
  }
  void OnScalar(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor, const std::string& text) override {
    YamlNode node = MakeNode(YamlNode::Kind::Scalar, mark);
    node.Scalar = text;
    Add(std::move(node), anchor);
  }
  void OnAlias(const YAML::Mark& mark, YAML::anchor_t anchor) override {
    const auto anchored = anchors_.find(anchor);
    // An anchor is stored when its node is complete, so an alias that finds none lies within the
    // very node that it names.
    if (anchored == anchors_.end()) GetLine(mark).Fail("this contains itself");
    // Counts the whole tree before it is copied, so that the limit is checked before the memory is
    // used.
    Count(anchored->second, open_.size(), GetLine(mark));
    YamlNode copy = anchored->second;
    copy.Source = GetLine(mark);
    Add(std::move(copy), YAML::NullAnchor);
  }
  void OnSequenceStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                       YAML::EmitterStyle::value) override {
    open_.push_back({MakeNode(YamlNode::Kind::List, mark), anchor, {}, {}});
  }
  void OnMapStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                  YAML::EmitterStyle::value) override {
    open_.push_back({MakeNode(YamlNode::Kind::Map, mark), anchor, {}, {}});
  }
  void OnSequenceEnd() override { Close(); }
  void OnMapEnd() override {
    // Only now are all entries known, so the map's own win even if they come after the <<.
    open_.back().Node.Children = Merge(std::move(open_.back().Node.Children));
    Close();
  }

 private:
  /// A list or map whose end hasn't been read yet.
  struct OpenNode {
    YamlNode Node;
    YAML::anchor_t Anchor;
    std::set<std::string> Keys;
    std::optional<YamlNode> NextKey;  // while its value is being read
  };

  YamlNode MakeNode(YamlNode::Kind kind, const YAML::Mark& mark) {
    YamlNode node;
    node.Type = kind;
    node.Source = GetLine(mark);
    // The root is set when the document is complete, so a node that is made later belongs to
    // something behind it.
    if (root_) node.Fail("a file can't hold a second document; is there a stray comma or bracket?");
    Count(node, open_.size(), node.Source);
    return node;
  }

  void Count(const YamlNode& node, size_t depth, const SourceLine& line) {
    if (depth > MAX_YAML_DEPTH) line.Fail("this is nested too deeply");
    if (++values_ > MAX_YAML_VALUES) line.Fail("the file has too many values; do its aliases multiply each other?");
    // A new node has no children and adds 1, while an alias for a list of 9 texts adds 10.
    for (const YamlNode& child : node.Children) Count(child, depth + 1, line);
  }

  void Close() {
    OpenNode closed = std::move(open_.back());
    // The node must leave the stack first, or Add would take it for its own parent.
    open_.pop_back();
    Add(std::move(closed.Node), closed.Anchor);
  }

  /// Takes a finished node: the root, an element of a list, or a key or value of a map.
  void Add(YamlNode node, YAML::anchor_t anchor) {
    // Copied before the node gets its key, so that an alias can stand under another one.
    if (anchor != YAML::NullAnchor) anchors_[anchor] = node;
    if (open_.empty()) {
      root_ = std::move(node);
      return;
    }
    OpenNode& parent = open_.back();
    if (parent.Node.IsMap() && !parent.NextKey) {
      if (!node.IsScalar()) node.Fail("expected a name");
      if (!parent.Keys.insert(node.Scalar).second) node.Fail(fmt::format("'{}' is here twice", node.Scalar));
      --values_;  // a key is no value
      parent.NextKey = std::move(node);
      return;
    }
    if (parent.NextKey) {
      node.Key = std::move(parent.NextKey->Scalar);
      // An entry reports the line of its name, even if its value starts further down.
      node.Source = std::move(parent.NextKey->Source);
      parent.NextKey.reset();
    }
    parent.Node.Children.push_back(std::move(node));
  }

  /// Replaces `<<` by the entries of the maps that it names. The map's own entries win, then the earlier map's.
  static std::vector<YamlNode> Merge(std::vector<YamlNode> entries) {
    const auto merge = std::ranges::find(entries, "<<", &YamlNode::Key);
    if (merge == entries.end()) return entries;
    const YamlNode merged = std::move(*merge);
    auto place = entries.erase(merge);
    // If a map has a: 1 and its << names {a: 2, b: 3} and {b: 4, c: 5}, the result is a: 1, b: 3,
    // c: 5.
    for (const YamlNode& map : merged.IsList() ? merged.Children : std::vector{merged}) {
      if (!map.IsMap()) merged.FailExpecting("a map or a list of maps");
      for (const YamlNode& entry : map.Children) {
        // New entries go in one after the other where the << stood. The iterator is renewed each
        // time, because an insertion invalidates it.
        if (std::ranges::count(entries, entry.Key, &YamlNode::Key) == 0) place = entries.insert(place, entry) + 1;
      }
    }
    return entries;
  }

  std::shared_ptr<const std::string> file_;
  std::vector<OpenNode> open_;
  std::map<YAML::anchor_t, YamlNode> anchors_;
  std::optional<YamlNode> root_;
  size_t values_ = 0;
};

}  // namespace

std::string SourceLine::ToString() const { return fmt::format("{}:{}", File ? *File : "?", Line); }

void SourceLine::Fail(std::string_view problem) const { throw SourceError(fmt::format("{}: {}", ToString(), problem)); }

// Gives null for a missing key and also for a node that is no map. The pointer leads into Children
// and holds only until they change.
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
  // The parser's lists, maps and nulls have an empty Scalar, and so fail here as well.
  if (Scalar != "true" && Scalar != "false") FailExpecting("true or false");
  return Scalar == "true";
}

const std::vector<YamlNode>& YamlNode::AsMap() const {
  // A name with nothing after it is read as null and passes as an empty map.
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
  YamlBuilder builder(fileName);
  try {
    std::istringstream stream(text);
    YAML::Parser parser(stream);
    // The builder refuses whatever follows the first document.
    if (parser.HandleNextDocument(builder)) parser.HandleNextDocument(builder);
    return builder.TakeRoot();
  } catch (const YAML::Exception& error) {
    // Gives the parser's own errors the same form as the builder's.
    builder.GetLine(error.mark).Fail(error.msg);
  }
}

YamlNode LoadYaml(const std::filesystem::path& file) { return ParseYaml(ReadFile(file), file.string()); }

}  // namespace game
