#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace game {

/// A map with the same iteration order on every device, for any map that the simulation iterates over. A new entry
/// takes the most recently freed slot, or is appended if no slot is free. Clear also discards the free slots.
template <class Key, class Value>
class OrderedTable {
 public:
  size_t Size() const { return size_; }
  int Version() const { return version_; }

  const Value* Find(const Key& key) const {
    if (size_ == 0) return nullptr;
    const Bucket& bucket = buckets_[FindBucket(key, HashOf(key))];
    return bucket.Place == NOWHERE ? nullptr : &entries_[bucket.Place]->second;
  }
  Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

  /// Returns false if the key exists already.
  bool Insert(const Key& key, Value value) {
    if (buckets_.size() < (size_ + 1) * 2) Grow();
    const uint32_t hash = HashOf(key);
    Bucket& bucket = buckets_[FindBucket(key, hash)];
    if (bucket.Place != NOWHERE) return false;
    if (vacated_.empty()) {
      bucket = {hash, static_cast<uint32_t>(entries_.size())};
      entries_.emplace_back();
    } else {
      bucket = {hash, vacated_.back()};
      vacated_.pop_back();
    }
    entries_[bucket.Place].emplace(key, std::move(value));
    ++size_;
    ++version_;
    return true;
  }

  bool Remove(const Key& key) {
    if (size_ == 0) return false;
    const size_t found = FindBucket(key, HashOf(key));
    const uint32_t place = buckets_[found].Place;
    if (place == NOWHERE) return false;
    Vacate(found);
    entries_[place].reset();
    vacated_.push_back(place);
    --size_;
    ++version_;
    return true;
  }

  void Clear() {
    buckets_.clear();
    entries_.clear();
    vacated_.clear();
    size_ = 0;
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
  // A hash table finds the entries. std::unordered_map would allocate memory for each, and the entities of a match,
  // which come and go all the time, are in several tables. Here a key is in the first free bucket from the one that its
  // hash names, so a search ends at a free bucket. At least half of them are free.
  static constexpr uint32_t NOWHERE = UINT32_MAX;
  struct Bucket {
    uint32_t Hash = 0;
    uint32_t Place = NOWHERE;  // the index of the key's entry; NOWHERE if the bucket is free
  };

  static uint32_t HashOf(const Key& key) {
    // The standard library's hash of a pointer is its address, whose low bits are all the same. This mixes them.
    return static_cast<uint32_t>((uint64_t{std::hash<Key>()(key)} * 0x9E3779B97F4A7C15) >> 32);
  }
  size_t Wrap(size_t bucket) const { return bucket & (buckets_.size() - 1); }

  /// The key's bucket, or the free one where it belongs.
  size_t FindBucket(const Key& key, uint32_t hash) const {
    size_t i = Wrap(hash);
    while (buckets_[i].Place != NOWHERE && (buckets_[i].Hash != hash || !(entries_[buckets_[i].Place]->first == key))) {
      i = Wrap(i + 1);
    }
    return i;
  }

  void Grow() {
    const std::vector<Bucket> old =
        std::exchange(buckets_, std::vector<Bucket>(std::max<size_t>(8, buckets_.size() * 2)));
    for (const Bucket& bucket : old) {
      if (bucket.Place == NOWHERE) continue;
      size_t i = Wrap(bucket.Hash);
      while (buckets_[i].Place != NOWHERE) i = Wrap(i + 1);
      buckets_[i] = bucket;
    }
  }

  /// Frees a bucket, and moves those behind it up that a search would no longer reach.
  void Vacate(size_t hole) {
    for (size_t i = Wrap(hole + 1); buckets_[i].Place != NOWHERE; i = Wrap(i + 1)) {
      const size_t first = buckets_[i].Hash;
      if (Wrap(i - first) < Wrap(i - hole)) continue;
      buckets_[hole] = buckets_[i];
      hole = i;
    }
    buckets_[hole] = {};
  }

  std::vector<Bucket> buckets_;  // their number is a power of two
  std::vector<std::optional<std::pair<Key, Value>>> entries_;
  std::vector<uint32_t> vacated_;
  size_t size_ = 0;
  int version_ = 0;
};

}  // namespace game
