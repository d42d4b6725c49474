// A shooter is given its commands. All that their events will need is asked for at once: pools, effects, nodes, and the
// shots that bullets release in their turn.
#include "base/Format.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotAddBullet.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/shots/ShotGatling.h"
#include "battle/shots/ShotMultiLock.h"
#include "battle/shots/ShotStandard.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "tables/battle/BulleteffectsetTableAccessor.h"

using Command = ShotCommandType;
using Type = ShotEventType;

static constexpr int EffectCacheSize = 8;

// How the setups differ, and what they find.
struct ShotCtrl::Preload {
    // Bits that tell preload which parts of an event to prepare. Pools for bullets and plain
    // effects are asked for whatever the mask says.
    enum Needs : unsigned {
        Nodes = 1,
        Cartridges = 2,
        Charge = 4,
        Funnels = 8,
        SkillEffects = 16,
        Reserve = 32,
        Rest = 64
    };
    static constexpr unsigned Weapon = Nodes | Cartridges | Charge | Funnels | SkillEffects | Reserve | Rest;
    static constexpr unsigned AltWeapon = Nodes | Funnels | SkillEffects | Rest;
    static constexpr unsigned Skill = Nodes | Cartridges | Funnels | SkillEffects | Rest;
    static constexpr unsigned Enemy = Nodes | Cartridges | Rest;
    static constexpr unsigned Funnel = Nodes | Rest;
    // Equipment lacks Rest, so it neither resolves effect sets nor gathers the shots its bullets
    // release.
    static constexpr unsigned Equipment = Nodes | Funnels | Reserve;
    static constexpr unsigned OfBullet = Cartridges | SkillEffects | Rest;

    UnitBase* parent;
    unsigned needs;
    // Null when the longest range per command isn't wanted.
    Ranges* ranges = nullptr;
    // Each id and attribute once: bullets may name each other.
    std::vector<std::pair<std::string, int>> eventBullets{};
};

// Reads through the UnitManager's cache, so that manager must exist before any setup runs.
static ShotEvents::List eventsOf(const std::string& shotId, int command) {
    return UnitManager::Instance()->shotEventCache().getShotEventList(shotId, command);
}

// --- one event

void ShotCtrl::preload(Preload& preload, const Event& evt, int attribute) {
    UnitBase* parent = preload.parent;
    const auto needs = [&](unsigned need) { return (preload.needs & need) != 0; };
    auto* bullets = BulletManager::Instance();
    auto* effects = EffectManager::Instance();
    // Comes before the manager check, so nodes are cached even when no bullets or effects can be
    // prepared.
    if (needs(Preload::Nodes)) nodeCache_.addNodes(parent, parent->transform(), evt->nodes);
    if (!bullets || !effects) return;

    switch (evt->eventType) {
    case Type::Effect:
    case Type::EffectV2: return effects->requestCreateEffectTemplate(evt->effectId, EffectCacheSize);
    case Type::EffectSet:
        if (needs(Preload::Rest))
            effects->requestCreateEffectTemplate(getAttributeEffectId(evt->effectId, attribute), EffectCacheSize);
        return;
    case Type::Bullet:
    case Type::BulletEffect:
        bullets->requestCreatePool(parent, evt->effectId, evt->commandId, evt->poolSize, attribute);
        // Without parameters the pool request stands, but range, charge handlers and released
        // shots are skipped.
        if (const BulletParams* params = bullets->getBulletParams(evt->effectId, attribute))
            preloadBullet(preload, evt, attribute, *params);
        return;
    case Type::Funnel:
        if (!needs(Preload::Funnels)) return;
        bullets->requestCreatePoolFunnel(parent, evt->effectId, evt->commandId, evt->poolSize);
        // The first extra value picks the funnel, 1 if there is none.
        return setupFunnelEvents(parent, evt->getExtraValueInt(0, 1), evt->commandId);
    case Type::Skill:
        if (needs(Preload::SkillEffects)) UnitCtrl::Skill::PassiveSkill::loadEffect(evt->effectId);
        return;
    case Type::CmdReserve:
        if (needs(Preload::Reserve) && !evt->effectId.empty())
            effects->requestCreateEffectTemplate(evt->effectId, EffectCacheSize);
        return;
    default: return;
    }
}

