/*
 * Guards against a full disk around the making of a graphics context: beforehand by switching
 * Mesa's shader cache off, afterwards by reserving the space of files that are already mapped.
 */
#include "engine/window/shader_cache.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <fstream>
#include <string>

#include "base/log.h"
#include "base/scope_exit.h"
#include "engine/device/device_options.h"

namespace game {
namespace {

constexpr uintmax_t ENOUGH_BYTES = 32 << 20;

/// Does nothing for what isn't a file on a disk.
void Reserve(const std::string& file) {
  const int descriptor = open(file.c_str(), O_RDWR | O_CLOEXEC);
  if (descriptor < 0) return;
  const ScopeExit closeFile([descriptor] { close(descriptor); });
  struct stat facts {};
  // Allocates the blocks that a sparse file lacks. Its length and content stay.
  if (fstat(descriptor, &facts) == 0 && S_ISREG(facts.st_mode)) posix_fallocate(descriptor, 0, facts.st_size);
}

}  // namespace

void AvoidShaderCacheOnFullDisk() {
  try {
    std::filesystem::path folder = DeviceOptions::ForDesktop("", "", "").Folders.Cache;
    while (!std::filesystem::exists(folder)) folder = folder.parent_path();
    // The last argument, 0, keeps a value that the environment already has.
    if (std::filesystem::space(folder).available < ENOUGH_BYTES) setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
  } catch (const std::exception& error) {
    Log::Warning("[Window] {}", error.what());
  }
}

void ReserveShaderCache() {
  std::ifstream mappings("/proc/self/maps");
  for (std::string line; std::getline(mappings, line);) {
    const size_t path = line.find('/');
    // Only shared, writable mappings are written back to their file. The search ends at the path,
    // so a file name can't pass for the permissions.
    if (path != std::string::npos && line.find(" rw-s ") < path) Reserve(line.substr(path));
  }
}

}  // namespace game
