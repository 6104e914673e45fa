/*
 * Turns a YAML file into a data asset or a tree of objects, in two passes. The constructor expands
 * the file and creates the objects and components, noting them in pending_ with their nodes;
 * ReadAllFields then fills in the fields. A reference can therefore point to something that is
 * written further down. In the second pass, current_ is the object from which names and operations
 * are looked up. Mistakes caught by Try gather in errors_, and ReadAllFields throws them together
 * at its end.
 */
#include "engine/assets/asset_reader.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <utility>

#include "base/text.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle.h"
#include "engine/assets/engine_classes.h"
#include "engine/assets/use_expander.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/caster.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

// A capital first letter marks a class. In an object's node, a key that is neither this nor a
// child's is read as a field.
bool IsComponentKey(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

/// "Label#2" gives "Label".
std::string_view WithoutNumber(std::string_view key) { return key.substr(0, key.find('#')); }

/// Names of objects have no dots.
bool IsAssetName(std::string_view reference) { return std::filesystem::path(reference).has_extension(); }

// The object itself comes first, which ReadReference relies on when it tries the first candidate
// on its own.
std::vector<DescribedObject*> WithComponents(SceneObject* object) {
  std::vector<DescribedObject*> all{object};
  all.insert(all.end(), object->Components().begin(), object->Components().end());
  return all;
}

// Goes on below a match, so that nested objects of the same name are all found and can be reported
// as ambiguous.
void CollectNamed(SceneObject* object, std::string_view name, std::vector<SceneObject*>* found) {
  if (object->Name() == name) found->push_back(object);
  for (SceneObject* child : object->Children()) CollectNamed(child, name, found);
}

}  // namespace

// pending_ keeps pointers to nodes inside source_, so the expanded tree must stay in place until
// ReadAllFields is done.
AssetReader::AssetReader(Bundle& bundle, const std::string& name)
    : bundle_(bundle), source_(UseExpander(bundle).Expand(name)) {
  root_ = CreateDataAsset();
  // What isn't a data asset becomes an object named after the file: "ui/Shop.yaml" gives "Shop".
  if (!root_) root_ = CreateObject(source_, std::filesystem::path(name).stem(), nullptr);
}

DescribedObject* AssetReader::CreateDataAsset() {
  if (source_.Children.size() != 1) return nullptr;
  const YamlNode& entry = source_.Children[0];
  const ClassRegistry::Entry* type = bundle_.GetAssets().Classes().Find(entry.Key);
  if (!type || type->Is != ClassRegistry::Kind::Asset) return nullptr;
  // The null owner leaves current_ null while this asset is read, so a path to an object, even
  // ".", fails there. Assets can still be referred to by name.
  pending_.push_back({type->Class->Create().release(), nullptr, &entry});
  return pending_.back().Target;
}

SceneObject* AssetReader::CreateObject(const YamlNode& node, std::string name, SceneObject* parent) {
  SceneObject* object = SceneObject::CreateInert(std::move(name), parent);
  // Target and owner are the same here, which is how ReadAllFields tells an object from a
  // component.
  pending_.push_back({object, object, &node});
  CreateComponents(node, object);
  for (const YamlNode& entry : node.Children) {
    if (!IsChildKey(entry.Key)) continue;
    // Drops the first character, which marks a child, and the number. Keys that end in "Label" and
    // "Label#2" thus give two objects named "Label".
    const std::string_view childName = WithoutNumber(std::string_view(entry.Key).substr(1));
    // With a Try for each child, a mistake in one doesn't keep its siblings from being created and
    // checked.
    Try([&] {
      if (childName.empty() || childName.find_first_of("./:") != std::string::npos) {
        entry.Fail("the name of an object can't be empty or contain '.', '/' or ':'");
      }
      CreateObject(entry, std::string(childName), object);
    });
  }
  return object;
}

void AssetReader::CreateComponents(const YamlNode& node, SceneObject* object) {
  struct NewComponent {
    Owned<DescribedObject> Component;
    const YamlNode* Node;
  };
  // Components are gathered before they are attached, because the transform has to come first and,
  // if none is written, its class depends on the others.
  std::vector<NewComponent> created;
  bool hasTransform = false;
  const auto create = [&](const YamlNode& entry) {
    const ClassRegistry::Entry* type = Classes().Find(WithoutNumber(entry.Key));
    if (!type) entry.Fail(fmt::format("there is no class '{}'", WithoutNumber(entry.Key)));
    if (type->Is == ClassRegistry::Kind::Asset) entry.Fail(fmt::format("'{}' needs a file of its own", entry.Key));
    const bool isTransform = type->Is == ClassRegistry::Kind::Transform;
    // The exchange notes that there is a transform and tells whether there was one already, so the
    // second one fails.
    if (isTransform && std::exchange(hasTransform, true)) entry.Fail("an object has only one transform");
    // The transform comes first, wherever it is written.
    created.insert(isTransform ? created.begin() : created.end(), NewComponent{type->Class->Create(), &entry});
  };
  for (const YamlNode& entry : node.Children) {
    if (IsComponentKey(entry.Key)) Try([&] { create(entry); });
  }

  if (!hasTransform) {
    const bool isOnCanvas =
        std::ranges::any_of(created, [](const NewComponent& one) { return NeedsRectTransform(*one.Component); });
    // This transform has no node, so it isn't added to pending_ and keeps its defaults.
    object->Attach((isOnCanvas ? ClassInfo::Of<RectTransform>() : ClassInfo::Of<Transform>()).Create());
  }
  for (NewComponent& one : created) pending_.push_back({object->Attach(std::move(one.Component)), object, one.Node});
}

