#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>

namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

namespace BattleUI::Fx {

class BattleFxCtrl;
enum class FxType : int;
struct FxParam;

// One effect that fills the screen.
class BattleFxBase : public ComponentEx {
public:
    using Callback = std::function<void()>;
    struct Options {
        Callback callback, finishCallback; // it has ended; the picture is clear again, too
        bool isCallFaderStopOnEnd = true, isAutoHide = true;
    };

    virtual void setup(BattleFxCtrl* ctrl);
    virtual void forceEnd() { end(); }
    virtual void end();
    virtual bool play(const FxParam* param) = 0; // false: not now
    void playFx(const FxParam* param, Options options);
    FxType Type() const { return type_; }
    bool IsActive() const { return isActive_; }

    void fields(engine::Fields& f) override;

protected:
    FxType type_{};
    engine::Ref<BattleFxCtrl> ctrl_;
    Options options_;
    bool isActive_ = false;
};

// One state of the controller's animator.
class BattleFxAnimation : public BattleFxBase {
public:
    bool play(const FxParam* param) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::string tab_;
    std::vector<engine::Ref<UI::UITextEx>> texts_;
};

// A banner with an animator of its own, over a colour.
class BattleTelop : public BattleFxBase {
public:
    bool play(const FxParam* param) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Colour bgColor_ = engine::Colour::clear();
    engine::Ref<engine::Animator> animator_;
    bool isEnded_ = false;
};

}
