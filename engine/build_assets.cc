// Turns the sources of pictures, models, sounds and fonts into the files that the client loads.
//   build_assets SOURCES OUTPUT
#include <exception>
#include <filesystem>
#include <iostream>
#include <string>
#include <vector>

#include "engine/assets/asset_build.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::cerr << "Usage: build_assets SOURCES OUTPUT\n";
    return 2;
  }
  try {
    // A newer program may build other bytes from the same sources.
    const auto ownTime = std::filesystem::last_write_time("/proc/self/exe");
    const std::vector<std::string> mistakes = game::BuildAssets(argv[1], argv[2], game::ClassRegistry(), ownTime);
    for (const std::string& mistake : mistakes) std::cerr << "error: " << mistake << '\n';
    return mistakes.empty() ? 0 : 1;
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}
