#include "ui/motion/HighSpdLineFx.h"
#include "core/time/TimerStatics.h"
#include "engine/Object.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include <cmath>

COMPONENT(Sub::Fx::HighSpdLineFx)

namespace Sub::Fx {

using engine::Random;

void HighSpdLineFx::fields(engine::Fields& f) {
    f("visRate", visRate);
    f("lineSpeed", lineSpeed);
    f("linePoolSeed_", linePoolSeed_);
    f("lineCount_", lineCount_);
    f("fadeIndexLen_", fadeIndexLen_);
    f("minLineSize_", minLineSize_);
    f("maxLineSize_", maxLineSize_);
    f("lineWidthJitterRange_", lineWidthJitterRange_);
}

void HighSpdLineFx::created() {
    if (!linePoolSeed_) return;
    for (int i = 1; i < lineCount_; i++)
        lines_.push_back({engine::instantiate(linePoolSeed_, linePoolSeed_->transform()->parent())});
    lines_.push_back({linePoolSeed_});
    for (const Line& line : lines_) line.img->object()->setActive(false);
}

void HighSpdLineFx::eachUpdate() {
    const float step = Timer::Statics::fixedDeltaT(2, false) * lineSpeed;
    visRate = engine::clamp01(visRate);
    const float count = float(lines_.size()), fade = float(fadeIndexLen_), shift = -count + (fade + count) * visRate;
    for (size_t i = 0; i < lines_.size(); i++)
        if (lines_[i].img) update(lines_[i], step, engine::clamp01((float(i) + shift) / fade));
}

void HighSpdLineFx::update(Line& line, float step, float alpha) const {
    const bool isActive = alpha > 0.01f;
    if (isActive != line.isActive) {
        line.isActive = isActive;
        line.img->object()->setActive(isActive);
        line.t = isActive ? Random::value() : 0;
        if (isActive) restart(line);
    }
    if (!isActive) return;
    line.t += step;
    if (line.t > 1) {
        restart(line);
        line.t = std::fmod(line.t, 1.f);
    }
    engine::RectTransform* rect = line.img->rectTransform();
    const float height = rect->anchorMax().y;
    rect->setPivot({1 - line.t, 0.5f});
    rect->setAnchors({line.t, height}, {line.t, height});
    rect->setAnchoredPosition({});
    line.img->setColour(engine::Colour::white().withAlpha(alpha));
}

void HighSpdLineFx::restart(Line& line) const {
    const float rate = Random::value(); // long ones are thick, too
    const float jitter = Random::range(lineWidthJitterRange_.x, lineWidthJitterRange_.y);
    const float height = Random::value();
    engine::RectTransform* rect = line.img->rectTransform();
    rect->setSizeDelta({engine::lerp(maxLineSize_.x, maxLineSize_.y, rate),
                        engine::lerp(minLineSize_.x, minLineSize_.y, rate) * jitter});
    rect->setAnchors({0, height}, {0, height});
    rect->setAnchoredPosition({});
}

}
