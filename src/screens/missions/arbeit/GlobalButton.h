#pragma once
#include "core/ComponentEx.h"
#include <optional>

namespace UI {
class UIFlipButton;
}
namespace Common::MiniAlertMark {
class Handler;
}

// The way to the side jobs, which any page can have.
namespace Common::Arbeit::GlobalButton {

class Body : public ComponentEx {
public:
    std::function<void()> onWindowOpen, onWindowClose;
    bool Interactable() const;
    void Interactable(bool on);
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIFlipButton> btn_;
    engine::Ref<MiniAlertMark::Handler> mark_; // may be missing
};

// The place of such a button on a page that has none yet: it keeps what the page wants of it.
class Handler : public ComponentEx {
public:
    const std::function<void()>& OnWindowOpen() const;
    const std::function<void()>& OnWindowClose() const;
    void OnWindowOpen(std::function<void()> action);
    void OnWindowClose(std::function<void()> action);
    bool Interactable() const { return body_ && body_->Interactable(); }
    void Interactable(bool on);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
    std::function<void()> onWindowOpen_, onWindowClose_;
    std::optional<bool> interactable_;
};

}
