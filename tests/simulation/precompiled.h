// What nearly every test of the simulation, or of a library above it, includes anyway.
#pragma once

#include "simulation/precompiled.h"
#include "tests/precompiled.h"
#include "tests/simulation/printing.h"
