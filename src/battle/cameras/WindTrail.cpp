/*
 * Draws a streak behind a node by moving its own trail renderer to the node's place on each step
 * of a timed tween, then fading the trail where it was left. setup copies the trail's look first,
 * since play overwrites it. A turn number, raised by play and stop, ends the older stream.
 */
#include "battle/cameras/WindTrail.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/TrailRenderer.h"
#include "math/NTween.h"
#include <limits>

COMPONENT(WindTrail)

using Common::AppTime;
using engine::TrailRenderer, engine::Transform;

void WindTrail::setup() {
    trail_ = get<TrailRenderer>();
    constexpr float fadeTime = 0.5f;
    baseParam_ = {.color = engine::Colour::white(),
                  .colorGradient = std::make_shared<engine::Gradient>(trail_->colours),
                  .time = trail_->lifetime,
                  .fadeTime = fadeTime,
                  .widthMultiplier = trail_->width,
                  .widthCurve = trail_->widthCurve};
}

void WindTrail::setAlpha(float ratio) {
    // The keys are taken afresh from the untouched gradient each time, as setKeys overwrites the
    // trail's own; otherwise each step of a fade would darken the last. A key of alpha 0.8 with
    // colour alpha 0.5 at ratio 0.5 gives 0.2.
    const engine::Gradient& own = param_.colorGradient ? *param_.colorGradient : *baseParam_.colorGradient;
    auto colours = own.colourKeys();
    auto alphas = own.alphaKeys();
    for (auto& key : colours) key.colour = key.colour * param_.color;
    for (auto& key : alphas) key.alpha *= param_.color.a * ratio;
    trail_->colours.setKeys(std::move(colours), std::move(alphas));
}

static double playTime() { return AppTime::Instance()->PlayTime(); }

engine::Stream<engine::Unit> WindTrail::play(Transform* parent, const WindTrailParam& param, StopHandle stop) {
    const int turn = ++turn_;
    param_ = param;
    trail_->width = param.widthMultiplier;
    trail_->widthCurve = param.widthCurve;
    setAlpha(1);
    transform()->setPosition(parent->position());
    // After the move, not before: points from the last use would otherwise be joined to the new
    // place by a long streak.
    trail_->clear();
    // No point of it dies while the game stands.
    const auto keep = [this] {
        const bool isRunning = AppTime::DeltaTime() > 0;
        // With the game paused the points get an endless lifetime, and the usual one again when it
        // runs.
        trail_->lifetime = isRunning ? param_.time : std::numeric_limits<float>::max();
        trail_->facing = isRunning ? TrailRenderer::Facing::Camera : TrailRenderer::Facing::Object;
    };
    const auto isMine = [self = engine::Ref<WindTrail>(this), turn](float) { return self && self->turn_ == turn; };
    // A fallen enemy's model is parked elsewhere, and somebody else gets it.
    const auto isThere = [node = engine::Ref<Transform>(parent)] {
        return node && node->object()->isActiveInHierarchy();
    };
    return PMath::NTween::tweenRateAsObservable(param.duration, playTime)
        .takeWhile([=](float rate) { return isMine(rate) && isThere() && !(stop && stop->IsDisposed()); })
        .doOnValue([=, this, parent = engine::Ref<Transform>(parent)](float) {
            transform()->setPosition(parent->position());
            keep();
        })
        .concat(PMath::NTween::tweenRateAsObservable(param.fadeTime, playTime)
                    .takeWhile(isMine)
                    .doOnValue([=, this](float rate) {
                        setAlpha(1 - rate);
                        keep();
                    }))
        .asUnit();
}