void AssetReader::ReadAllFields() {
  for (const Pending& pending : pending_) {
    current_ = pending.Owner;
    const Fields& fields = pending.Target->Class().GetFields();
    // A component's node holds just its own fields. An object's node also holds components and
    // children, which were dealt with on creation and are skipped below.
    if (pending.Target != pending.Owner) {
      Try([&] { pending.Target->Read(*pending.Node, *this); });
      continue;
    }
    for (const YamlNode& entry : pending.Node->Children) {
      if (!IsChildKey(entry.Key) && !IsComponentKey(entry.Key)) ReadField(entry, fields, pending.Target);
    }
  }
  // Thrown only now, so that one attempt shows the mistakes of both passes. Try and CheckAssets
  // split the lines again.
  if (!errors_.empty()) throw SourceError(fmt::format("{}", fmt::join(errors_, "\n")));
}

const ClassRegistry& AssetReader::Classes() const { return bundle_.GetAssets().Classes(); }

// Catches nothing but SourceError. Other exceptions pass through and end the reading.
void AssetReader::Try(const std::function<void()>& action) {
  try {
    action();
  } catch (const SourceError& error) {
    // A file that is used or referred to several times shows its mistakes each time.
    for (const std::string_view line : Split(error.what(), '\n')) {
      if (std::ranges::find(errors_, line) == errors_.end()) errors_.emplace_back(line);
    }
  }
}

void AssetReader::ReadFields(const YamlNode& map, const Fields& fields, void* record) {
  for (const YamlNode& entry : map.AsMap()) ReadField(entry, fields, record);
}

void AssetReader::ReadField(const YamlNode& entry, const Fields& fields, void* record) {
  // Each field has its own Try, so reading goes on with the next field after a mistake.
  Try([&] {
    const Fields::Field* field = fields.FindField(entry.Key);
    if (!field) entry.Fail(fmt::format("{} has no field '{}'", fields.ClassName(), entry.Key));
    field->Type->Read(entry, field->In(record), *this);
  });
}

const std::string& AssetReader::ReadTerm(const YamlNode& node) {
  const std::string& term = node.AsText();
  // An empty term is accepted without a check.
  if (!term.empty() && !bundle_.GetAssets().IsTermAllowed(term)) node.Fail(fmt::format("there is no term '{}'", term));
  return term;
}

DescribedObject* AssetReader::ReadReference(const YamlNode& node, Caster& wanted, const std::type_info& wantedType) {
  if (node.IsNull()) return nullptr;
  const std::vector<DescribedObject*> candidates = FindCandidates(node.AsText(), node);
  // If the first candidate fits, it wins even though others may fit too: a reference to an object
  // means that object where one is wanted. Otherwise exactly one of the rest has to fit.
  if (wanted.Cast(candidates[0])) return candidates[0];
  DescribedObject* chosen = Choose(
      candidates, [&](DescribedObject* candidate) { return wanted.Cast(candidate) != nullptr; }, node);
  if (!chosen) node.Fail(fmt::format("'{}' neither is nor has a {}", node.Scalar, GetClassName(wantedType)));
  return chosen;
}

WiredCall AssetReader::ReadCall(const YamlNode& node, const std::type_info& eventArgument) {
  const YamlNode* constant = node.IsMap() && node.Children.size() == 1 ? &node.Children[0] : nullptr;
  const std::string_view text = constant ? constant->Key : node.AsText();
  // The last dot splits the text, because what precedes it may contain dots: "../Panel.Hide" gives
  // "../Panel" and "Hide", and "click.wav.Play" gives "click.wav" and "Play".
  const size_t dot = text.rfind('.');
  const std::string_view name = text.substr(dot + 1);  // all of it if there is no dot
  const Filter hasIt = [&](DescribedObject* object) { return object->Class().GetFields().FindOperation(name); };

  DescribedObject* target = nullptr;
  if (dot != std::string_view::npos) {
    target = Choose(FindCandidates(text.substr(0, dot), node), hasIt, node);
    if (!target) node.Fail(fmt::format("'{}' has no operation '{}'", text.substr(0, dot), name));
  }
  // Runs only if no target was named. The search climbs from the current object and ends at the
  // first one that has the operation, itself or in a component. Two fits on the same level are an
  // error.
  for (SceneObject* object = current_; object && !target; object = object->Parent()) {
    target = Choose(WithComponents(object), hasIt, node);
  }
  if (!target) node.Fail(fmt::format("neither this object nor one above it has an operation '{}'", name));

  WiredCall call{target, target->Class().GetFields().FindOperation(name), {}};
  // A constant needs an operation with an argument. Without a constant, the event's argument must
  // have exactly the operation's type, with no conversion from int to float, for example. An
  // operation without an argument goes with any event.
  const ArgumentType* argument = call.Operation->Argument;
  if (constant) {
    if (!argument) node.Fail(fmt::format("'{}' takes no argument", name));
    argument->Type->Read(*constant, argument->Open(call.Constant), *this);
  } else if (argument && *argument->Id != eventArgument) {
    node.Fail(fmt::format("'{}' needs an argument that this event doesn't have; write {{{}: value}}", name, text));
  }
  return call;
}

