/*
 * Loads one character behind the one that is seen and swaps them on request. load fills nextBody_
 * and calls back; switchModel then puts the loaded parts together and makes that body the current
 * one, on which setMotion and playLipSync act. A new body starts far out of sight, and its first
 * motion waits until update has run often enough, so update must be called every frame. Voice
 * sheets are sorted out at each load and each switch.
 */
#include "screens/gacha/movie/MovieAvatar.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "engine/Report.h"
#include "engine/Transform.h"
#include "sound/MirelVoicePlayer.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

using Common::Avatar::AvatarBuilder;
using Common::Avatar::AvatarSetting;
using Common::Avatar::MirelAvatarProvider;
using Diagnostics::Error;
using engine::Stream;
using engine::Unit;
using VoiceType = Sound::MirelVoicePlayer::AssetType;

constexpr float Unset = -std::numeric_limits<float>::infinity();
constexpr float ShortestLoad = 0.5f, CrossFade = 0.1f, OutlineWidth = 1.2f;
constexpr engine::Vector3 OutOfSight{1000, 1000, 1000};
constexpr engine::Colour OutlineColour{54 / 255.f, 36 / 255.f, 28 / 255.f, 1};

// --- one character

class Avatar::Body {
public:
    explicit Body(base::Hash actressId) : actressId(actressId), builder(std::make_shared<AvatarBuilder>()) {}
    ~Body() { builder->Dispose(); }

    MirelAvatarProvider* provider() const { return builder->AvatarProvider(); }
    void build();
    void playMot(const std::string& name, bool fade);
    void update();

    const base::Hash actressId;
    const std::shared_ptr<AvatarBuilder> builder;
    std::shared_ptr<AvatarBuilder::AvatarBuildContainer> parts; // null once they are put together

private:
    // -1 before build, 0 right after it, then one more with each update.
    int lifeFrameCnt_ = -1; // since she was built
    std::string nextMotName_;
};

void Avatar::Body::build() {
    // parts is null if the model didn't arrive or was built before. In the first case
    // lifeFrameCnt_ stays at -1, and motions are only remembered.
    if (!parts) return Error::warn("");
    lifeFrameCnt_ = 0;
    std::exchange(parts, nullptr)->build();
    if (!provider()) return;
    provider()->transform()->setLocalPosition(OutOfSight); // until she moves
    provider()->transform()->setLocalRotation({});
    provider()->setOutLineWidth(OutlineWidth);
    provider()->setLineColor(OutlineColour);
    provider()->setAvatarAlpha(1);
    builder->setVisible(false, true, true);
}

void Avatar::Body::playMot(const std::string& name, bool fade) {
    // Too early to play: the name waits for update, and a later name replaces it. The wish for a
    // fade is lost, as update plays it without one.
    if (lifeFrameCnt_ < 1) {
        nextMotName_ = name;
        return;
    }
    nextMotName_.clear();
    if (!provider()) return;
    if (fade) return provider()->playAnimationCrossFade(name, CrossFade, nullptr, Unset);
    provider()->playAnimation(name, nullptr, Unset);
    // This path alone brings her from OutOfSight to her place, one frame after the motion began; a
    // cross-fade leaves her position as it is.
    engine::oneFrame().bindTo(*provider()).subscribe([her = engine::Ref<MirelAvatarProvider>(provider())](Unit) {
        her->transform()->setLocalPosition({});
        her->resetSplingManager();
    });
}

void Avatar::Body::update() {
    if (lifeFrameCnt_ < 0) return;
    // The first update after build only counts from 0 to 1, the second one plays. The copy is
    // needed because playMot clears nextMotName_, and its parameter would refer to that very
    // string.
    if (lifeFrameCnt_ > 0 && !nextMotName_.empty()) playMot(std::string(nextMotName_), false);
    lifeFrameCnt_++;
}

// --- the two of them

Avatar::Avatar() = default;

Avatar::~Avatar() {
    lipSync_ = nullptr;
    // The callback of a running load writes to this object, so the load is dropped before the
    // bodies are.
    ldHndl_ = nullptr;
    body_ = nextBody_ = nullptr;
    if (auto voices = Sound::MirelVoicePlayer::Instance()) voices->removeVoiceAssetAll();
}

Avatar::LoadingState Avatar::CurLoadingState() const {
    return ldHndl_ ? LoadingState::Loading : nextBody_ ? LoadingState::Loaded : LoadingState::None;
}

// Only the one who is seen still has something to say.
void Avatar::cleanupVoice() {
    auto voices = Sound::MirelVoicePlayer::Instance();
    if (!voices) return;
    if (!body_) return voices->removeVoiceAssetAll();
    const std::string own = voices->getCueSheet(body_->actressId, VoiceType::Strengthen);
    for (const std::string& sheet : voices->getLoadedList())
        if (sheet != own) voices->removeVoiceAssetCueSheet(sheet);
}

void Avatar::load(std::shared_ptr<UserData::Chara> chara, std::function<void()> completion, const Names& motions) {
    ldHndl_ = nullptr;
    nextBody_ = nullptr;
    // Must come before the new voice is requested, since it removes the sheets of everyone but the
    // one who is seen.
    cleanupVoice();

    const base::Hash actress = chara->ExActressId();
    auto next = std::make_shared<Body>(actress);
    const auto setting = AvatarSetting::create(Common::Avatar::AvatarModelMode::NoAlpha_Home);
    auto model =
        next->builder->loadOnly(chara, setting, motions)
            .map([next](const std::shared_ptr<AvatarBuilder::AvatarBuildContainer>& parts) { next->parts = parts; })
            .catchError([](std::exception_ptr error) {
                // The error becomes a plain value, so that whenAll still finishes and completion
                // runs; parts stays null.
                Error::stop("who presents the prize didn't arrive: " + engine::textOf(error));
                return Stream<Unit>::value({});
            });
    auto voices = Sound::MirelVoicePlayer::Instance();
    auto voice = !voices ? engine::unit()
                         : voices->loadVoiceAsset(actress, VoiceType::Strengthen).catchError([](std::exception_ptr) {
                               Error::warn("a voice didn't arrive");
                               return Stream<Unit>::value({});
                           });
    // The timer is one of the three, so completion comes after ShortestLoad, 0.5 s, at the
    // earliest.
    engine::track<std::tuple<Unit, Unit, Unit>>(ldHndl_,
                                                engine::whenAll(model, voice, engine::timer(ShortestLoad).asUnit()),
                                                [this, next, completion](const auto&) {
                                                    // Cleared before completion runs, so that
                                                    // CurLoadingState already says Loaded there, and a
                                                    // load started from it isn't dropped afterwards.
                                                    ldHndl_ = nullptr;
                                                    nextBody_ = next;
                                                    completion();
                                                });
}

void Avatar::switchModel(engine::Transform* parent) {
    if (!nextBody_) return Error::warn("");
    lipSync_ = nullptr;
    body_ = std::exchange(nextBody_, nullptr);
    body_->build();
    body_->builder->setVisible(true, true, true);
    if (body_->provider()) body_->provider()->transform()->setParent(parent, false);
    // body_ is the new one by now, so the sheet of the one who left goes too, unless both share
    // it.
    cleanupVoice();
}

void Avatar::setMotion(const std::string& name, bool fade) {
    if (!body_) return Error::warn("");
    body_->playMot(name, fade);
}

void Avatar::playLipSync(const std::string& text) {
    lipSync_ = nullptr;
    if (body_ && body_->provider())
        lipSync_ = body_->provider()->playLipSync(text).bindTo(*body_->provider()).subscribe();
}

void Avatar::update() {
    if (body_) body_->update();
}

}
