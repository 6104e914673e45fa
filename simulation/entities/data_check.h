#pragma once

#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace game {

class Component;
class Entity;
class IReadOnlyEntitySet;

/// Something that is wrong with a document of game data.
struct DataFinding {
  bool IsError = false;  // it would break a match or the client, so the document is refused
  std::string Text;      // names the document, the entry, and the field
  /// The path of the value in the data, such as "entities.sEntities[3].sComponents[0].sSpeed". Its last steps may lead
  /// to a field that is missing.
  std::string Place;
};

/// Thrown for a document that has errors. The text lists them.
class DataError : public std::runtime_error {
 public:
  DataError(const std::string& text, std::vector<DataFinding> findings)
      : std::runtime_error(text), Findings(std::move(findings)) {}

  const std::vector<DataFinding> Findings;  // including the warnings
};

/// Collects the errors and warnings of a document when it is loaded, so that the rules can rely on valid data.
class DataCheck {
 public:
  /// Blueprint ids are looked up in `entities`.
  explicit DataCheck(std::string document, const IReadOnlyEntitySet* entities = nullptr)
      : document_(std::move(document)), entities_(entities), entry_{"", document_, document_} {}

  const std::vector<DataFinding>& Findings() const { return findings_; }
  bool HasErrors() const;
  /// Throws DataError if there are errors. `reader` starts its text, such as "[EntityLibrary]".
  void ThrowErrors(const std::string& reader) const;

  /// Sets what the following findings are about: its name in their text, such as "campaign 3", and its place.
  void SetEntry(std::string name, const std::string& place) { entry_ = {std::move(name), place, place}; }
  void SetEntry(const Entity& entity);
  /// Says where an entity is stored, for the places of findings about it and its components.
  void SetPlace(const Entity* entity, std::string place) { places_[entity] = std::move(place); }
  /// The same for all entities of the document "entities".
  void SetPlacesOfBlueprints(const IReadOnlyEntitySet& library);

  /// Adds an error if the condition isn't met. `Advise` adds a warning instead.
  void Require(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(true, field, problem);
  }
  void Advise(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(false, field, problem);
  }

  // Entities. Every component class checks its own fields, in `Component::Check`.

  /// Checks that the stored components can be unpacked. Call it before anything else uses the entity.
  void CheckUnpacking(Entity* entity);
  /// Finds entities whose blueprint is missing, that are built on themselves, or that spawn themselves at once, so that
  /// a frame would never end. Call it before any look-up that goes through blueprints.
  void CheckReferences();
  /// Checks all blueprints, except those that only serve as a base for others. Those may be incomplete, and their
  /// components are checked in the blueprints that inherit them.
  void CheckEntities();
  void CheckEntity(const Entity& entity);
  /// Checks the entity and everything that it can spawn.
  void CheckSpawned(const Entity& entity);
  /// Checks a component that will be given to the entity.
  void CheckGiven(const std::string& field, const Component& component, const Entity& taker);

  // For the components.

  /// The entity being checked, flattened as it would be when spawned.
  const Entity& Unit() const { return *unit_; }
  const IReadOnlyEntitySet& Entities() const { return *entities_; }
  /// The blueprint with that id, or null. An empty id is an error; an unknown one is a warning, and spawns nothing.
  const Entity* RequireBlueprint(const std::string& field, const std::string& id);
  /// The same, but an unknown id is an error too.
  const Entity* RequireKnownBlueprint(const std::string& field, const std::string& id);
  /// Warns of an unknown component type name, which would match no entity.
  void AdviseTypeName(const std::string& field, const std::string& name);

 private:
  struct Entry {
    std::string Name;
    std::string Place;
    std::string PlaceOfFields;  // for a component of a blueprint, this lies in the blueprint
  };

  void SetEntry(const Entity& entity, const Component& component);
  std::string GetPlace(const Entity* entity) const;
  void CheckBlueprintId(const Entity& entity);
  /// Returns the ids that an entity refers to.
  using References = std::vector<std::string> (*)(const Entity*);
  void CheckRing(const Entity& start, References references, const std::string& problem);
  void Add(bool isError, const std::string& field, const std::string& problem);

  std::string document_;
  const IReadOnlyEntitySet* entities_;
  std::vector<DataFinding> findings_;
  Entry entry_;
  std::map<const Entity*, std::string> places_;

  const Entity* unit_ = nullptr;
  std::set<std::string> spawned_;
  std::set<std::string> checked_;  // the spawned ids that CheckSpawned has visited
};

}  // namespace game
