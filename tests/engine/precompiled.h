// What nearly every test of the engine includes anyway.
#pragma once

#include "engine/precompiled.h"
#include "tests/engine/math/matchers.h"
#include "tests/precompiled.h"
