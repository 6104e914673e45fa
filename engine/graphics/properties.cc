/*
 * Stores shader values and keywords in short lists that are searched from the front, and fills
 * them from YAML. Setters go through `Open`, which finds or adds the one entry for an id, while
 * getters go through `Find` and add nothing. The codec picks the kind of each value from how it is
 * written.
 */
#include "engine/graphics/properties.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/graphics/texture.h"

namespace game {

void Properties::Remove(PropertyId id) {
  std::erase_if(values_, [&](const Value& value) { return value.Id == id; });
}

Vector4 Properties::GetVector(PropertyId id) const {
  const Value* value = Find(id);
  return value ? value->Numbers : Vector4(0);
}

Color Properties::GetColor(PropertyId id) const {
  const Vector4 channels = GetVector(id);
  return {channels.r, channels.g, channels.b, channels.a};
}

Ref<Texture> Properties::GetTexture(PropertyId id) const {
  const Value* value = Find(id);
  return value ? value->Image : nullptr;
}

// Erasing first keeps a keyword from being listed twice, however often it is switched on.
void Properties::SetKeyword(PropertyId keyword, bool isOn) {
  std::erase(keywords_, keyword);
  if (isOn) keywords_.push_back(keyword);
}

bool Properties::HasKeyword(PropertyId keyword) const {
  return std::ranges::find(keywords_, keyword) != keywords_.end();
}

// The reference points into `values_`, so it holds only until an entry is added or removed. An
// existing entry keeps its other members: setting numbers leaves its image in place.
Properties::Value& Properties::Open(PropertyId id) {
  const auto found = std::ranges::find(values_, id, &Value::Id);
  return found != values_.end() ? *found : values_.emplace_back(Value{id, Vector4(0), {}, {}});
}

void Codec<Properties>::Read(const YamlNode& node, Properties& properties, AssetReader& reader) {
  for (const YamlNode& entry : node.AsMap()) {
    if (entry.IsList()) {
      if (entry.Children.size() > 4) entry.FailExpecting("at most 4 numbers");
      Vector4& numbers = properties.Open(entry.Key).Numbers;
      // Components beyond the list keep what they had, which is 0 in a new entry: [0, 1] gives (0,
      // 1, 0, 0).
      for (size_t i = 0; i < entry.Children.size(); ++i)
        numbers[static_cast<int>(i)] = entry.Children[i].AsNumber<float>();
    } else if (entry.AsText() == "true" || entry.Scalar == "false") {
      properties.SetKeyword(entry.Key, entry.AsBool());
    } else if (entry.Scalar.starts_with('#')) {
      Color color;
      Codec<Color>::Read(entry, color, reader);
      properties.SetColor(entry.Key, color);
    } else if (ParseNumber<float>(entry.Scalar)) {
      properties.SetFloat(entry.Key, entry.AsNumber<float>());
    } else {
      // What is no list, keyword, colour or number is read as a reference to a texture.
      Codec<Ref<Texture>>::Read(entry, properties.Open(entry.Key).Image, reader);
    }
  }
}

void Codec<Properties>::VisitRefs(Properties& properties, const RefVisitor& visit) {
  for (Properties::Value& value : properties.values_) visit(value.Image);
}

}  // namespace game
