#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "base/files.h"

namespace game {

/// What a store found in its file when it was opened.
enum class StoreOrigin {
  New,         // There was no file.
  Loaded,      // The file was intact.
  Damaged,     // The file was renamed to `<file>.damaged-<number>`, and the store started empty.
  Unreadable,  // The file is left alone. The store started empty, and keeps its values in memory only.
};

/// Small values that survive a restart, kept in one file. Keys and strings may hold any bytes. Problems with the file
/// are logged, without keys or values, and never thrown.
class SettingsStore {
 public:
  using Value = std::variant<int, float, std::string>;
  using Values = std::map<std::string, Value, std::less<>>;

  /// Reads the file. Nothing is created until there is something to save. A file for the owner only has a copy,
  /// `<file>.copy`, which restores it if it is damaged or lost.
  explicit SettingsStore(std::filesystem::path file, FileAccess access = FileAccess::Everyone);
  SettingsStore(const SettingsStore&) = delete;
  SettingsStore& operator=(const SettingsStore&) = delete;

  StoreOrigin Origin() const { return origin_; }

  bool Has(std::string_view key) const { return values_.contains(key); }
  /// The getters return the fallback if the key is missing or holds another type.
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetString(std::string_view key, std::string_view fallback = {}) const;

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void Delete(std::string_view key);

  /// Writes unsaved changes. Returns whether all values are now on the disk.
  bool Save();
  /// Like `Save`, but for every frame: after a failure it doesn't try again until something else changes, and after a
  /// save it waits for a few frames.
  void SaveNewChanges();

 private:
  enum class State { Saved, Changed, SaveFailed };

  StoreOrigin Load();
  void Set(std::string_view key, Value value);
  template <class T>
  T Get(std::string_view key, T fallback) const;

  std::filesystem::path file_;
  FileAccess access_;
  Values values_;
  StoreOrigin origin_ = StoreOrigin::New;
  State state_ = State::Saved;
  int framesUntilSave_ = 0;
};

}  // namespace game
