/*
 * Keeps typed values in memory and writes them to a text file with a checksum. The constructor
 * loads the file and, for owner-only stores, compares it with the copy and repairs the pair if
 * they differ. Setters only touch the map and mark the state as changed; `Save` writes the entire
 * map, and `SaveNewChanges` calls it at a limited rate. The origin `Unreadable` blocks writing for
 * the life of the store, so a file that couldn't be read isn't overwritten.
 */
#include "engine/device/settings_store.h"

#include <fmt/format.h>

#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "base/hash.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/device/percent_encoding.h"

// The file has a line for each value, and ends with a checksum of those lines:
//
//   float MusicVolume 0.5
//   string Name Ann%20Lee
//   checksum 0123456789abcdef

namespace game {
namespace {

std::string ChecksumLine(std::string_view lines) {
  Hash hash;
  hash.Add(lines);
  return fmt::format("checksum {:016x}\n", hash.Value());
}

std::string FormatSettings(const SettingsStore::Values& values) {
  std::string lines;
  for (const auto& [key, value] : values) {
    if (const auto* text = std::get_if<std::string>(&value)) {
      lines += fmt::format("string {} {}\n", PercentEncode(key), PercentEncode(*text));
    } else if (const auto* integer = std::get_if<int>(&value)) {
      lines += fmt::format("int {} {}\n", PercentEncode(key), *integer);
    } else {
      // A type added to `Value` needs a branch here and in `ParseSetting`, because
      // `std::get<float>` throws for anything else.
      lines += fmt::format("float {} {}\n", PercentEncode(key), std::get<float>(value));
    }
  }
  return lines + ChecksumLine(lines);
}

std::optional<SettingsStore::Value> ParseSetting(std::string_view type, std::string_view text) {
  if (type == "string") return PercentDecode(text);
  if (type == "int") return ParseNumber<int>(text);
  if (type == "float") return ParseNumber<float>(text);
  return std::nullopt;
}

/// None if the file is damaged.
std::optional<SettingsStore::Values> ParseSettings(std::string_view file) {
  // Only the last match is the checksum: a key named `checksum` gives a line such as `int checksum
  // 5`, which matches too.
  const size_t checksumStart = file.rfind("checksum ");
  if (checksumStart == std::string_view::npos) return std::nullopt;
  const std::string_view lines = file.substr(0, checksumStart);
  // Compares the entire rest, final newline included, so a cut-off file or extra bytes at the end
  // count as damage.
  if (file.substr(checksumStart) != ChecksumLine(lines)) return std::nullopt;

  SettingsStore::Values values;
  for (const std::string_view line : Split(lines, '\n')) {
    if (line.empty()) continue;
    const std::vector<std::string_view> words = Split(line, ' ');
    if (words.size() != 3) return std::nullopt;
    auto key = PercentDecode(words[1]);
    auto value = ParseSetting(words[0], words[2]);
    // One bad line rejects the whole file, rather than silently dropping a value.
    if (!key || !value) return std::nullopt;
    values.emplace(std::move(*key), std::move(*value));
  }
  return values;
}

/// For `SaveNewChanges`. A slider that is dragged changes its setting in every frame, and each save waits for the disk.
constexpr int FRAMES_BETWEEN_SAVES = 10;

/// Credentials are kept twice, because an account is lost with its token.
bool KeepsCopy(FileAccess access) { return access == FileAccess::OwnerOnly; }

std::filesystem::path GetCopy(const std::filesystem::path& file) { return file.string() + ".copy"; }

/// None if it is missing or damaged.
std::optional<SettingsStore::Values> ReadCopy(const std::filesystem::path& file) {
  try {
    return ParseSettings(ReadFile(GetCopy(file)));
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

/// Renames a file to a name that isn't taken, and returns that name.
std::filesystem::path SetAside(const std::filesystem::path& file) {
  for (int number = 1;; ++number) {
    std::filesystem::path target = fmt::format("{}.damaged-{}", file.string(), number);
    // On POSIX a rename replaces an existing target, so without this check an earlier damaged file
    // would be lost.
    if (std::filesystem::exists(target)) continue;
    std::filesystem::rename(file, target);
    return target;
  }
}

}  // namespace

SettingsStore::SettingsStore(std::filesystem::path file, FileAccess access) : file_(std::move(file)), access_(access) {
  try {
    origin_ = Load();
  } catch (const std::exception& error) {
    origin_ = StoreOrigin::Unreadable;
    Log::Error("[SettingsStore] {}. The file is left alone, and changes will not be saved.", error.what());
  }
  if (!KeepsCopy(access_)) return;

  // If the two differ, one of them is missing, damaged or, where the process was killed in between, older.
  const std::optional<Values> copy = ReadCopy(file_);
  // A missing copy counts as empty, so a store without values needs no repair.
  if (copy.value_or(Values()) == values_) return;
  // Unless the file was loaded, `values_` is still empty, so a difference means that the copy
  // exists and has entries. A loaded file wins, because `Save` writes it before the copy.
  if (origin_ != StoreOrigin::Loaded) values_ = *copy;
  // The copy's values serve this run, but the origin stays, so `Save` won't write.
  if (origin_ == StoreOrigin::Unreadable) return;
  origin_ = StoreOrigin::Loaded;
  // `Save` does nothing in the state `Saved`, so the repair has to be marked as a change.
  state_ = State::Changed;
  Save();
}

StoreOrigin SettingsStore::Load() {
  // `symlink_status` doesn't follow links, so a link whose target is gone isn't taken for a new
  // store.
  if (!std::filesystem::exists(std::filesystem::symlink_status(file_))) return StoreOrigin::New;
  if (auto values = ParseSettings(ReadFile(file_))) {
    values_ = std::move(*values);
    return StoreOrigin::Loaded;
  }
  // If the rename fails, the exception reaches the constructor and the origin becomes
  // `Unreadable`, which protects the damaged file from the next save.
  Log::Warning("[SettingsStore] {} is damaged, and was set aside as {}", file_.string(), SetAside(file_).string());
  return StoreOrigin::Damaged;
}

template <class T>
T SettingsStore::Get(std::string_view key, T fallback) const {
  const auto found = values_.find(key);
  const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

int SettingsStore::GetInt(std::string_view key, int fallback) const { return Get(key, fallback); }

float SettingsStore::GetFloat(std::string_view key, float fallback) const { return Get(key, fallback); }

std::string SettingsStore::GetString(std::string_view key, std::string_view fallback) const {
  return Get(key, std::string(fallback));
}

void SettingsStore::Set(std::string_view key, Value value) {
  const auto found = values_.find(key);
  // An equal value causes no write. The type counts too: int 1 replaces float 1.
  if (found != values_.end() && found->second == value) return;
  values_.insert_or_assign(std::string(key), std::move(value));
  state_ = State::Changed;
}

void SettingsStore::Delete(std::string_view key) {
  const auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.erase(found);
  state_ = State::Changed;
}

bool SettingsStore::Save() {
  if (state_ == State::Saved) return true;
  // Set in advance, so that both failing returns below leave it behind. `SaveNewChanges` then
  // waits for another change, while a direct `Save` tries again.
  state_ = State::SaveFailed;
  if (origin_ == StoreOrigin::Unreadable) return false;
  try {
    const std::string bytes = FormatSettings(values_);
    ReplaceFile(file_, bytes, access_);
    if (KeepsCopy(access_)) ReplaceFile(GetCopy(file_), bytes, access_);
  } catch (const std::exception& error) {
    Log::Error("[SettingsStore] Not saved: {}", error.what());
    return false;
  }
  state_ = State::Saved;
  return true;
}

void SettingsStore::SaveNewChanges() {
  // Counts down in every call, changed or not. A save sets it to 10, so the tenth call after it is
  // the first that can save again, and a change after a long pause is written at once.
  if (framesUntilSave_ > 0) --framesUntilSave_;
  if (state_ != State::Changed || framesUntilSave_ > 0) return;
  Save();
  framesUntilSave_ = FRAMES_BETWEEN_SAVES;
}

}  // namespace game
