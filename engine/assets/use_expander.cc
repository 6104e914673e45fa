/*
 * Expands a file depth first. `ExpandFile` parses it, `ExpandObject` resolves the children and
 * then the object's own `use`, and `GetUsed` returns to `ExpandFile` for the other file. `open_`
 * is the chain of files in progress, which reveals cycles, while `used_` keeps finished results.
 */
#include "engine/assets/use_expander.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/assets/bundle.h"

namespace game {
namespace {

// {b: 3, c: 4} over {a: 1, b: 2} gives {a: 1, b: 3, c: 4}. Unlike in `MergeObject`, a null here
// replaces the value and removes nothing.
void MergeFields(YamlNode changes, YamlNode* base) {
  if (!base->IsMap() || !changes.IsMap()) {
    *base = std::move(changes);
    return;
  }
  for (YamlNode& change : changes.Children) {
    const auto same = std::ranges::find(base->Children, change.Key, &YamlNode::Key);
    if (same == base->Children.end()) {
      base->Children.push_back(std::move(change));
    } else {
      MergeFields(std::move(change), &*same);
    }
  }
}

void MergeObject(YamlNode changes, YamlNode* base) {
  if (changes.IsMap()) base->Type = YamlNode::Kind::Map;  // an object without anything may have been left empty
  for (YamlNode& change : changes.Children) {
    const auto same = std::ranges::find(base->Children, change.Key, &YamlNode::Key);
    // A null child isn't a removal: an empty `/Title:` leaves a used child as it is.
    const bool isRemoved = change.IsNull() && !IsChildKey(change.Key);
    if (same == base->Children.end()) {
      if (isRemoved) change.Fail(fmt::format("there is no '{}' to remove", change.Key));
      base->Children.push_back(std::move(change));
    } else if (isRemoved) {
      base->Children.erase(same);
    } else if (IsChildKey(change.Key)) {
      MergeObject(std::move(change), &*same);
    } else {
      MergeFields(std::move(change), &*same);
    }
  }
}

}  // namespace

YamlNode UseExpander::Expand(const std::string& name) { return ExpandFile(bundle_, name); }

YamlNode UseExpander::ExpandFile(Bundle& bundle, const std::string& name) {
  YamlNode root = ParseYaml(bundle.ReadBytes(name), name);
  open_.push_back(name);
  ExpandObject(&root);
  open_.pop_back();
  return root;
}

void UseExpander::ExpandObject(YamlNode* object) {
  object->AsMap();
  for (YamlNode& entry : object->Children) {
    // Children come before the merge, which would otherwise treat their `use` as an ordinary
    // entry.
    if (IsChildKey(entry.Key)) ExpandObject(&entry);
  }
  const auto use = std::ranges::find(object->Children, "use", &YamlNode::Key);
  if (use == object->Children.end()) return;
  // A copy, so that the changes don't reach the cached node.
  YamlNode merged = GetUsed(*use);
  // The parent finds this object by its key, so it must keep its own and not that of the used
  // file's root.
  merged.Key = object->Key;
  merged.Source = object->Source;
  object->Children.erase(use);
  MergeObject(std::move(*object), &merged);
  *object = std::move(merged);
}

const YamlNode& UseExpander::GetUsed(const YamlNode& use) {
  const Bundle::Location file = bundle_.Locate(use.AsText(), use.Source);
  if (std::ranges::count(open_, file.Name) > 0) use.Fail(fmt::format("'{}' uses itself", file.Name));
  const auto known = used_.find(file.Name);
  if (known != used_.end()) return known->second;
  // Nested files are added to `used_` meanwhile. A `std::map` keeps references to its elements
  // valid through that.
  return used_.emplace(file.Name, ExpandFile(*file.Holder, file.Name)).first->second;
}

}  // namespace game
