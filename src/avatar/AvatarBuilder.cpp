/*
 * Turns a character's ids into asset names, loads the assets through the shared AvatarAssetsCache
 * and has them built below one root object. The load overloads meet in createAvatarLoadStream,
 * which gets a container by way of createAvatarBuildContainer, loadCore and loadAll and then
 * builds it; loadOnly stops at the container. Each subscription to a load raises loadNumber_, and
 * loadAll compares its own number after each await, so that an older load gives up. Names of parts
 * and attachments taken from the cache are noted in loadedNames_, and releaseAvatar gives them
 * back.
 */
#include "avatar/AvatarBuilder.h"
#include "assets/PremiseAssetProxy.h"
#include "avatar/AnimationSelector.h"
#include "avatar/AttachmentParts.h"
#include "avatar/AvatarAnimation.h"
#include "avatar/BlendingParts.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/animation/AnimatorController.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "user/Arma.h"
#include "user/Unit.h"

namespace Common::Avatar {

using engine::Object, engine::Ref;
using Names = AvatarBuilder::Names;

// The pointer is not checked, so this is for code that runs while the cache exists. releaseAvatar
// and ~Loaded ask InstanceOrNull instead and do without the cache when it is null.
static AvatarAssetsCache& cache() { return *Singleton<AvatarAssetsCache>::Instance(); }

// A virtual call does not reach an override while the base is being constructed, so the qualified
// name says plainly which setup runs here.
AvatarBuilder::AvatarBuilder() : AvatarBuilder(NoSetup()) { AvatarBuilder::setup(); }
AvatarBuilder::AvatarBuilder(NoSetup)
    : attachPartsSet_(std::make_shared<Attachments>()),
      animMng_(std::make_shared<AvatarAnimation>()),
      animSelect_(std::make_unique<AnimationSelector>()) {}
// Defined here because the header only declares AnimationSelector, and unique_ptr needs the whole
// type to delete it.
AvatarBuilder::~AvatarBuilder() = default;
void AvatarBuilder::setSelector(std::unique_ptr<AnimationSelector> selector) { animSelect_ = std::move(selector); }

void AvatarBuilder::setup() {
    if (disposed_) return;
    avatarRoot_ = Object::create("avatar");
    avatarProvider_ = avatarRoot_->add<MirelAvatarProvider>();
}

// --- who is loaded

static AvatarBuilder::PartIds idsOf(const UserData::Chara& chara) {
    const auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    AvatarBuilder::PartIds ids{chara.Id(), catalog->getKeyFromHash(chara.CostumeId()), {}, {}, {}};
    for (const auto& weapon : {chara.WepLong(), chara.WepShort()})
        if (weapon) ids.attachments.push_back(weapons->getAttachmentId(weapon->Id()));
    // A hash without a key adds an empty string, not nothing, so the list of attachments can hold
    // empty names.
    ids.attachments.push_back(
        Singleton<SkillactiveTableAccessor>::Instance()->getKeyFromHash(chara.SpSklId()).value_or(""));
    for (base::Hash accessory : chara.getAvatarAttachments())
        ids.attachments.push_back(
            Singleton<AvatarattachmentTableAccessor>::Instance()->getKeyFromHash(accessory).value_or(""));
    // Without equipment the id stays empty here. loadCore refuses to load if an arm or leg id is
    // still empty after sortIds.
    if (chara.ArmEquip()) ids.arm = catalog->getKeyFromHash(chara.ArmEquip()->Id());
    if (chara.LegEquip()) ids.leg = catalog->getKeyFromHash(chara.LegEquip()->Id());
    return ids;
}

AvatarBuilder::Figure AvatarBuilder::load(const std::string& actressId, base::Hash charaBase, int costumeNumber,
                                          Names attachments, Names states) {
    // This runs at the call, while the costume lookup and the load wait for a subscriber.
    avatarProvider_->init();
    return Figure::defer([=, self = shared_from_this()] {
        return self->createAvatarLoadStream({charaBase, getCostumeId(actressId, costumeNumber), {}, {}, attachments},
                                            AvatarSetting::create(AvatarModelMode::Home), states, {}, false);
    });
}

// Reads the character at the call, so later changes to the unit are not seen; the overload for a
// Chara reads at the subscription. The last argument asks for a build within one call, and param
// reaches the choice of clips in loadAll.
AvatarBuilder::Figure AvatarBuilder::load(std::shared_ptr<UserData::Unit> unit, const AvatarSetting& setting,
                                          const AnimationRule::Param& param, Object* parent) {
    avatarProvider_->init();
    if (parent) avatarRoot_->transform()->setParent(parent->transform(), false);
    return createAvatarLoadStream(idsOf(*unit->Character()), setting, {""}, param, true);
}

AvatarBuilder::Container AvatarBuilder::loadOnly(std::shared_ptr<UserData::Chara> chara, const AvatarSetting& setting,
                                                 Names states) {
    return Container::defer([=, self = shared_from_this()] { return self->loadOnly(idsOf(*chara), setting, states); });
}
// After Dispose the init is skipped and the stream gives a null container, by way of
// createAvatarBuildContainer.
AvatarBuilder::Container AvatarBuilder::loadOnly(PartIds ids, const AvatarSetting& setting, Names states) {
    if (!disposed_) avatarProvider_->init();
    return Container::defer(
        [=, self = shared_from_this()] { return self->createAvatarBuildContainer(ids, setting, states, {}); });
}

AvatarBuilder::Figure AvatarBuilder::load(std::shared_ptr<UserData::Chara> chara, const AvatarSetting& setting,
                                          Names states) {
    return Figure::defer([=, self = shared_from_this()] { return self->load(idsOf(*chara), setting, states); });
}
AvatarBuilder::Figure AvatarBuilder::load(PartIds ids, AvatarModelMode mode, Names states) {
    return load(std::move(ids), AvatarSetting::create(mode), std::move(states));
}
// After Dispose the init is skipped too, but here the stream fails with an error, as a figure has
// no null result to stand for it.
AvatarBuilder::Figure AvatarBuilder::load(PartIds ids, const AvatarSetting& setting, Names states) {
    if (!disposed_) avatarProvider_->init();
    return createAvatarLoadStream(std::move(ids), setting, std::move(states), {}, false);
}

// --- loading

AvatarBuilder::Figure AvatarBuilder::createAvatarLoadStream(PartIds ids, const AvatarSetting& setting, Names states,
                                                            std::optional<AnimationRule::Param> param, bool isSync) {
    if (disposed_) return Figure::error(Diagnostics::SystemError("this builder is disposed"));
    // Nothing is loaded until someone subscribes, and each subscription starts a load of its own.
    // The captured self keeps the builder alive meanwhile.
    return Figure::defer([=, self = shared_from_this()] {
               return self->createAvatarBuildContainer(ids, setting, states, param)
                   .flatMap([self, isSync](const BuildResult& container) {
                       // When synchronous, the figure is built right here and the unit stream
                       // merely leads on to the root. Otherwise the root is passed on only when
                       // buildAsync gives its value.
                       if (isSync) container->build();
                       return (isSync ? engine::unit() : container->buildAsync()).map([self](const engine::Unit&) {
                           return self->avatarRoot_;
                       });
                   });
           })
        .bindTo(*avatarRoot_);
}

AvatarBuilder::Container AvatarBuilder::createAvatarBuildContainer(const PartIds& ids, const AvatarSetting& setting,
                                                                   Names states,
                                                                   std::optional<AnimationRule::Param> param) {
    if (disposed_) return Container::value(nullptr);
    // The 0 only holds the place of the load number, which loadCore assigns at the subscription.
    return loadCore({0, sortIds(ids, setting), std::move(states), setting, std::move(param)});
}

AvatarBuilder::Container AvatarBuilder::loadCore(Request request) {
    // Both are set before anything has arrived. setVisible and addNewAnimation read the setting,
    // and addNewAnimation the base id, so they follow the newest request.
    currentSetting_ = request.setting;
    chrBaseIdHash_ = request.ids.charaBase;
    return Container::create([self = shared_from_this(),
                              wanted = std::move(request)](const engine::Observer<BuildResult>& observer) {
        // Copied for each subscription, since each needs its own number and the captured request
        // is const.
        Request request = wanted;
        // Raising the number comes first: it makes every older load outdated. If load 3 still
        // waits when this one becomes 4, it finds 3 != 4 after its await and ends without a
        // container.
        const int number = request.number = ++self->loadNumber_;
        self->releaseAvatar();
        static constexpr const char* missing[] = {"chrIdが存在しません", "armIdが存在しません", "legIdが存在しません"};
        // The messages stand in the order of parts: body, arms, legs. The former figure has
        // already been released when this throws.
        for (size_t i = 0; i < std::size(missing); ++i)
            if (request.ids.parts[i].empty()) throw Diagnostics::SystemError(missing[i]);
        auto isLoaded = std::make_shared<bool>(false);
        return Container::fromRoutine([=](engine::Observer<BuildResult> loaded, engine::CancelFlag cancel) {
                   return loadProcess(std::move(loaded), std::move(cancel), self, request);
               })
            .doOnValue([isLoaded](const BuildResult&) { *isLoaded = true; })
            .finally([=] { // given up, or failed
                // Once a container has been delivered, its names must stay for the figure. An
                // older load must not release either, because loadedNames_ then belongs to the
                // newer one.
                if (!*isLoaded && number == self->loadNumber_) self->release();
            })
            .subscribe(observer);
    });
}

// Static, with self by value: the coroutine's frame holds the builder for as long as it runs.
engine::Routine AvatarBuilder::loadProcess(engine::Observer<BuildResult> observer, engine::CancelFlag cancel,
                                           std::shared_ptr<AvatarBuilder> self, Request request) {
    BuildResult container;
    std::exception_ptr error;
    try {
        container = co_await loadAll(self, std::move(request), cancel);
    } catch (...) {
        error = std::current_exception();
    }
    // The observer is told outside the try, so that an exception from a subscriber is not taken
    // for a failed load. A null container without a cancel means that the load was outdated, and
    // the stream completes without a value; after a cancel nothing is sent.
    if (error)
        observer.fail(error);
    else if (container)
        observer.yield(container);
    else if (!cancel)
        observer.complete();
}

// The order counts, as the fields are filled by position. addNewAnimation fills the same struct
// from the standing figure, so the two must be changed together.
AnimationRule::Ids AvatarBuilder::ruleIds(const LoadIds& ids) const {
    return {ids.charaBase, ids.parts[0], ids.parts[1], ids.parts[2], ids.shortWeapon, ids.longWeapon, ids.spAttack};
}

// Null where it was given up, or a newer one has begun.
engine::RoutineOf<AvatarBuilder::BuildResult> AvatarBuilder::loadAll(std::shared_ptr<AvatarBuilder> self,
                                                                     Request request, engine::CancelFlag cancel) {
    // A reference into the coroutine's own parameter, so it stays valid across the awaits.
    const LoadIds& ids = request.ids;
    // Made before the first await, as isOver asks it for the number. On each early return it is
    // dropped, and its destructor gives back the clips listed so far.
    auto loaded = std::make_shared<Loaded>();
    loaded->builder = self;
    loaded->number = request.number;
    const auto isOver = [&] { return cancel || !loaded->isCurrent(); };
    // What came too late is given back at once.
    const auto keep = [&](const Names& names) {
        // releaseAvatar gives back what is noted here. A load that is over must not add to the
        // list, which may by then be that of a newer load.
        if (!isOver()) return void(self->loadedNames_.insert(self->loadedNames_.end(), names.begin(), names.end()));
        for (const std::string& name : names) cache().release(name);
    };
    const Names states = self->checkLoadedAnimation(request.states);
    // The controller, the shadow and the humanoid template are not passed to keep, so
    // releaseAvatar does not give their names back.
    loaded->controller = co_await cache().loadAnimatorController();
    if (!isOver()) loaded->shadowTemplate = co_await cache().loadShadow();
    if (isOver()) co_return nullptr;
    const std::string model = Singleton<AvatarattachmentTableAccessor>::Instance()->getModelName(ids.spAttack);
    // Fetched only if the setting includes Sp, the special attack has a model and the proxy asks
    // for it. It is awaited before the attachments are loaded below.
    if (request.setting.isLoad(AvatarSetting::Sp) && !model.empty() &&
        Singleton<Sub::PremiseAssetProxy>::Instance()->needPremiseSpParts(model))
        co_await Singleton<Sub::PremiseAssetProxy>::Instance()->loadAsyncSpParts(model);
    if (isOver()) co_return nullptr;
    loaded->blendingParts = co_await cache().loadAllParts(ids.parts);
    // Must come before the check: the parts have been taken from the cache by now, and an outdated
    // load has to give them back.
    keep(ids.parts);
    if (isOver()) co_return nullptr;
    const auto clips = self->animSelect_->getAnimClipPairs(
        {request.setting.AnimMode(), states, self->ruleIds(ids), request.param ? &*request.param : nullptr});
    loaded->animationClips = co_await cache().loadAnimationsAll(clips);
    // Only a clip named like its state is listed for release; null clips and those with another
    // name are passed over. This too precedes the check, so that giving up still returns them.
    for (const auto& [state, clip] : loaded->animationClips)
        if (clip && state == clip->name()) loaded->clips.push_back(state);
    if (isOver()) co_return nullptr;
    // Noted only now, when the clips are here and the load is current. Noted earlier, a state
    // could count as loaded without its clip.
    self->loadStateNames_.insert(self->loadStateNames_.end(), states.begin(), states.end());
    loaded->humanoidAvatarTemplate = co_await cache().loadHumanoidAvatarTemplate();
    if (isOver()) co_return nullptr;
    if (const Names attachments = cache().createAttachPartsName(ids.attachments()); !attachments.empty()) {
        loaded->attachmentParts = co_await cache().loadAllAttachmentPartsFromPartsIdList(attachments);
        keep(attachments);
        if (isOver()) co_return nullptr;
    }
    // A hidden figure stands at FAR_POSITION. Saving that would overwrite the place to which
    // setVisible brings her back.
    if (self->isVisible_ && self->avatarRoot_) self->lastPosition_ = self->avatarRoot_->transform()->position();
    auto container = std::make_shared<AvatarBuildContainer>();
    container->setting_ = request.setting;
    // isOver looks into loaded, so it must not be called after this move.
    container->loaded_ = std::move(loaded);
    co_return container;
}

AvatarBuilder::AvatarBuildContainer::Loaded::~Loaded() {
    if (AvatarAssetsCache* assets = Singleton<AvatarAssetsCache>::InstanceOrNull())
        for (const std::string& clip : clips) assets->release(clip);
}

// Compares with loadStateNames_ only, not with its own result: a new state that is asked for twice
// comes out twice, and the order is kept.
Names AvatarBuilder::checkLoadedAnimation(const Names& states) const {
    Names all;
    for (const std::string& state : states)
        if (std::find(loadStateNames_.begin(), loadStateNames_.end(), state) == loadStateNames_.end())
            all.push_back(state);
    return all;
}

// Chooses clips at the call, from the parts that the figure wears now, and loads them at the
// subscription. A missing part or attachment gives an empty id.
AvatarBuilder::Done AvatarBuilder::addNewAnimation(const Names& states) {
    const Names added = checkLoadedAnimation(states);
    const auto attachment = [this](const char* category) {
        const auto part = getAttachmentCategoryParts(category);
        return part ? part->TableId() : std::string();
    };
    const auto partId = [this](int category) { return part(category) ? part(category)->Id : std::string(); };
    const auto clips =
        animSelect_->getAnimClipPairs({currentSetting_.AnimMode(),
                                       added,
                                       {chrBaseIdHash_, partId(1), partId(2), partId(3), attachment("shortWeapon"),
                                        attachment("longWeapon"), attachment("spSkill")}});
    // With nothing to load, the states are not noted as loaded either, so a later call asks for
    // them again.
    if (clips.empty()) return engine::unit();
    return Done::defer([=, self = shared_from_this()] {
               return cache().loadAnimationsAll(clips).map([=](const AvatarAnimation::Clips& loaded) {
                   self->loadStateNames_.insert(self->loadStateNames_.end(), added.begin(), added.end());
                   self->animMng_->addAnimation(loaded);
                   engine::Animator* animator = self->avatarProvider_ ? self->avatarProvider_->BodyAnimator() : nullptr;
                   if (!animator || loaded.empty()) return;
                   // During a transition the state being entered counts, otherwise the current
                   // one. It is played again from the time it had reached, so that the motion goes
                   // on instead of starting over.
                   const engine::StateInfo next = animator->next(0), now = next.name ? next : animator->current(0);
                   if (now.name) Anim::AnimatorExtension::play(*animator, now.fullPath, 0, now.time);
                   animator->update(0);
                   // A hidden figure's animator stays off, as setVisible left it.
                   animator->setEnabled(self->isVisible_);
               });
           })
        .bindTo(*avatarRoot_);
}

// --- the figure

BlendingParts* AvatarBuilder::part(int category) const {
    // The pointer is only lent: releaseAvatar empties the set and disposes of the parts.
    const auto* found = avatarPartsSet_.find(category);
    return found ? found->get() : nullptr;
}
// The map is keyed by name, so this searches; the first part of the category wins.
std::shared_ptr<AttachmentParts> AvatarBuilder::getAttachmentCategoryParts(const std::string& category) const {
    for (const auto& [name, part] : *attachPartsSet_)
        if (part->Category() == category) return part;
    return nullptr;
}

void AvatarBuilder::setVisible(bool show, bool updateAnimation, bool worldPosition) {
    // The flag is stored even without a root. A repeated call must stop here: hiding twice would
    // save FAR_POSITION as the place to return to.
    if (std::exchange(isVisible_, show) == show || !avatarRoot_) return;
    engine::Transform& root = *avatarRoot_->transform();
    if (show) {
        // lastPosition_ is a world or a local position depending on the flag, so hiding and
        // showing need the same worldPosition.
        worldPosition ? root.setPosition(lastPosition_) : root.setLocalPosition(lastPosition_);
        avatarProvider_->resetSplingManager();
    } else {
        lastPosition_ = worldPosition ? root.position() : root.localPosition();
        root.setPosition(FAR_POSITION);
        if (updateAnimation) avatarProvider_->updateAnimation();
    }
    // Showing her does not start the springs if the setting has physics off.
    setSpringManagerActive(currentSetting_.EnablePhisycs() && show);
    for (const auto& [category, part] : avatarPartsSet_)
        if (MirelAvatar* avatar = part->Avatar()) {
            avatar->setEnabled(show);
            if (avatar->Anim()) avatar->Anim()->setEnabled(show);
        }
}
// Reaches the body parts only, not attachments or custom parts, and does not ask the setting.
void AvatarBuilder::setSpringManagerActive(bool active) {
    for (const auto& [category, part] : avatarPartsSet_) part->setSpringManagerActive(active);
}

// Takes the figure apart but leaves the root. Parts are disposed of before their names go back to
// the cache, and without a cache they are still disposed of.
void AvatarBuilder::releaseAvatar() {
    AvatarAssetsCache* assets = Singleton<AvatarAssetsCache>::InstanceOrNull();
    animMng_->release(assets);
    if (genericAvatar_) engine::destroy(std::exchange(genericAvatar_, nullptr));
    if (avatarProvider_) avatarProvider_->clear();
    // Each set is emptied before its parts are disposed of, so a second call finds none of them
    // again.
    for (const auto& [category, part] : std::exchange(avatarPartsSet_, {})) part->Dispose();
    // A new map replaces the old one, which stays as it was for anyone else who shares it.
    const auto attachments = std::exchange(attachPartsSet_, std::make_shared<Attachments>());
    for (const auto& [name, part] : *attachments) part->Dispose();
    for (const auto& [name, part] : std::exchange(customPartsSet_, {})) part->Dispose();
    for (const std::string& name : std::exchange(loadedNames_, {}))
        if (assets) assets->release(name);
    // Otherwise the next load would skip these motions as already loaded.
    loadStateNames_.clear();
}
// Leaves loadNumber_ alone, so a load that is still running remains current.
void AvatarBuilder::release() { releaseAvatar(); }
void AvatarBuilder::releaseShadow() { cache().release("avatar_shadow"); }
void AvatarBuilder::Dispose() {
    release();
    if (avatarRoot_) engine::destroy(std::exchange(avatarRoot_, nullptr));
    // From here on isCurrent is false, so a running load gives up at its next check and hands back
    // the parts and attachments it receives.
    disposed_ = true;
}

}
