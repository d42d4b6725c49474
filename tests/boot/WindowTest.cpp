/*
 * Checks the windows that appear before the game proper: dialogs, web pages, the title picture,
 * saved accounts and text input. The BootWindows fixture opens the packaged bundle and gives the
 * windows a root to stand in; its tests press keys and buttons, run frames and look at what is
 * left. A window opens and closes over a number of frames and its body arrives later than its
 * frame, so many checks depend on how many frames have passed. Web pages are played by a recorded
 * platform, to which the tests send messages. Replaced device functions are put back at the end of
 * a test.
 */
#include "boot/InquiryWindow.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/TermsWebViewWindow.h"
#include "boot/Title.h"
#include "core/Singleton.h"
#include "core/SingletonClassCollection.h"
#include "core/time/ServerClock.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Text.h"
#include "launcher/LocalServer.h"
#include "platform/CloudSaveData.h"
#include "platform/WebViewObjectEx.h"
#include "tests/engine/Page.h"
#include "tests/platform/RecordingBridge.h"
#include "tests/tools/TestParameters.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/windows/WebViewManager.h"
#include <pthread.h>
#include <thread>

using engine::Object;
using Title::ResourcesSimpleDialog;
using Title::ResourcesSimpleWindow;

namespace {

struct BootWindows : Page {
    engine::RectTransform* root = nullptr;
    engine::Ref<Object> body; // has been read, so it comes a frame later, however full the machine is

    void SetUp() override {
        Page::SetUp();
        engine::Time::setVirtual(true); // frames wait for what is being read
        useTestParameters();
        engine::Resources::open(LocalServer::world() / "packaged.bundle");
        body = engine::Resources::load<Object>("Common/ResourcesSimpleDialog");
        Object* object = Object::createRect("Root", canvas->transform());
        object->rect()->stretch();
        root = object->rect();
    }
    void TearDown() override {
        // Singletons go while the world is still there, before Page takes it down.
        SingletonClassCollection::release();
        engine::Time::setVirtual(false);
        Page::TearDown();
    }
    // Takes four frames in all: one with the key down and three after its release.
    void escape() {
        engine::Input::feedKey(engine::Key::Escape, true);
        world.frame();
        engine::Input::feedKey(engine::Key::Escape, false);
        world.frames(3);
    }
    // Input is blocked while a hidden collider lies over the screen, which is the case as long as
    // a window opens or closes.
    static bool isBlocked() {
        return !Object::findAll<UI::UIGraphicHiddenCollider>().empty() && Object::find("collider");
    }
    // The callback for the back key is handed on without closing the window, which remains the
    // test's business. What isLoaded points to must live until the body has come or the window is
    // gone.
    ResourcesSimpleWindow* open(std::function<void()> onBack, bool* isLoaded = nullptr) {
        return ResourcesSimpleWindow::create(
            root, "Common/ResourcesSimpleDialog", {300, 200}, [=](ResourcesSimpleWindow*) { onBack(); }, true, true,
            [=](ResourcesSimpleWindow::BodyBase*) {
                if (isLoaded) *isLoaded = true;
            });
    }
};

}

TEST_F(BootWindows, TakeTheBackKeyOnlyWhileTheyAreOpen) {
    int backs = 0;
    // The Ref turns null when the window is destroyed, which is checked after it has closed.
    engine::Ref<ResourcesSimpleWindow> window = open([&] { ++backs; });
    EXPECT_TRUE(ResourcesSimpleWindow::IsThereLeastOneWindows());
    EXPECT_EQ(window->Body(), nullptr) << "it comes later";
    world.frames(5);
    EXPECT_TRUE(isBlocked());
    escape();
    // About nine frames have passed by now, too few for the window to be fully open, so the key is
    // ignored.
    EXPECT_EQ(backs, 0) << "it is still opening";
    world.frames(25);
    EXPECT_TRUE(window->IsCompletelyVisible());
    EXPECT_FALSE(isBlocked());
    EXPECT_NE(window->Body(), nullptr);
    escape();
    EXPECT_EQ(backs, 1);

    std::string closed;
    window->close(false, [&](ResourcesSimpleWindow*) { closed += "first"; }, true);
    world.frames(2);
    EXPECT_TRUE(isBlocked());
    // A second close during the first replaces its callback, so only "second" is heard, and once.
    window->close(false, [&](ResourcesSimpleWindow*) { closed += "second"; }, true);
    // While the window closes, the back key has no effect, and backs stays at 1.
    escape();
    world.frames(8);
    EXPECT_EQ(closed, "second");
    EXPECT_EQ(backs, 1);
    EXPECT_EQ(window, nullptr);
    EXPECT_FALSE(isBlocked());
    EXPECT_FALSE(ResourcesSimpleWindow::IsThereLeastOneWindows());
}

