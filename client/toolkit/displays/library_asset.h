// A data asset in which screens look up how something is shown. Each entry has an `id` besides its own fields:
//
//     RarityStyleLibrary:
//       entries:
//         - {id: Rare, icon: ui/icons/rarity_rare.svg, color: "#62B4FF"}
#pragma once

#include <vector>

#include "client/toolkit/enum_codec.h"
#include "engine/assets/asset.h"

namespace game {

template <class Key>
struct LibraryEntry {
  void Describe(Fields& fields) { fields.Add("id", Id); }

  Key Id{};
};

/// `Entry` is derived from `LibraryEntry`.
template <class Entry>
class LibraryAsset : public Asset {
 public:
  void Describe(Fields& fields) override { fields.Add("entries", entries_); }

  /// The first with that id, or null.
  const Entry* GetEntry(const decltype(Entry::Id)& id) const {
    for (const Entry& entry : entries_) {
      if (entry.Id == id) return &entry;
    }
    return nullptr;
  }

  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  std::vector<Entry> entries_;
};

}  // namespace game
