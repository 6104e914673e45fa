#pragma once

#include <string>
#include <vector>

namespace game {

class Component;
class Entity;
class IReadOnlyEntitySet;

/// Something that is wrong with a document of game data.
struct DataFinding {
  bool IsError = false;  // a match couldn't survive it, so the document is refused
  std::string Text;      // names the document, the entry, and the field
};

/// Goes through blueprints once, when they are loaded, so that no rule has to expect what it couldn't survive. Every
/// component class checks its own fields, in `Component::Check`.
class DataCheck {
 public:
  DataCheck(std::string document, const IReadOnlyEntitySet* entities);

  const std::vector<DataFinding>& Findings() const { return findings_; }

  // For the rules.

  /// The entity in question, with all that it shows of its blueprint, as it would be spawned.
  const Entity& Unit() const { return *unit_; }
  const IReadOnlyEntitySet& Entities() const { return *entities_; }
  /// An error unless it is so. What only others are built on may be incomplete.
  void Require(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(!isTemplate_, field, problem);
  }
  void Advise(bool isMet, const std::string& field, const std::string& problem) {
    if (!isMet) Add(false, field, problem);
  }
  /// The blueprint of that id, or none. It is an error if there is no id; if nothing has it, nothing will be spawned.
  const Entity* RequireBlueprint(const std::string& field, const std::string& id);
  /// A name that data has for components. Nothing passes an unknown one.
  void AdviseTypeName(const std::string& field, const std::string& name);

 private:
  void CheckEntity(const Entity& entity);
  void Add(bool isError, const std::string& field, const std::string& problem);

  std::string document_;
  const IReadOnlyEntitySet* entities_;
  std::vector<DataFinding> findings_;

  const Entity* unit_ = nullptr;
  const Component* component_ = nullptr;
  bool isTemplate_ = false;
};

}  // namespace game
