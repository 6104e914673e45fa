// What nearly every test of the client includes anyway.
#pragma once

#include "client/precompiled.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/online_client.h"
#include "tests/engine/math/matchers.h"
#include "tests/precompiled.h"
