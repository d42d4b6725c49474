/*
 * Runs the timed changes of a scene, one step per update. Moves, scalings, turns and shakes of a
 * node go to its NTOperator, which gathers what its actions write and then places the node once;
 * other numbers go to a plain list. Each action is a callback that gets its status and returns
 * true when it is over, so stopping and skipping only set a flag that the next step acts on. The
 * plain list is stepped first, the nodes after it, and callbacks may add actions or clear them
 * all.
 */
#include "scenario/NodeActions.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Object.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "math/BezierCurve.h"
#include "scenario/stage/ScenarioNode.h"
#include "scenario/view/NodeAttribute.h"

namespace Scenario {

using engine::clamp01, engine::Vector3;
using Status = NTFunc::Status;

static float frameStep() { return Timer::Statics::fixedDeltaT(2, false); }

// From the newest to the oldest, so that of two which write the same the older one counts. Each may add others.
static void stepAll(std::vector<std::shared_ptr<NTFunc>>& list) {
    // Counting down by index stands growth during a step: with three entries, one added by the
    // last lands at index 3 and has its first turn next time.
    for (size_t i = list.size(); i-- > 0;) {
        if (i >= list.size()) continue; // one has cleared the list
        // The copy keeps the action alive while it runs, even if it clears the list.
        const auto func = list[i];
        if (!func->func(func->status)) continue;
        std::erase(list, func);
    }
}

// --- one node

NTOperator::NTOperator(engine::Object& node) {
    // A ScenarioNode has a transform for each purpose, so a shake can't disturb the position; on a
    // plain object all four are one, and place() has to add position and shake up.
    if (auto* layers = node.get<PageCommon::ScenarioNode>())
        target_ = {layers->Position()->transform(), layers->Scale()->transform(), layers->Rotate()->transform(),
                   layers->Shake()->transform()};
    else
        target_ = {node.transform(), node.transform(), node.transform(), node.transform()};
}

void NTOperator::setStatus(Status status) {
    for (auto& func : ntfList_) func->status = status;
}

bool NTOperator::anyNoSkip() const {
    return std::any_of(ntfList_.begin(), ntfList_.end(), [](auto& func) { return func->isNoSkip(); });
}

void NTOperator::update() {
    if (ntfList_.empty()) return;
    stepAll(ntfList_);
    place();
}

void NTOperator::update(const std::function<void()>& write) {
    stepAll(ntfList_);
    write();
    place();
}

void NTOperator::place() {
    auto& [pos, scale, rot, shake] = variation_;
    if (target_.pos != target_.shake) {
        if (pos && target_.pos) target_.pos->setLocalPosition(*pos);
        if (shake && target_.shake) target_.shake->setLocalPosition(*shake);
    } else if (target_.pos && (pos || shake)) {
        // Kept in variation_, so that later frames add to the same rest. With rest 5, offsets 0.2
        // and -0.1 give 5.2 and 4.9; reading the shaken position again would give 5.1.
        if (!pos) pos = target_.pos->localPosition(); // where it rests
        target_.pos->setLocalPosition(*pos + shake.value_or(Vector3()));
    }
    if (scale && target_.scale) target_.scale->setLocalScale(*scale);
    if (rot && target_.rot) target_.rot->setLocalAngles(*rot);
    // Once nothing runs, the node may be placed by others, and the next shake must read its rest
    // anew.
    if (ntfList_.empty()) variation_ = {};
}

// --- curves

const NodeActions::Ease* NodeActions::findEase(const std::string& name) {
    using N = PMath::NTweener;
    // Built once and never changed, so actions can keep the pointers that findEase returns.
    static const std::unordered_map<std::string, Ease> eases = {
#define EASE(name) {#name, N::name}
        EASE(clerp),
        EASE(easeIn),
        EASE(easeInBack),
        EASE(easeInBounce),
        EASE(easeInCirc),
        EASE(easeInCubic),
        EASE(easeInExpo),
        EASE(easeInOut),
        EASE(easeInOutBack),
        EASE(easeInOutBounce),
        EASE(easeInOutCirc),
        EASE(easeInOutCubic),
        EASE(easeInOutExpo),
        EASE(easeInOutQuad),
        EASE(easeInOutQuart),
        EASE(easeInOutQuint),
        EASE(easeInOutSine),
        EASE(easeInQuad),
        EASE(easeInQuart),
        EASE(easeInQuint),
        EASE(easeInSine),
        EASE(easeOut),
        EASE(easeOutBack),
        EASE(easeOutBounce),
        EASE(easeOutCirc),
        EASE(easeOutCubic),
        EASE(easeOutExpo),
        EASE(easeOutQuad),
        EASE(easeOutQuart),
        EASE(easeOutQuint),
        EASE(easeOutSine),
        EASE(linear),
        EASE(spring),
#undef EASE
        {"easeInElastic", N::easeInElasticTweenerFunc(1, 1)},
        {"easeOutElastic", N::easeOutElasticTweenerFunc(1, 1)},
        {"easeInOutElastic", N::easeInOutElasticTweenerFunc(1, 1)},
        {"easeInPoweredX", N::easeInPoweredXTweenerFunc(3)},
        {"easeOutPoweredX", N::easeOutPoweredXTweenerFunc(3)},
        {"easeInOutPoweredX", N::easeInOutPoweredXTweenerFunc(3)},
        {"easeInPoweredLinear", N::easeInPoweredLinearTweenerFunc(3)},
        {"easeOutPoweredLinear", N::easeOutPoweredLinearTweenerFunc(3)},
        {"easeInOutPoweredLinear", N::easeInOutPoweredLinearTweenerFunc(3)},
    };
    const auto found = eases.find(name);
    if (found != eases.end()) return &found->second;
    Diagnostics::Error::warn(" 指定したeaseTypeは対応していません。 :" + name);
    return nullptr;
}

NTFunc::Attribute NodeActions::attributeOf(const engine::Object* node) {
    const auto* attribute = node ? node->get<NodeAttribute>() : nullptr;
    return attribute && attribute->type == NodeAttribute::NoSkip ? NTFunc::NoSkip : NTFunc::None;
}

// A step that goes from 0 to 1 in so many seconds, one frame ahead.
static auto timed(float sec, std::function<void(float share, bool isSkip)> onStep) {
    // t lives on in the closure between calls. With steps of 0.25 and sec 1, it starts at 0.25 and
    // the shares are 0.5, 0.75 and 1: three calls.
    return [sec, onStep = std::move(onStep), t = frameStep()](Status status) mutable {
        t += frameStep();
        const float share = clamp01(t / sec);
        // A skip jumps to 1; a stop still writes the share reached by now, and both end the
        // action.
        onStep(status == Status::Skip ? 1 : share, status == Status::Skip);
        return status != Status::Play || share >= 1;
    };
}

// --- actions

void NodeActions::play(base::Hash id, engine::Object& node, Channel channel, const Points& points, const Way& way,
                       Ended ended) {
    NTOperator& mover = operatorOf(id, node);
    const auto place = [to = &mover, channel, points](float v) { // the operator outlives its actions
        const Vector3 at = PMath::BezierCurve::evaluate(points, v);
        if (channel == Channel::Pos)
            to->setPos(at);
        else if (channel == Channel::Scale)
            to->setScale(at);
        else
            to->setRot(at);
    };
    // Only timed actions need a curve. An unknown name then moves nothing but still calls ended,
    // so that whoever waits for it can go on.
    const Ease* ease = way.sec > 0 ? findEase(way.easeType) : nullptr;
    if (!ease) {
        if (way.sec <= 0) mover.update([&] { place(1); }); // what still moves it would write over it
        if (ended) ended();
        return;
    }
    auto step = timed(way.sec, [place, ease](float share, bool) { place((*ease)(0, 1, share)); });
    mover.addFunc({id,
                   [step, ended](Status status) mutable {
                       if (!step(status)) return false;
                       // Also after a stop or a skip, since step returns true for these too.
                       if (ended) ended();
                       return true;
                   },
                   attributeOf(&node)});
}

void NodeActions::playNumber(base::Hash id, NTFunc::Attribute attribute, float src, float des, const Way& way,
                             std::function<void(float value)> onStep) {
    // Unlike playLinear, a timed run writes nothing before its first update, and with an unknown
    // ease nothing at all.
    if (way.sec <= 0) return onStep(des);
    if (const Ease* ease = findEase(way.easeType))
        add({id, timed(way.sec, [=](float share, bool) { onStep((*ease)(src, des, share)); }), attribute});
}

void NodeActions::playLinear(base::Hash id, NTFunc::Attribute attribute, float src, float des, float sec,
                             std::function<void(float value)> onStep) {
    onStep(sec > 0 ? src : des);
    if (sec > 0) add({id, timed(sec, [=](float share, bool) { onStep(src + (des - src) * share); }), attribute});
}

namespace {

// How strong a shake is, frame by frame.
struct Tremor {
    NodeActions::Shake kind;
    float sec;
    float t = 0, strength = 1;
    bool isForward = true, isFinished = false;

