#pragma once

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
      : document_(std::move(document)), entities_(entities) {}

  const std::vector<DataFinding>& Findings() const { return findings_; }
  bool HasErrors() const;
  /// Throws DataError if there are errors. The reader is who refuses them, such as "[EntityLibrary]".
  void ThrowErrors(const std::string& reader) const;

  /// What is looked at from now on, such as "campaign 3, difficulty 0".
  void SetEntry(std::string entry) { entry_ = std::move(entry); }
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
  /// Finds blueprints that lead back to themselves, so that looking for what nobody has would never end, and those that
  /// bring themselves into the match again at once, so that a frame would never end. To be called before anybody asks
  /// an entity for what its blueprint has.
  void CheckRings();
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
  /// A name that data has for components. Nothing passes an unknown one.
  void AdviseTypeName(const std::string& field, const std::string& name);

 private:
  /// The ids of what an entity leads to.
  using References = std::vector<std::string> (*)(const Entity*);
  void CheckRing(const Entity& start, References references, const std::string& problem);
  void Add(bool isError, const std::string& field, const std::string& problem);

  std::string document_;
  const IReadOnlyEntitySet* entities_;
  std::vector<DataFinding> findings_;
  std::string entry_;

  const Entity* unit_ = nullptr;
  std::set<std::string> spawned_;
  std::set<std::string> checked_;  // of those, for CheckSpawned
};

}  // namespace game
