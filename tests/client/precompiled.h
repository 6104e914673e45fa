// What nearly every test of the client includes anyway. Its other test programs share it:
// add_tests(client/flow REUSE_FROM client_toolkit_tests)
#pragma once

#include "client/precompiled.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"
#include "tests/precompiled.h"