std::vector<DescribedObject*> AssetReader::FindCandidates(std::string_view reference, const YamlNode& node) {
  const size_t colon = reference.find(':');
  const std::string_view place = reference.substr(0, colon);
  // A place with an extension is loaded as an asset, and anything else is a path from the current
  // object. "." and ".." have no extension by the rules of std::filesystem.
  DescribedObject* found = IsAssetName(place) ? bundle_.LoadReferenced(place, node.Source) : FindObject(place, node);
  auto* object = dynamic_cast<SceneObject*>(found);
  // Naming the class leaves a single candidate, so nothing is ambiguous. For a data asset `object`
  // is null, which FindComponent reports as a missing component.
  if (colon != std::string_view::npos) return {FindComponent(object, reference.substr(colon + 1), node)};
  return object ? WithComponents(object) : std::vector{found};
}

// Only a name in the first step is searched for widely; later names must be direct children.
// "Panel/Label" finds the nearest Panel and then its child Label, whereas "../Label" looks only
// among the children of the parent. Going above the root gives null and ends in the error below.
SceneObject* AssetReader::FindObject(std::string_view path, const YamlNode& node) const {
  SceneObject* object = current_;
  bool isFirst = true;
  for (const std::string_view step : Split(path, '/')) {
    if (!object) break;
    if (step == "..") {
      object = object->Parent();
    } else if (step != ".") {
      // Several children may share a name, so a path that can't tell them apart fails instead of
      // taking the first.
      if (!isFirst && std::ranges::count(object->Children(), step, &SceneObject::Name) > 1) {
        node.Fail(fmt::format("'{}' has several children named '{}'", object->Path(), step));
      }
      object = isFirst ? FindNearest(step, node) : object->FindChild(step).Get();
    }
    isFirst = false;
  }
  if (!object) node.Fail(fmt::format("there is no object '{}'", path));
  return object;
}

/// Searching outwards lets the references inside a used file work however often that file is used in one template.
SceneObject* AssetReader::FindNearest(std::string_view name, const YamlNode& node) const {
  std::vector<SceneObject*> found;
  // Each round covers the whole tree below the scope, including the part just searched. That adds
  // no duplicates, since a further round runs only if nothing was found.
  for (SceneObject* scope = current_; scope && found.empty(); scope = scope->Parent()) {
    CollectNamed(scope, name, &found);
  }
  if (found.size() > 1) node.Fail(fmt::format("'{}' may be '{}' or '{}'", name, found[0]->Path(), found[1]->Path()));
  return found.empty() ? nullptr : found[0];
}

DescribedObject* AssetReader::FindComponent(SceneObject* object, std::string_view key, const YamlNode& node) const {
  const std::string_view name = WithoutNumber(key);
  const ClassRegistry::Entry* type = bundle_.GetAssets().Classes().Find(name);
  // For "Label#2" the number is 2: the first Label counts it down to 1 and the second to 0, which
  // is the match. Text that is no number gives 0, which is already below zero at the first count
  // and so never matches.
  int number = name == key ? 1 : ParseNumber<int>(key.substr(name.size() + 1)).value_or(0);
  if (object && type) {
    for (SceneComponent* component : object->Components()) {
      // The class must be the very same, not a derived one. It is compared first, so that other
      // components don't use up the count.
      if (&component->Class() == type->Class && --number == 0) return component;
    }
  }
  node.Fail(fmt::format("there is no component '{}' there", key));
}

// Returns null if nothing fits, which lets the callers word their own error or search further. A
// second fit fails at once.
DescribedObject* AssetReader::Choose(const std::vector<DescribedObject*>& candidates, const Filter& fits,
                                     const YamlNode& node) {
  DescribedObject* chosen = nullptr;
  for (DescribedObject* candidate : candidates) {
    if (!fits(candidate)) continue;
    if (chosen) {
      node.Fail(
          fmt::format("both {} and {} fit; choose with 'Object:Class'", chosen->DebugName(), candidate->DebugName()));
    }
    chosen = candidate;
  }
  return chosen;
}

}  // namespace game
