// Whether the pointer is inside, and the wheel. A lets pointers through to what lies below, S takes them back.
#include "base/Convert.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Canvas.h"
#include "ui/input/FingerInput.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Sandbox {

class UIPointerIOTest : public ComponentEx {
public:
    void fields(engine::Fields& f) override {
        f("picRoot_", picRoot_);
        f("cg_", cg_);
        f("label_", label_);
    }

    void eachUpdate() override {
        using engine::Input, engine::Key;
        if (Input::key(Key::A) && !cg_) {
            cg_ = object()->add<engine::CanvasGroup>();
            cg_->setTakesHits(false);
            InputSystem::Statics::forceResetUIPointerExitAndEnter();
        } else if (Input::key(Key::S) && !Input::key(Key::A) && cg_) {
            engine::destroyNow(cg_.get());
            cg_ = nullptr;
            InputSystem::Statics::forceResetUIPointerExitAndEnter();
        }
        if (Input::mousePresent()) wheelCnt_ = Input::axis("Mouse ScrollWheel");
        label_->setText((picRoot_->IsPointerInside() ? "INSIDE\n" : "OUTSIDE\n") + base::toText(wheelCnt_));
    }

private:
    engine::Ref<UI::UIGraphicPointerInsideChecker> picRoot_;
    engine::Ref<engine::CanvasGroup> cg_;
    engine::Ref<UI::UITextEx> label_;
    float wheelCnt_ = 0;
};

}

COMPONENT(Sandbox::UIPointerIOTest)
