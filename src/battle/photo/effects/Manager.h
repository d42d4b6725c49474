#pragma once
#include "battle/photo/effects/HSModify.h"

namespace BattleSnapMode::PostFx {

// All effects of a photo in their order. While the view moves only what has to be covered is covered.
class Manager : public engine::DataAsset {
public:
    std::vector<HipGlitch::Position> pgPosList; // told anew in each frame; the first four count

    void proc(engine::RenderTexture& target, bool isFull, float scale);
    void release();

    PostFx::Brightness* Brightness() const { return brightness_; }
    PostFx::HSModify* HSModify() const { return hsModify_; }
    PostFx::HighPassFilter* HighPassFilter() const { return highPassFilter_; }
    PostFx::Bloom* Bloom() const { return bloom_; }
    PostFx::Vignette* Vignette() const { return vignette_; }
    PostFx::MinMaxCol* MinMaxCol() const { return minMaxCol_; }
    PostFx::FilmGrain* FilmGrain() const { return filmGrain_; }

    void fields(engine::Fields& f) override;

    // From the target into a picture beside it and back; only those that take part. How many did.
    static int run(const std::vector<Base*>& effects, engine::RenderTexture& target, float scale);

private:
    std::vector<Base*> all() const;

    engine::Ref<PostFx::AntiAliasing> antiAliasing_;
    engine::Ref<PostFx::Brightness> brightness_;
    engine::Ref<PostFx::HSModify> hsModify_;
    engine::Ref<PostFx::HighPassFilter> highPassFilter_;
    engine::Ref<PostFx::Bloom> bloom_;
    engine::Ref<PostFx::Vignette> vignette_;
    engine::Ref<PostFx::MinMaxCol> minMaxCol_;
    engine::Ref<PostFx::FilmGrain> filmGrain_;
    engine::Ref<PostFx::HipGlitch> hipGlitch_;
};

}
