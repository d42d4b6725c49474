// Orders that show effects and trails.
#include "battle/Battle.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/cameras/WindTrailParam.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyEffect.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"

using engine::Vector3;
using K = UnitActionOrderParamKey;
using Interpolate = UnitActionInterpolateType;
using Utility = UnitActionUtility;

void EnemyActionCtrl::orderOperateEffect(Operate phase, OrderController& orderCtrl) {
    if (!orderCtrl.isRunning()) return;
    const float seconds = elapsed(orderCtrl);
    // The time is read once from this order, so each controller that the callback reaches gets the
    // same seconds.
    orderCtrlCallback(orderCtrl, [&](EnemyActionCtrl& ctrl) { ctrl.playEffect(phase, orderCtrl, seconds); });
}

// Runs one effect per pair of effect name and node name. Invoke creates or restarts it, Update
// moves its scales and starts delayed models, and Finish removes it. The holder in
// manageEffectHolders_ carries the progress and the delay flags from one call to the next.
void EnemyActionCtrl::playEffect(Operate phase, OrderController& orderCtrl, float elapsed) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const std::string& id = cache.text(K::EffectName);
    engine::Transform& node = *enemyBase_->getNode(cache.text(K::NodeName));
    EffectHolder* holder = getEffectHolder(id, node.name());
    // Null without a manager. The scale steps and delayed starts below are then skipped, while
    // Finish still removes the holder.
    const auto effect = EffectManager::Instance() ? EffectManager::Instance()->getEnemyEffect(id) : nullptr;
    const float scale = cache.getOrderParamAsFloat(K::IgnitionScale);

    if (phase == Operate::Invoke) {
        if (!holder) {
            const EffectPlace place{cache.getOrderParamAsVector3(K::Position) +
                                        Utility::random(cache.getOrderParamAsVector3(K::RandomPosition)),
                                    cache.getOrderParamAsVector3(K::Angles) +
                                        Utility::random(cache.getOrderParamAsVector3(K::RandomAngles)),
                                    scale, cache.getOrderParamAsBool(K::AttachFlag)};
            if (auto made = createEffectHolder(id, node, place)) manageEffectHolders_[id][node.name()] = made;
        } else { // it plays already, and keeps its size where the order tells none
            // Progress goes back to zero so that the next interpolation counts from its beginning.
            holder->progress = 0;
            for (size_t i = 0; scale > 0 && effect && i < holder->models.size(); ++i)
                if (holder->models[i]) holder->models[i]->LocalScale(effect->getScaleSafe(int(i)) * scale);
        }
        return;
    }
    if (!holder) return;
    if (phase == Operate::Finish) {
        // With ResidueFlag the holder stays in the map, so a later Invoke with the same names
        // finds it and restarts it instead of creating a second one.
        if (cache.getOrderParamAsBool(K::ResidueFlag)) return;
        holder->destroy();
        manageEffectHolders_[id].erase(node.name());
        return;
    }
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    const float seconds = cache.getOrderParamAsFloat(K::Interpolation);
    // With an Interpolation of 2, an update at 1.5 seconds gives 0.75. Zero or less counts as
    // complete, which also avoids the division.
    float rate = seconds > 0 ? std::min(1.0f, elapsed / seconds) : 1, share = rate;
    if (type == Interpolate::Coeff) {
        // Coeff takes the parameter itself as the share of the way left, on each update: with 0.5,
        // a scale going from 1 to 2 passes 1.5 and then 1.75.
        share = seconds;
    } else if (type == Interpolate::Liner || type == Interpolate::Lerp || type == Interpolate::Smooth) {
        rate = getNextInplRate(type, orderCtrl, rate);
        // The holder must still have the old progress here, since the share is worked out from
        // both it and the new rate. It is overwritten only afterwards.
        share = advanceRate(holder->progress, rate);
    }
    holder->progress = rate;
    for (size_t i = 0; effect && i < holder->models.size(); ++i) {
        Common::EffectBody* model = holder->models[i];
        if (!model) continue;
        const Vector3 goal = effect->getScaleSafe(int(i)) * cache.getOrderParamAsFloat(K::InterpolateScale);
        model->LocalScale(lerp(model->LocalScale(), goal, share));
        const int waits = 1 << (i % 32);
        // Plays a waiting model once, as its bit is cleared first. The comparison is strict: a
        // delay of 0.5 needs more than 0.5 seconds. A model without a delay entry is not started
        // here.
        if (holder->delayFlags & waits && i < effect->delays.size() && elapsed > effect->delays[i]) {
            holder->delayFlags &= ~waits;
            model->play();
        }
    }
}

void EnemyActionCtrl::orderOperateEffectRepeat(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    // orderCtrl.f is the time at which the next effect is due. One call creates at most one
    // effect, so after a long frame the missed ones follow one per call.
    if (!orderCtrl.isRunning() || elapsed(orderCtrl) < orderCtrl.f) return;
    const Vector3 spread = Utility::random(cache.getOrderParamAsVector3(K::RandomPosition)),
                  turn = Utility::random(cache.getOrderParamAsVector3(K::RandomAngles));
    createEffect(cache.text(K::EffectName), *enemyBase_->getNode(cache.text(K::NodeName)),
                 {cache.getOrderParamAsVector3(K::Position) + spread, cache.getOrderParamAsVector3(K::Angles) + turn,
                  cache.getOrderParamAsFloat(K::IgnitionScale), cache.getOrderParamAsBool(K::AttachFlag)});

    float rate = std::min(1.0f, rateOf(orderCtrl));
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    if (type == Interpolate::Smooth || type == Interpolate::Lerp) rate = getNextInplRate(type, orderCtrl, rate);
    const float first = cache.getOrderParamAsFloat(K::RepeatSeconds),
                last = cache.getOrderParamAsFloat(K::InterpolateScale); // seconds too, whatever its name says
    // The gap is added to the due time, not to the present time, so late frames do not push the
    // rhythm back. With first 0.5, last 0.1 and a rate of 0.5 the gap is 0.3 before the random
    // part; an effect due at 2.0 but made at 2.1 is then followed by one due at 2.3.
    orderCtrl.f +=
        engine::lerp(first, last, rate) + cache.getOrderParamAsFloat(K::RandomSeconds) * engine::Random::value();
}

