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
  bool IsError = false;  // a match or the client couldn't survive it, so the document is refused
  std::string Text;      // names the document, the entry, and the field
  /// The path of the value in the data, such as "entities.sEntities[3].sComponents[0].sSpeed". Its last steps may lead
  /// to a field that is missing.
  std::string Place;
};

/// Refuses a document that has errors. The text lists them.
class DataError : public std::runtime_error {
 public:
  DataError(const std::string& text, std::vector<DataFinding> findings)
      : std::runtime_error(text), Findings(std::move(findings)) {}

  const std::vector<DataFinding> Findings;  // the advice, too
};

/// Collects what is wrong with a document of game data when it is loaded, so that no rule has to expect what it
/// couldn't survive.
class DataCheck {
 public:
  /// The entities are those that ids of blueprints are looked up in.
  explicit DataCheck(std::string document, const IReadOnlyEntitySet* entities = nullptr)
      : document_(std::move(document)), entities_(entities), entry_{"", document_, document_} {}

  const std::vector<DataFinding>& Findings() const { return findings_; }
  bool HasErrors() const;
  /// Throws DataError if there are errors. The reader is who refuses them, such as "[EntityLibrary]".
  void ThrowErrors(const std::string& reader) const;

  /// Sets what the following findings are about: its name in their text, such as "campaign 3", and its place.
  void SetEntry(std::string name, const std::string& place) { entry_ = {std::move(name), place, place}; }
  void SetEntry(const Entity& entity);
  /// Says where an entity is stored, for the places of findings about it and its components.
  void SetPlace(const Entity* entity, std::string place) { places_[entity] = std::move(place); }
  /// The same for all entities of the document "entities".
  void SetPlacesOfBlueprints(const IReadOnlyEntitySet& library);

  /// An error unless it is so.
  void Require(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(true, field, problem);
  }
  void Advise(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(false, field, problem);
  }

  // Entities. Every component class checks its own fields, in `Component::Check`.

  /// Whether the stored components can be read at all. To be called before anything else is done with the entity.
  void CheckUnpacking(Entity* entity);
  /// Finds entities whose blueprint is missing, that are built on themselves, or that spawn themselves at once, so that
  /// a frame would never end. Call it before any look-up that goes through blueprints.
  void CheckReferences();
  /// Checks all that the ids are looked up in, but not what only others are built on: that may be incomplete, and they
  /// show all of it.
  void CheckEntities();
  void CheckEntity(const Entity& entity);
  /// Checks the entity with all that it brings into a match.
  void CheckSpawned(const Entity& entity);
  /// Checks a component that will be given to the entity.
  void CheckGiven(const std::string& field, const Component& component, const Entity& taker);

  // For the components.

  /// The entity in question, with all that it shows of its blueprint, as it would be spawned.
  const Entity& Unit() const { return *unit_; }
  const IReadOnlyEntitySet& Entities() const { return *entities_; }
  /// The blueprint of that id, or none. It is an error if there is no id; if nothing has it, nothing will be spawned.
  const Entity* RequireBlueprint(const std::string& field, const std::string& id);
  /// The same, but an unknown id is an error too.
  const Entity* RequireKnownBlueprint(const std::string& field, const std::string& id);
  /// A name that data has for components. Nothing passes an unknown one.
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
  /// The ids of what an entity leads to.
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
  std::set<std::string> checked_;  // of those, for CheckSpawned
};

}  // namespace game
