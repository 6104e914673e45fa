#pragma once

#include <google/protobuf/message.h>

#include <string>
#include <vector>

#include "simulation/entities/data_check.h"

namespace game {

/// Validates the single values of a document that matches are built from: every number is within the limits that the
/// simulation can calculate with, and every packed message is a component.
std::vector<DataFinding> CheckValues(const std::string& name, const google::protobuf::Message& document);

}  // namespace game
