/*
 * Keeps the tree of scene objects, their activity and their components. An object is listed by its
 * parent, or by the graph's `roots_` if it has none, and its first component is its transform.
 * Changes set links and flags first and make the callbacks afterwards, since those may change the
 * tree again. Destruction first gives all components below their last calls, and only then takes
 * the tree apart and retires its parts.
 */
#include "engine/scene/scene_object.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/text.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/scene/joints.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/transform.h"

namespace game {

Ref<SceneObject> SceneObject::Create(const ClassInfo& transformClass, std::string name, SceneObject* parent) {
  SceneGraph& graph = SceneGraph::For(parent);
  // The parent isn't passed here, because `Enter` adds the object to its list, and it would be in
  // there twice.
  SceneObject* object = CreateInert(std::move(name), nullptr);
  object->Attach(transformClass.Create());
  object->Enter(&graph, parent);
  // Activation refreshes the components, so the transform, the graph and the parent have to be set
  // by now.
  object->RefreshActivity();
  if (parent) parent->NotifyOfChildren();
  return object;
}

SceneObject* SceneObject::CreateInert(std::string name, SceneObject* parent) {
  auto* object = static_cast<SceneObject*>(ClassInfo::Of<SceneObject>().Create().release());
  object->name_ = std::move(name);
  object->parent_ = parent;
  if (parent) parent->children_.push_back(object);
  return object;
}

void SceneObject::DescribeBuiltIn(Fields& fields) {
  fields.Add("active", isActiveSelf_);
  fields.Add("tag", tag_);
  fields.Add("layer", layer_);
  fields.Add("SetActive", &SceneObject::SetActive);
}

void SceneObject::SetName(std::string name) {
  name_ = std::move(name);
  MarkSubtreeChanged();
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + '/' + name_ : name_; }

std::string SceneObject::DebugName() const { return fmt::format("'{}'", Path()); }

void SceneObject::RequireInCurrentScene() const {
  if (!graph_) throw std::logic_error(fmt::format("[SceneObject] '{}' is a template. Instantiate it first.", Path()));
  if (graph_ != &App::Current().GetScene()) {
    throw std::logic_error(fmt::format("[SceneObject] '{}' belongs to another App than the current one.", Path()));
  }
}

void SceneObject::RequireAliveInCurrentScene() const {
  if (!IsAlive()) throw std::logic_error(fmt::format("[SceneObject] '{}' was destroyed.", Path()));
  RequireInCurrentScene();
}

SceneGraph& SceneObject::Graph() const {
  RequireInCurrentScene();
  return *graph_;
}

// Activity.

void SceneObject::SetActive(bool isActive) {
  if (isActiveSelf_ == isActive) return;
  RequireInCurrentScene();
  // Below an inactive parent, this only stores the flag. The activity stays the same, and no
  // component is refreshed.
  isActiveSelf_ = isActive;
  RefreshActivity();
}

void SceneObject::RefreshActivity() {
  // All flags change before the first callback, so that each callback sees the whole new state.
  std::vector<SceneComponent*> affected;
  UpdateActiveFlags(&affected);
  for (SceneComponent* component : affected) component->Refresh();
}

void SceneObject::UpdateActiveFlags(std::vector<SceneComponent*>* affected) {
  const bool isActive = isActiveSelf_ && !isDying_ && IsAlive() && (parent_ ? parent_->isActive_ : graph_->IsOpen());
  // If the activity of this object stays the same, so does that of all below it. When a parent is
  // deactivated, a child that was switched off by itself ends the walk here.
  if (isActive == isActive_) return;
  isActive_ = isActive;
  affected->insert(affected->end(), components_.begin(), components_.end());
  // Children come after `isActive_` is set, because they read it from their parent.
  for (SceneObject* child : children_) child->UpdateActiveFlags(affected);
}

// The hierarchy.

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  // With the same parent, the object also keeps its place among its siblings.
  if (parent == parent_ || IsBeingDestroyed()) return;
  RequireInCurrentScene();
  if (parent) parent->RequireAliveInCurrentScene();
  // `IsInside` also holds for the object itself. A loop in the tree would make the recursive walks
  // endless.
  if (parent && parent->IsInside(*this)) {
    throw std::logic_error(fmt::format("[SceneObject] '{}' can't become a child of '{}'.", Path(), parent->Path()));
  }
  const Placement world = transform_->WorldPlacement();
  // `Siblings` picks the list by `parent_`, so the object has to leave the old list before that
  // changes, and joins the new one after.
  std::erase(Siblings(), this);
  SceneObject* oldParent = std::exchange(parent_, parent);
  Siblings().push_back(this);
  transform_->MarkMoved();
  if (keep == Keep::World) transform_->SetWorldPlacement(world);

