/*
 * Shows a character in the hangar, plays her motions and the skill animations of her gear, and
 * feeds the glitch effect. A load builds a new body beside the present one and keeps it hidden;
 * take then puts it in its place and starts the motion. The body may be missing, so calls from
 * outside check for it, while playMotion and take rely on it. The material control's visibility
 * also decides whether the motion may be stepped on.
 */
#include "screens/hangar/Avatar.h"
#include "app/AppInfo.h"
#include "app/RegularGarbageCollector.h"
#include "avatar/AttachmentParts.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/WeaponPartsSyncAnimController.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "screens/hangar/MatCtrl.h"
#include "sound/Player.h"
#include "tables/avatar/Hanger_MotionTableAccessor.h"
#include "user/Chara.h"

namespace Pages::Frame::Hanger {

COMPONENT(Avatar)

using ::Common::Avatar::AvatarBuilder, ::Common::Avatar::AvatarSetting, ::Common::Avatar::MirelAvatarProvider;
using engine::Unit;

Avatar::Body::Body() : builder(std::make_shared<AvatarBuilder>()) {}
Avatar::Body::~Body() { builder->Dispose(); }

void Avatar::fields(engine::Fields& f) {
    f("defMotions_", defMotions_, 2);
    f("matCtrl_", matCtrl_);
}

MirelAvatarProvider* Avatar::Provider() const { return body_ ? body_->builder->AvatarProvider() : nullptr; }

void Avatar::release() {
    ldHndl_ = nullptr;
    body_ = nullptr;
}

// --- she comes

Avatar::Motions Avatar::motionsOf(const UserData::Chara& chara) const {
    // An empty slot counts as the empty hash, so the rules can be asked for a character without
    // full equipment.
    const auto idOf = [](const auto& piece) { return piece ? piece->Id() : base::Hash(); };
    const auto rules = Singleton<Hanger_MotionTableAccessor>::Instance()->eval(
        chara.ActressId(), chara.ExActressId(), idOf(chara.WepShort()), idOf(chara.WepLong()), idOf(chara.ArmEquip()),
        idOf(chara.LegEquip()));
    // The first pair goes with the long weapon, the second with the short one. Each pair has the
    // default motion first and then the one from the rules, which falls back to the default if
    // there is none.
    return {defMotions_[0], rules.motNameWepLong.value_or(defMotions_[0]), defMotions_[1],
            rules.motNameWepShort.value_or(defMotions_[1])};
}

engine::Stream<Unit> Avatar::build(const std::shared_ptr<Body>& next, const CharaPtr& chara) {
    next->charaId = chara->Id();
    next->motions = motionsOf(*chara);
    const auto figure =
        next->builder
            ->load(chara, AvatarSetting::create(::Common::Avatar::AvatarModelMode::Organization),
                   {next->motions.begin(), next->motions.end()})
            .doOnValue(engine::whileAlive(*this, [this, next](const engine::Ref<engine::Object>&) { place(*next); }))
            .asUnit();
    // Both must be done, so a load lasts half a second at least, even when the figure is there
    // sooner.
    return engine::whenAll(figure, engine::timer(0.5).asUnit()).asUnit();
}

void Avatar::place(const Body& body) {
    MirelAvatarProvider& provider = *body.builder->AvatarProvider();
    engine::Transform& root = *provider.transform();
    root.setParent(transform(), false);
    root.setLocalPosition({});
    root.setLocalRotation({});
    provider.setAvatarAlpha(1);
    provider.playAnimation(body.motions[0], {}, 0);
    provider.setOutLineWidth(1.2f);
    provider.setLineColor({54 / 255.f, 36 / 255.f, 28 / 255.f, 1});
    // She is set up but inactive, so the body before her isn't joined by a second one until take.
    provider.object()->setActive(false);
}

// One who doesn't arrive leaves the one before, if that is the same character.
void Avatar::load(const CharaPtr& chara, std::function<void()> onComplete) {
    // This also locks changeMotion until the load is over.
    matCtrl_->visible = false;
    ldHndl_ = nullptr;
    if (!chara) return onComplete();
    const auto next = std::make_shared<Body>();
    const auto fail = [this, next, onComplete](std::exception_ptr error) {
        ldHndl_ = nullptr;
        Diagnostics::Error::warn("the character doesn't come: " + engine::textOf(error));
        if (body_ && body_->charaId == next->charaId)
            matCtrl_->visible = true;
        else
            body_ = nullptr;
        onComplete();
    };
    engine::track<Unit>(
        ldHndl_, build(next, chara).bindTo(*this),
        [this, next, onComplete](Unit) {
            ldHndl_ = nullptr;
            take(next);
            onComplete();
            // Provider() is that of the new body only after take. Visibility comes last, when the
            // materials have been reset to her.
            matCtrl_->reset(*Provider());
            matCtrl_->visible = true;
            // By now take has replaced the old body, so what it alone used can be unloaded.
            if (AppInfo::SystemMemorySizeType() <= AppInfo::MemorySizeType::Low)
                RegularGarbageCollector::unloadResources(nullptr);
        },
        fail);
}

void Avatar::take(std::shared_ptr<Body> next) {
    body_ = std::move(next);
    MirelAvatarProvider& provider = *Provider();
    provider.object()->setActive(true);
    body_->head.show(provider.Avatar(), true);
    // The flags and the gear are both put to closed, so the next toggleSkill opens.
    armSkAnim_ = legSkAnim_ = false;
    playMotion();
    provider.hangerArmSkillEnd(true, false);
    provider.hangerLegSkillEnd(true, false);
}

// --- what she does

// The weapon that the motion needs is in her hand, the other one isn't there.
void Avatar::playMotion() {
    MirelAvatarProvider& provider = *Provider();
    // The index outlives a change of character, so the next one goes on with the same slot of her
    // own motions.
    const std::string& name = body_->motions[size_t(motIdx_)];
    provider.playAnimation(name, {}, 0);
    const auto show = [&](const auto& weapons, bool isHeld) {
        for (const auto& weapon : weapons) {
            weapon->setActive(isHeld);
            weapon->request(name, 0, 0);
        }
    };
    show(provider.getLongWeapon(), motIdx_ < Half);
    show(provider.getShortWeapon(), motIdx_ >= Half);
}

int Avatar::boundIndex(int index) const {
    // With Half at 2 and four motions, the default mode goes from 3 to 4 % 4 = 0. A mode of value
    // 1 stays within 0 and 1, and one of value 2 within 2 and 3: 4 % 2 + 2 = 2.
    return motBindMode_ == MotBindMode::Default ? index % MotionCount : index % Half + Half * (int(motBindMode_) - 1);
}

void Avatar::changeMotion() {
    if (!matCtrl_->visible) return;
    motIdx_ = boundIndex(motIdx_ + 1);
    if (!body_) return;
    playMotion();
    matCtrl_->oneShotGlitch();
}

void Avatar::setMotBindMode(MotBindMode mode) {
    if (mode == motBindMode_) return;
    motBindMode_ = mode;
    // The place within the pair is kept: 3 becomes 1 in the mode of value 1. If the index stays
    // the same, the motion runs on without a restart or a glitch.
    const int before = std::exchange(motIdx_, boundIndex(motIdx_));
    if (before == motIdx_ || !body_) return;
    playMotion();
    matCtrl_->oneShotGlitch();
}

void Avatar::playOneShotGlitch() { matCtrl_->oneShotGlitch(); }

void Avatar::toggleSkill(bool isArm) {
    bool& isOpen = isArm ? armSkAnim_ : legSkAnim_;
    isOpen = !isOpen;
    MirelAvatarProvider* provider = Provider();
    if (!provider) return;
    const bool isPlayed =
        isArm ? (isOpen ? provider->hangerArmSkillStart(false, false) : provider->hangerArmSkillEnd(false, false))
              : (isOpen ? provider->hangerLegSkillStart(false, false) : provider->hangerLegSkillEnd(false, false));
    // When the provider reports that nothing was played, there is neither sound nor glitch, though
    // the flag has changed.
    if (!isPlayed) return;
    ::Sound::Player::playSE("p_hng_skill_anim_begin");
    for (const bool on : {false, true}) // from its beginning
        isArm ? matCtrl_->setForceGlitchArmSP(on) : matCtrl_->setForceGlitchLegSP(on);
}

// True if at least one initialized animator of the gear is in its opening or closing state; empty
// entries are passed over.
static bool moves(const MirelAvatarProvider::AttachmentList& gear, engine::NameId opens, engine::NameId closes) {
    for (const auto& part : gear)
        for (const auto& animator : part->getAnimes())
            if (animator && animator->isInitialized())
                if (const auto state = animator->current(); state.is(opens) || state.is(closes)) return true;
    return false;
}

void Avatar::update(float dt) {
    static const engine::NameId ArmOpens("k02"), ArmCloses("k04"), LegOpens("l02"), LegCloses("l04");
    const MirelAvatarProvider* provider = Provider();
    const bool arm = provider && moves(provider->getArmAttach(), ArmOpens, ArmCloses);
    const bool leg = provider && moves(provider->getLegAttach(), LegOpens, LegCloses);
    // The control still holds the values of the last update, so this finds the moment a movement
    // ends. It has to come before the setters below, and two ends in one frame make one sound.
    if ((matCtrl_->ForceGlitchArmSP() && !arm) || (matCtrl_->ForceGlitchLegSP() && !leg))
        ::Sound::Player::playSE("p_hng_skill_anim_end");
    matCtrl_->setForceGlitchArmSP(arm);
    matCtrl_->setForceGlitchLegSP(leg);
    matCtrl_->forceGlitchAll = forceGlitchRate;
    matCtrl_->isGlitch = isGlitch;
    matCtrl_->update(dt);
}

}
