#include "debug/sandbox/FbxModelManager.h"
#include "engine/Transform.h"

COMPONENT(Sandbox::ModelDrawTest::FbxModel)

namespace Sandbox::ModelDrawTest {

FbxModelManager::FbxModelManager(engine::Transform* parent, int maxCount, const FbxModel& model) {
    modelPool_.setup(maxCount, model.object());
    modelPool_.Transform()->setParent(parent, false);
}

}
