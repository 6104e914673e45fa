#include "engine/scene/tree_copier.h"

#include <fmt/format.h>

#include <bit>
#include <cstdint>
#include <stdexcept>

#include "engine/scene/scene_graph.h"

namespace game {
namespace {

size_t CountMembers(const SceneObject& object) {
  size_t count = 1 + object.Components().size();
  for (const SceneObject* child : object.Children()) count += CountMembers(*child);
  return count;
}

}  // namespace

TreeCopier::TreeCopier(const SceneObject& original, SceneObject* parent) {
  SceneGraph& graph = SceneGraph::For(parent);
  if (!original.IsAlive()) {
    throw std::logic_error(fmt::format("[SceneObject] '{}' was destroyed, and can't be copied.", original.Path()));
  }
  const size_t count = CountMembers(original);
  copies_.reserve(count);
  slots_.resize(std::bit_ceil(2 * count));
  root_ = CopyTree(original, nullptr);

  const RefVisitor remap = [this](RefBase& reference) {
    if (DescribedObject* copy = FindCopy(reference.Target())) reference.Retarget(copy);
  };
  for (DescribedObject* copy : copies_) copy->VisitRefs(remap);

  root_->Enter(&graph, parent);
}

DescribedObject* TreeCopier::FindCopy(const Object* original) const { return slots_[FindSlot(original)].second; }

Ref<SceneObject> TreeCopier::Activate() {
  SceneObject* parent = root_->Parent();
  root_->RefreshActivity();
  if (parent) parent->NotifyOfChildren();
  return root_;
}

SceneObject* TreeCopier::CopyTree(const SceneObject& original, SceneObject* parent) {
  SceneObject* copy = SceneObject::CreateInert(original.Name(), parent);
  CopyFields(original, copy);
  copy->components_.reserve(original.Components().size());
  for (const SceneComponent* component : original.Components()) {
    CopyFields(*component, copy->Attach(component->Class().Create()));
  }
  copy->children_.reserve(original.Children().size());
  for (const SceneObject* child : original.Children()) CopyTree(*child, copy);
  return copy;
}

void TreeCopier::CopyFields(const DescribedObject& original, DescribedObject* copy) {
  original.Class().GetFields().Copy(&original, copy);
  copies_.push_back(copy);
  slots_[FindSlot(&original)] = {&original, copy};
}

size_t TreeCopier::FindSlot(const Object* original) const {
  const size_t mask = slots_.size() - 1;
  size_t slot = (uint64_t{reinterpret_cast<uintptr_t>(original)} * 0x9E3779B97F4A7C15 >> 32) & mask;
  while (slots_[slot].first && slots_[slot].first != original) slot = (slot + 1) & mask;
  return slot;
}

}  // namespace game
