#pragma once
#include "engine/widgets/Selectable.h"
