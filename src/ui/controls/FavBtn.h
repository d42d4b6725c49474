#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIButtonEx;
}
namespace UserData {
class Arma;
}

namespace Common::UI {

// The star of a weapon or a piece of equipment. It shows the new state at once, and waits a moment after the server's
// answer before it can be pressed again.
class FavBtn : public ComponentEx {
public:
    static constexpr float FAV_WAIT_TIME = 1;

    void setup(std::function<void()> onChanged);
    void setTgt(std::shared_ptr<UserData::Arma> arma); // none hides the button

    void fields(engine::Fields& f) override;

private:
    void toggle(const std::function<void()>& onChanged);
    void refreshVis();

    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<engine::Object> favOn_, favOff_;
    std::shared_ptr<UserData::Arma> tgt_;
};

}
