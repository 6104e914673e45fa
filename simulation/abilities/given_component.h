// Helpers for components that are packed inside another component, to be given to other entities.
#pragma once

#include <google/protobuf/any.pb.h>

#include <memory>
#include <string>

#include "simulation/entities/component.h"

namespace game {

class DescriptionWriter;

/// Throws if the data holds no component. `giver` is the name used in the error message.
std::unique_ptr<Component> UnpackGivenComponent(const google::protobuf::Any& packed, const std::string& giver);

/// Reports a data error unless `packed` holds a component that is valid on `taker`. If `taker` is null, the component
/// may be given to any entity, so it must not depend on other components.
void RequireGivenComponent(DataCheck* check, const std::string& field, const google::protobuf::Any& packed,
                           const Entity* taker = nullptr);

/// Adds its name and its own stats to the description of whoever gives it. Nothing if the data holds no component.
void DescribeGivenComponent(DescriptionWriter* writer, int32_t stat, const google::protobuf::Any& packed);

// These do nothing unless the component is an ILevelable or an ISourceEntityObserver, respectively.
void SetLevelOfGiven(Component* given, int32_t level);
void SetSourceOfGiven(Component* given, Entity* source);

}  // namespace game
