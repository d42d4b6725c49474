// A script of the first language on its stage, which asks for the name that was typed before.
#include "scenario/legacy/Layouter.h"
#include "app/Configs.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Gui.h"
#include "scenario/legacy/Text.h"
#include "sound/Player.h"
#include "ui/text/UITextEx.h"

namespace Sandbox::LayouterTest {

using engine::Gui, engine::Rect;

// What a script can call is shared, and the first binding stays: who goes takes his own along.
class Bindings {
public:
    explicit Bindings(Script::Functions& functions) : functions_(functions) {}
    // Gives back only the names that this object bound itself; a name that somebody else had bound
    // before stays. The function table must outlive this object, which holds just a reference.
    ~Bindings() {
        for (const std::string& key : keys_) functions_.unregist(key);
    }
    template <class F>
    void bind(const char* name, F function) {
        // No key comes back where the name was not bound here, and then there is nothing to
        // remember.
        if (auto key = functions_.bind(name, std::move(function))) keys_.push_back(*key);
    }

private:
    Script::Functions& functions_;
    std::vector<std::string> keys_;
};

class LayouterTest : public ComponentEx {
public:
    // The player is set up first, since the bindings go into the functions of its current
    // environment. The bound function reads userName_ through this at the time of the call, so it
    // gives the name as it is then, and must be unbound before the component goes.
    void created() override {
        scriptPlayer_.setup(true, true, true);
        bindings_.emplace(scriptPlayer_.CurrentEnvironment()->Functions());
        bindings_->bind("getUserName", [this] { return userName_; });
    }
    void started() override { start(setupSound()); }
    // Clears the player before its function is taken away. The loader and the load targets are
    // shared by the whole program, so they are put back here; else later scripts would still be
    // looked for beside this scene.
    void destroyed() override {
        scriptPlayer_.clear();
        bindings_.reset();
        Script::Interpreter::loadLocalFile_g = Script::StanderdLibrary::loadLocalFile;
        chooseScripts(Configs::LoadTarget::Server);
    }

    void immediateGui() override {
        const std::string typed = Gui::textField(Rect{10, 10, 400, 30}, userName_, 128);
        // The field is still drawn after the decision, but what is typed then is dropped.
        if (!isDecidedName_) userName_ = typed;
        if (!Gui::button(Rect{64, 64, 128, 128}, isDecidedName_ ? "play" : "decide name")) return;
        // One button with two steps: the first press fixes the name and filters it once, each
        // later press plays the script.
        if (isDecidedName_) return play();
        isDecidedName_ = true;
        userName_ = Script::StringFilter::create({}, false).filter(userName_);
    }

private:
    static engine::Routine setupSound() { co_await Sound::Player::setupAsObservable(); }
    // Only the third target changes; the first two are the server in both cases.
    static void chooseScripts(Configs::LoadTarget from) {
        Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, from);
    }
    // Its scripts lie beside the scene.
    static Script::Interpreter::Text loadLocalFile(std::string fileName) {
        // A missing file gives an empty optional instead of a text.
        const auto file = engine::Resources::load<engine::TextAsset>("scenes/scripts/" + fileName);
        co_return file ? std::optional(std::string(file->text())) : std::nullopt;
    }
    void play() {
        // Loader and target are switched before the script is started, and only on play;
        // destroyed() undoes both.
        Script::Interpreter::loadLocalFile_g = loadLocalFile;
        chooseScripts(Configs::LoadTarget::Local);
        scriptPlayer_.play("test2_main", [] {});
    }

    Script::LayouterPlayer scriptPlayer_;
    std::optional<Bindings> bindings_;
    std::string userName_;
    bool isDecidedName_ = false;
};

// Adds the teller's object and name to the layout and lets scripts change them through two bound
// functions. These capture this, so destroyed() drops the bindings. Where a reference is empty,
// the call does nothing.
class TestLayout : public Script::LayoutComponents {
public:
    void fields(engine::Fields& f) override {
        LayoutComponents::fields(f);
        f("tellerObject_", tellerObject_, 0);
        f("tellerName_", tellerName_, 0);
    }
    void started() override {
        bindings_.emplace(Script::Environment(true, true).Functions());
        bindings_->bind("setTellerName", [this](std::string name) {
            if (tellerName_) tellerName_->setText(name);
        });
        bindings_->bind("setVisibleTellerName", [this](bool isVisible) {
            if (tellerObject_) tellerObject_->setActive(isVisible);
        });
    }
    void destroyed() override { bindings_.reset(); }

private:
    engine::Ref<engine::Object> tellerObject_;
    engine::Ref<::UI::UITextEx> tellerName_;
    std::optional<Bindings> bindings_;
};

}

COMPONENT(Sandbox::LayouterTest::LayouterTest)
COMPONENT(Sandbox::LayouterTest::TestLayout)
