// The key A opens a window that covers the page.
#include "engine/machine/Input.h"
#include "ui/windows/FullscreenWindow.h"

namespace Sandbox::FullScWinTest {

using Common::FullscreenWindow::RootFrame;

class Body : public Common::FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    static void show() { showCore("FullScWinTest_Body", "testTtl", {}, {}, {}, true); }
};

class FullScWinTest : public ComponentEx {
public:
    void started() override { RootFrame::staticSetup(transform(), nullptr); } // no game has done it here
    void eachUpdate() override {
        if (engine::Input::keyUp(engine::Key::A)) Body::show();
    }
};

}

COMPONENT(Sandbox::FullScWinTest::Body)
COMPONENT(Sandbox::FullScWinTest::FullScWinTest)
