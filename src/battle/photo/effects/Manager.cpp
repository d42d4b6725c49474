/*
 * Runs a photo's effects over a picture in a fixed order. proc hands the glitch its positions and
 * picks either the whole chain or the glitch alone; run then passes the picture back and forth
 * between the target and one temporary texture of the same size. Whatever the number of effects,
 * the result ends in the target.
 */
#include "battle/photo/effects/Manager.h"
#include "engine/drawing/ImageFilter.h"

DATA_ASSET(BattleSnapMode::PostFx::Manager)

namespace BattleSnapMode::PostFx {

void Manager::fields(engine::Fields& f) {
    f("antiAliasing_", antiAliasing_);
    f("brightness_", brightness_);
    f("hsModify_", hsModify_);
    f("highPassFilter_", highPassFilter_);
    f("bloom_", bloom_);
    f("vignette_", vignette_);
    f("minMaxCol_", minMaxCol_);
    f("filmGrain_", filmGrain_);
    f("hipGlitch_", hipGlitch_);
}

std::vector<Base*> Manager::all() const {
    std::vector<Base*> effects{antiAliasing_, brightness_, hsModify_,  highPassFilter_, bloom_,
                               vignette_,     minMaxCol_,  filmGrain_, hipGlitch_};
    std::erase(effects, nullptr);
    return effects;
}

void Manager::proc(engine::RenderTexture& target, bool isFull, float scale) {
    // A missing entry becomes nullopt, so a position from an earlier frame does not linger when
    // the list gets shorter.
    const auto place = [&](size_t i) { return i < pgPosList.size() ? std::optional(pgPosList[i]) : std::nullopt; };
    if (hipGlitch_) {
        hipGlitch_->pos0 = place(0);
        hipGlitch_->pos1 = place(1);
        hipGlitch_->pos2 = place(2);
        hipGlitch_->pos3 = place(3);
    }
    run(isFull ? all() : hipGlitch_ ? std::vector<Base*>{hipGlitch_} : std::vector<Base*>(), target, scale);
}

int Manager::run(const std::vector<Base*>& effects, engine::RenderTexture& target, float scale) {
    const engine::TextureFilter shown = target.filter();
    target.setFilter(engine::TextureFilter::Bilinear); // effects look between its pixels
    engine::Ref<engine::RenderTexture> beside;
    int count = 0;
    for (Base* effect : effects) {
        if (!effect->Available()) continue;
        if (!beside) beside = engine::RenderTexture::temporary(target.width(), target.height());
        // count tells where the picture is now: with three effects it goes from target to beside,
        // back, and to beside again, so an odd count needs the copy below.
        count++ % 2 == 0 ? effect->proc(target, *beside, scale) : effect->proc(*beside, target, scale);
    }
    if (count % 2 == 1) engine::Paint::copy(beside, &target);
    if (beside) engine::RenderTexture::giveBack(beside);
    target.setFilter(shown);
    return count;
}

void Manager::release() {
    for (Base* effect : all()) effect->release();
}

}
