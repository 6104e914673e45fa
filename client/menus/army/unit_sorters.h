// Sorters of the unit library. Each can have others that decide between units with the same answer. Those stand on
// another object, because all sorters on the library's own object break each other's ties anyway:
//
//     UnitLibraryDisplay: {...}
//     SortByUnitCategory: {}
//     SortByOwned: {bothNotOwned: NotOwned}
//     /NotOwned: {SortByUnlockLevel: {}}
#pragma once

#include <optional>

#include "client/player/units/unlock_location.h"
#include "client/toolkit/displays/collection_sorter.h"
#include "client/toolkit/object_display.h"

namespace game {

class Entity;

using UnitSorter = BaseCollectionSorter<Shared<Entity>>;

/// Puts the units first for which something is true. For a unit without an answer, it leaves the order to others.
class SortByCondition : public UnitSorter {
 protected:
  void DescribeTieBreakers(Fields& fields, const char* bothTrue, const char* bothFalse);

 private:
  virtual std::optional<bool> IsTrueFor(const Entity& unit) const = 0;
  int CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const final;

  Ref<UnitSorter> bothTrue_;
  Ref<UnitSorter> bothFalse_;
};

/// Orders the units by a number, and puts those without one last.
class SortByNumber : public UnitSorter {
 protected:
  void DescribeTieBreaker(Fields& fields, const char* name);

 private:
  virtual std::optional<int> GetNumber(const Entity& unit) const = 0;
  int CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const final;

  Ref<UnitSorter> same_;
};

///     SortByOwned: {bothOwned: ..., bothNotOwned: ...}
class SortByOwned final : public SortByCondition {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<bool> IsTrueFor(const Entity& unit) const override;
};

/// The units that can be won somewhere come first.
///
///     SortByNotAssigned: {bothAssigned: ..., bothNotAssigned: ...}
class SortByNotAssigned final : public SortByCondition {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<bool> IsTrueFor(const Entity& unit) const override;
};

/// The units come first that are won in a campaign that is open, or in an arena below the player's.
///
///     SortByNotFound: {bothFound: ..., bothNotFound: ...}
class SortByNotFound final : public SortByCondition {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<bool> IsTrueFor(const Entity& unit) const override;
};

/// By the number of the campaign, event or arena.
///
///     SortByUnlockLevel: {sameUnlockLevel: ...}
class SortByUnlockLevel final : public SortByNumber {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<int> GetNumber(const Entity& unit) const override;
};

/// Units of the story, then of arenas, then of events.
///
///     SortByGameMode: {sameGameMode: ...}
class SortByGameMode final : public SortByNumber {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<int> GetNumber(const Entity& unit) const override;
};

/// Will, Entropy, Rage, Spirit. Units without a house come first.
///
///     SortByHouse: {sameHouse: ...}
class SortByHouse final : public SortByNumber {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<int> GetNumber(const Entity& unit) const override;
};

/// Heroes, squads, constructs, siege engines.
///
///     SortByUnitCategory: {sameCategory: ...}
class SortByUnitCategory final : public SortByNumber {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<int> GetNumber(const Entity& unit) const override;
};

/// Makes the order complete, and the same each time.
class SortByUID final : public UnitSorter {
  int CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const override;
};

}  // namespace game
