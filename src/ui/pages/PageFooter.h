#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIButtonEx;
class UIImageEx;
}

namespace Common::PageLayout {

// The buttons that lead back and home, at the lower edge of a page. Either may be missing.
class PageFooter : public ComponentEx {
public:
    using OnComplete = std::function<void(PageFooter& footer)>;

    // Comes when its template is there, if `parent` still is.
    static void createDefault(engine::Transform* parent, std::function<void()> onBackBtn, OnComplete onComplete);

    void setup(std::function<void()> onBackBtn); // without one, back leads home
    void setColor(engine::Colour color);         // of the icons
    void setVisImmediate(bool vis);

    bool visible = true; // it slides to where that says

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Button {
        ::UI::UIButtonEx* button;
        engine::CanvasGroup* group;
        engine::Vector2 restingPlace;
    };
    std::vector<Button> buttons() const;
    void place(float oldShare);

    engine::Ref<::UI::UIButtonEx> backBtn_, homeBtn_;
    engine::Ref<::UI::UIImageEx> backIcon_, homeIcon_;
    engine::Ref<engine::CanvasGroup> backBtnCG_, homeBtnCG_;
    engine::Vector2 backBtnPos0_, homeBtnPos0_;
};

}
