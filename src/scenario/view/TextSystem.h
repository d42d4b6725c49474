#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI {
class UIGraphicHiddenCollider;
class UIGraphicPointerInsideChecker;
}
namespace engine {
class Animator;
class CanvasGroup;
}

namespace Scenario {
class MessageSetting;
}

// Lines outside of message windows: a chat, or a novel's page.
namespace Scenario::TextSystem {

class Base : public ComponentEx {
public:
    static constexpr const char *ID_USER = "user", *ID_SYSTEM = "system"; // who is neither is a partner

    ::UI::UIGraphicPointerInsideChecker* InsideChecker() const { return insideChecker_; }
    bool IsVisibled() const { return isVisibled_; }
    void show();
    void hide();

    virtual void setMessageSetting(const MessageSetting&) {} // of the lines that follow
    virtual void addMsg(base::Hash id, const std::string& msg) = 0;
    virtual void addStamp(base::Hash id, const std::string& stamp, engine::Vector2 size) = 0;
    virtual void clear() = 0;
    virtual void remove(int index) = 0;
    virtual void removeLast() = 0;
    virtual bool isVisAnim() const = 0; // the last line still appears
    virtual void endVisAnim() = 0;
    virtual void setInputEnabled(bool enabled);
    virtual void playBodyEffect(bool) {}
    virtual void playElemEffect(bool) {}
    virtual void rateProgress(float rate) = 0; // of the mark that it goes on by itself
    virtual void showProgress(bool isShown, bool isAuto) = 0;
    virtual void resetProgress() = 0;
    virtual engine::Stream<engine::Unit> setBGTexture(base::Hash) { return engine::Stream<engine::Unit>::value({}); }

    void fields(engine::Fields& f) override;

private:
    void setShown(bool isShown);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::CanvasGroup> canvas_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<::UI::UIGraphicHiddenCollider> collider_;
    bool isVisibled_ = false;
};

}
