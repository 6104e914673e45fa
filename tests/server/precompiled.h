// Headers that nearly every test of the server includes.
#pragma once

#include "server/precompiled.h"
#include "tests/precompiled.h"
