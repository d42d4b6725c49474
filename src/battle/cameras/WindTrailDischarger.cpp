/*
 * Hands out pooled trails to nodes that want a streak. Both forms of play end in playAs, which
 * takes a trail when somebody subscribes and asks a look function for its parameters, given the
 * trail's own.
 */
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/cameras/EffectPool.h"
#include "engine/Transform.h"

using engine::Ref, engine::Transform;

WindTrailDischarger::Done WindTrailDischarger::setup(Transform* root) {
    return loadEffectPool<WindTrail>("eff_wind_trail_01", root, [](WindTrail& trail) { trail.setup(); }, pool_);
}

WindTrailDischarger::Done WindTrailDischarger::playAs(Transform* parent, Look look, StopHandle stop) {
    // Deferred, so a stream that is made but not subscribed to holds no trail. With the node gone
    // or no trail free, it is simply done at once.
    return Done::defer([=, pool = pool_, node = Ref<Transform>(parent)] {
        WindTrail* trail = node && pool->FreeCount() > 0 ? pool->alloc() : nullptr;
        return trail ? giveBack(pool, trail, trail->play(node, look(trail->OwnLook()), stop).bindTo(*node))
                     : Done::value({});
    });
}

WindTrailDischarger::Done WindTrailDischarger::play(Transform* parent, const WindTrailParam& param, StopHandle stop) {
    return playAs(parent, [param](const WindTrailParam&) { return param; }, std::move(stop));
}
WindTrailDischarger::Done WindTrailDischarger::play(Transform* parent, engine::Colour color,
                                                    const engine::Gradient* colorGradient, float duration,
                                                    StopHandle stop) {
    // Copied, because the caller's gradient may be gone by the time of the subscription. Null
    // keeps the trail's own.
    const auto gradient = colorGradient ? std::make_shared<engine::Gradient>(*colorGradient) : nullptr;
    const auto look = [=](WindTrailParam own) {
        own.color = color;
        own.duration = duration;
        if (gradient) own.colorGradient = gradient;
        return own;
    };
    return playAs(parent, look, std::move(stop));
}

void WindTrailDischarger::stopAll() { stopEffects(pool_); }
