// What nearly every test includes anyway.
#pragma once

#include <gmock/gmock.h>
#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include "tests/printing.h"
