#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace game {

/// A map with the same iteration order on every device, for any map that the simulation iterates over. A new entry
/// takes the most recently freed slot, or is appended if no slot is free. Clear also discards the free slots.
template <class Key, class Value>
class OrderedTable {
 public:
  size_t Size() const { return places_.size(); }
  int Version() const { return version_; }

  const Value* Find(const Key& key) const {
    const auto found = places_.find(key);
    return found == places_.end() ? nullptr : &entries_[found->second]->second;
  }
  Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

  /// Returns false if the key exists already.
  bool Insert(const Key& key, Value value) {
    const size_t place = vacated_.empty() ? entries_.size() : vacated_.back();
    if (!places_.emplace(key, place).second) return false;
    if (vacated_.empty()) {
      entries_.emplace_back();
    } else {
      vacated_.pop_back();
    }
    entries_[place].emplace(key, std::move(value));
    ++version_;
    return true;
  }

  bool Remove(const Key& key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return false;
    const size_t place = found->second;
    places_.erase(found);
    entries_[place].reset();
    vacated_.push_back(place);
    ++version_;
    return true;
  }

  void Clear() {
    places_.clear();
    entries_.clear();
    vacated_.clear();
    ++version_;
  }

  /// The first entry at or after `position`, or null. Advances `position` past that entry.
  const std::pair<Key, Value>* Next(size_t* position) const {
    while (*position < entries_.size()) {
      const auto& entry = entries_[(*position)++];
      if (entry) return &*entry;
    }
    return nullptr;
  }

 private:
  std::unordered_map<Key, size_t> places_;  // for look-ups only, never iterated
  std::vector<std::optional<std::pair<Key, Value>>> entries_;
  std::vector<size_t> vacated_;
  int version_ = 0;
};

}  // namespace game
