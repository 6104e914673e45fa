/*
 * Keeps a type's fields and operations under their names, and copies or visits the fields of a
 * record through untyped pointers. Fields are stored as offsets, so one table serves all records
 * of the type.
 */
#include "engine/assets/fields.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace game {

const Fields::Field* Fields::FindField(std::string_view name) const {
  const auto found = std::ranges::find(fields_, name, &Field::Name);
  return found == fields_.end() ? nullptr : &*found;
}

const Fields::Operation* Fields::FindOperation(std::string_view name) const {
  const auto found = std::ranges::find(operations_, name, &Operation::Name);
  return found == operations_.end() ? nullptr : &*found;
}

// Both pointers must have the type that the sample had, or the offsets miss. Operations hold no
// state to copy.
void Fields::Copy(const void* from, void* to) const {
  for (const Field& field : fields_) field.Type->Copy(static_cast<const char*>(from) + field.Offset, field.In(to));
}

void Fields::VisitRefs(void* record, const RefVisitor& visit) const {
  for (const Field& field : fields_) field.Type->VisitRefs(field.In(record), visit);
}

void Fields::AddField(std::string_view name, void* member, const FieldType& type) {
  RequireUnused(name);
  // A member at address 1024 in a sample at 1000 gets offset 24. The name is only a view, so its
  // text must outlive the table.
  fields_.push_back({name, static_cast<char*>(member) - static_cast<char*>(sample_), &type});
}

void Fields::AddOperation(Operation operation) {
  RequireUnused(operation.Name);
  operations_.push_back(std::move(operation));
}

// Fields and operations share one set of names.
void Fields::RequireUnused(std::string_view name) const {
  if (FindField(name) || FindOperation(name)) {
    throw std::logic_error(fmt::format("[Fields] {} describes '{}' twice.", ClassName(), name));
  }
}

}  // namespace game