  std::vector<SceneComponent*> moved;
  // Collected before the first callback, so that `OnParentChanged` goes to the components that
  // really moved, and not to those that callbacks add.
  CollectComponents(&moved);
  RefreshActivity();
  for (SceneComponent* component : moved) component->Notify(&SceneComponent::OnParentChanged, "OnParentChanged");
  if (oldParent) oldParent->NotifyOfChildren();
  if (parent) parent->NotifyOfChildren();
}

bool SceneObject::IsInside(const SceneObject& ancestor) const {
  return this == &ancestor || (parent_ && parent_->IsInside(ancestor));
}

// A root without a graph has no such list, and `Graph` throws for it.
std::vector<SceneObject*>& SceneObject::Siblings() const { return parent_ ? parent_->children_ : Graph().roots_; }

size_t SceneObject::SiblingIndex() const {
  return static_cast<size_t>(std::ranges::find(Siblings(), this) - Siblings().begin());
}

void SceneObject::SetSiblingIndex(size_t index) {
  if (!IsAlive()) return;
  RequireInCurrentScene();
  std::vector<SceneObject*>& siblings = Siblings();
  // A living object is in its own list, so the size is at least 1 and the subtraction can't wrap
  // around. In a list of 3, index 9 becomes 2. Moving A there in A, B, C first leaves B, C, and
  // then gives B, C, A.
  index = std::min(index, siblings.size() - 1);
  if (siblings[index] == this) return;
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(index), this);
  if (parent_) parent_->NotifyOfChildren();
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
  SceneObject* object = &Owner();
  for (const std::string_view name : Split(path, '/')) {
    const auto child = std::ranges::find(object->children_, name, &SceneObject::name_);
    const Ref<SceneObject> found = child != object->children_.end() ? *child : object->FindJoint(name);
    // `FindJoint` may return a joint from deeper down, or this object itself, but a step of the
    // path has to lead to a direct child.
    if (!found || found->parent_ != object) return nullptr;
    object = found.Get();
  }
  return object;
}

Ref<SceneObject> SceneObject::FindDescendant(std::string_view name) const {
  SceneObject* existing = FindExisting(name);
  return existing ? existing : FindJoint(name);
}

SceneObject* SceneObject::FindExisting(std::string_view name) const {
  for (SceneObject* child : children_) {
    if (child->name_ == name) return child;
    // Depth first, so a match below the first child wins over the second child.
    if (SceneObject* found = child->FindExisting(name)) return found;
  }
  return nullptr;
}

Ref<SceneObject> SceneObject::FindJoint(std::string_view name) const {
  if (IsTemplate()) return nullptr;
  std::vector<Ref<IJoints>> models = GetComponentsInChildren<IJoints>(Inactive::Include);
  // Inactive models count too. The nearest model on this object or above it comes last, and may be
  // null.
  models.push_back(GetComponentInParents<IJoints>());
  for (const Ref<IJoints>& model : models) {
    const Ref<SceneObject> joint = model ? model->FindJoint(name) : nullptr;
    // A model above may also have joints outside this object, which don't count.
    if (joint && joint->IsInside(*this)) return joint;
  }
  return nullptr;
}

