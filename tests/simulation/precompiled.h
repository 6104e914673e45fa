// Headers that nearly every test of the simulation, or of a library that uses it, includes.
#pragma once

#include "simulation/precompiled.h"
#include "tests/precompiled.h"
#include "tests/simulation/printing.h"
