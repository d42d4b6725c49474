#pragma once
#include "scenario/stage/TheaterStage.h"

namespace Scenario {

// The camera of a scene's stage, which scripts alone move.
class ComCamera : public PageCommon::TheaterStageCameraCtrl {
public:
    void resetCamera() override {}
};

}
