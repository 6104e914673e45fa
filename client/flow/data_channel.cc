#include "client/flow/data_channel.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/core/object.h"

namespace game {

DataChannel::DataChannel(std::initializer_list<DataChannelEntry> entries) {
  for (const DataChannelEntry& entry : entries) {
    if (Has(entry.ID)) throw std::invalid_argument(fmt::format("[DataChannel] '{}' is given twice", entry.ID));
    Set(entry);
  }
}

std::vector<std::string> DataChannel::Entries() const {
  std::vector<std::string> ids;
  for (const auto& entry : entries_) ids.push_back(entry.first);
  return ids;
}

const std::any* DataChannel::Get(std::string_view id) const {
  const auto entry = entries_.find(id);
  return entry == entries_.end() ? nullptr : &entry->second;
}

void DataChannel::Unset(std::string_view id) {
  if (const auto entry = entries_.find(id); entry != entries_.end()) entries_.erase(entry);
}

void DataChannel::Merge(const DataChannel& other) {
  if (&other == this) return;
  for (const auto& [id, value] : other.entries_) entries_.insert_or_assign(id, value);
}

void DataChannel::ThrowWrongType(std::string_view id, const std::type_info& stored, const std::type_info& wanted) {
  throw std::invalid_argument(
      fmt::format("[DataChannel] '{}' holds {}, not {}", id, GetClassName(stored), GetClassName(wanted)));
}

}  // namespace game
