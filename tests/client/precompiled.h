// What nearly every test of the client includes anyway.
#pragma once

#include "client/precompiled.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"
#include "tests/precompiled.h"
