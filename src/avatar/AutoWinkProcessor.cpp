/*
 * Makes a face wink at random intervals by moving its blend shapes. `play` reads the weights that
 * the face shows at that moment and decides from them whether winking makes sense. After that
 * `update` drives two states: `onIdle` waits and `onWink` sets weights until the lids are open
 * again. The weights are read once, so `play` is needed again when the expression has changed.
 */
#include "avatar/AutoWinkProcessor.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "math/NTweener.h"
#include "tables/avatar/FacialsettingTableAccessor.h"

namespace Common::Avatar {

using StateMachineBase::FSMBase;

static constexpr const char* Lids = "eyes_pati";
// A wink lasts 0.215 seconds, so with this limit it takes at least four frames, and one slow frame
// can't swallow it.
static constexpr float MostStep = 0.06f;                       // seconds that a wink goes on in one frame
static constexpr float ShortestPause = 0.5f, LongestPause = 3; // seconds between two
static constexpr float CloseSeconds = 0.1f, OpenSeconds = 0.115f;

AutoWinkProcessor::AutoWinkProcessor(engine::SkinnedMeshRenderer* face) : targetMesh_(face) {
    const auto settings = Singleton<FacialsettingTableAccessor>::Instance();
    // Without a face or a mesh the map stays empty and `main_.index` stays -1, which keeps
    // `update` from doing anything.
    if (const engine::Mesh* mesh = face ? face->sharedMesh() : nullptr)
        for (size_t i = 0; i < mesh->blendShapes.size(); ++i)
            if (const std::string& name = mesh->blendShapes[i].name;
                name.starts_with("eyes_") && settings->containsKey(name) &&
                (settings->getSyncFlag(name) || !settings->getCoexistenceFlag(name)))
                winkShapeIndexMap_[name] = int(i);
    if (const auto lids = winkShapeIndexMap_.find(Lids); lids != winkShapeIndexMap_.end()) main_.index = lids->second;
}

void AutoWinkProcessor::play() {
    calcWinkParam();
    state_.transition(FSMBase::state<&AutoWinkProcessor::onIdle>(this));
}
void AutoWinkProcessor::reset() {
    isAutoWink_ = false;
    // Keeps the index; the weights return to 0 and 100.
    main_ = {main_.index};
    other_ = {};
    state_.transition(FSMBase::state<&AutoWinkProcessor::onIdle>(this));
}
void AutoWinkProcessor::update() {
    if (main_.index >= 0 && isAutoWink_) state_.update();
}

void AutoWinkProcessor::calcWinkParam() {
    if (main_.index < 0 || !targetMesh_) return;
    float largest = 0;
    for (const auto& [name, index] : winkShapeIndexMap_)
        largest = std::max(largest, targetMesh_->blendShapeWeight(index));
    const float lids = targetMesh_->blendShapeWeight(main_.index);
    main_ = {main_.index, lids, 100};
    other_ = {};
    isAutoWink_ = lids < 99;
    // With lids at 30 and another shape at 30.5 the lids move alone; with the other at 80 it
    // becomes `other_`.
    if (largest - lids < 1) return; // of nearly equal ones the lids count
    for (const auto& [name, index] : winkShapeIndexMap_) {
        const float weight = targetMesh_->blendShapeWeight(index);
        if (weight < largest) continue;
        // It closes towards 0: while the lids go to 100 this shape fades out, then both return.
        other_ = {index, weight, 0};
        // Replaces the answer that the lids gave. A shape at full weight prevents winks unless the
        // table lets it coexist.
        isAutoWink_ = weight < 100 || Singleton<FacialsettingTableAccessor>::Instance()->getCoexistenceFlag(name);
        return;
    }
}

void AutoWinkProcessor::set(const Shape& shape, float weight) {
    if (targetMesh_ && shape.index >= 0) targetMesh_->setBlendShapeWeight(shape.index, weight);
}

int AutoWinkProcessor::onIdle(int signal) {
    if (signal == FSMBase::Signal::ENTER) idleTimeCnt_ = 0;
    // While `Enable` is off the pause isn't counted either; a wink under way still finishes.
    if (signal != FSMBase::Signal::EXECUTE || !Enable) return 0;
    idleTimeCnt_ += AppTime::DeltaTime();
    if (idleTimeCnt_ <= ShortestPause) return 0;
    // Up to 0.5 seconds there is no wink, then a chance of one in a hundred each frame, and from 3
    // seconds on it is certain.
    if (idleTimeCnt_ < LongestPause && engine::Random::range(0.f, 100.f) < 99) return 0;
    state_.transition(FSMBase::state<&AutoWinkProcessor::onWink>(this));
    set(main_, main_.open);
    return 0;
}

float AutoWinkProcessor::weightAt(const Shape& shape, float time) const {
    // Closing is linear, opening starts slowly. From 20 to 100, 0.05 seconds gives 60, 0.1 gives
    // 100, and from 0.215 on it is 20 again.
    if (time <= CloseSeconds) return engine::lerp(shape.open, shape.close, time / CloseSeconds);
    const float opened = std::min((time - CloseSeconds) / OpenSeconds, 1.f);
    return PMath::NTweener::easeInQuad(shape.close, shape.open, opened);
}

int AutoWinkProcessor::onWink(int signal) {
    if (signal == FSMBase::Signal::ENTER) winkTimeCnt_ = 0;
    if (signal != FSMBase::Signal::EXECUTE) return 0;
    winkTimeCnt_ += std::min(MostStep, AppTime::DeltaTime());
    set(main_, weightAt(main_, winkTimeCnt_));
    set(other_, weightAt(other_, winkTimeCnt_));
    // Tested after the weights are set, so the last frame has already put the open ones back.
    if (winkTimeCnt_ > CloseSeconds + OpenSeconds) state_.transition(FSMBase::state<&AutoWinkProcessor::onIdle>(this));
    return 0;
}

}
