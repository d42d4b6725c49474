// A model beside its mirror image.
#include "assets/SceneResources.h"
#include "engine/Transform.h"

namespace Sandbox::BugModelTest {

class BugModelTest : public ComponentEx {
public:
    void started() override {
        const auto model = SceneResources::load<engine::Object>("bld0_001_00");
        engine::instantiate(model)->transform()->setLocalScale({1, 1, 1});
        engine::instantiate(model)->transform()->setLocalScale({-1, 1, 1});
    }
};

}

COMPONENT(Sandbox::BugModelTest::BugModelTest)