void SceneObject::Enter(SceneGraph* graph, SceneObject* parent) {
  // The graph is set before `Siblings` is called, which needs it for a root. The object isn't
  // taken off an old list here, so the caller has to do that first.
  SetGraph(graph);
  parent_ = parent;
  Siblings().push_back(this);
}

void SceneObject::SetGraph(SceneGraph* graph) {
  graph_ = graph;
  for (SceneObject* child : children_) child->SetGraph(graph);
}

void SceneObject::MarkSubtreeChanged() {
  // Goes up to the root, because this object is part of the subtree of each one above it.
  for (SceneObject* object = this; object; object = object->parent_) ++object->subtreeVersion_;
}

void SceneObject::NotifyOfChildren() {
  MarkSubtreeChanged();
  // Loops over a copy, because a callback may add or remove components.
  for (SceneComponent* component : std::vector(components_)) {
    component->Notify(&SceneComponent::OnChildrenChanged, "OnChildrenChanged");
  }
}

// Components.

SceneComponent* SceneObject::Attach(Owned<DescribedObject> created) {
  auto* component = static_cast<SceneComponent*>(created.release());
  component->owner_ = this;
  // The casts aren't checked. The first component attached has to be a `Transform`, and all have
  // to be of class `SceneComponent`.
  if (components_.empty()) transform_ = static_cast<Transform*>(component);
  components_.push_back(component);
  return component;
}

SceneComponent* SceneObject::AddComponent(const ClassInfo& type) {
  RequireAliveInCurrentScene();
  SceneComponent* component = Attach(type.Create());
  MarkSubtreeChanged();
  // On an active object, `OnCreated` and `OnEnabled` run before this returns. On an inactive one,
  // they wait for its activation.
  component->Refresh();
  return component;
}

void SceneObject::Remove(SceneComponent* component) {
  std::erase(components_, component);
  MarkSubtreeChanged();
  Retire()(component);
}

void SceneObject::CollectComponents(std::vector<SceneComponent*>* components) const {
  components->insert(components->end(), components_.begin(), components_.end());
  for (const SceneObject* child : children_) child->CollectComponents(components);
}

// Destruction.

bool SceneObject::IsBeingDestroyed() const {
  // `isDying_` is set only on the object that `DestroyImmediate` was called on, so those below it
  // find out by looking up.
  return !IsAlive() || isDying_ || (parent_ && parent_->IsBeingDestroyed());
}

void SceneObject::DestroyImmediate() {
  if (!IsAlive() || isDying_) return;
  RequireInCurrentScene();
  // Makes the object count as inactive in the next call, and makes a second call from a callback
  // return at once.
  isDying_ = true;
  RefreshActivity();
  // Callbacks may move other objects into the tree. Those get their last calls in another round.
  for (std::vector<SceneComponent*> left; IsAlive(); left.clear()) {
    CollectComponents(&left);
    if (std::ranges::all_of(left, &SceneComponent::isFinished_)) break;
    // A deactivation that this call interrupted may not have reached them yet.
    for (SceneComponent* component : left) component->Refresh();
    // A loop of its own, so that the components have had `OnDisabled` before the first
    // `OnDestroyed`.
    for (SceneComponent* component : left) component->Finish();
  }
  if (!IsAlive()) return;  // a callback destroyed an object above
  SceneObject* parent = parent_;
  // `Discard` doesn't touch the list that holds this object, so it is taken off here.
  std::erase(Siblings(), this);
  Discard();
  if (parent) parent->NotifyOfChildren();
}

void SceneObject::Discard() {
  // The lists are emptied before their entries are discarded, so a retired object no longer leads
  // to its children or components.
  for (SceneObject* child : std::exchange(children_, {})) child->Discard();
  for (SceneComponent* component : std::exchange(components_, {})) Retire()(component);
  // The parent stays set, for the path in a log line. It is freed in this frame at the earliest.
  Retire()(this);
}

}  // namespace game
