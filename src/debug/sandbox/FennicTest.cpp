// The script engine by hand: a player of its own, calls from outside, and buttons that the script makes.
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "base/Format.h"
#include "core/ComponentEx.h"
#include "debug/Thing.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Mesh.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Gui.h"
#include "script/FunctionBinder.h"
#include "script/player/FennicPlayer.h"

namespace Sandbox {

using engine::Gui, engine::Rect, engine::Routine;

class FennicTest : public ComponentEx {
public:
    void eachUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override {
        f("isDebugMode", isDebugMode);
        f("scriptName", scriptName);
    }

private:
    struct GUIButtonData {
        int x, y, w, h;
        std::string name;
    };
    class FileFinder;
    class SampleFennicPlayer;

    void showCalls();
    void showOwnButtons();
    void begin();
    Routine setUp(std::shared_ptr<SampleFennicPlayer> player);
    void write(const std::string& line) { message_ += line + "\n"; }

    bool isDebugMode = true; // plays texts, else what is packed
    std::string scriptName = "fennictest_scr01", err, message_;
    bool bOutputError_ = false;
    std::vector<GUIButtonData> guiButtonDataList_;
    std::shared_ptr<Fennic::FennicPlayer> player_ = std::make_shared<Fennic::FennicPlayer>();
};

// "a_b_c" is a/b/a_b_c.
class FennicTest::FileFinder : public Fennic::FennicPlayer::FileFinder {
public:
    bool getPath(const std::string& scriptName, std::string& scriptPath) const override {
        std::string folder = scriptName.substr(0, std::min(scriptName.rfind('_'), scriptName.size()));
        if (scriptName.find('_') == scriptName.npos) folder.clear();
        std::ranges::replace(folder, '_', '/');
        scriptPath = scriptRootPath_ + folder + "/" + scriptName;
        return true;
    }

private:
    const std::string scriptRootPath_ = Configs::ApplicationDataPath() + "/../../../tests/scenes/scripts/";
};

// --- its player

static Routine waitRealSeconds(float length) {
    const double begin = engine::Time::realtime();
    while (engine::Time::realtime() - begin < length) co_await engine::nextFrame();
}

static void dropSpheres(const ScrArg& count, const ScrArg& least, const ScrArg& most) {
    for (int i = 0; i < count.I32(); ++i) {
        const float radius = engine::Random::range(least.F(), most.F());
        const float x = engine::Random::range(-100.0f, 100.0f);
        const float y = engine::Random::range(-100.0f, 100.0f);
        const float z = engine::Random::range(100.0f, 500.0f);
        Debug::thing("Sphere", engine::Mesh::sphere(), nullptr, {x, y, z}, engine::Vector3::one() * radius,
                     {1, 1, 1, 1});
    }
}

class FennicTest::SampleFennicPlayer : public Fennic::FennicPlayer {
public:
    explicit SampleFennicPlayer(FennicTest* parent) : parent_(parent) {}

protected:
    void registerBindFunctions(FunctionUtil::FunctionBinder& binder) override {
        binder.bindSA("print", [](const ScrArg&) {});
        binder.bindSA("sendMessage", [parent = parent_](const ScrArg& text) {
            if (parent) parent->write(text.text().value_or(""));
        });
        binder.bindSAE("waitSec", [](ScrArg length) { return waitRealSeconds(length.F()); });
        binder.bindSA("dropSpheres", [](const ScrArg& count, const ScrArg& least, const ScrArg& most) {
            dropSpheres(count, least, most);
        });
    }
    std::shared_ptr<Fennic::BCMessageLocalizer> registerMessageLocalizer() override {
        auto localizer = std::make_shared<SampleMessageLocalizer>();
        localizer->RenderMessage([parent = parent_](const std::string& message) {
            if (parent) parent->write(message);
            return Routine();
        });
        return localizer;
    }

private:
    struct SampleMessageLocalizer : Fennic::BCMessageLocalizer {
        bool isExistString(const std::string&, int) const override { return true; }
        std::string getMessage(const std::string& prefix, int id) const override {
            return "*ローカライズしてください*(" + prefix + ":" + std::to_string(id) + ")";
        }
    };

    engine::Ref<FennicTest> parent_;
};

void FennicTest::begin() {
    err.clear();
    bOutputError_ = false;
    const auto player = std::make_shared<SampleFennicPlayer>(this);
    player->LoadingMode(isDebugMode ? Fennic::FennicPlayer::ScriptLoadingModeFromFile
                                    : Fennic::FennicPlayer::ScriptLoadingModeFromAsset);
    player->ErrorMessageCallback(engine::whileAlive(*this, [this](const std::string& message) { err = message; }));
    player_ = player;
    start(setUp(player));
}

Routine FennicTest::setUp(std::shared_ptr<SampleFennicPlayer> player) {
    co_await player->setup(scriptName, std::make_shared<FileFinder>(), {});
    FunctionUtil::FunctionBinder common;
    common.bind("addButton",
                [self = engine::Ref<FennicTest>(this)](int x, int y, int w, int h, const std::string& name) {
                    if (self) self->guiButtonDataList_.push_back({x, y, w, h, name});
                });
    player->addFunctionBinder("common", common);
}

void FennicTest::eachUpdate() {
    const auto player = player_; // a script may begin the next one
    if (player->isError()) {
        err = player->ErrorMessage();
        bOutputError_ = true;
    } else {
        player->update();
    }
}

// --- what it shows

void FennicTest::immediateGui() {
    showCalls();
    if (Gui::button(Rect{100, 0, 100, 50}, "LoadTest"))
        if (const auto text = SceneResources::loadAsync<engine::TextAsset>("fennictest_test01"))
            text->bindTo(*this).subscribe();
    if (Gui::button(Rect{0, 0, 50, 50}, "Start")) begin();
    if (Gui::button(Rect{50, 0, 50, 50}, "Reset")) message_.clear();
    Gui::textArea(Rect{0, 60, 300, 500}, message_);
    if (!err.empty()) Gui::textArea(Rect{0, 0, 600, 600}, err);
    showOwnButtons();
}

void FennicTest::showCalls() {
    const auto button = [](float x, float y, const char* name) { return Gui::button(Rect{x, y, 70, 50}, name); };
    const auto whole = [this](const char* name, const ScrArg& result) {
        write(base::format("call '{0}' -> {1}", name, result.I32()));
    };
    Fennic::FennicPlayer& script = *player_;
    if (button(250, 0, "funcAdd")) whole("funcAdd", script.call("funcAdd", 100, 200));
    if (button(325, 0, "funcAdd3")) whole("funcAdd3", script.call("funcAdd3", 100, 200, 300));
    if (button(400, 0, "funcAve10"))
        write(base::format("call 'funcAve10 -> {0}",
                           script.call("funcAve10", 100, 200, 300, 400, 500, 600, 700, 800, 900, 1000).F()));
    if (button(475, 0, "print")) script.call("print", "Click 'print' button !");
    if (button(550, 0, "cmFuncAdd")) whole("cmFuncAdd", script.call("cmFuncAdd", 500, 432));
    if (button(200, 50, "cmIncVal")) whole("cmIncVal", script.call("cmIncVal", 1));
}

// Those of the script go when they are pressed.
void FennicTest::showOwnButtons() {
    std::erase_if(guiButtonDataList_, [](const GUIButtonData& b) {
        return Gui::button(Rect{float(b.x), float(b.y), float(b.w), float(b.h)}, b.name);
    });
}

}

COMPONENT(Sandbox::FennicTest)
