// Components that record which blueprint or original an entity comes from.
#pragma once

#include <string>

#include "schemas/entities.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Makes its entity an instance of a blueprint. An empty id means no blueprint.
class InstanceComponent final : public ComponentOf<InstanceComponent, core::InstanceComponent> {
 public:
  const std::string& Blueprint() const { return Stored().sblueprint(); }
  void SetBlueprint(const std::string& id) { MutableStored()->set_sblueprint(id); }
};

/// Holds the id of the entity that this one was copied from. A copy of a copy has two of these, the older one first.
class CloneComponent final : public ComponentOf<CloneComponent, core::CloneComponent>,
                             public IObservable,
                             public IViewComponent {
 public:
  const std::string& OriginalEntityUID() const { return originalEntityUID_; }
  void SetOriginalEntityUID(const std::string& id) {
    originalEntityUID_ = id;
    Changed.Raise(this);
  }

 private:
  void Load() override { originalEntityUID_ = Stored().soriginalentityuid(); }
  void Save(core::CloneComponent* stored) const override { stored->set_soriginalentityuid(originalEntityUID_); }
  void CopyRuntime(const CloneComponent& from) override { originalEntityUID_ = from.originalEntityUID_; }

  std::string originalEntityUID_;
};

}  // namespace game
