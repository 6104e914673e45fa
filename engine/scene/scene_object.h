#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/scene/layers.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/scene_member.h"

namespace game {

class SceneGraph;

/// Which of an object's placements stays the same when it gets another parent.
enum class Keep { Local, World };

/// A node of the scene: a name, a list of components that starts with its transform, and children. The scene owns it.
/// A template is a tree of these objects that belongs to no scene, and in which nothing ever runs.
class SceneObject final : public SceneMember {
 public:
  /// A new, active object in the current `App`'s scene. Its transform may be of a class derived from `Transform`.
  template <class TransformClass = Transform>
  static Ref<SceneObject> Create(std::string name, SceneObject* parent = nullptr) {
    static_assert(std::is_base_of_v<Transform, TransformClass>);
    return Create(ClassInfo::Of<TransformClass>(), std::move(name), parent);
  }

  const std::string& Name() const { return name_; }
  void SetName(std::string name);
  /// The names from its root down to itself: "Popup/Frame/Title".
  std::string Path() const;
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  /// From 0 to 31. Cameras choose by layer what they draw.
  int Layer() const { return layer_.Index; }
  void SetLayer(int layer) { layer_.Index = layer; }
  bool IsTemplate() const { return !graph_; }

  /// Whether it and all objects above it are active.
  bool IsActive() const { return isActive_; }
  bool IsActiveSelf() const { return isActiveSelf_; }
  void SetActive(bool isActive);

  /// Lets a root survive when another scene is loaded.
  void KeepAcrossScenes() { isKept_ = true; }
  bool IsKeptAcrossScenes() const { return isKept_; }

  // The hierarchy.

  SceneObject* Parent() const { return parent_; }
  /// The live list. Copy it if a loop may add, move or destroy children.
  const std::vector<SceneObject*>& Children() const { return children_; }
  /// Makes it the last child of the parent, or a root. Throws if the parent is below it.
  void SetParent(SceneObject* parent, Keep keep = Keep::Local);
  /// Whether it is that object or below it.
  bool IsInside(const SceneObject& ancestor) const;
  size_t SiblingIndex() const;
  /// An index past the end means last.
  void SetSiblingIndex(size_t index);
  void SetAsLastSibling() { SetSiblingIndex(static_cast<size_t>(-1)); }
  // These two also find the joints of models, which become objects then.

  /// Follows a path of names such as "Frame/Title". Empty if it leads nowhere.
  Ref<SceneObject> FindChild(std::string_view path) const;
  /// The first object of that name below it, depth first.
  Ref<SceneObject> FindDescendant(std::string_view name) const;
  /// Changes whenever it, or an object below it, gets another name or gains or loses a child or a component. While it
  /// stays the same, so do the results of searches by name.
  uint32_t SubtreeVersion() const { return subtreeVersion_; }
  /// Changes the version for another reason, as when a graphic is switched on, so that its canvas looks again.
  void MarkSubtreeChanged();

  // Components.

  /// The live list. Use `GetComponents` if a loop may add or destroy components.
  const std::vector<SceneComponent*>& Components() const { return components_; }
  /// On an active object, `OnCreated` and `OnEnabled` run inside this call.
  template <class T>
  Ref<T> AddComponent() {
    static_assert(std::is_base_of_v<SceneComponent, T> && !std::is_base_of_v<Transform, T>);
    return static_cast<T*>(AddComponent(ClassInfo::Of<T>()));
  }

  /// Destroys it with all that is below it: first all get `OnDisabled`, then all get `OnDestroyed`, parents first.
  void DestroyImmediate() override;
  std::string DebugName() const override;

  /// For `ClassInfo`. Use `Create` or `Instantiate`.
  SceneObject() { owner_ = this; }

 private:
  friend class AssetReader;
  friend class Bundle;
  friend class SceneComponent;
  friend class SceneGraph;
  friend class SceneMember;
  friend class TreeCopier;

  static Ref<SceneObject> Create(const ClassInfo& transformClass, std::string name, SceneObject* parent);
  /// An object without components that belongs to no scene, as the last child of the parent if there is one.
  static SceneObject* CreateInert(std::string name, SceneObject* parent);

  void DescribeBuiltIn(Fields& fields) override;

  /// Throws for a template, and if the object's own `App` isn't the current one.
  void RequireInCurrentScene() const;
  void RequireAliveInCurrentScene() const;
  /// Throws as `RequireInCurrentScene` does.
  SceneGraph& Graph() const;
  bool IsBeingDestroyed() const;
  /// The list that holds it: its parent's children, or the scene's roots.
  std::vector<SceneObject*>& Siblings() const;
  SceneObject* FindExisting(std::string_view name) const;
  /// A joint of that name below it, from the models on it, below it or above it.
  Ref<SceneObject> FindJoint(std::string_view name) const;
  /// Appends all components on it and below it, parents first.
  void CollectComponents(std::vector<SceneComponent*>* components) const;

  /// Appends a component without calling it. The first one is the transform.
  SceneComponent* Attach(Owned<DescribedObject> component);
  SceneComponent* AddComponent(const ClassInfo& type);
  void Remove(SceneComponent* component);

  /// Puts a tree that belongs to no scene into one, without activating it.
  void Enter(SceneGraph* graph, SceneObject* parent);
  void SetGraph(SceneGraph* graph);
  /// Brings `IsActive` up to date here and below, and then makes the calls that are due.
  void RefreshActivity();
  void UpdateActiveFlags(std::vector<SceneComponent*>* affected);
  void NotifyOfChildren();
  /// Retires the tree without any calls.
  void Discard();

  // First what every frame needs, so that it is close together in memory.
  Transform* transform_ = nullptr;
  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  EngineLayer layer_;
  uint32_t subtreeVersion_ = 0;
  bool isActiveSelf_ = true;
  bool isActive_ = false;
  bool isKept_ = false;
  bool isDying_ = false;  // set on the object whose destruction was asked for, not on those below it
  std::vector<SceneComponent*> components_;
  SceneGraph* graph_ = nullptr;
  std::string name_;
  std::string tag_;
};

}  // namespace game
