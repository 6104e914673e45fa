#include "client/battle/effects/material_utils.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/app/app.h"

namespace game::MaterialUtils {

namespace {

constexpr const char* UNLIT_SHADER = "shaders/effect.shader";

struct SharedMaterials {
  SharedMaterials() {
    RenderState inFront = Blend->GetShader()->Passes().front().State;
    inFront.DepthTest = Comparison::Always;
    BlendInfront->SetState(inFront);
    Add->Values().SetFloat("_Additive", 1);
  }

  Owned<Material> Blend = CreateMaterial(UNLIT_SHADER);
  Owned<Material> BlendInfront = CreateMaterial(UNLIT_SHADER);
  Owned<Material> Add = CreateMaterial(UNLIT_SHADER);
};

}  // namespace

Material& BlendMaterial() { return *App::Current().Global<SharedMaterials>().Blend; }

Material& BlendInfrontMaterial() { return *App::Current().Global<SharedMaterials>().BlendInfront; }

Material& AddMaterial() { return *App::Current().Global<SharedMaterials>().Add; }

Owned<Material> CreateMaterial(std::string_view shaderPath) {
  const Ref<Shader> shader = App::Current().GetAssets().Load<Shader>(shaderPath);
  if (!shader) throw std::runtime_error(fmt::format("[MaterialUtils] No shader found at {0}.", shaderPath));
  return Material::Create(shader);
}

}  // namespace game::MaterialUtils