    float step(Status status) {
        t += frameStep();
        if (status == Status::Skip) isFinished = true;
        return kind.isHeld ? hold(status) : pass(status);
    }

private:
    float hold(Status status) {
        // Dividing by strength keeps the slope the same both ways. With sec 2, a stop at level 0.5
        // makes strength 0.5, and the fall takes 1 second.
        const float share = sec > 0 ? clamp01(t / (sec * strength)) : 1;
        const float level = (isForward ? share : 1 - share) * strength;
        if (status != Status::Play) {
            // The exchange lets only the first frame after the stop restart the clock, as the
            // status stays set.
            if (std::exchange(isForward, false)) t = 0, strength = level;
        }
        if (level <= 0 && !isForward) isFinished = true;
        return level;
    }
    float pass(Status status) {
        const float share = sec > 0 ? clamp01(t / sec) : isForward;
        const float level = isForward ? share : 1 - share;
        // One end of the way. A ping-pong turns at the top and is over at the bottom; a loop
        // starts again and ends by stop or skip only.
        if (isForward ? level >= 1 : level <= 0) {
            if (!kind.isLoop) isFinished = isFinished || !kind.isPingPong || !isForward;
            if (kind.isPingPong) isForward = !isForward;
            t = 0;
        }
        if (status != Status::Play) isFinished = true;
        return level;
    }
};

}

void NodeActions::playShake(base::Hash id, engine::Object& node, const Points& widths, const Way& way, Shake kind,
                            Ended ended) {
    const Ease* ease = findEase(way.easeType);
    if (!ease) {
        if (ended) ended();
        return;
    }
    NTOperator& mover = operatorOf(id, node);
    // A ping-pong rises and falls within way.sec, so each direction gets half of it.
    auto step = [to = &mover, ease, widths, ended,
                 tremor = Tremor{kind, kind.isPingPong ? way.sec / 2 : way.sec}](Status status) mutable {
        const float level = tremor.step(status);
        // The first point is the offset at rest, so widths must not be empty.
        const Vector3 rest = widths.front(), most = PMath::BezierCurve::evaluate(widths, level);
        Vector3 offset = rest;
        // The last step leaves the loop out and so ends exactly at rest.
        for (int axis = 0; axis < 3 && !tremor.isFinished; axis++) {
            const float width = (*ease)(rest[axis], most[axis], level);
            offset[axis] = engine::Random::range(-width, width);
        }
        to->setShake(offset);
        if (tremor.isFinished && ended) ended();
        return tremor.isFinished;
    };
    mover.addFunc({id, std::move(step), attributeOf(&node)});
}

NTOperator& NodeActions::operatorOf(base::Hash id, engine::Object& node) {
    auto& known = nodeNTFuncList_[id];
    // A node made anew under the same id gets a fresh operator; the actions of the old one go with
    // it, without a call to ended.
    if (!known || known->IsMissingTarget()) known = std::make_shared<NTOperator>(node);
    return *known;
}

// --- all of them

void NodeActions::setStatus(base::Hash id, Status status) {
    for (auto& func : ntFuncList_)
        if (func->id == id) func->status = status;
    if (auto* mover = nodeNTFuncList_.find(id)) (*mover)->setStatus(status);
}

void NodeActions::skipAll() {
    for (auto& func : ntFuncList_)
        if (!func->isNoSkip()) func->status = Status::Skip;
    // One NoSkip action spares all the others of its node; in the plain list each counts for
    // itself.
    for (auto& [id, mover] : nodeNTFuncList_)
        if (!mover->anyNoSkip()) mover->setStatus(Status::Skip);
}

bool NodeActions::holdsAdvance() const {
    return std::any_of(ntFuncList_.begin(), ntFuncList_.end(), [](auto& func) { return !func->isNoSkip(); }) ||
           std::any_of(nodeNTFuncList_.begin(), nodeNTFuncList_.end(),
                       [](auto& entry) { return entry.second->anyNoSkip(); });
}

void NodeActions::update() {
    stepAll(ntFuncList_);
    std::vector<std::shared_ptr<NTOperator>> movers; // an action's end may bring new ones
    for (auto& [id, mover] : nodeNTFuncList_) movers.push_back(mover);
    for (auto& mover : movers) mover->update();
    nodeNTFuncList_.eraseIf([](auto& entry) { return entry.second->IsMissingTarget(); });
}

void NodeActions::clear() {
    // What is dropped here doesn't get its ended called.
    ntFuncList_.clear();
    nodeNTFuncList_ = {};
}

}