void ShotCtrl::preloadBullet(Preload& preload, const Event& evt, int attribute, const BulletParams& params) {
    UnitBase* parent = preload.parent;
    if (preload.needs & Preload::Cartridges) findCartridgeNodes(parent, params, *evt);
    // The command id indexes the array, so ids outside 1 to Charge must be kept out. Two bullets
    // of a command with ranges 8 and 12 leave 12.
    if (preload.ranges && evt->commandId >= 1 && evt->commandId <= int(Command::Charge)) {
        float& range = (*preload.ranges)[size_t(evt->commandId)];
        range = std::max(range, params.rangeMax);
    }
    // Handlers are registered here for variation 0; setupChargeEvents does it for whichever
    // variation getCommandVariation reports.
    if ((preload.needs & Preload::Charge) && ShotDefine::isChargeCommand(evt->commandId) && evt->varId == 0)
        setupChargeEvent(parent, evt, params);
    // The attribute is part of the key because pools and effects depend on it. Without the search
    // for an equal pair, two bullets that release each other would keep setupEvShotEvent looping
    // forever.
    const std::pair<std::string, int> released(params.eventBulletId, attribute);
    if ((preload.needs & Preload::Rest) && !params.eventBulletId.empty() && BulletBase::isEventShot(params.eventType) &&
        std::ranges::find(preload.eventBullets, released) == preload.eventBullets.end())
        preload.eventBullets.push_back(released);
}

void ShotCtrl::findCartridgeNodes(UnitBase* parent, const BulletParams& params, const ShotEvent& evt) {
    if (params.cartridgeType == BulletCartridgeType::None) return;
    // Node names without a cartridge counterpart give an empty string and are passed over.
    for (const std::string& node : evt.nodes)
        if (const std::string cartridge = ShotDefine::shotNodeToCartridgeNode(node); !cartridge.empty())
            nodeCache_.addNode(parent, parent->transform(), cartridge);
}

// What a funnel will fire, and how it comes and goes.
void ShotCtrl::setupFunnelEvents(UnitBase* parent, int funnelId, int ownerCommandId) {
    // preload calls this after it has found both managers, so they aren't checked again. An
    // unknown funnel id prepares nothing.
    const auto params = FunnelCtrl::FunnelParams::getFunnelParams(funnelId);
    if (!params) return;
    auto* effects = EffectManager::Instance();
    // Bullets of the funnel take the attribute of the owner's command, though their pools are
    // requested under the funnel's own command number.
    const int attribute = ShotDefine::getLongCommandIdAttribute(parent, ownerCommandId, ExShotPart::None, false);
    for (int command = 0; command < MostFunnelCommands; ++command)
        for (const Event& evt : eventsOf(params->shotId, command)) {
            if (evt->eventType == Type::Effect || evt->eventType == Type::EffectV2)
                effects->requestCreateEffectTemplate(evt->effectId, EffectCacheSize);
            if (evt->eventType == Type::Bullet || evt->eventType == Type::BulletEffect)
                BulletManager::Instance()->requestCreatePool(parent, evt->effectId, command, evt->poolSize, attribute);
        }
    effects->requestCreateEffectTemplate(params->openEffectId, EffectCacheSize);
    effects->requestCreateEffectTemplate(params->exitEffectId, EffectCacheSize);
}

// The list grows while it is gone through.
void ShotCtrl::setupEvShotEvent(Preload& preload) {
    // Shots released by bullets register no charge handlers and don't count towards the command
    // ranges, so the caller's mask and ranges are replaced.
    preload.needs = Preload::OfBullet;
    preload.ranges = nullptr;
    // preload can append to this vector and move its storage. An index stays valid where an
    // iterator wouldn't, and the pair is copied out for the same reason.
    for (size_t i = 0; i < preload.eventBullets.size(); ++i) {
        const auto [bulletId, attribute] = preload.eventBullets[i];
        const auto command = convertEventBulletToShotCommand(bulletId);
        if (!command) continue;
        const ShotEvents::List events = eventsOf(command->shotId, command->commandId);
        // A bullet listed with two attributes stores its events once, but both attributes are
        // preloaded.
        evShotEvents_[command->shotId].eventList.try_emplace(command->commandId, events);
        for (const Event& evt : events) this->preload(preload, evt, attribute);
    }
}

std::optional<ShotCtrl::ShotCommand> ShotCtrl::convertEventBulletToShotCommand(const std::string& bulletId) {
    // Splits at the last underscore: ab_c_12 gives shot id ab_c and command 12. An id without an
    // underscore, or with no number after it, gives nothing.
    const size_t at = bulletId.rfind('_');
    if (at == std::string::npos) return {};
    const auto command = base::tryParse<int>(std::string_view(bulletId).substr(at + 1));
    return command ? std::optional(ShotCommand{bulletId.substr(0, at), *command}) : std::nullopt;
}

