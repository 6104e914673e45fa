// What nearly every file of the engine includes anyway.
#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <coroutine>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/math/vectors.h"
