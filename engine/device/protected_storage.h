#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <utility>

#include "base/files.h"
#include "engine/device/settings_store.h"

namespace game {

/// Credentials, such as the account token. They have a file of their own that only the user can read, so they are not
/// lost with a damaged settings file, and a copy of it beside it. Every change is written at once.
class ProtectedStorage {
 public:
  explicit ProtectedStorage(std::filesystem::path file) : store_(std::move(file), FileAccess::OwnerOnly) {}

  /// Check this before taking a missing entry for a first start: an unreadable file may well hold it.
  StoreOrigin Origin() const { return store_.Origin(); }

  bool Has(std::string_view name) const { return store_.Has(name); }
  /// Empty if there is no such entry.
  std::string Get(std::string_view name) const { return store_.GetString(name); }

  /// `Set` and `Delete` return whether the change is on the disk. If not, it still holds for this run.
  bool Set(std::string_view name, std::string_view secret) {
    store_.SetString(name, secret);
    return Save();
  }
  bool Delete(std::string_view name) {
    store_.Delete(name);
    return Save();
  }

  /// Tries again to write what could not be written before.
  bool Save() { return store_.Save(); }

 private:
  SettingsStore store_;
};

}  // namespace game
