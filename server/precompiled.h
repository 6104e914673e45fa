// Headers that nearly every file of the server includes.
#pragma once

#include <chrono>
#include <filesystem>
#include <mutex>

#include "simulation/precompiled.h"
