// Windows with every way to come and to go, the fader over the whole screen, and a change of the scene.
#include "app/SceneChanger.h"
#include "core/ServiceLocator.h"
#include "debug/sandbox/Chooser.h"
#include "engine/Time.h"
#include "sound/Player.h"
#include "ui/covers/Fader.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleWindow.h"

namespace Sandbox::WindowFadeTest {

using FadeInAnim = Sub::UI::SimpleWindow::FadingObject::FadeInAnim;
using FadeOutAnim = Sub::UI::SimpleWindow::FadingObject::FadeOutAnim;
using Sub::UI::SimpleWindow::SimpleWindow;

// Body of the window under test; its label names the two animations the window was opened with.
class TestWinBody : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, FadeInAnim fadeIn, FadeOutAnim fadeOut) {
        // An enum's value serves as the index into its name list, which holds only while the
        // values run from 0 without gaps in the list's order. The page's first choices give
        // SlideRight1 above SlideDown1.
        const std::string types = std::string(base::enumNames<FadeInAnim>()[size_t(fadeIn)].name) + "\n" +
                                  base::enumNames<FadeOutAnim>()[size_t(fadeOut)].name;
        // types is captured by value, so the text stays valid however late the body is handed
        // over.
        SimpleWindow::create<TestWinBody>(parent, "TestWinBody",
                                          {.size = engine::Vector2{650, 368},
                                           .fadeInAnim = fadeIn,
                                           .fadeOutAnim = fadeOut,
                                           .backButtonCallback = SimpleWindow::closing()},
                                          [types](TestWinBody* body) { body->fadeTypeLabel_->setText(types); });
    }
    void fields(engine::Fields& f) override { f("fadeTypeLabel_", fadeTypeLabel_); }

private:
    engine::Ref<::UI::UITextEx> fadeTypeLabel_;
};

class TestRootPage : public ComponentEx {
public:
    void started() override {
        engine::Time::setTargetFrameRate(60);
        // The callback writes to this page, so it is tied to the page's life; until it has run,
        // immediateGui draws nothing.
        Sound::Player::setup(engine::whileAlive(*this, [this] { isBegan_ = true; }));
    }

    void immediateGui() override {
        if (!isBegan_) return;
        const auto button = [](float x, float y, const char* text) {
            return engine::Gui::button(engine::Rect{x, y, 100, 20}, text);
        };
        // The alpha is that of the cover, not of the scene: 1 for fading out, 0 for fading in.
        const auto fade = [](float alpha) { ServiceLocator<Fx::Fader>::Instance()->play(alpha, 1, false); };
        // Both choices come back through the second argument, and before the open button is read,
        // so a window opened in the same pass already uses them.
        choose(0, fadeInType_);
        choose(1, fadeOutType_);
        if (button(230, 10, "open")) TestWinBody::create(rectTransform(), fadeInType_, fadeOutType_);
        if (button(10, 200, "FadeOutAllScreen")) fade(1);
        if (button(10, 222, "FadeInAllScreen")) fade(0);
        if (button(100, 222, "test")) SceneChanger::process("login", 3);
    }

private:
    bool isBegan_ = false;
    FadeInAnim fadeInType_ = FadeInAnim::SlideRight1;
    FadeOutAnim fadeOutType_ = FadeOutAnim::SlideDown1;
};

}

COMPONENT(Sandbox::WindowFadeTest::TestWinBody)
COMPONENT(Sandbox::WindowFadeTest::TestRootPage)
