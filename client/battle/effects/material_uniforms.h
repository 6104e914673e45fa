#pragma once

#include "engine/graphics/properties.h"

/// The properties and keywords by which the effects' components talk to their shaders.
namespace game::MaterialUniforms {

inline constexpr PropertyId UnitHighlight = "_UnitHighlight";
inline constexpr PropertyId TransitionFactor = "_TransitionFactor";
inline constexpr PropertyId PivotLocation = "_PivotLocation";
inline constexpr PropertyId Vignette = "_Vignette";
inline constexpr PropertyId VignetteAmount = "_VignetteAmount";
inline constexpr PropertyId ColorGradingLUT = "_ColorGradingLUT";
inline constexpr PropertyId BloomTexture = "_BloomTexture1";
inline constexpr PropertyId BloomIntensity = "_BloomIntensity";
inline constexpr PropertyId BlurAmount = "_BlurAmount";
inline constexpr PropertyId FrostedGlassTexture = "_FrostedGlassTexture";

}  // namespace game::MaterialUniforms
