#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "screens/minigames/drag/DragAction.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

COMPONENT(Scenario::MiniGame::DragAction::Nadenade::Body)
COMPONENT(Scenario::MiniGame::DragAction::Nadenade::Gauge)

namespace Scenario::MiniGame::DragAction::Nadenade {

using engine::Routine, engine::Vector2, engine::clamp01;
using Sound::Player;

// --- the heart

void Gauge::fields(engine::Fields& f) {
    f("gaugeObj_", gaugeObj_);
    f("gaugeRectObj_", gaugeRectObj_);
    f("particleObj_", particleObj_);
    f("areaRect_", areaRect_);
    f("gaugeRect_", gaugeRect_);
    f("cg_", cg_);
    f("iconCg_", iconCg_);
    f("fadeInDuration_", fadeInDuration_);
}

void Gauge::setup() {
    setParticle(false);
    setVisible(true);
    gaugeRectObj_->setActive(false);
    gaugeObj_->setActive(false);
}
void Gauge::setValue(float share) {
    if (iconCg_) iconCg_->setAlpha(share);
    gaugeRect_->setOffsetMax({0, areaRect_->size().y * share});
}
void Gauge::setVisible(bool isVisible) {
    if (std::exchange(isVisible_, isVisible) != isVisible) timeCnt_ = 0;
}
void Gauge::setActive(bool isActive) { gaugeObj_->setActive(isActive); }
void Gauge::setParticle(bool isShown) {
    if (particleObj_) particleObj_->setActive(isShown);
}
void Gauge::close(float delay) {
    closeDisp_ = engine::timer(delay).bindTo(*this).subscribe([this](auto) { setVisible(false); });
}

void Gauge::eachUpdate() {
    cg_->setAlpha(clamp01((isVisible_ ? timeCnt_ : 1 - timeCnt_) / fadeInDuration_));
    timeCnt_ += engine::Time::delta();
    gaugeRectObj_->setActive(gaugeRect_->size().y > 0);
}

// --- set-up

Body::Body() = default;
Body::~Body() = default;

void Body::NadenadeCollider::fields(engine::Fields& f) {
    f("col", col);
    f("insideChecker", insideChecker);
}
void Body::FrameIOParam::fields(engine::Fields& f) {
    f("nodeName", nodeName);
    f("offset", offset);
}
void Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("nadenadeCol_", nadenadeCol_);
    f("frameIOParam_", frameIOParam_);
    f("onStage_", onStage_);
    f("guideText_", guideText_);
    f("guideAnim_", guideAnim_);
    f("hand_", hand_);
    f("col_", col_);
    f("gauge_", gauge_);
    f("minValue_", minValue_);
    f("seInterval_", seInterval_);
}

void Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    setEnableInput(false);
    col_->setActive(false);
    for (const auto& each : onStage_) each->setLayerOfBranch(engine::Layers::named("Default"));
    for (const FrameIOParam& each : frameIOParam_) {
        engine::Object* node = player->findNode(base::hashName(each.nodeName));
        if (!node || !node->rect()) continue;
        const Vector2 at = node->rect()->anchoredPosition();
        decorations_.push_back({node->rect(), at, at + each.offset});
    }
    setGuide(false);
    gauge_->setup();
}

void Body::setupMsg() { guideText_->setText(getMsg("Guide")); }
void Body::setGuide(bool isShown) {
    if (guideAnim_) guideAnim_->setFlag("Show", isShown);
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    const auto text = [](const ScrArg& arg) { return arg.Str().value_or(""); };
    binder.bindSA(BinderPrefix() + "setup",
                  [=, this](const ScrArg& who, const ScrArg& drag, const ScrArg& end, const ScrArg& idle) {
                      handle_ = Util::convArgtoHash(who);
                      dragAnimId_ = text(drag);
                      endAnimId_ = text(end);
                      notDragAnimId_ = text(idle);
                      hand_->setActive(false);
                      gauge_->setup();
                  });
    binder.bindSA(BinderPrefix() + "setParam", [this](const ScrArg& distance, const ScrArg& add, const ScrArg& sub,
                                                      const ScrArg& most, const ScrArg& visible) {
        dragDistance_ = distance.F();
        addValue_ = add.F();
        subValue_ = sub.F();
        gaugeMax_ = most.F();
        visibleTime_ = visible.F();
    });
    binder.bindSA(BinderPrefix() + "debugMode", [this] { showDebugArea(); });
    binder.bindSA(BinderPrefix() + "setupCollider",
                  [this](const ScrArg& x, const ScrArg& y, const ScrArg& width, const ScrArg& height) {
                      col_->rect()->setAnchoredPosition({x.F(), y.F()});
                      col_->rect()->setSizeDelta({width.F(), height.F()});
                  });
    binder.bindSA(BinderPrefix() + "reset", [] {});
    binder.bindSA(BinderPrefix() + "open", [this] {
        setEnableInput(true);
        setGuide(true);
    });
    binder.bindSA(BinderPrefix() + "close", [this] {
        setEnableInput(false);
        setGuide(false);
        gauge_->close(visibleTime_);
    });
    binder.bindSAE(BinderPrefix() + "play", [this] { return play(); });
    binder.bindSA(BinderPrefix() + "result", [] { return ScrArg::ret(0); });
}

