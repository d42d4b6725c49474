/*
 * Two players for scenes that run inside home: one for the character in front, one for small
 * games. On open each finds the home player it is linked to, before the base class opens, and
 * drops it on close. The action player also hides chat texts and calms the avatar's face as it
 * ends.
 */
#include "screens/home/scene/HomePlayers.h"
#include "core/Diagnostics.h"
#include "scenario/view/TextSystem.h"
#include "screens/home/scene/ScenarioPlayerHome.h"

namespace Scenario {

using engine::Routine;

COMPONENT(ScenarioPlayerHomeAction)
COMPONENT(ScenarioPlayerHomeGame)

static ScenarioPlayerHome* homeOf(ScenarioPlayer* parent) {
    // A null parent passes through as null, while a parent of another type stops with an error, so
    // callers still have to test the result.
    auto* home = dynamic_cast<ScenarioPlayerHome*>(parent);
    if (parent && !home) Diagnostics::Error::stop(""); // only home begins these scenes
    return home;
}

static std::vector<TextSystem::Base*> textsIn(const ScenarioPlayer::Objects& objects) {
    std::vector<TextSystem::Base*> texts;
    for (auto& [id, object] : objects)
        if (object->Type == ScenarioPlayer::ObjType::MsgSystem && object->Obj)
            if (auto* text = object->Obj->get<TextSystem::Base>()) texts.push_back(text);
    return texts;
}

bool ScenarioPlayerHomeAction::isUIVisibled() const {
    return std::ranges::any_of(textsIn(otherModels_), [](auto* text) { return text->IsVisibled(); });
}

void ScenarioPlayerHomeAction::closeUIModule() {
    for (auto* text : textsIn(otherModels_)) text->hide();
}

Routine ScenarioPlayerHomeAction::open() {
    parent_ = homeOf(linkedParent());
    co_await ScenarioPlayer::open();
}

Routine ScenarioPlayerHomeAction::close(bool forceClose) {
    // A close without an open scene must not reach the avatar's face.
    if (!isOpen()) co_return;
    // The wait gives the texts time to hide; a forced close skips both.
    if (!forceClose) {
        closeUIModule();
        co_await waitSec(0.5f, nullptr);
    }
    // Needs parent_, so it comes before that is cleared.
    if (parent_) stopAvatarFace(parent_->getFocusAvatarHandle(), 0.25f);
    parent_ = nullptr;
    co_await ScenarioPlayer::close(forceClose);
}

bool ScenarioPlayerHomeAction::playAvatarAnim(base::Hash handle, base::Hash state, float transDuration,
                                              float normalizedTime) {
    // Without a parent nothing blocks the animation.
    if (parent_ && !parent_->isScriptEventEnabled()) return false;
    return ScenarioPlayer::playAvatarAnim(handle, state, transDuration, normalizedTime);
}

Routine ScenarioPlayerHomeGame::open() {
    parent_ = homeOf(linkedParent());
    co_await ScenarioPlayer::open();
}

Routine ScenarioPlayerHomeGame::close(bool forceClose) {
    parent_ = nullptr;
    co_await ScenarioPlayer::close(forceClose);
}

}
