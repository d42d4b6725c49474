#pragma once
#include "core/ComponentEx.h"

namespace FunctionUtil {
class FunctionBinder;
}
namespace Scenario {
class ScenarioPlayer;
}

namespace Scenario::MiniGame {

// A game within a scene. While it lives, the scene's script can call its functions.
class Base : public ComponentEx {
public:
    virtual void setup(ScenarioPlayer* player);
    virtual void delete_();
    virtual std::string BindName() const = 0;
    virtual void bind(FunctionUtil::FunctionBinder& binder) = 0;

protected:
    std::string setupMsg(const std::string& text) const; // as the scene shows its lines

    engine::Ref<ScenarioPlayer> player_;
};

}
