#include "battle/areas/MapSetting.h"
#include "engine/Material.h"
#include "engine/Object.h"

COMPONENT(MapSetting)

void MapSetting::fields(engine::Fields& f) {
    f("skyboxMaterial", skyboxMaterial);
    f("stageStartCut", stageStartCut);
}
