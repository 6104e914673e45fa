#pragma once

#include <optional>

#include "engine/assets/asset.h"
#include "engine/graphics/properties.h"
#include "engine/graphics/shader.h"

namespace game {

/// How something looks: a shader, and values for its properties.
///
///     Material: {shader: shaders/effect.shader, properties: {_Color: "#2F7DFF"}}
class Material final : public Asset {
 public:
  static Owned<Material> Create(Ref<Shader> shader);
  /// With the packaged shader of that name. Throws if there is none.
  static Owned<Material> Create(std::string_view shaderName);
  Owned<Material> Copy() const;

  void Describe(Fields& fields) override;

  const Ref<Shader>& GetShader() const { return shader_; }

  /// Whether the shader declares it with a default.
  bool HasProperty(PropertyId id) const { return shader_ && shader_->Defaults().Find(id); }
  /// What it sets itself, and its keywords.
  Properties& Values() { return properties_; }
  const Properties& Values() const { return properties_; }
  // These give the shader's default where it sets nothing itself.
  float GetFloat(PropertyId id) const { return FindHolder(id).GetFloat(id); }
  Vector4 GetVector(PropertyId id) const { return FindHolder(id).GetVector(id); }
  Color GetColor(PropertyId id) const { return FindHolder(id).GetColor(id); }

  /// The shader's, unless it has its own.
  int Queue() const { return queue_.value_or(shader_ ? shader_->Queue() : OPAQUE_QUEUE); }
  void SetQueue(int queue) { queue_ = queue; }
  /// Takes the place of the state of every pass.
  const std::optional<RenderState>& State() const { return state_; }
  void SetState(std::optional<RenderState> state) { state_ = state; }

 private:
  const Properties& FindHolder(PropertyId id) const {
    return shader_ && !properties_.Find(id) ? shader_->Defaults() : properties_;
  }

  Ref<Shader> shader_;
  Properties properties_;
  std::optional<int> queue_;
  std::optional<RenderState> state_;
};

}  // namespace game
