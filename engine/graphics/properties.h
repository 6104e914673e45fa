#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/fields.h"
#include "engine/math/color.h"
#include "engine/math/vectors.h"

namespace game {

class Texture;

/// The name of a uniform or a keyword of shaders, as a number. Code that runs often keeps its ids in constants.
class PropertyId {
 public:
  constexpr PropertyId(std::string_view name) {
    for (const char c : name) hash_ = (hash_ ^ static_cast<uint8_t>(c)) * 0x100000001B3;
  }
  constexpr PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  bool operator==(const PropertyId&) const = default;

 private:
  uint64_t hash_ = 0xCBF29CE484222325;
};

inline constexpr PropertyId MAIN_TEXTURE = "_MainTex";
inline constexpr PropertyId MAIN_COLOR = "_Color";

/// Values for the uniforms of shaders, and the keywords that are switched on. A uniform takes its value from the first
/// of these that has one: the draw call's own, the material's, the global ones, the shader's defaults.
class Properties {
 public:
  struct Value {
    PropertyId Id;
    Vector4 Numbers{0};          // for a float, an int or a vector
    std::vector<Vector4> Array;  // for an array of vec4, or the columns of matrices
    Ref<Texture> Image;
  };

  void SetFloat(PropertyId id, float value) { Open(id).Numbers = {value, 0, 0, 0}; }
  void SetVector(PropertyId id, Vector4 value) { Open(id).Numbers = value; }
  void SetColor(PropertyId id, Color value) { Open(id).Numbers = {value.r, value.g, value.b, value.a}; }
  void SetMatrix(PropertyId id, const Matrix4& value) {
    Open(id).Array.assign({value[0], value[1], value[2], value[3]});
  }
  void SetArray(PropertyId id, std::span<const Vector4> values) { Open(id).Array.assign(values.begin(), values.end()); }
  /// Without a copy. `TakeArray` gives back the memory, to be filled again.
  void SetArray(PropertyId id, std::vector<Vector4>&& values) { Open(id).Array = std::move(values); }
  std::vector<Vector4> TakeArray(PropertyId id) { return std::exchange(Open(id).Array, {}); }
  void SetTexture(PropertyId id, Ref<Texture> texture) { Open(id).Image = std::move(texture); }
  void Remove(PropertyId id);

  /// Null if it has none.
  const Value* Find(PropertyId id) const {
    for (const Value& value : values_) {
      if (value.Id == id) return &value;
    }
    return nullptr;
  }
  // These give 0 or none for a value that it doesn't have.
  float GetFloat(PropertyId id) const { return GetVector(id).x; }
  Vector4 GetVector(PropertyId id) const;
  Color GetColor(PropertyId id) const;
  Ref<Texture> GetTexture(PropertyId id) const;

  void SetKeyword(PropertyId keyword, bool isOn);
  bool HasKeyword(PropertyId keyword) const;

 private:
  friend struct Codec<Properties>;

  Value& Open(PropertyId id);

  std::vector<Value> values_;
  std::vector<PropertyId> keywords_;
};

/// Names with numbers, lists of up to four numbers, colours or textures. `true` switches a keyword on.
///
///     {_Color: "#2F7DFF", _Width: 1.7, _Offset: [0, 1], _MainTex: glow.svg, OUTLINED: true}
template <>
struct Codec<Properties> {
  static void Read(const YamlNode& node, Properties& properties, AssetReader& reader);
  static void VisitRefs(Properties& properties, const RefVisitor& visit);
};

}  // namespace game
