/*
 * Plays the effects of a scene: slides and fades of a picture, texts shown part by part, and model
 * parts driven by marker objects. The bind methods give scripts names for the numbers that play
 * and Speed take. setup comes first, since it finds the picture, text or markers to work on. Moves
 * and texts run as scheduler routines that check after each wait whether their owner still lives;
 * the model's modifiers are applied in eachUpdate instead.
 */
#include "scenario/legacy/Effects.h"
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "core/animation/AnimationCallback.h"
#include "engine/RectTransform.h"
#include "engine/Scheduler.h"
#include "engine/Stream.h"
#include "engine/animation/ClipList.h"
#include "engine/drawing/Renderer.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/text/StoryTextPlayer.h"
#include <cmath>

COMPONENT(Script::EffectiveAnimation)
COMPONENT(Script::EffectiveText)
COMPONENT(Script::ModelEffectModifier)

namespace Script {

using engine::Colour, engine::Routine, engine::Vector2, engine::Vector3;

// --- moves

void EffectiveAnimation::bind(Environment& environment) {
    const std::pair<const char*, int> names[] = {
        {"SlideInL", SlideInL},       {"SlideInR", SlideInR},       {"SlideOutL", SlideOutL},
        {"SlideOutR", SlideOutR},     {"SlideInY", SlideInY},       {"SlideOutY", SlideOutY},
        {"FadeIn", FadeIn},           {"FadeOut", FadeOut},         {"FadeGrayIn", FadeGrayIn},
        {"FadeGrayOut", FadeGrayOut}, {"FadeBlackIn", FadeBlackIn}, {"FadeBlackOut", FadeBlackOut}};
    for (const auto& [name, id] : names) environment.Variable()[name] = int32_t(id);
    for (int i = 0; i < 10; ++i)
        environment.Variable()["Transition" + std::to_string(i + 1)] = int32_t(Transition1 + i);
}

void EffectiveAnimation::setup(Vector2 size, Colour) {
    size_ = size;
    // The present place becomes the rest position that slides in return to, so call this while the
    // picture isn't sliding.
    if (rectTransform()) orignalPosition_ = targetPosition_ = rectTransform()->anchoredPosition();
    rawImage_ = get<::UI::UIRawImageEx>();
}

bool EffectiveAnimation::IsPlaying() const {
    return positionTween_.isRunning() || alphaTween_.isRunning() || colorTween_.isRunning();
}
void EffectiveAnimation::stop() {
    for (engine::Run* tween : {&colorTween_, &alphaTween_, &positionTween_}) std::exchange(*tween, {}).stop();
}

// By frames, as many as the time has at the game's rate.
Routine EffectiveAnimation::run(double sec, Apply apply) {
    const engine::Ref<EffectiveAnimation> self = this;
    float rate = 0;
    // Time advances by one nominal frame per pass, not by the clock: at a rate of 60, 0.5 s take
    // about 30 frames, and slow frames lengthen the move.
    for (float t = 0; rate < 1; t += 1 / float(Configs::TargetFrameRate())) {
        rate = engine::clamp01(float(t / sec));
        apply(rate);
        co_await engine::nextFrame();
        if (!self) co_return;
    }
    apply(1);
}
void EffectiveAnimation::start(engine::Run& tween, double sec, Apply apply) {
    // A new move replaces the running one of its kind, so two of them never compete. With no time
    // the end value is set at once, which also keeps run from dividing by 0.
    std::exchange(tween, {}).stop();
    if (sec > 0)
        tween = engine::Scheduler::start(nullptr, run(sec, std::move(apply)));
    else
        apply(1);
}

static float eased(float from, float to, float rate) { return PMath::NTweener::easeInOutQuad(from, to, rate); }

void EffectiveAnimation::slide(Vector2 from, Vector2 to, double sec) {
    if (!rectTransform()) return;
    // Set before the move begins, so that the next play reckons from where this one is heading and
    // not from a point on the way.
    targetPosition_ = to;
    start(positionTween_, sec, [this, from, to](float rate) {
        rectTransform()->setAnchoredPosition(rate < 1 ? Vector2{eased(from.x, to.x, rate), eased(from.y, to.y, rate)}
                                                      : to);
    });
}
void EffectiveAnimation::fade(float from, float to, double sec) {
    if (rawImage_)
        start(alphaTween_, sec, [this, from, to](float rate) { rawImage_->setAlpha(eased(from, to, rate)); });
}
void EffectiveAnimation::tint(float from, float to, double sec) {
    if (!rawImage_) return;
    start(colorTween_, sec, [this, from, to](float rate) {
        const float grey = eased(from, to, rate);
        // The present alpha is kept, so a fade can run at the same time.
        rawImage_->setColour({grey, grey, grey, rawImage_->colour().a});
    });
}

void EffectiveAnimation::transition(int pattern) {
    static constexpr const char* masks[] = {"test_wipe01", "test_wipe01_2", "test_wipe01_4"};
    auto* renderer = get<engine::Renderer>();
    engine::Material* material = renderer ? renderer->sharedMaterial() : nullptr;
    if (!material || !rawImage_ || material->shader()->name() != "Hvc/transition") return;
    // Three masks serve the ten patterns in turn: Transition1, 4, 7 and 10 share the first.
    material->setTexture("_MaskTex", SceneResources::load<engine::Texture2D>(masks[pattern % 3]));
    renderer->material()->setColour(renderer->material()->colour().withAlpha(0.5f));
}

void EffectiveAnimation::play(int id, double sec) {
    // Just off screen for a centred picture: a screen width of 1280 and a picture width of 200
    // give 740, which puts the near edge at 640, where the screen ends.
    const float aside = (float(Configs::BaseScreenWidth()) + size_.x) / 2;
    // now is where the last slide was heading. With rest at y 0 and a height of 300, SlideOutY
    // leaves now at y -300, and a following SlideInL starts from that height.
    const Vector2 rest = orignalPosition_, now = targetPosition_, below = now - Vector2{0, size_.y};
    switch (id) {
    case SlideInL: return slide({-aside, now.y}, rest, sec);
    case SlideInR: return slide({aside, now.y}, rest, sec);
    case SlideOutL: return slide(rest, {-aside, now.y}, sec);
    case SlideOutR: return slide(rest, {aside, now.y}, sec);
    case SlideInY: return slide(below, rest, sec);
    case SlideOutY: return slide(rest, below, sec);
    case FadeIn: return fade(0, 1, sec);
    case FadeOut: return fade(1, 0, sec);
    case FadeGrayIn: return tint(0.375f, 1, sec);
    case FadeGrayOut: return tint(1, 0.375f, sec);
    case FadeBlackIn: return tint(0, 1, sec);
    case FadeBlackOut: return tint(1, 0, sec);
    default:
        if (id >= Transition1 && id <= Transition10) transition(id - Transition1);
    }
}

// --- texts

constexpr float delays[] = {0.0664f, 0.0332f, 0.0055f, 0};

void EffectiveText::bind(Environment& environment) {
    int32_t speed = 0;
    // The names stand in the order of delays, as Speed uses the number for its index: MessageSlow
    // is 0 and gets 0.0664 s, MessageFlush is 3 and gets no delay.
    for (const char* name : {"MessageSlow", "MessageNormal", "MessageFast", "MessageFlush"})
        environment.Variable()[name] = speed++;
}

void EffectiveText::setup(::UI::StoryTextPlayer* text, std::function<Routine()> waitForClick,
                          std::function<bool()> isClicked) {
    if (!text) return;
    text_ = text;
    waitForClick_ = std::move(waitForClick);
    isClicked_ = std::move(isClicked);
    clearText();
}
void EffectiveText::Speed(int type) {
    if (text_) text_->streamingDelaySec = delays[std::clamp(type, 0, 3)];
}
void EffectiveText::clearText() {
    if (text_) text_->Text("");
}

bool EffectiveText::IsRendererable() const { return text_ && text_->isEnabled(); }

// "\!" ends a part, "\@" waits within one. A message without either isn't shown.
void EffectiveText::play(const std::string& message) {
    if (!text_) return;
    // The mark with a line break after it is replaced first, or the next part would begin with
    // that break.
    std::string text = base::replaced(base::replaced(message, "\\!\n", "\b"), "\\!", "\b");
    const bool isShown = text.find('\b') != text.npos || text.find("\\@") != text.npos;
    if (!isShown) {
        isFinished_ = true;
        return;
    }
    text = base::replaced(base::replaced(text, "\\n", "\n"), "\\@", "\r");
    clearText();
    text_->IsPaused(false);
    // Hidden until reveal has put its first part in.
    text_->setEnabled(false);
    isFinished_ = false;
    stop();
    task_ = engine::Scheduler::start(nullptr, reveal(base::split(text, "\b")));
}

Routine EffectiveText::reveal(std::vector<std::string> parts) {
    const engine::Ref<EffectiveText> self = this;
    for (const std::string& part : parts) {
        text_->Text(part);
        // A click shows the rest of a part; then it stands until the next one.
        while (!part.empty() && (!text_->IsFlushed() || text_->IsPaused())) {
            text_->setEnabled(true);
            if (!text_->IsPaused() && isClicked_()) {
                text_->flushUIText();
            } else if (text_->IsPaused()) {
                // A paused text waits for a click of its own; isClicked_ is polled only while the
                // text isn't paused.
                co_await waitForClick_();
                // self is tested first, since text_ is a member and can't be read once the
                // component is gone.
                if (!self || !text_) co_return;
                if (!DecideSeId.empty()) Sound::Player::playSE(DecideSeId);
                text_->IsPaused(false);
            }
            co_await engine::nextFrame();
            if (!self || !text_) co_return;
        }
    }
    co_await engine::nextFrame();
    if (!self) co_return;
    // Empty parts never enter the loop that shows the text, so it is switched on here in any case.
    if (text_) text_->setEnabled(true);
    isFinished_ = true;
}

// --- models

void ModelEffectModifier::fields(engine::Fields& f) {
    f("targetObject", targetObject);
    f("isSequentialAnimationPlay", isSequentialAnimationPlay);
}
void ModelEffectModifier::clear() {
    targetObject = nullptr;
    modifiers_.clear();
}
void ModelEffectModifier::started() {
    if (targetObject && modifiers_.empty()) setup(targetObject);
}

bool ModelEffectModifier::setup(engine::Object* target) {
    targetObject = target;
    modifiers_.clear();
    if (!target) return false;
    target->visit(false, [this](engine::Object& object) {
        collect(object);
        return false;
    });
    if (isSequentialAnimationPlay) setupClips();
    return IsValid();
}

void ModelEffectModifier::collect(engine::Object& source) {
    // An object named "door@rot" drives the object "door". In "face@uv@2" the number selects the
    // third material; of several keywords or numbers the last wins.
    const std::vector<std::string> pieces = base::split(source.name(), "@");
    engine::Object* target = pieces.size() < 2                   ? nullptr
                             : targetObject->name() == pieces[0] ? targetObject.get()
                                                                 : targetObject->findDeep(pieces[0]);
    if (!target) return;
    size_t index = 0;
    std::string keyword;
    for (const std::string& piece : pieces) {
        static constexpr const char* keywords[] = {"uv", "mtlc", "mtla", "obja", "objv", "rot", "scl"};
        if (const auto number = base::tryParse<uint32_t>(piece)) index = *number;
        for (const char* known : keywords)
            if (piece == known) keyword = piece;
    }
    if (auto action = actionOf(keyword, index, *target)) modifiers_.push_back({source.transform(), std::move(action)});
}

// The position turned into what the keyword names.
std::function<void(Vector3)> ModelEffectModifier::actionOf(const std::string& keyword, size_t index,
                                                           engine::Object& object) {
    const engine::Ref<engine::Object> target = &object;
    // The sign is dropped and the rest capped: -0.3 gives 0.3, 1.7 gives 1.
    const auto part = [](float v) { return engine::clamp01(std::abs(v)); };
    if (keyword == "objv") return [=](Vector3 p) { target->setActive(std::abs(p.x) >= 1); };
    if (keyword == "rot")
        return [=](Vector3 p) {
            // fmod keeps the sign, so 370 becomes 10 and -370 becomes -10; y turns the other way.
            target->transform()->setLocalAngles({std::fmod(p.x, 360.f), std::fmod(-p.y, 360.f), std::fmod(p.z, 360.f)});
        };
    if (keyword == "scl")
        return [=](Vector3 p) { target->transform()->setLocalScale({std::abs(p.x), std::abs(p.y), std::abs(p.z)}); };
    auto* renderer = object.get<engine::Renderer>();
    if (!renderer || keyword.empty()) return nullptr;
    if (keyword == "obja") {
        std::vector<engine::Ref<engine::Material>> all;
        // These are shared materials, so the alpha changes for everything that uses them. The
        // keywords below change the renderer's own.
        for (engine::Material* each : renderer->sharedMaterials()) all.emplace_back(each);
        return [=](Vector3 p) {
            for (const auto& each : all)
                if (each) each->setColour(each->colour().withAlpha(part(p.x)));
        };
    }
    const auto materials = renderer->materials(); // its own from here on
    if (materials.empty()) return nullptr;
    // An index past the end falls back to the first material.
    const engine::Ref<engine::Material> material = materials[index < materials.size() ? index : 0];
    if (keyword == "uv") return [=](Vector3 p) { material->setTextureOffset("_MainTex", {p.x, p.z}); };
    if (keyword == "mtla") return [=](Vector3 p) { material->setColour(material->colour().withAlpha(part(p.x))); };
    // What is left is "mtlc". y and z change places: the position (1, 0, 0.5) gives red 1, green
    // 0.5 and blue 0.
    return [=](Vector3 p) { material->setColour({part(p.x), part(p.z), part(p.y), material->colour().a}); };
}

void ModelEffectModifier::eachUpdate() {
    if (!targetObject || !targetObject->isActiveInHierarchy()) return;
    for (const Modifier& modifier : modifiers_)
        if (modifier.src) modifier.update(modifier.src->localPosition());
}

void ModelEffectModifier::setupClips() {
    auto* clips = targetObject->get<engine::ClipList>();
    if (!clips) return;
    using Wrap = engine::ClipList::Wrap;
    // The last clip gets no callback, so the chain ends there: of three clips, 0 starts 1 and 1
    // starts 2. Written as i + 1, since size() - 1 would wrap round for an empty list.
    for (size_t i = 0; i + 1 < clips->clips().size(); ++i) {
        const auto& clip = clips->clips()[i];
        if (clip.wrap == Wrap::Loop || clip.wrap == Wrap::PingPong) continue;
        Anim::AnimationCallback::add(*targetObject, clip.name(), clip.length(),
                                     engine::whileAlive(*this, [this, i] { playNext(i + 1); }));
    }
}
void ModelEffectModifier::playNext(size_t index) {
    // Looked up again, as the target may have been cleared since setup; index must still fit the
    // list.
    if (auto* clips = targetObject ? targetObject->get<engine::ClipList>() : nullptr)
        clips->play(clips->clips()[index].name());
}

}
