#pragma once

#include <google/protobuf/message.h>

#include <filesystem>

namespace game {

/// Adds what a YAML file says to a message. Fields have their names from the schema, and what designers write most is
/// short:
///
///     sCooldown: 2.5                   a number of the simulation, in decimals
///     sPosition: [0, 0, -12]           a vector of them
///     sMaxHealth: 300                  a list with one value
///     sValue: {StunnedComponent: {}}   a component, by its name
///     sComponents: {…: {…}, …: {…}}    a list of components
///
/// What isn't right is an error that names the file and the line.
void ReadYaml(const std::filesystem::path& file, google::protobuf::Message* message);

}  // namespace game
