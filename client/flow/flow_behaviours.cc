/*
 * Turns a packed message into a behaviour by looking up its full type name. An unregistered type
 * gives null, while settings that a registered behaviour can't parse throw.
 */
#include "client/flow/flow_behaviours.h"

#include <stdexcept>

#include "simulation/entities/any_utils.h"

namespace game {

Owned<FlowBehaviour> FlowBehaviours::Create(const google::protobuf::Any& packed) const {
  const google::protobuf::Descriptor* type = AnyUtils::GetType(packed);
  const auto factory = type ? factories_.find(type->full_name()) : factories_.end();
  if (factory == factories_.end()) return nullptr;
  Owned<FlowBehaviour> behaviour = factory->second(packed.value());
  if (!behaviour) throw std::runtime_error("[FlowBehaviours] Damaged settings of " + type->full_name());
  return behaviour;
}

}  // namespace game
