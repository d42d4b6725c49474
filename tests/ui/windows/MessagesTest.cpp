/*
 * Shows snackbars and toasts from the packaged templates and reads back the text on the screen,
 * frame by frame. The fixture opens the bundle, place() builds a root with its template fields
 * filled, and shown() and next() turn what is visible into strings to compare. Roots are kept in
 * the ServiceLocator, which outlasts a test, so they are cleared before the page goes. The last
 * two tests move a message while it stands and check who answers the Escape key.
 */
#include "core/ServiceLocator.h"
#include "engine/animation/Animator.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Text.h"
#include "launcher/LocalServer.h"
#include "tests/engine/Page.h"
#include "tests/tools/TestParameters.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/BackKeyChecker.h"
#include "ui/windows/Snackbar.h"
#include "ui/windows/Toast.h"

using namespace engine;
using Common::Toast::Mode;
namespace Snackbar = Common::Snackbar;
namespace Toast = Common::Toast;

namespace {

struct MessagesTest : Page {
    void SetUp() override {
        Page::SetUp();
        Resources::open(LocalServer::world() / "packaged.bundle");
    }
    void TearDown() override {
        ServiceLocator<Toast::Root>::clear();
        ServiceLocator<Snackbar::Root>::clear();
        Page::TearDown();
    }
    // A root with its templates, as scenes have it.
    template <class Root, class Body>
    void place(std::vector<std::pair<const char*, const char*>> templates) {
        Object* object = Object::createRect("Root", canvas->transform());
        // The object stays inactive until the templates are set, so that the root doesn't start
        // without them.
        object->setActive(false);
        Root* root = object->add<Root>();
        for (auto [name, path] : templates) {
            FieldPath field = findField(*root, name);
            ASSERT_TRUE(field.type->refer(field.value, Resources::load<Body>(path).get()));
        }
        object->setActive(true);
    }
    std::string shown() {
        // A semicolon follows each text, so two messages at once would read "a;b;" and can't pass
        // for one.
        std::string all;
        for (Text* text : Object::findAll<Text>()) all += text->text() + ";";
        return all;
    }
    std::string next() { // what comes after that
        const std::string before = shown();
        for (int i = 0; i < 1000 && shown() == before; i++) world.frame();
        // The screen may be empty for a frame between two messages, so an empty one gets a second
        // look. A result of "" then means that nothing followed.
        if (shown().empty()) world.frame();
        return shown();
    }
};

}

TEST_F(MessagesTest, SnackbarsWaitForTheirRootAndForEachOther) {
    Snackbar::Root::show("queued", true);
    for (const char* text : {"first", "second"}) Snackbar::Root::show(text, false);
    // Those shown with false go ahead of the one with true, the latest first: second, first, then
    // queued.
    place<Snackbar::Root, Snackbar::Body>({{"bodyPrefab_", "Common/Message/Snackbar"}});
    world.frame();
    EXPECT_EQ(shown(), "second;");
    EXPECT_EQ(next(), "first;");
    // It replaces "first" at once, without a frame between, and "first" doesn't come back.
    Snackbar::Root::show("now", false);
    EXPECT_EQ(shown(), "now;");
    EXPECT_EQ(next(), "queued;");
    EXPECT_EQ(next(), "");
}

TEST_F(MessagesTest, ManyToastsGoFasterAndOneAtOnceTakesTheirPlace) {
    place<Toast::Root, Toast::Body>({{"nmlPrefab_", "Common/Message/ToastNormal"},
                                     {"impPrefab_", "Common/Message/ToastImportant"},
                                     {"ggsPrefab_", "Common/Message/ToastGorgeous"}});
    auto speed = [] { return Object::findFirst<Animator>()->speed; };
    for (int i = 0; i < 16; i++) Toast::Root::show(Mode::Normal, std::to_string(i), true);
    world.frame();
    EXPECT_EQ(shown(), "0;");
    // The longer the queue, the faster a toast plays: 5 with 15 waiting, 3.5 with 14, and 1 for
    // the last.
    EXPECT_EQ(speed(), 5);
    EXPECT_EQ(next(), "1;");
    EXPECT_EQ(speed(), 3.5f);
    Toast::Root::show(Mode::Important, "look", false);
    EXPECT_EQ(shown(), "look;");
    EXPECT_EQ(speed(), 1);
    // hideAll takes away "look" but keeps the queue, which goes on with "2". The interrupted "1"
    // isn't shown again.
    Toast::Root::hideAll();
    EXPECT_EQ(shown(), "");
    world.frame();
    EXPECT_EQ(shown(), "2;");
    for (int i = 3; i < 16; i++) EXPECT_EQ(next(), std::to_string(i) + ";");
    EXPECT_EQ(speed(), 1);
}

TEST_F(MessagesTest, AMessageMovesAsideWhenAnotherScreenComes) {
    // Static, because the lambda for setTop captures nothing and is asked again while the message
    // stands.
    static float top;
    top = -52;
    Common::MessageBody::setTop([] { return top; });
    place<Snackbar::Root, Snackbar::Body>({{"bodyPrefab_", "Common/Message/Snackbar"}});
    Snackbar::Root::show("over a page", false);
    const RectTransform* body = Object::findFirst<Snackbar::Body>()->rectTransform();
    EXPECT_EQ(body->anchoredPosition().y, -52);
    top = -90; // a story
    world.frames(30);
    EXPECT_EQ(shown(), "over a page;");
    EXPECT_EQ(body->anchoredPosition().y, -90);
    Common::MessageBody::setTop([] { return -90.f; });
}

TEST_F(MessagesTest, ABackKeyThatNobodyTakesIsAnswered) {
    useTestParameters();
    place<Snackbar::Root, Snackbar::Body>({{"bodyPrefab_", "Common/Message/Snackbar"}});
    ServiceLocator<InputSystem::SystemButtonChecker>::create();
    Object::create("Checker")->add<Common::BackKeyChecker>();
    auto press = [this] {
        Input::feedKey(Key::Escape, true);
        world.frame();
        Input::feedKey(Key::Escape, false);
        world.frames(5);
    };
    auto* listener = InputSystem::SystemButtonListener::create(nullptr, {}, 0);
    world.frames(30); // another one may have gone a moment ago
    auto polling = everyUpdate().subscribe([=](Unit) { listener->IsEscapeKeyTapped(false); });
    press();
    EXPECT_EQ(shown(), "") << "a window has taken it";
    // The subscription holds a bare pointer to the listener, so it has to end before the listener
    // is destroyed.
    polling.dispose();
    destroyNow(listener->object());
    world.frames(5);
    press();
    EXPECT_NE(shown(), "");
    ServiceLocator<Common::BackKeyChecker>::clear();
    ServiceLocator<InputSystem::SystemButtonChecker>::clear();
}
