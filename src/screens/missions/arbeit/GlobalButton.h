#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIFlipButton;
}

// The way to the side jobs, which any page can have.
namespace Common::Arbeit::GlobalButton {

class Body : public ComponentEx {
public:
    std::function<void()> onWindowOpen, onWindowClose;
    bool Interactable() const;
    void Interactable(bool on);
    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIFlipButton> btn_;
};

}
