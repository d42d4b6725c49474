#pragma once
#include "engine/Component.h"

// Marks a place in a flat formation.
class FormationMember2D : public engine::Component {};

// Marks the root of a map's moving parts.
class GimmickManager : public engine::Component {};
