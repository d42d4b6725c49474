#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <map>

namespace FunctionUtil {
class FunctionBinder;
}
namespace PageCommon {
class NodeManager;
}
namespace Scenario {
class ScenarioPlayer;
}

namespace Scenario::MiniGame {

// A game within a scene. While it lives, the scene's script can call its functions.
class Base : public ComponentEx {
public:
    virtual void setup(ScenarioPlayer* player);
    virtual void delete_();    // also when its object goes
    virtual void setupMsg() {} // shows the texts that the script has given
    virtual std::string BindName() const = 0;
    virtual void bind(FunctionUtil::FunctionBinder& binder); // call it first

    void destroyed() override { delete_(); }

protected:
    std::string getMsg(std::string_view key) const; // as the scene shows its lines
    // A stage of its own, whose nodes scripts can name. Null: there is no template, or it isn't one.
    PageCommon::NodeManager* makeStage(engine::Object* source);
    void deleteStage();
    // Whether the scene's layout lets a game take the back key now.
    bool isBackTapped() const;
    bool isNextTapped() const; // so it is with the keys that turn pages, and no page turns by the same press

    engine::Ref<ScenarioPlayer> player_;

private:
    std::map<base::Hash, std::string> msgList_;
    engine::Ref<PageCommon::NodeManager> stageNodes_;
};

}
