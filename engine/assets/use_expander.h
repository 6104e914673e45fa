#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"

namespace game {

class Bundle;

/// Whether a key of an object stands for a child: `/Title`.
inline bool IsChildKey(std::string_view key) { return key.starts_with('/'); }

/// Parses a YAML asset and replaces each `use: other.yaml` by that file's content, with the changes written beside it.
/// Maps are merged by key, so children by name, components by class and records by field. Lists and other values are
/// replaced. What is new comes after what the used file has. `Component: ~` removes a component.
class UseExpander {
 public:
  explicit UseExpander(Bundle& bundle) : bundle_(bundle) {}

  /// In the result, the root and all children are maps or empty. Throws `SourceError`.
  YamlNode Expand(const std::string& name);

 private:
  YamlNode ExpandFile(Bundle& bundle, const std::string& name);
  void ExpandObject(YamlNode* object);
  const YamlNode& GetUsed(const YamlNode& use);

  Bundle& bundle_;
  std::vector<std::string> open_;         // the files that are being expanded
  std::map<std::string, YamlNode> used_;  // a screen uses the same few files again and again
};

}  // namespace game
