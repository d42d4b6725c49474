#pragma once
#include "engine/widgets/EventSystem.h"

// The engine's event system behaves as the game wants it; these are its names here.
using EventSystemEx = engine::EventSystem;

namespace InputSystem {
using StandaloneInputModuleEx = engine::MouseInputModule;
using TouchInputModuleEx = engine::TouchInputModule;
}
