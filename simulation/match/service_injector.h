#pragma once

#include "simulation/entities/entity_set.h"

namespace game {

/// Hands a service of the match to every component in a set that takes it, and to those that are added later. `Take` is
/// the function by which such a component receives the service:
///
///     ServiceInjector<&IRandomizer::SetRandom> injector(scene, &random);
template <auto Take>
class ServiceInjector;

template <class Taker, class Service, void (Taker::*Take)(Service*)>
class ServiceInjector<Take> {
 public:
  ServiceInjector(IReadOnlyEntitySet* entities, Service* service) : entities_(entities), service_(service) {
    entities_->EntityAdded.template Add<&ServiceInjector::OnEntityAdded>(this);
    entities_->ComponentAdded.template Add<&ServiceInjector::OnComponentAdded>(this);
    for (Entity* entity : *entities_) OnEntityAdded(entities_, entity);
  }
  ServiceInjector(const ServiceInjector&) = delete;
  ServiceInjector& operator=(const ServiceInjector&) = delete;

  void Dispose() {
    entities_->EntityAdded.template Remove<&ServiceInjector::OnEntityAdded>(this);
    entities_->ComponentAdded.template Remove<&ServiceInjector::OnComponentAdded>(this);
  }

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    for (Taker* taker : entity->GetComponents<Taker>()) (taker->*Take)(service_);
  }
  void OnComponentAdded(Entity*, Component* component) {
    if (Taker* taker = ComponentAs<Taker>(component)) (taker->*Take)(service_);
  }

  IReadOnlyEntitySet* entities_;
  Service* service_;
};

}  // namespace game
