/*
 * Scrolls the layers behind a walking figure and changes their texture, speed and colour as the
 * script asks. Body binds the script's functions and passes those for the scenery to Stage, while
 * it moves the letterbox bars and adjusts the avatars' heads itself. Gradual changes go through
 * change, with one Serial for each thing in motion, so that a new request takes over from one
 * still under way. Stage's eachUpdate then moves the textures by whatever speed holds in that
 * frame.
 */
#include "screens/minigames/walk/Rambler.h"
#include "avatar/MirelAvatar.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "math/NTween.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "script/FunctionBinder.h"
#include "ui/motion/RichLoopAnim.h"
#include <cmath>

COMPONENT(Scenario::MiniGame::Rambler::Stage)
COMPONENT(Scenario::MiniGame::Rambler::Body)

namespace Scenario::MiniGame::Rambler {

using engine::Colour, engine::Vector2;
using PMath::NTween;

// Starts and ends gently: from 0 to 1, t = 0.25 gives 0.0625 * 2.5 = 0.156, and t = 0.5 gives 0.5.
static float smoothStep(float from, float to, float t) { return from + (to - from) * t * t * (3 - 2 * t); }

// A value on its way to another one; in no time it is there at once.
static void change(engine::Serial& way, float seconds, std::function<void(float rate)> apply) {
    // Stops the earlier change first, even if the new one takes no time; otherwise the old one
    // would go on writing over the new value.
    way.dispose();
    if (seconds <= 0) return apply(1);
    way = NTween::tweenRateAsObservable(seconds).subscribe(
        [apply = std::move(apply)](float rate) { apply(smoothStep(0, 1, rate)); });
}

// --- the stage

void Anim::fields(engine::Fields& f) {
    f("anim", anim);
    f("key", key);
}
void Stage::BG::fields(engine::Fields& f) {
    f("renderer", renderer);
    f("turningPoint", turningPoint);
    f("speed", speed);
}
void Stage::fields(engine::Fields& f) {
    NodeManager::fields(f);
    f("bgList_", bgList_);
    f("loopAnim_", loopAnim_);
    f("animList_", animList_);
}

Stage::BG* Stage::layer(int index) {
    // Null for an index out of range and for a layer without a renderer, so the setters can skip
    // both with one check.
    return index >= 0 && index < int(bgList_.size()) && bgList_[size_t(index)].renderer ? &bgList_[size_t(index)]
                                                                                        : nullptr;
}

void Stage::setBgTexture(int index, const std::string& name) {
    BG* bg = layer(index);
    if (!bg) return;
    // The load may end after the renderer is gone, so the callback holds its own reference and
    // tests it.
    keepLoad<engine::Ref<engine::Texture2D>>(textureDisp_[index], loadAsset<engine::Texture2D>(name),
                                             "背景の読み込みに失敗",
                                             [renderer = bg->renderer](const engine::Ref<engine::Texture2D>& texture) {
                                                 if (renderer)
                                                     renderer->material()->setTexture("_MainTex", texture.get());
                                             });
}

void Stage::setBgSpeed(int index, Vector2 speed, float seconds) {
    // from is the speed at this moment, perhaps halfway through another change, so there is no
    // jump. The callback holds a pointer into bgList_, which must not grow or shrink while a
    // change runs.
    if (BG* bg = layer(index))
        change(scrollDisp_[index], seconds,
               [bg, from = bg->speed, speed](float rate) { bg->speed = from + (speed - from) * rate; });
}
void Stage::setBgColor(int index, Colour colour, float seconds) {
    BG* bg = layer(index);
    if (!bg) return;
    // Held by reference and tested at each step, as the change may outlast the material.
    engine::Ref<engine::Material> material = bg->renderer->material();
    change(colorDisp_[index], seconds, [material, from = material->colour(), colour](float rate) {
        if (material) material->setColour(engine::lerp(from, colour, rate));
    });
}

void Stage::playLoopAnim(bool isPlaying) {
    if (loopAnim_) isPlaying ? loopAnim_->play() : loopAnim_->stop();
}

void Stage::eachUpdate() {
    for (BG& bg : bgList_) {
        if (!bg.renderer) continue;
        engine::Material* material = bg.renderer->material();
        // Speed times the frame's duration, so the pace doesn't depend on the frame rate.
        Vector2 at = material->textureOffset("_MainTex") + bg.speed * engine::Time::delta();
        // Each axis starts again by itself, in either direction. With a turning point of 1, an
        // offset of 0.98 plus 0.05 gives 1.03 and goes back to 0, and the surplus 0.03 is dropped.
        // A turning point of 0 keeps that axis at 0.
        if (std::abs(at.x) >= std::abs(bg.turningPoint.x)) at.x = 0;
        if (std::abs(at.y) >= std::abs(bg.turningPoint.y)) at.y = 0;
        material->setTextureOffset("_MainTex", at);
    }
}

// --- the game

void Body::LetterBox::fields(engine::Fields& f) {
    f("rt", rt);
    f("min", min);
    f("max", max);
    f("isHeight", isHeight);
}
void Body::fields(engine::Fields& f) {
    f("stageTemplate_", stageTemplate_);
    f("letterBox_", letterBox_);
    f("animList_", animList_);
    f("avatarWeightHead_", avatarWeightHead_);
}

void Body::setup(ScenarioPlayer* player) {
    Base::setup(player);
    // stage_ stays null without a template, or if what was made is no Stage; the script's calls
    // for the stage then do nothing.
    if (stageTemplate_) stage_ = dynamic_cast<Stage*>(makeStage(stageTemplate_));
}

void Body::delete_() {
    // Ends the bars' motion before anything is taken down.
    barDisp_.clear();
    // Gives the heads back their weights before the base cleans up. resetAvatar leaves the map as
    // it is, which this loop over it relies on.
    for (const auto& [who, weight] : avatarHeadWeght_) resetAvatar(who);
    avatarHeadWeght_.clear();
    Base::delete_();
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    Base::bind(binder);
    const auto name = [](const char* function) { return BINDER_PREFIX + std::string(function); };
    // Looks at stage_ when the script calls, not when the function is bound.
    const auto withStage = [this](auto act) {
        if (stage_) act(*stage_);
    };
    binder.bindSA(name("setBgTexture"), [=](const ScrArg& layer, const ScrArg& texture) {
        withStage([&](Stage& stage) { stage.setBgTexture(layer.I32(), texture.Str().value_or("")); });
    });
    // The same name is bound twice: with three arguments it means layer 0, with four the layer
    // comes first.
    binder.bindSA(name("setBgSpeed"), [=](const ScrArg& x, const ScrArg& y, const ScrArg& seconds) {
        withStage([&](Stage& stage) { stage.setBgSpeed(0, {x.F(), y.F()}, seconds.F()); });
    });
    binder.bindSA(name("setBgSpeed"),
                  [=](const ScrArg& layer, const ScrArg& x, const ScrArg& y, const ScrArg& seconds) {
                      withStage([&](Stage& stage) { stage.setBgSpeed(layer.I32(), {x.F(), y.F()}, seconds.F()); });
                  });
    binder.bindSA(name("setBgColor"), [=](const ScrArg& layer, const ScrArg& r, const ScrArg& g, const ScrArg& b,
                                          const ScrArg& a, const ScrArg& seconds) {
        withStage([&](Stage& stage) { stage.setBgColor(layer.I32(), {r.F(), g.F(), b.F(), a.F()}, seconds.F()); });
    });
    // Two names for one function.
    for (const char* function : {"setWalk", "playLoopAnim"})
        binder.bindSA(name(function), [=](const ScrArg& isPlaying) {
            withStage([&](Stage& stage) { stage.playLoopAnim(isPlaying.Bool()); });
        });
    binder.bindSA(name("playLetterBox"),
                  [this](const ScrArg& isIn, const ScrArg& seconds) { playLetterBox(isIn.Bool(), seconds.F()); });
    binder.bindSA(name("setupAvatar"), [this](const ScrArg& who) { setupAvatar(Util::convArgtoHash(who)); });
    binder.bindSA(name("resetAvatar"), [this](const ScrArg& who) { resetAvatar(Util::convArgtoHash(who)); });
    binder.bindSA(name("animSetTrigger"), [this](const ScrArg& key, const ScrArg& trigger) {
        animSetTrigger(key.Str().value_or(""), trigger.Str().value_or(""));
    });
}

void Body::playLetterBox(bool isIn, float seconds) {
    for (size_t i = 0; i < letterBox_.size(); ++i) {
        const LetterBox& bar = letterBox_[i];
        if (!bar.rt) continue;
        const Vector2 from = bar.rt->sizeDelta();
        // Starts as a copy of from, so the axis that isn't chosen keeps its size.
        Vector2 to = from;
        (bar.isHeight ? to.y : to.x) = isIn ? bar.max : bar.min;
        // Each bar has its own Serial, and a call made halfway goes on from the present size. With
        // no seconds the bar has its new size at once.
        change(barDisp_[i], seconds, [rt = bar.rt, from, to](float rate) {
            if (rt) rt->setSizeDelta(from + (to - from) * rate);
        });
    }
}

// --- who walks

static Common::Avatar::MirelAvatar* modelOf(const ScenarioPlayer* player, base::Hash who) {
    // Null without a player, or if no figure is linked to the name; both callers then leave things
    // alone.
    const auto figure = player ? player->getLinkedAvatarModels(who) : nullptr;
    return figure ? figure->model() : nullptr;
}

void Body::setupAvatar(base::Hash who) {
    auto* model = modelOf(player_, who);
    if (!model) return;
    // Noted before it is overwritten, as resetAvatar has nothing else to go by.
    avatarHeadWeght_[who] = model->WeightHead();
    model->setWeightHead(avatarWeightHead_);
}
void Body::resetAvatar(base::Hash who) {
    auto* model = modelOf(player_, who);
    const auto known = avatarHeadWeght_.find(who);
    // The entry is kept, so a second reset sets the same weight again, and somebody who was never
    // set up is left alone.
    if (model && known != avatarHeadWeght_.end()) model->setWeightHead(known->second);
}

void Body::animSetTrigger(const std::string& key, const std::string& trigger) {
    if (!stage_) return;
    std::vector<Anim> all = animList_;
    // AnimList returns a reference, so both iterators belong to the same vector. The body's own
    // animators come first, then the stage's.
    all.insert(all.end(), stage_->AnimList().begin(), stage_->AnimList().end());
    // A key may occur more than once, and each animator that bears it gets the trigger.
    for (const Anim& each : all)
        if (each.anim && each.key == key) each.anim->setTrigger(trigger);
}

}
