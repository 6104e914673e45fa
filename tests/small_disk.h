#pragma once

#include <fcntl.h>
#include <sched.h>
#include <sys/mount.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "tests/temporary_folder.h"

namespace game {

/// A disk of a few kilobytes that only this thread, and the processes that it starts, can see. Not every machine allows
/// that:
///
///     SmallDisk disk(4096);
///     if (!disk.IsMounted()) GTEST_SKIP() << "This machine allows no mounts.";
class SmallDisk {
 public:
  explicit SmallDisk(int kilobytes) : outside_(open("/proc/thread-self/ns/mnt", O_RDONLY | O_CLOEXEC)) {
    // Without the second one, the mount would show up outside too.
    isMounted_ = unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
                 mount("none", Path().c_str(), "tmpfs", 0, ("size=" + std::to_string(kilobytes) + "k").c_str()) == 0;
  }
  SmallDisk(const SmallDisk&) = delete;
  SmallDisk& operator=(const SmallDisk&) = delete;
  ~SmallDisk() {
    if (isMounted_) umount2(Path().c_str(), MNT_DETACH);
    setns(outside_, CLONE_NEWNS);
    close(outside_);
  }

  bool IsMounted() const { return isMounted_; }
  const std::filesystem::path& Path() const { return folder_.Path(); }

  /// Leaves no byte free.
  void Fill() const {
    std::ofstream filler(Path() / "filler", std::ios::binary | std::ios::app);
    const std::string block(4096, 'x');
    while (filler.write(block.data(), std::ssize(block)).flush()) {
    }
  }
  void MakeSpace() const { std::filesystem::remove(Path() / "filler"); }
  void SetReadOnly(bool isReadOnly) const {
    mount(nullptr, Path().c_str(), nullptr, MS_REMOUNT | (isReadOnly ? MS_RDONLY : 0), nullptr);
  }

 private:
  TemporaryFolder folder_;
  int outside_;
  bool isMounted_ = false;
};

}  // namespace game
