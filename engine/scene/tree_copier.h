#pragma once

#include <cstddef>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"

namespace game {

/// The two steps of `Instantiate`: making a copy in the scene, and running its first callbacks.
class TreeCopier {
 public:
  TreeCopier(const SceneObject& original, SceneObject* parent);

  SceneObject& Root() const { return *root_; }
  /// The copy of an object or component of the original tree. Null for anything else.
  DescribedObject* FindCopy(const Object* original) const;

  /// Returns the root, unless a callback destroyed it.
  Ref<SceneObject> Activate();

 private:
  using Pair = std::pair<const Object*, DescribedObject*>;

  SceneObject* CopyTree(const SceneObject& original, SceneObject* parent);
  void CopyFields(const DescribedObject& original, DescribedObject* copy);
  /// The slot that holds the original, or the free one where it belongs.
  size_t FindSlot(const Object* original) const;

  std::vector<DescribedObject*> copies_;
  /// A hash table from originals to copies. The standard one would allocate for each entry.
  std::vector<Pair> slots_;
  SceneObject* root_ = nullptr;
};

}  // namespace game
