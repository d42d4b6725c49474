#pragma once
#include "engine/Component.h"

// One streak behind a moving node.
class WindTrail : public engine::Component {};
