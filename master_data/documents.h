// Documents as files. The game loads "sieges" from sieges.config. Designers write it as sieges.yaml, or as any number
// of YAML files in and below the folder sieges/, which are read in the order of their paths.
#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <string>
#include <vector>

#include "master_data/source_lines.h"

namespace game {

/// A message that is stored under a name. The message belongs to whoever made the list.
struct Document {
  std::string Name;
  google::protobuf::Message* Content;

  std::string FileName() const { return Name + ".config"; }
};
using Documents = std::vector<Document>;

/// Throws if a file is missing or damaged.
void ReadDocuments(const std::filesystem::path& folder, const Documents& documents);
void WriteDocuments(const std::filesystem::path& folder, const Documents& documents);

std::vector<std::filesystem::path> ListSources(const std::filesystem::path& folder, const Document& document);
/// Reads the documents from their YAML files; one that has none stays empty. The places of the returned lines begin
/// with the document's name. Throws `SourceError`.
SourceLines ReadSources(const std::filesystem::path& folder, const Documents& documents);

}  // namespace game
