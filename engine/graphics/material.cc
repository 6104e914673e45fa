/*
 * Builds materials around a shader, given directly or loaded by name through the current `App`'s
 * assets, and names the fields that describe one.
 */
#include "engine/graphics/material.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {

Owned<Material> Material::Create(Ref<Shader> shader) {
  Owned<Material> material = CreateAsset<Material>();
  material->shader_ = std::move(shader);
  return material;
}

Owned<Material> Material::Create(std::string_view shaderName) {
  Ref<Shader> shader = App::Current().GetAssets().Load<Shader>(shaderName);
  if (!shader) throw std::runtime_error(fmt::format("[Material] There is no shader '{}'.", shaderName));
  return Create(std::move(shader));
}

// The copy shares the shader but has its own values, queue and state, so changing it leaves this
// one alone. An unset queue stays unset and still follows the shader's.
Owned<Material> Material::Copy() const {
  Owned<Material> copy = Create(shader_);
  copy->properties_ = properties_;
  copy->queue_ = queue_;
  copy->state_ = state_;
  return copy;
}

void Material::Describe(Fields& fields) {
  fields.Add("shader", shader_);
  fields.Add("properties", properties_);
  fields.Add("queue", queue_);
}

}  // namespace game
