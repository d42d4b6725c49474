#include "debug/ScriptPage.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "engine/Time.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "scenario/Util.h"
#include "scenario/stage/Movie.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "sound/Player.h"

namespace Debug {

COMPONENT(ScriptPage)

using engine::Gui;

static engine::Ref<ScriptPage> page_g;

ScriptPage::ScriptPage() = default;
ScriptPage::~ScriptPage() = default;

void ScriptPage::fields(engine::Fields& f) { f("report_", report_); }

void ScriptPage::created() { page_g = this; }

void ScriptPage::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSA("note", [](const ScrArg& text) {
        if (page_g) page_g->note(text.text().value_or("an object"));
    });
}

void ScriptPage::note(const std::string& what) {
    report_->setText(report_->text() + std::to_string(engine::Time::frame() - from_) + " " + what + "\n");
}

void ScriptPage::immediateGui() {
    constexpr const char* scripts[] = {"sample_talk", "sample_fails", "sample_nobody"};
    for (int i = 0; i < 3; ++i) {
        if (!Gui::button({20.f + 230.f * static_cast<float>(i), 1180, 220, 80}, scripts[i]) || run_.isRunning())
            continue;
        run_ = start(play(scripts[i]));
    }
    if (Gui::button({20, 1080, 220, 80}, isLocal_ ? "from texts" : "from the bundle")) {
        isLocal_ = !isLocal_;
        using Target = Configs::LoadTarget;
        Configs::setLoadTargets(Target::Server, Target::Server, isLocal_ ? Target::Local : Target::Server);
        player_.reset();
    }
    if (Gui::button({250, 1080, 220, 80}, "movie") && !run_.isRunning()) run_ = start(showMovie());
    if (!line_.empty() && Gui::button({60, 860, 600, 160}, line_)) line_.clear();
}

engine::Routine ScriptPage::play(std::string script) {
    report_->setText("");
    if (!player_) player_ = std::make_unique<Common::FennicScript::MirelFennicPlayerWrapper>();
    co_await player_->setup(script, true, {{StartLabel, std::string("begin")}});
    FunctionUtil::FunctionBinder functions;
    bind(functions);
    player_->addFunction("ScriptPage", functions);
    player_->setRenderMessageCallback([this](std::string text) { return showLine(std::move(text)); });
    from_ = engine::Time::frame();
    while (player_->update()) co_await engine::nextFrame();
    note("over");
}

engine::Routine ScriptPage::showMovie() {
    report_->setText("");
    if (!Sound::Player::IsValid()) co_await Sound::Player::setupAsObservable();
    from_ = engine::Time::frame();
    const auto settings = [] {
        return std::string(Sound::Player::IsBgmEnable() ? ", music on" : ", music off") + ", sleep " +
               std::to_string(engine::device().sleepTimeout);
    };
    note("movie begins" + settings());
    const std::string url = Configs::AssetPathConverter()->convertPath("mov_sample.webm", "", true);
    co_await Common::Movie::Player::loadAndPlay(url, transform());
    Common::Movie::Player::delete_();
    co_await engine::nextFrame();
    note("movie is over" + settings());
}

engine::Routine ScriptPage::showLine(std::string text) {
    line_ = Scenario::Util::convMessage(text);
    note("says " + text);
    while (!line_.empty()) co_await engine::nextFrame();
}

}
