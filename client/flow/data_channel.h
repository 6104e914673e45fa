#pragma once

#include <any>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace game {

/// The id of an entry of a data channel, with the type of its value. Each is declared once, beside what it belongs to:
///
///     inline constexpr DataKey<Shared<Forge>> FORGE{"forge"};
template <class T>
struct DataKey {
  /// An enumeration is stored as its number, so that either can be read as the other.
  using Stored = std::conditional_t<std::is_enum_v<T>, int, T>;

  std::string_view ID;
};

struct DataChannelEntry {
  template <class T>
  DataChannelEntry(DataKey<T> key, std::type_identity_t<T> value)
      : ID(key.ID), Asset(static_cast<typename DataKey<T>::Stored>(std::move(value))) {}

  std::string ID;
  std::any Asset;
};

/// Values by id. It is what the nodes and screens of a layer share, and also the payload of every event.
class DataChannel {
 public:
  DataChannel() = default;
  /// Throws if two entries have the same id.
  DataChannel(std::initializer_list<DataChannelEntry> entries);

  std::vector<std::string> Entries() const;
  bool Has(std::string_view id) const { return entries_.contains(id); }

  /// The default value if the id is absent. Throws if its value is of another type.
  template <class T>
  T Get(DataKey<T> key, std::type_identity_t<T> defaultValue = {}) const {
    const std::any* entry = Get(key.ID);
    if (!entry) return defaultValue;
    const auto* value = std::any_cast<typename DataKey<T>::Stored>(entry);
    if (!value) ThrowWrongType(key.ID, entry->type(), typeid(T));
    return static_cast<T>(*value);
  }
  /// For an entry that can have one of several types. Null if the id is absent.
  const std::any* Get(std::string_view id) const;

  template <class T>
  void Set(DataKey<T> key, std::type_identity_t<T> value) {
    Set(DataChannelEntry(key, std::move(value)));
  }
  void Set(DataChannelEntry entry) { entries_.insert_or_assign(std::move(entry.ID), std::move(entry.Asset)); }

  template <class T>
  void Unset(DataKey<T> key) {
    Unset(key.ID);
  }
  void Unset(std::string_view id);

  /// Copies all entries of the other channel. They replace those with the same id.
  void Merge(const DataChannel& other);

 private:
  [[noreturn]] static void ThrowWrongType(std::string_view id, const std::type_info& stored,
                                          const std::type_info& wanted);

  std::map<std::string, std::any, std::less<>> entries_;
};

/// The payload of an event. It is never null, and is passed on as the same object: the payload of the event that opens
/// a popup becomes the data channel of the popup's layer.
using EventData = std::shared_ptr<DataChannel>;

}  // namespace game
