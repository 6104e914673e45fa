// Components that are stored in a component, to be given to other entities.
#pragma once

#include <google/protobuf/any.pb.h>

#include <memory>
#include <string>

#include "simulation/entities/component.h"

namespace game {

/// The giver's name is for the error if the data holds no component.
std::unique_ptr<Component> UnpackGivenComponent(const google::protobuf::Any& packed, const std::string& giver);

/// An error in game data unless it holds a component that the taker could live with. Without a taker it may be given to
/// anybody, so it can't need anything.
void RequireGivenComponent(DataCheck* check, const std::string& field, const google::protobuf::Any& packed,
                           const Entity* taker = nullptr);

// These do nothing to components that don't ask for it.
void SetLevelOfGiven(Component* given, int32_t level);
void SetSourceOfGiven(Component* given, Entity* source);

}  // namespace game
