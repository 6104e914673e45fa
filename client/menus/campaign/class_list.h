/*
 * Declares the one function that registers the campaign menus' classes.
 */
#pragma once

namespace game {

struct Registries;

void RegisterCampaign(const Registries& registries);

}  // namespace game
