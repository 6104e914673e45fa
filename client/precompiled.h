// What nearly every file of the client includes anyway. Our messages are left out, because with them builds are slower.
#pragma once

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/precompiled.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"
#include "simulation/precompiled.h"