TEST_F(BootWindows, LeaveNothingWhenTheyCloseAtOnce) {
    bool isLoaded = false;
    // Closed in the same statement that creates it, before its body can have arrived.
    open([] {}, &isLoaded)->close(true, nullptr, true);
    EXPECT_FALSE(ResourcesSimpleWindow::IsThereLeastOneWindows());
    EXPECT_FALSE(isBlocked());
    // Gives the body time to arrive; with the window gone, its callback must not run.
    world.frames(10);
    EXPECT_FALSE(isLoaded) << "nobody is left to show it";
}

TEST_F(BootWindows, DialogsFitTheirTextAndAnswerFromTheRight) {
    std::string answers;
    auto answer = [&](char letter, bool closes) {
        // The comma notes the letter first and then returns whether the dialog should close.
        return [&answers, letter, closes](ResourcesSimpleDialog*) { return answers += letter, closes; };
    };
    auto open = [&](ResourcesSimpleDialog::Title title, const std::string& text) {
        ResourcesSimpleDialog::createYesNoCancel(root, title, text, false, answer('y', true), answer('n', false),
                                                 answer('c', true), nullptr);
        world.frames(30);
        return Object::findFirst<ResourcesSimpleDialog>();
    };
    auto press = [&](size_t place) {
        auto buttons = Object::findAll<UI::UIButtonEx>();
        // The search promises no order on the screen, so the buttons are sorted by x. From the
        // left they are cancel, no and yes, at places 0, 1 and 2.
        std::sort(buttons.begin(), buttons.end(),
                  [](auto* a, auto* b) { return a->transform()->position().x < b->transform()->position().x; });
        // Exactly three are expected, so the models from which the buttons are copied must not
        // remain in the scene.
        ASSERT_EQ(buttons.size(), 3u) << "the patterns are gone";
        buttons[place]->press();
        world.frames(10);
    };

    ResourcesSimpleDialog* dialog = open("Title", "One\nTwo\nThree\nFour\nFive");
    ASSERT_TRUE(dialog);
    const engine::Vector2 titled = dialog->WindowSize();
    // The callback for no returns false, so the dialog stays and the next press finds the same
    // three buttons.
    press(1);
    EXPECT_EQ(answers, "n");
    EXPECT_TRUE(ResourcesSimpleWindow::IsThereLeastOneWindows()) << "its callback said no";
    press(2);
    EXPECT_EQ(answers, "ny");
    EXPECT_FALSE(ResourcesSimpleWindow::IsThereLeastOneWindows());

    dialog = open(std::nullopt, "One\nTwo\nThree\nFour\nFive");
    ASSERT_TRUE(dialog);
    // Without a title the window keeps its width and is 45 lower, with the same text in it.
    EXPECT_EQ(dialog->WindowSize(), engine::Vector2(titled.x, titled.y - 45));
    press(0);
    EXPECT_EQ(answers, "nyc");
}

