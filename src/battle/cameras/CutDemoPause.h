#pragma once
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBody.h"

// What a demo has taken off the field.
struct CutDemoManager::PushPauseData : EffectManager::PauseData {
    Units pushedEnemyList, pushedGimmickList;
};

// One player unit, into a demo and back.
namespace CutDemoUnit {

bool isOther(const UnitBase& unit); // a reserve or a supporter: not always to be seen
void resetMove(UnitBase& unit);
void setLookAt(UnitBase& unit, engine::Vector3 direction);
void setEnable(UnitBase& unit, bool isEnabled);
void setVisible(UnitBase& unit, bool isVisible);
void setFace(const UnitBase& unit, CutType film, size_t place); // as it suits a film's beginning or end, each her own
void resetFace(const UnitBase& unit);

}
