#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/described_object.h"
#include "engine/assets/wired_call.h"

namespace game {

class Bundle;
class Caster;
class ClassRegistry;
class SceneObject;

/// Turns one YAML file into a template or a data asset. It collects the mistakes, so that a designer sees all at once.
///
/// In an object, `/Name` is a child, a word with a capital is a component, and the other words are the object's own
/// fields. `#2` after the name of a child or component only tells it from another of the same name.
class AssetReader {
 public:
  /// Reads the file and makes its objects, with default values. Throws `SourceError` if it is no valid YAML.
  AssetReader(Bundle& bundle, const std::string& name);

  /// The template's root or the data asset. The caller owns it.
  DescribedObject* Root() const { return root_; }
  /// Sets the fields, which may load other assets that in turn refer to the root. Throws one `SourceError` with a line
  /// for each mistake.
  void ReadAllFields();

  // For codecs.

  const ClassRegistry& Classes() const;
  /// Notes a `SourceError` from the action, and lets reading go on.
  void Try(const std::function<void()>& action);
  void ReadFields(const YamlNode& map, const Fields& fields, void* record);
  const std::string& ReadTerm(const YamlNode& node);

  /// Finds what a reference names, as the wanted class or interface. Null for `~`.
  ///
  ///     Title            the nearest object of that name: below this object, else below its parent, and so on
  ///     Frame/Title      a child of such an object; `.` is this object and `..` the parent
  ///     Title:Label#2    a certain component, needed where the object has several that fit
  ///     card.yaml        an asset beside this file, else from the top folder; for a component, on the template's root
  DescribedObject* ReadReference(const YamlNode& node, Caster& wanted, const std::type_info& wantedType);

  /// Reads a call for an event with such an argument, or with `void`.
  ///
  ///     Units.Rebuild        an operation of the object that the reference names, or of one of its components
  ///     Close                the same on this object, or on the nearest above it that has the operation
  ///     {Units.Show: 3}      with an argument; without one, an operation that takes one gets the event's
  WiredCall ReadCall(const YamlNode& node, const std::type_info& eventArgument);

 private:
  /// An object whose fields are still to be read.
  struct Pending {
    DescribedObject* Target;
    SceneObject* Owner;  // null for a data asset
    const YamlNode* Node;
  };
  using Filter = std::function<bool(DescribedObject* candidate)>;

  /// Null if the file is no data asset.
  DescribedObject* CreateDataAsset();
  SceneObject* CreateObject(const YamlNode& node, std::string name, SceneObject* parent);
  void CreateComponents(const YamlNode& node, SceneObject* object);
  void ReadField(const YamlNode& entry, const Fields& fields, void* record);

  /// All that the reference can mean: an asset, or an object and its components.
  std::vector<DescribedObject*> FindCandidates(std::string_view reference, const YamlNode& node);
  SceneObject* FindObject(std::string_view path, const YamlNode& node) const;
  SceneObject* FindNearest(std::string_view name, const YamlNode& node) const;
  DescribedObject* FindComponent(SceneObject* object, std::string_view key, const YamlNode& node) const;
  /// The one candidate that passes, or null. Fails if several do.
  static DescribedObject* Choose(const std::vector<DescribedObject*>& candidates, const Filter& fits,
                                 const YamlNode& node);

  Bundle& bundle_;
  YamlNode source_;
  DescribedObject* root_ = nullptr;
  std::vector<Pending> pending_;
  SceneObject* current_ = nullptr;  // the object whose fields are being read
  std::vector<std::string> errors_;
};

}  // namespace game
