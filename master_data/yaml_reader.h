// Reads any message from YAML. Fields have their names from the schema, and what designers write most has a short form:
//
//     sCooldown: 2.5                   a fixed-point number, in decimals
//     sPosition: [0, 0, -12]           a vector of them
//     sMaxHealth: 300                  a list with one value
//     sValue: {StunnedComponent: {}}   an `Any`, by the full name of its type; "game.core." may be left out
//     sComponents: {A: {}, B: {}}      a list of `Any`
//     links: {forum: x, wiki: y}       a map
//     entityData: [*walls, {uID: a}]   a list inside a list stands for its elements, so that lists can be shared
//     salt: c2FsdA==                   bytes, in base64
//
// The values are added to what the message holds already. A mistake throws a `SourceError` with the file and the line.
#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <string>

#include "base/yaml.h"
#include "master_data/source_lines.h"

namespace game {

void ReadYaml(const std::filesystem::path& file, google::protobuf::Message* message);
void ReadYaml(const YamlNode& node, google::protobuf::Message* message);
/// Also records the line of every value. Their places begin with the given place of the message.
void ReadYaml(const YamlNode& node, google::protobuf::Message* message, const std::string& place, SourceLines* lines);

}  // namespace game
