#pragma once

#include <vector>

#include "schemas/configuration.pb.h"
#include "simulation/entities/data_check.h"

namespace game {

/// Validates that the settings give a bot a complete army, whichever tier and houses it draws.
std::vector<DataFinding> CheckBotSettings(const core::BotSettings& settings, const IReadOnlyEntitySet& entities);

}  // namespace game
