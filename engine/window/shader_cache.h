#pragma once

namespace game {

// Mesa keeps an index of its compiled shaders in a file that it maps into memory. If the disk is full when it writes
// there, the process is killed by a SIGBUS.

/// Switches the cache off if there is hardly any space left. To be called before a context is made.
void AvoidShaderCacheOnFullDisk();
/// Takes the space that the driver's mapped files may need later. To be called after a context is made.
void ReserveShaderCache();

}  // namespace game
