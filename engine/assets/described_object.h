#pragma once

#include <cstddef>
#include <typeinfo>

#include "engine/assets/fields.h"
#include "engine/core/object.h"

namespace game {

/// What the engine knows of a class of `DescribedObject`s. It never changes, so all `App`s share it.
class ClassInfo {
 public:
  template <class T>
  static const ClassInfo& Of() {
    static const ClassInfo info([]() -> DescribedObject* { return new T; });
    return info;
  }

  /// A new object with default values.
  Owned<DescribedObject> Create() const;
  const Fields& GetFields() const { return fields_; }
  /// A small number of its own, for tables by class.
  size_t Index() const { return index_; }

 private:
  explicit ClassInfo(DescribedObject* (*create)());

  DescribedObject* (*create_)();
  Fields fields_;
  size_t index_;
};

/// An object that can be written in a YAML file: a scene object, a component or a data asset. Templates consist of
/// these objects too, so constructors and destructors must have no effects.
class DescribedObject : public Object {
 public:
  /// Declares fields and operations. A class whose base class has some calls the base's `Describe` first.
  virtual void Describe(Fields&) {}
  /// Reads the described fields from a map. A data asset whose keys depend on each other reads them itself instead, and
  /// then overrides `VisitRefs` too.
  virtual void Read(const YamlNode& map, AssetReader& reader);

  const ClassInfo& Class() const { return *class_; }

  /// Visits the `Ref`s in its described fields.
  virtual void VisitRefs(const RefVisitor& visit) { class_->GetFields().VisitRefs(this, visit); }

 private:
  friend class ClassInfo;

  /// Declares what the engine's own base classes have, so that no `Describe` can forget it.
  virtual void DescribeBuiltIn(Fields&) {}

  const ClassInfo* class_ = nullptr;
};

}  // namespace game
