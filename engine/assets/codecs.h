// The types that fields can have, and how they are written in YAML.
#pragma once

#include <concepts>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/asset_reader.h"
#include "engine/assets/fields.h"
#include "engine/localization/term.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/math/vectors.h"
#include "engine/scene/caster.h"

namespace game {

template <>
struct Codec<bool> {
  static void Read(const YamlNode& node, bool& value, AssetReader&) { value = node.AsBool(); }
};

template <class Number>
requires std::is_arithmetic_v<Number>
struct Codec<Number> {
  static void Read(const YamlNode& node, Number& value, AssetReader&) { value = node.AsNumber<Number>(); }
};

template <>
struct Codec<std::string> {
  static void Read(const YamlNode& node, std::string& value, AssetReader&) { value = node.AsText(); }
};

template <>
struct Codec<Term> {
  static void Read(const YamlNode& node, Term& value, AssetReader& reader) { value.Key = reader.ReadTerm(node); }
};

/// `[1, 0, 2.5]`, or one number for all coordinates.
template <glm::length_t Length>
struct Codec<glm::vec<Length, float>> {
  static void Read(const YamlNode& node, glm::vec<Length, float>& value, AssetReader&) {
    if (!node.IsScalar() && (!node.IsList() || node.Children.size() != Length)) {
      node.FailExpecting(std::to_string(Length) + " numbers");
    }
    for (glm::length_t i = 0; i < Length; ++i) {
      value[i] = (node.IsScalar() ? node : node.Children[static_cast<size_t>(i)]).template AsNumber<float>();
    }
  }
};

/// Euler angles in degrees: `[0, 90, 0]`.
template <>
struct Codec<Quaternion> {
  static void Read(const YamlNode& node, Quaternion& value, AssetReader& reader);
};

/// `"#2F7DFF"`, or with opacity `"#2F7DFF80"`, or four numbers.
Color ReadColor(const YamlNode& node);

template <>
struct Codec<Color> {
  static void Read(const YamlNode& node, Color& value, AssetReader&) { value = ReadColor(node); }
};

/// `[x, y, width, height]`.
template <>
struct Codec<Rect> {
  static void Read(const YamlNode& node, Rect& value, AssetReader& reader);
};

/// Returns the place of the node's text among the names, which are separated by spaces.
size_t ReadEnumerator(const YamlNode& node, std::string_view names);

/// An enumeration that counts from 0 is written by name. It lists its names in a function beside it, which is a friend
/// if the enumeration is inside a class: `constexpr const char* EnumNames(Side) { return "Left Right"; }`
template <class Enum>
requires std::is_enum_v<Enum> && requires(Enum value) { EnumNames(value); }
struct Codec<Enum> {
  static void Read(const YamlNode& node, Enum& value, AssetReader&) {
    value = static_cast<Enum>(ReadEnumerator(node, EnumNames(value)));
  }
};

template <class T>
struct Codec<std::vector<T>> {
  static void Read(const YamlNode& node, std::vector<T>& list, AssetReader& reader) {
    list.clear();
    for (const YamlNode& element : node.AsList()) {
      T value{};
      reader.Try([&] { Codec<T>::Read(element, value, reader); });
      list.push_back(std::move(value));
    }
  }
  static void Copy(const std::vector<T>& from, std::vector<T>& to) {
    if constexpr (requires(T value) { Codec<T>::Copy(value, value); }) {
      to.resize(from.size());
      for (size_t i = 0; i < from.size(); ++i) Codec<T>::Copy(from[i], to[i]);
    } else {
      to = from;
    }
  }
  static void VisitRefs(std::vector<T>& list, const RefVisitor& visit) requires HoldsRefs<T> {
    for (T& element : list) Codec<T>::VisitRefs(element, visit);
  }
};

/// `~` is none.
template <class T>
struct Codec<std::optional<T>> {
  static_assert(!HoldsRefs<T>);
  static void Read(const YamlNode& node, std::optional<T>& value, AssetReader& reader) {
    value.reset();
    if (!node.IsNull()) Codec<T>::Read(node, value.emplace(), reader);
  }
};

/// A plain record with a `Describe` of its own is a map of its fields.
template <class Record>
requires requires(Record record, Fields fields) { record.Describe(fields); }
struct Codec<Record> {
  static void Read(const YamlNode& node, Record& record, AssetReader& reader) {
    reader.ReadFields(node, GetFields(), &record);
  }
  static void Copy(const Record& from, Record& to) { GetFields().Copy(&from, &to); }
  static void VisitRefs(Record& record, const RefVisitor& visit) { GetFields().VisitRefs(&record, visit); }

 private:
  static const Fields& GetFields() {
    static const Fields fields = [] {
      Record sample{};
      Fields described(typeid(Record), &sample);
      sample.Describe(described);
      return described;
    }();
    return fields;
  }
};

/// A reference to an object, a component or an asset: see `AssetReader::ReadReference`.
template <class T>
struct Codec<Ref<T>> {
  static void Read(const YamlNode& node, Ref<T>& value, AssetReader& reader) {
    DescribedObject* target = reader.ReadReference(node, Caster::To<T>(), typeid(T));
    value = target ? Ref<T>(target, static_cast<T*>(Caster::To<T>().Cast(target))) : nullptr;
  }
  static void VisitRefs(Ref<T>& value, const RefVisitor& visit) { visit(value); }
};

}  // namespace game
