#pragma once

#include "engine/assets/codecs.h"

namespace game {

/// A setting that may or may not be in use. Its user keeps the value that it replaces in `OriginalValue`, to put it
/// back later. In YAML it is written as the plain value, and is in use if it is there and not `~`.
template <class T>
struct OptionalValue {
  bool IsActive = false;
  T Value{};
  T OriginalValue{};  // neither read from templates nor copied with them
};

using OptionalValueBool = OptionalValue<bool>;
using OptionalValueInt = OptionalValue<int>;
using OptionalValueFloat = OptionalValue<float>;
using OptionalValueColor = OptionalValue<Color>;

template <class T>
struct Codec<OptionalValue<T>> {
  static_assert(!HoldsRefs<T>, "A Ref is optional already");

  static void Read(const YamlNode& node, OptionalValue<T>& option, AssetReader& reader) {
    option.IsActive = !node.IsNull();
    if (option.IsActive) Codec<T>::Read(node, option.Value, reader);
  }
  static void Copy(const OptionalValue<T>& from, OptionalValue<T>& to) {
    to.IsActive = from.IsActive;
    to.Value = from.Value;
  }
};

}  // namespace game