void Body::showDebugArea() {
    engine::Object* area = engine::Object::createRect("DebugArea", col_->rect());
    area->rect()->setAnchors({0, 0}, {1, 1});
    area->rect()->setOffsetMin({});
    area->rect()->setOffsetMax({});
    area->add<engine::Image>()->setColour({1, 1, 0, 0.5019608f});
}

// --- a play

void Body::animate(const std::string& state, float seconds) const {
    if (player_) player_->playAvatarAnim(handle_, base::hashName(state), seconds, 0);
}

Routine Body::play() {
    col_->setActive(true);
    gaugeValue_ = minValue_;
    gauge_->setActive(true);
    gauge_->setVisible(true);
    isPlay_ = true;
    while (isPlay_) co_await engine::nextFrame();
    animate(endAnimId_, 0.4f);
    hand_->setActive(false);
    col_->setActive(false);
    isTouch_ = isDrag_ = false;
}

void Body::eachUpdate() {
    const float dt = engine::Time::delta();
    if (isPlay_) {
        bool isInside = false;
        for (const NadenadeCollider& each : nadenadeCol_) isInside |= each.insideChecker->IsPointerInside();
        fInput_.update(isInside);
        const bool isDragged = fInput_.IsLastDragged;
        fInput_.reset(); // each frame is a stroke of its own
        isDragged ? stroke(fInput_.LastDraggedParam, dt) : rest(dt);
        if (gaugeValue_ >= gaugeMax_) {
            Player::playSE("adv_bgh_heart_pop");
            isAside_ = false;
            gauge_->setParticle(false);
            isPlay_ = false;
        }
    }
    moveDecorations(dt);
}

void Body::stroke(const InputSystem::FingerInput::DraggedParam& drag, float dt) {
    if (!std::exchange(isTouch_, true)) animate(dragAnimId_, 0.4f);
    Vector2 at;
    engine::Canvas* canvas = engine::Canvas::of(*this);
    if (engine::screenToLocal(*rectTransform(), drag.dstPos, canvas ? canvas->worldCamera() : nullptr, at))
        hand_->transform()->setLocalPosition(at + Vector2{0, hand_->rect()->size().y});

    if (wayOf(drag).length() <= dragDistance_) {
        if (!isDrag_) gauge_->setParticle(false);
        isDrag_ = false;
    } else if (!std::exchange(isDrag_, true)) {
        setGuide(false);
        hand_->setActive(true);
        isAside_ = true;
        gauge_->setVisible(true);
    } else {
        playTouchSound(dt);
        gaugeValue_ += addValue_ * dt;
        gauge_->setValue(gaugeValue_ / gaugeMax_);
        gauge_->setParticle(true);
    }
}

void Body::rest(float dt) {
    if (isTouch_) {
        gauge_->setParticle(false);
        hand_->setActive(false);
        isDrag_ = false;
        seIntervalTime_ += dt;
        if (InputSystem::FingerInput::isPressedGlobal()) return;
        isTouch_ = false;
        animate(notDragAnimId_, 0.8f);
        seIntervalTime_ = 0;
        return;
    }
    isAside_ = false;
    if (gaugeValue_ <= minValue_) return;
    gaugeValue_ = std::max(gaugeValue_ - subValue_ * dt, minValue_);
    gauge_->setValue(gaugeValue_ / gaugeMax_);
}

void Body::playTouchSound(float dt) {
    if (Player::isSEPlaying(seNadenadeId_)) return;
    if (seIntervalTime_ >= seInterval_) seIntervalTime_ = 0;
    if (seIntervalTime_ == 0) seNadenadeId_ = Player::playSE("adv_bgh_touch");
    seIntervalTime_ += dt;
}

// --- what gives way meanwhile

void Body::moveDecorations(float dt) {
    constexpr float seconds = 0.5f;
    aside_ = std::clamp(aside_ + (isAside_ ? dt : -dt), 0.f, seconds);
    const float left = 1 - aside_ / seconds, rate = 1 - left * left * left;
    for (const Decoration& each : decorations_)
        if (each.target) each.target->setAnchoredPosition(each.from + (each.to - each.from) * rate);
}

}
