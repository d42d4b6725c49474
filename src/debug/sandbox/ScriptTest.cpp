// The first script language outside of the game, and a text that comes letter by letter.
#include "app/Configs.h"
#include "core/ComponentEx.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "scenario/legacy/Player.h"
#include "scenario/legacy/Text.h"
#include <map>

namespace Sandbox::ScriptTest {

class ScriptTest : public ComponentEx {
public:
    void fields(engine::Fields& f) override { f("scriptFiles_", scriptFiles_); }
    void created() override;
    void destroyed() override;
    void immediateGui() override {
        if (engine::Gui::button(engine::Rect{64, 64, 128, 128}, "play")) scriptPlayer_.play("test1_main", [] {});
    }

    // All throw std::out_of_range for a script that the scene doesn't have.
    engine::Routine loadFile(std::string fileName, std::string /*resourceName*/) const {
        co_yield scriptList_.at(fileName);
    }
    std::string loadDevFile(const std::string& name) const { return std::string(scriptList_.at(name)->text()); }
    Script::Interpreter::Text loadLocalFile(std::string fileName) const { co_return loadDevFile(fileName); }

private:
    static void chooseScripts(Configs::LoadTarget from) {
        Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, from);
    }
    static Script::Functions::Answer waitMultiTap(int count) {
        while (int(engine::Input::touches().size()) < count) co_await engine::nextFrame();
        co_return Script::Value();
    }

    std::vector<engine::Ref<engine::TextAsset>> scriptFiles_;
    std::map<std::string, engine::Ref<engine::TextAsset>> scriptList_;
    Script::SimplePlayer scriptPlayer_;
};

void ScriptTest::created() {
    for (const auto& file : scriptFiles_)
        if (!scriptList_.emplace(file->name(), file).second)
            throw std::invalid_argument("two scripts are called " + file->name());
    scriptPlayer_.setup(true, true, true);
    Script::Functions& functions = scriptPlayer_.CurrentEnvironment()->Functions();
    functions.bind("getPlatformOS", [] { return std::string("Linux"); });
    functions.bind("waitMultiTap", waitMultiTap);
    Script::Interpreter::loadLocalFile_g = [this](std::string name) { return loadLocalFile(std::move(name)); };
    chooseScripts(Configs::LoadTarget::Local);
}

void ScriptTest::destroyed() {
    scriptPlayer_.stop();
    Script::Interpreter::loadLocalFile_g = Script::StanderdLibrary::loadLocalFile;
    chooseScripts(Configs::LoadTarget::Server);
}

class SampleStreamText : public ComponentEx {
public:
    void fields(engine::Fields& f) override {
        f("textMesh_", textMesh_);
        f("text_", text_);
    }
    void started() override { streamText_.Delay = 0.05f; }
    void eachUpdate() override {
        streamText_.update();
        if (orgText_ != text_) {
            streamText_.setText(text_);
            orgText_ = text_;
        }
        textMesh_->setText(streamText_.Text());
    }

private:
    engine::Ref<engine::Text> textMesh_;
    std::string text_;
    std::optional<std::string> orgText_;
    Script::StreamText streamText_;
};

}

COMPONENT(Sandbox::ScriptTest::ScriptTest)
COMPONENT(Sandbox::ScriptTest::SampleStreamText)
