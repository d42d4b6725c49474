/*
 * Plays queued scripts one at a time, as a routine that each update steps once. request() only
 * queues; eachUpdate() starts the newest request, and play() then loads the script, binds its
 * functions, updates it frame by frame and closes. A forced stop closes at once instead and drops
 * the routine. isClosed_ is shared by both ways to the end, so a second close finds nothing to do.
 */
#include "scenario/ScenarioPlayerBase.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "scenario/ScenarioPlayer.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"

namespace Scenario {

using engine::Routine;

ScenarioPlayerBase::ScenarioPlayerBase() = default;
ScenarioPlayerBase::~ScenarioPlayerBase() = default;

void ScenarioPlayerBase::created() {
    fennicPlayer_ = std::make_unique<Common::FennicScript::MirelFennicPlayerWrapper>();
}

engine::Transform* ScenarioPlayerBase::RootTransform() const {
    auto game = Game::Instance();
    return game ? game->SafeAreaRect() : nullptr;
}

// --- requests

void ScenarioPlayerBase::request(Request request) {
    scriptRequest_.push_back(std::make_shared<Request>(std::move(request)));
}

void ScenarioPlayerBase::stop(bool isForceClose) {
    stopRequest_ = true;
    if (fennicPlayer_) fennicPlayer_->stop();
    if (isForceClose) forceClose();
}

void ScenarioPlayerBase::forceClose() {
    Routine closing = close(true);
    current_ = {}; // it may be what runs now
    closing.drain();
}

void ScenarioPlayerBase::stopAndRequestClear(bool isForceClose) {
    scriptRequest_.clear();
    stop(isForceClose);
}

// request_ outlives its play, so this also repeats a scene that is over. The copy has the same
// onFinish, which is called again when the repeat ends.
void ScenarioPlayerBase::stopAndRestart() {
    if (!request_) return;
    Request again = *request_;
    stop(true);
    request(std::move(again));
}

const std::string& ScenarioPlayerBase::CurrentScriptId() const {
    static const std::string none;
    return request_ ? request_->scriptId : none;
}

void ScenarioPlayerBase::addBindFunction(const std::string& bindName, const FunctionUtil::FunctionBinder& binder) {
    if (fennicPlayer_) fennicPlayer_->addFunction(bindName, binder);
}

void ScenarioPlayerBase::removeBindFunction(const std::string& bindName) {
    if (fennicPlayer_) fennicPlayer_->removeFunction(bindName);
}

// --- a play

void ScenarioPlayerBase::eachUpdate() {
    if (!scriptRequest_.empty() && !current_) {
        // With A, B and C requested in one frame, C starts, while A and B only have their onFinish
        // called, in that order.
        const auto waiting = std::exchange(scriptRequest_, {});
        current_ = play(waiting.back());
        stopRequest_ = false;
        for (size_t i = 0; i + 1 < waiting.size(); ++i)
            if (waiting[i]->onFinish) waiting[i]->onFinish();
        scriptRequest_.clear(); // what these have asked for would end the newer scene
    } else if (!scriptRequest_.empty() && !std::exchange(stopRequest_, true)) {
        fennicPlayer_->stop();
    }
    // Taken before the step: the frame in which a play ends still counts as playing, so a waiting
    // request follows without a false in between.
    const bool isPlaying = bool(current_);
    if (isPlaying && !current_.step()) current_ = {};
    IsPlayingAsObservable = isPlaying;
}

Routine ScenarioPlayerBase::play(std::shared_ptr<Request> request) {
    request_ = request;
    isClosed_ = false;
    try {
        co_await open();
        if (!stopRequest_) // nobody wants it any more
            while (scriptUpdate()) co_await engine::nextFrame();
    } catch (const std::exception& e) { // the player is back on her page all the same
        Diagnostics::Error::stop(request->scriptId + ": " + e.what());
    }
    // Stands behind the handler, where co_await isn't allowed; a script that failed is closed like
    // one that ended.
    co_await close(false);
}

Routine ScenarioPlayerBase::open() { co_await loadScript(); }

Routine ScenarioPlayerBase::loadScript() {
    if (!request_) co_return;
    const auto request = request_;
    LoadEffect loading = onLoadEffect();
    co_await fennicPlayer_->setup(request->scriptId, isUseCache_, request->constValue);
    if (loading) loading->Dispose();
    fennicPlayer_->setRenderMessageCallback(
        [self = engine::Ref<ScenarioPlayerBase>(this)](std::string message) { return self->renderMessage(message); });
    FunctionUtil::FunctionBinder functions;
    bind(functions);
    if (request->additionalBinder) request->additionalBinder(functions);
    fennicPlayer_->addFunction("ScenarioPlayer", functions);
    // Reached only when setup and binding didn't throw: after a failure, an earlier cacheClear()
    // still holds for the next try.
    isUseCache_ = true;
}

// While paused this reports true without touching the script, so play() goes on waiting instead of
// closing.
bool ScenarioPlayerBase::scriptUpdate() { return !isUpdate_ || fennicPlayer_->update(); }

Routine ScenarioPlayerBase::close(bool) {
    if (!isOpen()) co_return;
    isClosed_ = true; // the callback may stop it once more
    if (auto finished = request_->onFinish) finished();
    unloadResources();
}

}
