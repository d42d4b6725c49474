#pragma once
#include "engine/Component.h"
#include "script/ConstValue.h"
#include <functional>

namespace FunctionUtil {
class FunctionBinder;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace engine {
class Object;
}

namespace Scenario {

// Plays scenes over a battle. Stand-in: each is over as soon as it begins. The real one sets
// `AppTime::onBattleScenarioPause_g` to its pause() and resume(): without it a battle's pause leaves voices talking.
class ScenarioPlayerBattle : public engine::Component {
public:
    struct Request {
        std::string scriptId, labelId;
        std::function<void()> onFinish;
        bool isFade = false, noFadeOut = false, isFrameVisible = false;
        TexClusterForImage::ManagerRoot* texManager = nullptr; // null: the game's
        std::function<void(FunctionUtil::FunctionBinder&)> additionalBinder;
        engine::Object* layouterParent = nullptr;
        Fennic::ConstValues constValue;
        bool isComeback = false;
        uint32_t tipsId = 0;
        bool withForce9x16 = false;
    };
    void request(Request request);
    void stop(bool isForceClose); // its `onFinish` is called all the same
    void pause() {}
    void resume() {}
};

}