TEST_F(BootWindows, PagesOpenOnlyWhatABrowserOrMailProgramTakes) {
    Platform::RecordedPlatform platform;
    platform->webView = platform->answersAll = true;
    std::vector<std::string> opened;
    // Links are collected here instead of being opened. The old function is put back on the last
    // line, which is always reached because this test uses no ASSERT.
    auto before = std::exchange(engine::device().openLink, [&](const std::string& a) { opened.push_back(a); });

    const auto isOpen = [&] {
        return std::ranges::any_of(platform->calls, [](const std::string& call) {
            return call.starts_with("WebView.loadURL(") && call.find("/terms.html") != call.npos;
        });
    };
    const auto window = engine::Resources::load<Object>("jp/title/TermsWebViewWindow"); // as `body`
    Title::TermsWebViewWindow::create(root, "terms.html", nullptr);
    // The page loads some frames after the window is made, so this waits for the call, for 300
    // frames at most.
    for (int i = 0; i < 300 && !isOpen(); ++i) world.frame();
    EXPECT_TRUE(isOpen());
    // Three of seven get through. The browser: prefix is taken off, even when it is there twice,
    // and what remains has to be a web address; file, javascript and market links are dropped. A
    // mailto: link is kept whole, and unknown text is ignored.
    for (const char* message :
         {"browser:https://a.test/?q='a b';\"c\"", "browser:file:///etc/passwd", "browser:javascript:alert(1)",
          "browser:market://x", "browser:browser:http://b.test", "mailto:help@a.test", "something else"}) {
        Platform::send("WebView", "CallFromJS", message);
        world.frames(3);
    }
    EXPECT_EQ(opened,
              (std::vector<std::string>{"https://a.test/?q='a b';\"c\"", "http://b.test", "mailto:help@a.test"}));

    engine::device().openLink = before;
}

// What a page says, what the game takes it for, and what of it is left.
TEST_F(BootWindows, PagesSendThePlayerOn) {
    Platform::RecordedPlatform platform;
    platform->webView = platform->answersAll = true;
    // The viewer compares messages with these texts from the parameters, not with fixed words, so
    // the test sets its own.
    for (auto& [id, text] : std::initializer_list<std::pair<const char*, const char*>>{{"JUMP_GACHA", "gacha"},
                                                                                       {"JUMP_GACHA_ID", "gacha:"},
                                                                                       {"JUMP_OPTION_MENU", "options"},
                                                                                       {"LINK_MAIL", "mailto:"},
                                                                                       {"LINK_BROWSER", "browser:"}})
        setTestMessage(std::string("WEBVIEW_MSG_") + id, text);
    using Viewer = WebView::Manager::Viewer;
    using enum Viewer::Next;
    struct Case {
        const char* message;
        Viewer::Next next;
        const char* left;
        bool closes;
        base::Hash argument;
    } cases[] = {
        {"options", JumpSubPage, "options", true, {}},
        {"gacha", JumpSubPage, "gacha", true, {}},
        {"gacha:summer", JumpSubPage, "gacha", true, base::hashName("summer")},
        {"gacha:", JumpSubPage, "gacha", true, {}},
        {"mailto:a@b.test", MailTo, "mailto:a@b.test", false, {}},
        {"browser:http://a.test", Brows, "http://a.test", false, {}},
        {"hello", None, "hello", false, {}},
    };
    for (auto& c : cases) {
        Viewer viewer;
        viewer.body_ = WebViewObjectEx::create([](const std::string&) {}, root, {0, 0, 100, 100}, "", "", false);
        // Plays the page's part: the message lies in the web view until the viewer fetches it in
        // the next line.
        viewer.body_->CallFromJS(c.message);
        viewer.recieveMessage();
        EXPECT_EQ(viewer.next_, c.next) << c.message;
        EXPECT_EQ(viewer.message_, c.left) << c.message;
        EXPECT_EQ(viewer.NeedCloseFrame, c.closes) << c.message;
        // What follows "gacha:" becomes the argument as a hash, as with "summer". With nothing
        // behind the colon there is no argument, just as for plain "gacha".
        EXPECT_EQ(viewer.arg_, c.argument) << c.message;
        EXPECT_TRUE(viewer.jumpPage_.contains(c.left) || c.next != JumpSubPage) << c.message;
        if (c.next != JumpSubPage) viewer.doCommandCore();
        // A message that was carried out is cleared, so that it isn't acted on again in the next
        // frame. For a jump the command isn't run here, and the message is still there.
        EXPECT_EQ(viewer.body_->Message().empty(), c.next != JumpSubPage) << "it is heard once";
    }
    Viewer viewer;
    viewer.setup("web/news.html", nullptr);
    // A version is added to the address: with a question mark here, and with an ampersand below,
    // where the address already has a query.
    EXPECT_TRUE(viewer.path_.starts_with("web/news.html?v=")) << viewer.path_;
    viewer.setup("web/detail?id=5", nullptr);
    EXPECT_TRUE(viewer.path_.starts_with("web/detail?id=5&v=")) << viewer.path_;
}

