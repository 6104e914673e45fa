// Reads and validates what a `ProfabHolder` has in a file. Mistakes throw `SourceError`, or are told to the reader.
#pragma once

#include <memory>
#include <vector>

#include "client/toolkit/profabs/profab_holder.h"

namespace game {

std::unique_ptr<google::protobuf::Message> NewSettingData(const google::protobuf::Descriptor* type);

/// `{id: Text, data: {TextProfabSettingData: {sText: army_fight}}}`
ProfabHolder::SettingOverride ReadSettingOverride(const YamlNode& node);

/// Compares the holder's `overrides` and `exposes` with the settings of its template.
void CheckSettingIds(const YamlNode& holder, const std::vector<ProfabSettingReference>& settings, AssetReader& reader);

}  // namespace game
