#include "debug/WardrobePage.h"
#include "app/Configs.h"
#include "avatar/AttachmentParts.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/WeaponPartsSyncAnimController.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "scenario/Loads.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include <map>

COMPONENT(Debug::WardrobePage)

namespace Debug {

using namespace engine;
using Common::Avatar::AvatarBuilder, Common::Avatar::AvatarSetting, Common::Avatar::AvatarModelMode;
using Kind = CatalogTableAccessor::Category;

static constexpr size_t PerPage = 4;
static constexpr const char* PlainCostume = "chr1_005_01_001";

// --- what there is

static bool isGear(Kind kind) {
    return kind == Kind::WeaponS || kind == Kind::WeaponL || kind == Kind::EquipA || kind == Kind::EquipL;
}

static const char* stanceFor(Kind kind) { return !isGear(kind) ? "n01" : kind == Kind::WeaponL ? "a01" : "d01"; }

// What she has on: parts as the game asks for them.
static AvatarBuilder::PartIds partsOf(const std::string& id, Kind kind) {
    const base::Hash hash = base::hashName(id);
    const auto& charas = *Singleton<Chara_BaseTableAccessor>::Instance();
    const auto& catalog = *Singleton<CatalogTableAccessor>::Instance();
    AvatarBuilder::PartIds parts{charas.HashKeys().at(0), PlainCostume, {}, {}, {}};
    switch (kind) {
    case Kind::WeaponS:
    case Kind::WeaponL:
        parts.attachments = {Singleton<Weapon_BaseTableAccessor>::Instance()->getAttachmentId(hash)};
        break;
    case Kind::EquipA: parts.arm = id; break;
    case Kind::EquipL: parts.leg = id; break;
    case Kind::Accessory:
        parts.attachments = {
            Singleton<AvatarattachmentTableAccessor>::Instance()
                ->getKeyFromHash(Singleton<Accessory_BaseTableAccessor>::Instance()->getAttachmentId(hash))
                .value_or("")};
        break;
    case Kind::Character: parts.body = catalog.getKeyFromHash(charas.getDefaultCostume(hash)); break;
    default: parts.body = id;
    }
    return parts;
}

// The model, which is what tells two things apart.
static std::string modelOf(const AvatarBuilder::PartIds& parts, Kind kind) {
    const auto& worn = *Singleton<AvatarpartsTableAccessor>::Instance();
    if (!parts.attachments.empty())
        return Singleton<AvatarattachmentTableAccessor>::Instance()->getModelName(parts.attachments[0]);
    return worn.getModelName(kind == Kind::EquipA ? parts.arm : kind == Kind::EquipL ? parts.leg : parts.body);
}

void WardrobePage::collect() {
    const auto& catalog = *Singleton<CatalogTableAccessor>::Instance();
    for (const Kind kind :
         {Kind::Character, Kind::Costume, Kind::Accessory, Kind::WeaponS, Kind::WeaponL, Kind::EquipA, Kind::EquipL}) {
        std::map<std::string, std::string> models;
        for (base::Hash key : catalog.HashKeys()) {
            const auto* line = catalog.get(key);
            if (!line || line->category != kind) continue;
            const std::string id = catalog.getKeyFromHash(key), model = modelOf(partsOf(id, kind), kind);
            const auto [known, isNew] = models.emplace(model, id);
            if (!isNew) Diagnostics::Error::stop(id + " looks like " + known->second);
            things_.push_back({id, Configs::getMessageStr(line->getName()), line->icon, kind});
        }
    }
}

// --- on a figure

static bool isSeen(const Object& root, const std::string& name = "") {
    bool found = false;
    root.visit(false, [&](const Object& node) {
        const auto* renderer = node.get<Renderer>();
        found |= renderer && renderer->isEnabled() && node.name().starts_with(name);
        return found;
    });
    return found;
}

static bool isWorn(const AvatarBuilder& builder, Kind kind) {
    const char* part = kind == Kind::WeaponS     ? "shortWeapon"
                       : kind == Kind::WeaponL   ? "longWeapon"
                       : kind == Kind::Accessory ? "accessory"
                                                 : nullptr;
    if (!part)
        return isSeen(*builder.AvatarRoot(), kind == Kind::EquipA   ? "mesh_cos_arm_btl"
                                             : kind == Kind::EquipL ? "mesh_cos_leg_btl"
                                                                    : "mesh_cos_body_hom");
    const auto hung = builder.getAttachmentCategoryParts(part);
    if (!hung) return false;
    for (const Transform* child : hung->ChildrenTemplate())
        if (child && child->isBelow(builder.AvatarRoot()->transform()) && isSeen(*child->object())) return true;
    return false;
}

Routine WardrobePage::wear(Shown& shown, size_t place) {
    const Kind kind = shown.thing.kind;
    const bool isArmed = isGear(kind);
    const auto mode = isArmed ? AvatarModelMode::Organization : AvatarModelMode::Home;
    co_await shown.builder->load(partsOf(shown.thing.id, kind), mode, {stanceFor(kind)});
    Transform* root = shown.builder->AvatarRoot()->transform();
    root->setPosition({place % 2 ? -0.62f : 0.62f, place < 2 ? 2.66f : 0.44f, 0});
    root->setRotation(Quaternion::euler({0, isArmed ? 40.f : kind == Kind::Accessory ? 18.f : 0.f, 0}));
    auto* provider = shown.builder->AvatarProvider();
    provider->setAvatarAlpha(1);
    provider->setOutLineWidth(1.2f);
    if (!isWorn(*shown.builder, kind)) Diagnostics::Error::stop(shown.thing.id + " can't be seen on her");
    shown.icon = (co_await Scenario::loadAsset<Texture2D>(shown.thing.icon)).get();
}

Routine WardrobePage::showPage(size_t page) {
    clear();
    page_ = page;
    for (size_t i = 0; i < PerPage && page * PerPage + i < things_.size(); ++i) {
        shown_.push_back(
            std::make_unique<Shown>(things_[page * PerPage + i], std::make_shared<AvatarBuilder>(), nullptr));
        co_await wear(*shown_.back(), i);
    }
    // Together, so that they stand alike each time, however long each has taken to load.
    for (const auto& shown : shown_) {
        const char* stance = stanceFor(shown->thing.kind);
        auto* provider = shown->builder->AvatarProvider();
        isGear(shown->thing.kind) ? provider->playSyncAnimation(stance, 0, 0) : provider->playAnimation(stance, {}, 0);
    }
    isReady_ = true;
}

void WardrobePage::started() {
    collect();
    start(showPage(0));
}
void WardrobePage::clear() {
    isReady_ = false;
    for (const auto& shown : std::exchange(shown_, {})) shown->builder->Dispose();
}
void WardrobePage::destroyed() { clear(); }

void WardrobePage::immediateGui() {
    GuiStyle style = Gui::skin().label;
    style.fontSize = 24;
    style.colour = {0.1f, 0.15f, 0.3f, 1};
    for (size_t i = 0; i < shown_.size(); ++i) {
        const float x = i % 2 ? 372 : 12, y = i < 2 ? 560 : 1166;
        if (shown_[i]->icon) Gui::texture({x, y, 72, 72}, shown_[i]->icon, Gui::Scale::Fit);
        Gui::label({x + 82, y + 16, 260, 40}, shown_[i]->thing.name, &style);
    }
    const size_t pages = (things_.size() + PerPage - 1) / PerPage;
    if (!isReady_) return;
    Gui::label({20, 1238, 400, 40}, base::format("{0} of {1}", page_ + 1, pages), &style);
    if (Gui::button({410, 1232, 140, 40}, "Turn"))
        for (const auto& shown : shown_)
            if (Transform* root = shown->builder->AvatarRoot()->transform())
                root->setRotation(root->rotation() * Quaternion::euler({0, 90, 0}));
    if (page_ + 1 == pages) return Gui::label({250, 1238, 160, 40}, "That is all", &style);
    if (Gui::button({560, 1232, 140, 40}, "Next")) start(showPage(page_ + 1));
}

}
