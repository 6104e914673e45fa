#pragma once

#include <string>

#include "engine/assets/described_object.h"

namespace game {

/// Data that is loaded by name, once, and shared by all who refer to it. A data asset is a class derived from this
/// one, with described fields, and a YAML file that has the class's name as its only key.
class Asset : public DescribedObject {
 public:
  /// The path of its file below the folder of assets. Empty if it was made by `CreateAsset`.
  const std::string& Name() const { return name_; }
  std::string DebugName() const override { return Object::DebugName() + " '" + name_ + "'"; }

 private:
  friend class Bundle;

  std::string name_;
};

/// A new asset that belongs to its maker instead of a bundle.
template <class T>
Owned<T> CreateAsset() {
  return Owned<T>(static_cast<T*>(ClassInfo::Of<T>().Create().release()));
}

/// A file that is neither YAML nor of a `FileKind`, as it is.
class TextAsset final : public Asset {
 public:
  std::string Text;
};

}  // namespace game
