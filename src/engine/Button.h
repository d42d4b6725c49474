#pragma once
#include "engine/Selectable.h"
