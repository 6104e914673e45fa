// Writes the manifest that a server with this content would serve. It ships with the application, which so recognises
// what it needn't download.
//   build_manifest CONTENT
#include <exception>
#include <filesystem>
#include <iostream>

#include "base/files.h"
#include "protocol/routing.h"
#include "server/content_host.h"

int main(int argc, char** argv) {
  using game::server::ContentHost;
  if (argc != 2) {
    std::cerr << "Usage: build_manifest CONTENT\n";
    return 2;
  }
  try {
    const std::filesystem::path content = argv[1];
    const ContentHost host(game::server::ReadContentFiles(content), "", "");
    const std::string path = std::string(ContentHost::ASSETS_PATH) + host.Version() + "/";
    game::WriteFile(content / game::MANIFEST_NAME, host.Get(path + std::string(game::MANIFEST_NAME)).value());
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}
