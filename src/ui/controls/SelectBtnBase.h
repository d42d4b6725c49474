#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Sprite;
}
namespace UI {
class UIButtonEx;
class UIImageEx;
}

namespace Common::UI {

// A button that goes from one option to the next, with a lamp for each.
class SelectBtnBase : public ComponentEx {
public:
    void setupCore(int selIndex, std::function<void(int index)> onChanged);
    virtual void shift();
    virtual void refreshVis();
    void setActive(bool b, bool isSetActive); // shows the button or hides it; else lets it be pressed or not

    void fields(engine::Fields& f) override;

protected:
    SelectBtnBase() = default;

    engine::Ref<::UI::UIButtonEx> btn_;
    std::vector<engine::Ref<::UI::UIImageEx>> selectLamp_;
    engine::Ref<engine::Sprite> onSp_, offSp_;
    int selIndex_ = 0;
    std::function<void(int)> onChanged_;
};

}
