#pragma once
#include "core/ComponentEx.h"
#include "core/containers/GameObjPool.h"

namespace Sandbox::ModelDrawTest {

class FbxModel : public ComponentEx {
public:
    engine::Ref<engine::Transform> Trans;
    void created() override { Trans = transform(); }
};

// Hands out models and takes them back.
class FbxModelManager {
public:
    FbxModelManager(engine::Transform* parent, int maxCount, const FbxModel& model);
    FbxModel* create() { return modelPool_.alloc(); } // null: all are out
    void release(FbxModel* model) {
        if (model) modelPool_.free(model);
    }
    void clear() { modelPool_.clear(); }
    void update(float /*deltaTime*/) {}

private:
    Container::GameObjPool<FbxModel> modelPool_;
};

}
