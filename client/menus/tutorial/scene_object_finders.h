// How the tutorial finds what it speaks of.
//
//     target: Menu/Campaign         # by name, anywhere on the screen, when it is needed: see OnScreen
//     target: Tabs/tab#2            # the second of that name
//     target: {object: Frame}       # an object of this template
//     target: {finder: .}           # what the finder beside it finds
#pragma once

#include <string>

#include "engine/assets/codecs.h"
#include "engine/assets/optional_value.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

class SceneObjectFinderBase;

/// A setting of a hook, a behaviour or a finder. It keeps what it has found until `ClearTarget`, or until that is gone.
class SceneObjectTarget {
 public:
  /// Empty if there is no such thing now.
  const Ref<SceneObject>& Target();
  /// The first component of that kind on the target or below it, active objects only. Empty if there is none.
  template <class T>
  Ref<T> FindComponent(Inactive inactive = Inactive::Skip) {
    const Ref<SceneObject>& target = Target();
    return target ? target->GetComponentInChildren<T>(inactive) : nullptr;
  }
  void ClearTarget() { found_ = nullptr; }
  /// Whether the finder would now find something else. A list gives its cards to other units when its page turns.
  bool HasMoved() const;

 private:
  friend struct Codec<SceneObjectTarget>;

  Ref<SceneObject> FindTarget() const;

  std::string path_;
  Ref<SceneObject> object_;  // wins over the finder
  Ref<SceneObjectFinderBase> finder_;
  Ref<SceneObject> found_;
};

template <>
struct Codec<SceneObjectTarget> {
  static void Read(const YamlNode& node, SceneObjectTarget& target, AssetReader& reader);
  static void Copy(const SceneObjectTarget& from, SceneObjectTarget& to);
  static void VisitRefs(SceneObjectTarget& target, const RefVisitor& visit);
};

/// Searches at and below its own target, which may again be what another finder finds.
class SceneObjectFinderBase : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("target", target_); }
  Ref<SceneObject> FindSceneObject();

 private:
  virtual Ref<SceneObject> FindSceneObjectInternal(const SceneObject& start) = 0;

  SceneObjectTarget target_;
};

/// Finds the object of the first active component of that kind that is valid.
template <class T>
class SceneObjectFinderComponent : public SceneObjectFinderBase {
 private:
  Ref<SceneObject> FindSceneObjectInternal(const SceneObject& start) final {
    for (const Ref<T>& component : start.GetComponentsInChildren<T>()) {
      if (IsValidComponent(*component)) return &component->Owner();
    }
    return nullptr;
  }
  virtual bool IsValidComponent(T& component) = 0;
};

}  // namespace game
