/*
 * Builds a class's table of fields from one sample object, and ties objects from `Create` to that
 * table for `Read`.
 */
#include "engine/assets/described_object.h"

#include <atomic>
#include <memory>

#include "engine/assets/asset_reader.h"

namespace game {

ClassInfo::ClassInfo(DescribedObject* (*create)()) : create_(create), fields_(typeid(void), nullptr) {
  static std::atomic<size_t> classCount = 0;
  index_ = classCount++;
  const std::unique_ptr<DescribedObject> sample(create());
  DescribedObject& described = *sample;
  fields_ = Fields(typeid(described), &described);
  // Built-in names go in first, so a `Describe` that reuses one throws.
  described.DescribeBuiltIn(fields_);
  described.Describe(fields_);
}

Owned<DescribedObject> ClassInfo::Create() const {
  Owned<DescribedObject> object(create_());
  // `Read` and `Class` dereference this pointer, which is null until here.
  object->class_ = this;
  return object;
}

void DescribedObject::Read(const YamlNode& map, AssetReader& reader) {
  reader.ReadFields(map, class_->GetFields(), this);
}

}  // namespace game
