#include "debug/ScenarioPage.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "net/webapi/records/CommonPlayer.h"
#include "scenario/Util.h"
#include "screens/minigames/volleyball/Volleyball.h"
#include "script/FunctionBinder.h"
#include "sound/CorePlayer.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"

namespace Debug {

COMPONENT(ScenarioPage)

using engine::Gui;

void ScenarioPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("player_", player_);
    f("scripts_", scripts_);
    f("seed_", seed_);
}

static engine::Routine setupSound() {
    if (!Sound::Player::IsValid()) co_await Sound::Player::setupAsObservable();
    Configs::SoundCorePlayer()->object()->getOrAdd<Sound::MirelVoicePlayer>()->setup();
    Singleton<Config::OptionParameters>::Instance()->setup(WebApi::Decoder::CommonSettingType()); // the usual volumes
}

void ScenarioPage::started() { start(setupSound()); }

void ScenarioPage::note(const std::string& what) {
    report_->setText(report_->text() + std::to_string(engine::Time::frame() - from_) + " " + what + "\n");
}

void ScenarioPage::play(const std::string& script, bool isComeback) {
    player_->request({.scriptId = script,
                      .onFinish = [this, script] { note(script + " is over"); },
                      .isFade = isComeback,
                      .isFrameVisible = true,
                      .additionalBinder =
                          [this](FunctionUtil::FunctionBinder& binder) {
                              binder.bindSA("note", [this](const ScrArg& text) {
                                  const auto figure =
                                      player_->getLinkedAvatarModels(Scenario::Util::convArgtoHash(text));
                                  if (!figure || !figure->provider()) return note(text.text().value_or(""));
                                  speaker_ = figure->provider()->object();
                                  lipMoves_ = 0;
                              });
                          },
                      .layouterParent = object(),
                      .isComeback = isComeback});
}

void ScenarioPage::immediateGui() {
    if (isPlaying_ || !Sound::MirelVoicePlayer::Instance()) return; // without it no voice would be loaded
    int count = 0;
    const int columns = std::max(1, engine::Screen::width() / 230);
    const float lowest = float(engine::Screen::height()) - 100;
    const auto button = [&](const char* name) {
        const int place = count++;
        return Gui::button({20 + 230 * float(place % columns), lowest - 90 * float(place / columns), 220, 80}, name);
    };
    for (const std::string& script : scripts_) {
        if (!button(script.c_str())) continue;
        report_->setText("");
        from_ = engine::Time::frame();
        if (script != "three at once")
            play(script, true);
        else
            for (const char* one : {"sample_moves", "sample_lines", "sample_short"}) play(one, false);
    }
}

// Below 0 the first of both shapes with which a mouth speaks shows, above 0 the second. A smile may use one, too.
static float mouthOf(const engine::Object& figure) {
    for (const auto* skin : figure.getAllInChildren<engine::SkinnedMeshRenderer>()) {
        const engine::Mesh* mesh = skin->sharedMesh();
        const int first = mesh ? mesh->blendShape("mouth_paku1") : -1,
                  second = mesh ? mesh->blendShape("mouth_paku2") : -1;
        if (first >= 0 && second >= 0) return skin->blendShapeWeight(second) - skin->blendShapeWeight(first);
    }
    return 0;
}

void ScenarioPage::watchLips() {
    constexpr int enough = 3; // changes
    const float mouth = speaker_ ? mouthOf(*speaker_) : 0;
    if (mouth == 0 || (mouth > 0) == (mouth_ > 0)) return;
    mouth_ = mouth;
    if (++lipMoves_ < enough) return;
    speaker_ = nullptr;
    note("her lips move");
}

void ScenarioPage::eachUpdate() {
    watchLips();
    if (std::exchange(isPlaying_, player_->IsPlaying()) != player_->IsPlaying())
        note(isPlaying_ ? "begins" : "the page is back");
    if (seed_ == 0 || match_) return;
    match_ = engine::Object::findFirst<Scenario::MiniGame::Volleyball::Body>();
    if (match_) match_->seed(uint32_t(seed_++)); // before its first lines are read
}

}
