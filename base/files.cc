/*
 * Reads, writes and lists files. ReplaceFile leaves the old file alone until a complete new one is
 * on the disk: it writes a temporary file, syncs it, renames it over the old one and then syncs
 * the folder. Each step relies on the one before.
 */
#include "base/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <system_error>

#include "base/scope_exit.h"

namespace game {
namespace {

[[noreturn]] void FailToWrite(const std::filesystem::path& file) {
  // Building the message may change errno, so it is copied first. Nothing else may run between the
  // failed call and this function.
  const int error = errno;
  throw std::system_error(error, std::generic_category(), "Can't write " + file.string());
}

/// Writes a file that doesn't exist yet, and waits until it is on the disk.
void WriteNewFile(const std::filesystem::path& file, std::string_view bytes, mode_t permissions) {
  // O_EXCL refuses an existing file, whose permissions would otherwise stay as they were.
  const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, permissions);
  if (descriptor < 0) FailToWrite(file);
  const ScopeExit closeFile([descriptor] { close(descriptor); });
  while (!bytes.empty()) {
    const ssize_t written = write(descriptor, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) FailToWrite(file);
    // A write may take only part of the bytes. The loop goes on with the rest, and tries again
    // after a signal.
    if (written > 0) bytes.remove_prefix(static_cast<size_t>(written));
  }
  if (fsync(descriptor) != 0) FailToWrite(file);
}

/// Makes a rename survive a power cut. Errors are ignored, because not every file system supports this.
void SyncFolder(const std::filesystem::path& folder) {
  const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor < 0) return;
  fsync(descriptor);
  close(descriptor);
}

}  // namespace

std::string ReadFile(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  // Opening a folder as a stream can succeed, so it needs its own check.
  if (!stream || std::filesystem::is_directory(file)) throw std::runtime_error("Can't read " + file.string());
  return {std::istreambuf_iterator(stream), {}};
}

void WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  std::ofstream stream(file, std::ios::binary);
  stream << bytes;
  // Bytes may still be in the buffer, and an error in writing them shows only after the flush.
  if (!stream.flush()) throw std::runtime_error("Can't write " + file.string());
}

void ReplaceFile(const std::filesystem::path& file, std::string_view bytes, FileAccess access) {
  // A bare name such as a.txt has no parent path until it is made absolute.
  const std::filesystem::path folder = std::filesystem::absolute(file).parent_path();
  const std::filesystem::path temporary = file.string() + ".tmp";
  std::filesystem::create_directories(folder);
  // A killed process may have left one behind, possibly with other permissions.
  unlink(temporary.c_str());
  try {
    WriteNewFile(temporary, bytes, access == FileAccess::OwnerOnly ? 0600 : 0666);
    std::filesystem::rename(temporary, file);
  } catch (...) {
    unlink(temporary.c_str());
    throw;
  }
  SyncFolder(folder);
}

std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  if (!std::filesystem::is_directory(folder)) return files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  // The iterator gives the entries in no specified order.
  std::ranges::sort(files);
  return files;
}

}  // namespace game