TEST_F(BootWindows, TheTitleOfTheDayIsTheFirstThatHasBegun) {
    struct Case {
        const char* rows;
        const char *background, *call;
    } cases[] = {
        {"{}", "jp/title/gtl_0000", "titlecall"},
        {R"({"a": {"startAt": "2017/07/14 11:41:00", "endAt": "2018/01/01 00:00:00", "modelNames": ["gtl_1"]},
             "b": {"startAt": "2017/01/01 00:00:00", "endAt": "2017/07/14 11:40:00", "modelNames": ["gtl_2"]},
             "c": {"startAt": "soon", "endAt": "2018/01/01 00:00:00", "modelNames": ["gtl_3"]},
             "d": {"startAt": "2017/07/14 11:40:00", "endAt": "2017/07/14 11:41:00", "modelNames": ["gtl_4"], "seIds": ["call4"]},
             "e": {"startAt": "2017/01/01 00:00:00", "endAt": "2018/01/01 00:00:00", "modelNames": ["gtl_5"]}})",
         "gtl_4", "call4"},
        {R"({"a": {"startAt": "2017/01/01 00:00:00", "endAt": "2018/01/01 00:00:00", "modelNames": ["x/gtl_1"], "seIds": [""]}})",
         "jp/title/gtl_0000", "titlecall"},
    };
    // The device's clock and the server's are set to the same moment, so the result doesn't depend
    // on the day the test runs.
    auto before = std::exchange(engine::device().now, [] { return base::DateTime::fromUnix(1'500'000'000); });
    Timer::ServerClock::reset();
    Timer::ServerClock::update(1'500'000'000); // 2017-07-14 11:40 in Japan
    // In the second case it is exactly 11:40. Row a begins a minute later, b ends at this very
    // moment and is over, and c has a date that can't be read. Row d begins now and wins over e,
    // which is also running but comes later. In the third case neither the name with a slash nor
    // the empty sound is used, and the defaults stand in.
    for (auto& c : cases) {
        const std::string text = std::string("{\"pregame_title_base\": ") + c.rows + "}";
        const std::string file = engine::Files::temporaryPath() + "/titles.bundle";
        // The table is packed into a real bundle and opened, so that the lookup takes the same way
        // as in the game.
        engine::Files::write(file, engine::BundleFile::write("packaged", {{"tables/pregame_title_base.json.bytes",
                                                                           "text", base::bytesOf(text)}}));
        engine::Resources::open(file);
        std::string background, call;
        Title::Title::getTitleResourceName(background, call);
        EXPECT_EQ(background, c.background);
        EXPECT_EQ(call, c.call);
        // Releases the table that was read, or the next case would still see the rows of this one.
        SingletonClassCollection::release();
    }
    Timer::ServerClock::reset();
    engine::device().now = before;
}

TEST(WebView, NeedsRoomForItsThreads) {
    EXPECT_EQ(WebViewObjectEx::checkTLS(), WebViewObjectEx::WEBVIEW_ENABLE_TLS);
    std::vector<pthread_key_t> taken;
    // Takes every thread-local key the process can still get; the loop ends when the system
    // refuses another.
    for (pthread_key_t key; pthread_key_create(&key, nullptr) == 0;) taken.push_back(key);
    // Gives nine back, so exactly nine are free. The last key is deleted first and then dropped
    // from the list in the loop's step, so that what remains in taken is still held.
    for (int i = 0; i < 9; ++i, taken.pop_back()) pthread_key_delete(taken.back());
    // With too few keys the real number is returned; with enough, as in the first check, it is the
    // constant.
    EXPECT_EQ(WebViewObjectEx::checkTLS(), 9);
    // Keys belong to the whole process, so the rest must be given back for the tests that follow.
    for (pthread_key_t key : taken) pthread_key_delete(key);
}

TEST(SavedAccounts, AreWholeOrCountNot) {
    using Common::Network::CloudSaveData;
    using enum CloudSaveData::LoadResult;
    struct Case {
        const char* text;
        CloudSaveData::LoadResult result;
        int id;
    } cases[] = {
        {R"({"PLAYER_TOKEN":"t","USER_HASH":"h","USER_ID":7})", Success, 7},
        {R"({"PLAYER_TOKEN":"t","USER_HASH":"h","USER_ID":"123"})", Success, 123},
        {R"({"PLAYER_TOKEN":"t","USER_HASH":"h","USER_ID":12.7})", Success, 12},
        {R"({"PLAYER_TOKEN":"t","USER_HASH":5,"USER_ID":7})", InvalidData, 0},
        {R"({"PLAYER_TOKEN":"","USER_HASH":"h","USER_ID":7})", InvalidData, 0},
        {R"({"PLAYER_TOKEN":"t","USER_HASH":"h"})", InvalidData, 0},
        {"[1]", InvalidData, 0},
        {"{", InvalidData, 0},
        {" \n", NoData, 0},
        {"", NoData, 0},
    };
    // The id may be a number or digits in a string, and a fraction is cut off: 12.7 gives 12.
    // Token and hash have to be strings, and a missing or empty field spoils the whole account.
    // Text of nothing but white space counts as no data rather than as broken data.
    for (auto& c : cases) {
        CloudSaveData::Account account;
        EXPECT_EQ(CloudSaveData::parseJSON(c.text, account), c.result) << c.text;
        // After a failure the account is left untouched, even if some of its fields could be read.
        EXPECT_EQ(account.id, c.id) << c.text;
        EXPECT_EQ(account.token, c.result == Success ? "t" : "") << c.text;
    }
}

TEST_F(BootWindows, GrowWithWhatThePlayerTypes) {
    Title::InquiryRestoreWindow::create(root, nullptr);
    // Sleeps between the frames because the reading takes real time: a thousand rounds of five
    // milliseconds allow it at least five seconds.
    for (int left = 1000; left > 0 && !Object::find("Free"); --left) { // it is read meanwhile, also on a full machine
        world.frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    ASSERT_TRUE(Object::find("Free"));
    world.frames(30);
    auto* box = Object::find("Free")->get<Common::UI::InputBox>();
    // Types at the end of what the box already holds and returns its size afterwards. The box
    // needs the focus first, and a few frames to take in the text and fit its height.
    const auto type = [&](const std::string& text) {
        box->forcus();
        world.frames(2);
        engine::Input::feedKey(engine::Key::None, true, text);
        world.frames(2);
        return box->rectTransform()->size();
    };
    // The declarations run from left to right, so empty is measured before anything is typed.
    const engine::Vector2 empty = box->rectTransform()->size(), line = type("アコ");
    EXPECT_EQ(line, empty);
    const engine::Vector2 most = type(std::string(600, 'W'));
    EXPECT_EQ(most.x, empty.x);
    EXPECT_GT(most.y, empty.y * 2);
    // The box holds 200 characters. Two are taken by the kana, so 198 of the 600 letters fit. The
    // kana are measured by size() because they take more than one byte each, while a W takes one.
    EXPECT_EQ(box->Text().size(), std::string("アコ").size() + 198);
    // Typing goes on without effect at the limit, so the height stays the same.
    EXPECT_EQ(type("W"), most) << "it is full";
}

TEST(InputBox, CountsCharactersAsPeopleDo) {
    using Common::UI::firstCharacters;
    EXPECT_EQ(firstCharacters("アコ漢字", 3), "アコ漢");
    // A letter and the accent that follows it count as one character, so both accents are kept and
    // only the o is cut off.
    EXPECT_EQ(firstCharacters("e\u0301a\u0308o", 2), "e\u0301a\u0308");
    // An emoji is four bytes long in UTF-8 and is never split.
    EXPECT_EQ(firstCharacters("\U0001F600\U0001F601", 1), "\U0001F600");
    EXPECT_EQ(firstCharacters("abc", 3), "abc");
    // A limit of 0 means no limit, not an empty text.
    EXPECT_EQ(firstCharacters("abc", 0), "abc");
}
