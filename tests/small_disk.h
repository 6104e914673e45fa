#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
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
  explicit SmallDisk(int kilobytes) {
    // Without the second one, the mount would show up outside too.
    isMounted_ = unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
                 mount("none", Path().c_str(), "tmpfs", 0, ("size=" + std::to_string(kilobytes) + "k").c_str()) == 0;
  }
  SmallDisk(const SmallDisk&) = delete;
  SmallDisk& operator=(const SmallDisk&) = delete;
  ~SmallDisk() {
    if (isMounted_) umount2(Path().c_str(), MNT_DETACH);
    // This also leaves a chroot, such as package builders use, so the way back leads over its root.
    if (setns(outside_, CLONE_NEWNS) == 0) {
      EXPECT_TRUE(fchdir(root_) == 0 && chroot(".") == 0 && fchdir(workingFolder_) == 0);
    }
    for (const int file : {outside_, root_, workingFolder_}) close(file);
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
  int outside_ = open("/proc/thread-self/ns/mnt", O_RDONLY | O_CLOEXEC);
  int root_ = open("/", O_RDONLY | O_CLOEXEC);
  int workingFolder_ = open(".", O_RDONLY | O_CLOEXEC);
  bool isMounted_ = false;
};

}  // namespace game
