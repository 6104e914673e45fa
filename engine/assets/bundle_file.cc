/*
 * Indexes a folder or a bundle file as names with byte ranges, and packs such an index into one
 * bundle. Only the ranges are kept in memory: each `Read` opens the file again. Both kinds of
 * index have the same form, so their users needn't know where the bytes lie.
 */
#include "engine/assets/bundle_file.h"

#include <fmt/format.h>

#include <fstream>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <vector>

#include "base/files.h"
#include "base/text.h"

namespace game {
namespace {

constexpr std::string_view BUNDLE_HEADER = "siege bundle 1";

/// None at the end of the file, and for a line that is too long to be part of an index.
std::optional<std::string> ReadIndexLine(std::istream& stream) {
  char line[1024];
  // A line of up to 1023 characters fits. The test for the end also rejects a last line without a
  // line break.
  if (!stream.getline(line, sizeof line) || stream.eof()) return std::nullopt;
  return line;
}

}  // namespace

std::string FileRange::Read() const {
  std::ifstream stream(File, std::ios::binary);
  std::string bytes(Size, '\0');
  if (!stream.seekg(static_cast<std::streamoff>(Offset)).read(bytes.data(), static_cast<std::streamsize>(Size))) {
    throw std::runtime_error(fmt::format("[Bundle] Can't read {}.", File.string()));
  }
  return bytes;
}

AssetIndex IndexFolder(const std::filesystem::path& folder) {
  AssetIndex index;
  for (const std::filesystem::path& file : ListFiles(folder)) {
    // Names have forward slashes on every platform, as references in assets do.
    index[file.lexically_relative(folder).generic_string()] = {file, 0, std::filesystem::file_size(file)};
  }
  return index;
}

AssetIndex IndexBundleFile(const std::filesystem::path& file, uint64_t offset) {
  const auto require = [&](bool isMet) {
    if (!isMet) throw std::runtime_error(fmt::format("[Bundle] {} is missing, damaged or no bundle.", file.string()));
  };
  std::ifstream stream(file, std::ios::binary);
  stream.seekg(static_cast<std::streamoff>(offset));
  require(ReadIndexLine(stream) == BUNDLE_HEADER);

  std::vector<std::pair<std::string, uint64_t>> sizes;
  // A missing line differs from an empty one, so it enters the loop and fails there. Only an empty
  // line ends the index.
  for (std::optional<std::string> line = ReadIndexLine(stream); line != ""; line = ReadIndexLine(stream)) {
    // Only the first space separates, so names may contain spaces.
    const size_t space = line ? line->find(' ') : std::string::npos;
    require(space != std::string::npos);
    const std::optional<uint64_t> size = ParseNumber<uint64_t>(std::string_view(*line).substr(0, space));
    require(size.has_value());
    sizes.emplace_back(line->substr(space + 1), *size);
  }

  AssetIndex index;
  const uint64_t end = std::filesystem::file_size(file);
  // Positions count from the start of the whole file. At offset 1000, a header of 15 bytes, the
  // line `5 a` and the empty line put the first file at 1020.
  auto position = static_cast<uint64_t>(stream.tellg());
  for (const auto& [name, size] : sizes) {
    // Comparing with the rest avoids the overflow that `position + size` could have. With 40 bytes
    // left, a size of 50 fails.
    require(size <= end - position);
    index[name] = {file, position, size};
    position += size;
  }
  return index;
}

std::string PackBundle(const AssetIndex& files) {
  std::string bytes = fmt::format("{}\n", BUNDLE_HEADER);
  for (const auto& [name, range] : files) bytes += fmt::format("{} {}\n", range.Size, name);
  bytes += '\n';
  // `Read` gives exactly `Size` bytes or throws, so the sizes written above stay true.
  for (const auto& [name, range] : files) bytes += range.Read();
  return bytes;
}

}  // namespace game