base::Hash ShotCtrl::getAttributeEffectHash(const std::string& effectId, int attribute) {
    // Pads the attribute to five digits, 12 to 00012. The cap at 5 keeps the unsigned subtraction
    // from wrapping for longer numbers. A key that the table lacks gives a default hash.
    const std::string digits = std::to_string(attribute);
    const std::string key = base::format(effectId, std::string(5 - std::min<size_t>(5, digits.size()), '0') + digits);
    return Singleton<BulleteffectsetTableAccessor>::Instance()->containsKey(key) ? base::hashName(key) : base::Hash();
}
std::string ShotCtrl::getAttributeEffectId(const std::string& effectId, int attribute) {
    return Singleton<BulleteffectsetTableAccessor>::Instance()->getEffectId(
        getAttributeEffectHash(effectId, attribute));
}

// --- the sets

void ShotCtrl::addCommands(ShotEvents& set, const std::string& shotId, int first, int count, bool isEmptyKept) {
    // Covers first to first + count - 1: 10 and 3 give 10, 11 and 12. With isEmptyKept a command
    // without events still gets an entry, so it counts as known to the set.
    for (int command = first; command < first + count; ++command)
        if (ShotEvents::List events = eventsOf(shotId, command); isEmptyKept || !events.empty())
            set.eventList[command] = std::move(events);
}

void ShotCtrl::preloadSet(Preload& preload, const ShotEvents& set, ExShotPart part, bool isAltShot) {
    for (const auto& [command, events] : set.eventList)
        for (const Event& evt : events) {
            // Written to the shared event itself, before preload, so other lists that hold the
            // same event see the part too.
            evt->part = part;
            this->preload(preload, evt,
                          ShotDefine::getLongCommandIdAttribute(preload.parent, evt->commandId, part, isAltShot));
        }
}

void ShotCtrl::setupCommandsetEvent(UnitBase* parent, const std::string& shotId) {
    addCommands(normalShotEvents_, shotId, int(Command::Stand1), StandardCommands, true);
    // Taken between the two calls so that the difference counts the StandEx commands that exist:
    // 10 entries before and 13 after give 3. The ShotEx commands must come later or they would be
    // counted too.
    const size_t standard = normalShotEvents_.eventList.size();
    addCommands(normalShotEvents_, shotId, int(Command::StandEx), ShotDefine::MaxStandExCount, false);
    extendShotCommandCount_ = int(normalShotEvents_.eventList.size() - standard);
    addCommands(normalShotEvents_, shotId, int(Command::ShotEx), ShotDefine::MaxShotExCount, false);
    Preload preload{.parent = parent, .needs = Preload::Weapon, .ranges = &standardShotRanges_};
    preloadSet(preload, normalShotEvents_, ExShotPart::None, false);
    // Has to follow preloadSet, which gathers the bullets whose shots are looked up here.
    setupEvShotEvent(preload);
}

void ShotCtrl::setupSpCommandsetEvent(UnitBase* parent, const std::string& shotId) {
    addCommands(spAltShotEvents_, shotId, int(Command::Stand1), StandardCommands, true);
    // Created once; a later call widens the ranges already held.
    if (!altShotRanges_) altShotRanges_.emplace();
    Preload preload{.parent = parent, .needs = Preload::AltWeapon, .ranges = &*altShotRanges_};
    preloadSet(preload, spAltShotEvents_, ExShotPart::None, true);
    setupEvShotEvent(preload);
}

void ShotCtrl::setupCommandsetEventEx(UnitBase* parent, const std::string& shotId, ExShotPart part) {
    // Replaces an earlier set for the part and leaves it disabled until enableExShot turns it on.
    // With the Equipment mask no released shots are gathered, so setupEvShotEvent isn't called.
    auto& [isEnabled, events] = exShotEventsList_[part] = {};
    addCommands(events, shotId, int(Command::Stand1), StandardCommands, true);
    Preload preload{.parent = parent, .needs = Preload::Equipment};
    preloadSet(preload, events, part, false);
}
void ShotCtrl::enableExShot(ExShotPart part, bool enable) {
    // A part that was never set up is ignored.
    if (const auto found = exShotEventsList_.find(part); found != exShotEventsList_.end()) found->second.first = enable;
}