// Only notes the settings in weakenEffects_ and shows nothing itself. Each Invoke appends an
// entry, so the same order run twice leaves two.
void EnemyActionCtrl::orderOperateEffectWeaken(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    weakenEffects_.push_back({.name = cache.text(K::EffectName),
                              .node = cache.text(K::NodeName),
                              .offset = cache.getOrderParamAsVector3(K::Position),
                              .offsetRandom = cache.getOrderParamAsVector3(K::RandomPosition),
                              .repeat = cache.getOrderParamAsFloat(K::RepeatSeconds),
                              .repeatRandom = cache.getOrderParamAsFloat(K::RandomSeconds),
                              .ratio = cache.getOrderParamAsFloat(K::Ratio),
                              .scale = cache.getOrderParamAsFloat(K::IgnitionScale),
                              .attach = cache.getOrderParamAsBool(K::AttachFlag)});
}

// --- trails

const std::shared_ptr<WindTrailParam>& EnemyActionCtrl::DefaultWindTrailParam() {
    // Built on the first call and then shared by all callers. Change a copy, as
    // orderOperateEffectTrailSetup does, or each index that uses the default changes with it.
    static const std::shared_ptr<WindTrailParam> look = [] {
        using engine::Gradient;
        auto made = std::make_shared<WindTrailParam>();
        const engine::Colour magenta{1, 0, 1, 1};
        made->color = engine::Colour::white();
        made->colorGradient =
            std::make_shared<Gradient>(std::vector<Gradient::ColourKey>{{magenta, 0}, {magenta, 0.05f}, {magenta, 1}},
                                       std::vector<Gradient::AlphaKey>{{0, 0}, {0.5f, 0.05f}, {0.5f, 0.9f}});
        made->time = made->duration = 1;
        made->fadeTime = 0.25f;
        made->widthMultiplier = 3;
        engine::Curve width;
        width.add(0, 1);
        // Times the multiplier of 3, the curve gives a width of 3 at its start, 1 in the middle
        // and 0 at its end. The multiplier has to be set before this line reads it.
        width.add(0.5f, 1 / made->widthMultiplier);
        width.add(1, 0);
        made->widthCurve = width;
        return made;
    }();
    return look;
}

const WindTrailParam& EnemyActionCtrl::getWindTrailParam(int index) {
    // An existing entry is left alone by emplace, so a look from the setup order wins. An index
    // without one gets the default and keeps it until a setup order replaces it.
    return *windTrailParamDict_.emplace(index, DefaultWindTrailParam()).first->second;
}

void EnemyActionCtrl::orderOperateEffectTrailSetup(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    // Starts from a copy of the default, so what is not set below, such as the duration, keeps its
    // default value.
    auto look = std::make_shared<WindTrailParam>(*DefaultWindTrailParam());
    look->time = cache.getOrderParamAsFloat(K::Distance);
    look->fadeTime = cache.getOrderParamAsFloat(K::ReleaseSeconds);
    look->widthMultiplier = cache.getOrderParamAsFloat(K::IgnitionScale);
    const auto* width = cache.getOrderParamAsAnimationCurve(K::InterpolateCurve);
    // An empty curve leaves the default shape, which then scales with the new multiplier: 6 gives
    // widths of 6, 2 and 0.
    if (width && width->count() > 0) look->widthCurve = *width;
    look->color = cache.getOrderParamAsColor(K::NormalColor);
    using engine::Gradient;
    const auto* colours = cache.getOrderParamAsGradient(K::NormalGradient);
    // Without colour keys the trail gets a single white, opaque key, not the magenta and the
    // fade-in of the default.
    look->colorGradient =
        colours && !colours->colourKeys().empty()
            ? std::make_shared<Gradient>(*colours)
            : std::make_shared<Gradient>(std::vector<Gradient::ColourKey>{{engine::Colour::white(), 0}},
                                         std::vector<Gradient::AlphaKey>{{1, 0}});
    windTrailParamDict_[cache.getOrderParamAsInt(K::TrailIndex)] = look;
}

void EnemyActionCtrl::orderOperateEffectTrail(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        WindTrailDischarger* trails = Battle::Instance() ? Battle::Instance()->WindTrailDischarger() : nullptr;
        if (!unit.EnemyBase() || !trails) return;
        engine::Transform* node = unit.EnemyBase()->getNode(cache.text(K::NodeName));
        WindTrailParam& look = trails->WorkParam();
        // The assignment overwrites the whole work object, so the duration must be set after it.
        // The look stored under the index keeps its own duration.
        look = getWindTrailParam(cache.getOrderParamAsInt(K::TrailIndex));
        look.duration = orderCtrl.actionTime;
        trails->play(node, look).bindTo(*node).subscribe();
    });
}

void EnemyActionCtrl::orderOperateDisableUnlockEffect(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update) return;
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        // Invoke passes false and Finish passes true, whatever the setting was before the order.
        if (unit.EnemyBase()) unit.EnemyBase()->IsEnableUnlockEffectLocal(phase == Operate::Finish);
    });
}
