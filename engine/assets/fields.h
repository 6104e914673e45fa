// How a class declares what templates can set and call. See "Templates" in ARCHITECTURE.md.
#pragma once

#include <any>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/object.h"

namespace game {

class AssetReader;
class DescribedObject;
struct YamlNode;

using RefVisitor = std::function<void(RefBase& reference)>;

/// Makes a type usable as a field; codecs.h has the common ones. A specialisation has
///
///     static void Read(const YamlNode& node, T& value, AssetReader& reader);
///     static void VisitRefs(T& value, const RefVisitor& visit);   // if the type can hold `Ref`s
///     static void Copy(const T& from, T& to);                     // if assignment would copy too much
template <class T>
struct Codec;

template <class T>
concept HoldsRefs = requires(T& value, const RefVisitor& visit) {
  Codec<T>::VisitRefs(value, visit);
};

template <class T>
void CopyValue(const T& from, T& to) {
  if constexpr (requires { Codec<T>::Copy(from, to); }) {
    Codec<T>::Copy(from, to);
  } else {
    to = from;
  }
}

template <class T>
void VisitValueRefs(T& value, const RefVisitor& visit) {
  if constexpr (HoldsRefs<T>) Codec<T>::VisitRefs(value, visit);
}

/// A `Codec` without its type.
struct FieldType {
  /// A default value outside any object.
  std::shared_ptr<void> (*Create)();
  void (*Read)(const YamlNode& node, void* value, AssetReader& reader);
  void (*Copy)(const void* from, void* to);
  void (*VisitRefs)(void* value, const RefVisitor& visit);
};

template <class T>
inline constexpr FieldType FIELD_TYPE = {
    [] { return std::shared_ptr<void>(new T(), [](void* value) { delete static_cast<T*>(value); }); },
    [](const YamlNode& node, void* value, AssetReader& reader) {
      Codec<T>::Read(node, *static_cast<T*>(value), reader);
    },
    [](const void* from, void* to) { CopyValue(*static_cast<const T*>(from), *static_cast<T*>(to)); },
    [](void* value, const RefVisitor& visit) { VisitValueRefs(*static_cast<T*>(value), visit); },
};

/// The type of an operation's argument, which travels in a `std::any`.
struct ArgumentType {
  const std::type_info* Id;
  const FieldType* Type;
  /// The value inside. An empty argument gets the type's default value first.
  void* (*Open)(std::any& argument);
};

template <class T>
inline constexpr ArgumentType ARGUMENT_TYPE = {
    &typeid(T),
    &FIELD_TYPE<T>,
    [](std::any& argument) -> void* {
      return argument.has_value() ? std::any_cast<T>(&argument) : &argument.emplace<T>();
    },
};

/// The fields and operations of one class or record. `Describe` fills it once, on a sample, and the table keeps
/// offsets. So `Describe` must have no conditions, and may add only direct members.
class Fields {
 public:
  struct Field {
    std::string_view Name;
    std::ptrdiff_t Offset;
    const FieldType* Type;

    void* In(void* record) const { return static_cast<char*>(record) + Offset; }
    template <class T>
    bool Is() const {
      return Type == &FIELD_TYPE<T>;
    }
  };
  struct Operation {
    std::string_view Name;
    const ArgumentType* Argument;  // null if it takes none
    std::function<void(DescribedObject* target, const std::any& argument)> Call;
  };

  /// Offsets count from `record`. For a class, that is its `DescribedObject`.
  Fields(const std::type_info& type, void* record) : type_(&type), sample_(record) {}

  /// A member that templates can set, and that is copied with its object.
  template <class T>
  void Add(const char* name, T& member) {
    AddField(name, &member, FIELD_TYPE<T>);
  }

  /// A member function that wired events and animations can call by name.
  template <class Class>
  void Add(const char* name, void (Class::*method)()) {
    AddOperation({name, nullptr,
                  [method](DescribedObject* target, const std::any&) { (static_cast<Class*>(target)->*method)(); }});
  }
  template <class Class, class Parameter>
  void Add(const char* name, void (Class::*method)(Parameter)) {
    using T = std::remove_cvref_t<Parameter>;
    AddOperation({name, &ARGUMENT_TYPE<T>, [method](DescribedObject* target, const std::any& argument) {
                    (static_cast<Class*>(target)->*method)(std::any_cast<const T&>(argument));
                  }});
  }

  std::string ClassName() const { return GetClassName(*type_); }
  /// Null if there is none of that name.
  const Field* FindField(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;

  void Copy(const void* from, void* to) const;
  void VisitRefs(void* record, const RefVisitor& visit) const;

 private:
  void AddField(std::string_view name, void* member, const FieldType& type);
  void AddOperation(Operation operation);
  void RequireUnused(std::string_view name) const;

  const std::type_info* type_;
  void* sample_;  // only valid during `Describe`
  std::vector<Field> fields_;
  std::vector<Operation> operations_;
};

}  // namespace game