// A special skill has its events under an id of its own, and the first one alone the extended commands.
void ShotCtrl::setupSkillEvent(UnitBase* parent, const std::string& shotId, int commandId, int registCommandId) {
    ShotEvents added;
    // The events are read under commandId but filed under registCommandId when that isn't 0.
    ShotEvents::List& events = added.eventList[registCommandId != 0 ? registCommandId : commandId];
    events = eventsOf(shotId, commandId);
    // Lets the registered command be found again from an event id; the first registration of an id
    // wins.
    if (registCommandId != 0)
        for (const Event& evt : events) registCommandIdEventId_.try_emplace(evt->id, registCommandId);
    if (commandId == int(Command::Skill1))
        addCommands(added, shotId, int(Command::ArmEx), ShotDefine::MaxArmExCount, false);
    if (commandId == int(Command::Skill2))
        addCommands(added, shotId, int(Command::LegEx), ShotDefine::MaxLegExCount, false);
    if (commandId == int(Command::Special) && registCommandId == int(Command::Special))
        addCommands(added, shotId, int(Command::SpEx), ShotDefine::MaxSpExCount, false);

    Preload preload{.parent = parent, .needs = Preload::Skill};
    for (auto& [command, list] : added.eventList) {
        for (const Event& evt : list)
            this->preload(preload, evt,
                          ShotDefine::getLongCommandIdAttribute(parent, evt->commandId, ExShotPart::None, false));
        // Moved last, as the preload loop still needs the list; an earlier list for the same
        // command is replaced.
        skillShotEvents_.eventList[command] = std::move(list);
    }
    setupEvShotEvent(preload);
}

void ShotCtrl::setupEvent(UnitBase* parent, const std::string& shotId, int commandId, int attribute) {
    // Replaces the command's list. The caller supplies the attribute here instead of having it
    // derived from the command.
    const ShotEvents::List& events = normalShotEvents_.eventList[commandId] = eventsOf(shotId, commandId);
    Preload preload{.parent = parent, .needs = Preload::Enemy};
    for (const Event& evt : events) this->preload(preload, evt, attribute);
    setupEvShotEvent(preload);
}

void ShotCtrl::setupFunnelCtrlEventList(UnitBase* parent, const std::string& shotId, int attribute) {
    // Emptied first so that no command of a previous setup remains; commands without events get no
    // entry.
    normalShotEvents_ = {};
    addCommands(normalShotEvents_, shotId, 0, MostFunnelCommands, false);
    Preload preload{.parent = parent, .needs = Preload::Funnel};
    for (const auto& [command, events] : normalShotEvents_.eventList)
        for (const Event& evt : events) this->preload(preload, evt, attribute);
    setupEvShotEvent(preload);
}

// --- charged shots

void ShotCtrl::setupChargeEvent(UnitBase* parent, const Event& evt, const BulletParams& params) {
    const ShotDefine::Trigger trigger = makeTrigger(parent, evt, nullptr);
    // EnemyMulti registers no handlers, yet attribute2nd is still passed to the charge control
    // below.
    switch (evt->shotType) {
    case ShotType::Gatling: ShotGatling::setupChargeEvent(trigger); break;
    case ShotType::MultiLock: ShotMultiLock::setupChargeEvent(trigger); break;
    case ShotType::AddBullet: ShotAddBullet::setupChargeEvent(trigger); break;
    case ShotType::EnemyMulti: break;
    default: ShotStandard::setupChargeEvent(trigger); break;
    }
    if (UnitChargeCtrl* charge = parent->ChargeCtrl()) charge->setAttributeSe(params.attribute2nd);
}

void ShotCtrl::setupChargeEvents(UnitBase* parent, const ShotEvents& events) {
    // Does for the current command variation what preloadBullet does for variation 0. An event
    // whose bullet parameters aren't found is skipped.
    const int command = int(Command::Charge), variation = getCommandVariation(command);
    const ShotEvents::List* list = events.find(command);
    auto* bullets = BulletManager::Instance();
    if (!list || !bullets) return;
    const int attribute = ShotDefine::getLongCommandIdAttribute(parent, command, ExShotPart::None, false);
    for (const Event& evt : *list) {
        if (evt->eventType != Type::Bullet || evt->varId != variation) continue;
        if (const BulletParams* params = bullets->getBulletParams(evt->effectId, attribute))
            setupChargeEvent(parent, evt, *params);
    }
}
