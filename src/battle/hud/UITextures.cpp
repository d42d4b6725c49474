#include "battle/hud/UITextures.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/ProgressManager.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "math/CRC32.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/UIImageEx.h"
#include "user/Unit.h"

namespace BattleUI {

using engine::Stream, engine::Unit;

static base::Hash keyOf(const std::string& id) {
    return id.empty() || id == "none" ? base::Hash() : PMath::CRC32::compute(id);
}

Stream<Unit> UITextures::loadAllUnitIcons(LoadType loadType, bool clear) {
    if (clear) loadIds_.clear();
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->Setting()) return Stream<Unit>::empty();
    const int ownSlot = battle->IsOnlineMode() ? Synchronizer2::BattlePlayerSlotNum() : 0;
    const auto& units = battle->Setting()->playerSettings;
    for (size_t i = 0; i < units.size(); ++i)
        if (units[i] && units[i]->Character()) loadRequest(loadType, *units[i], ownSlot < 1 || ownSlot == int(i) + 1);
    return load();
}

void UITextures::loadRequest(LoadType loadType, const UserData::Unit& unit, bool isMyUnit) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const auto equipments = Singleton<Equipment_BaseTableAccessor>::Instance();
    const UserData::Chara& chara = *unit.Character();
    const auto request = [&](LoadType type, const std::string& id) {
        if (isLoadType(loadType, type)) addRequest(type, id);
    };
    const auto skillOf = [&](const auto& equipment) {
        return equipment ? skills->getButtonIcon(equipments->getActiveSkill(equipment->Id())) : std::string();
    };
    request(LoadType::Face, charas->getBattleIcon(chara.Id()));
    if (!isMyUnit || unit.IsAi()) return;
    request(LoadType::SP, skills->getButtonIcon(chara.SpSklId()));
    request(LoadType::Arm, skillOf(chara.ArmEquip()));
    request(LoadType::Leg, skillOf(chara.LegEquip()));
    ProgressManager* progress = Battle::Instance() ? Battle::Instance()->ProgressMan() : nullptr;
    if (progress && progress->AreaInfo().lastAreaNum > 1) request(LoadType::Bustshot, charas->getImage(chara.Id()));

    // Logos lie beside the special attack's model.
    const std::string logo = skills->getSpLogo(chara.SpSklId());
    const size_t first = logo.find('_'), second = logo.find('_', first + 1);
    if (!isLoadType(loadType, LoadType::SPLogo) || second == std::string::npos) return;
    const std::string model = "spa_" + logo.substr(first + 1, logo.find('_', second + 1) - first - 1);
    addRequest(LoadType::SPLogo, logo, Configs::AssetPathConverter()->convertAssetBundlePath(model));
}

void UITextures::addRequest(LoadType loadType, const std::string& id, const std::string& abName) {
    if (id.empty() || loadIds_.contains(id)) return; // a default armament has no skill
    loadIds_[id] = {loadType, abName.empty() ? Configs::AssetPathConverter()->convertAssetBundlePath(id) : abName};
}

Stream<Unit> UITextures::load() {
    std::vector<Stream<Unit>> all;
    for (const auto& [id, request] : loadIds_) all.push_back(load(request.loadType, id, request.abName));
    loadIds_.clear();
    if (all.empty()) return engine::unit();
    return engine::whenAll(all).map([](const auto&) { return Unit(); });
}

// One that can't be had is reported, and nobody waits for it.
Stream<Unit> UITextures::load(LoadType loadType, const std::string& id, const std::string& abName) {
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Texture2D>(abName, id)
        .map([loadType](const engine::Ref<engine::Texture2D>& texture) {
            if (auto* display = BattleUICtrl::Instance()) display->Textures()->add(loadType, texture);
            return Unit();
        })
        .catchError([id](std::exception_ptr error) {
            engine::report(error, "loading the picture " + id);
            return engine::unit();
        });
}

void UITextures::add(LoadType loadType, engine::Texture* texture) {
    if (texture) dic_.try_emplace(keyOf(texture->name()), LoadTex{loadType, texture});
}

engine::Texture* UITextures::get(base::Hash name) const {
    const auto found = dic_.find(name);
    if (found != dic_.end()) return found->second.tex;
    Diagnostics::Error::warn("読み込み失敗:hash=" + std::to_string(name.value));
    return nullptr;
}
engine::Texture* UITextures::get(const std::string& id) const { return get(keyOf(id)); }

bool UITextures::setTexture(const std::string& id, std::initializer_list<UI::UIRawImageEx*> images) const {
    engine::Texture* texture = images.size() ? get(id) : nullptr;
    if (!texture) return false;
    for (UI::UIRawImageEx* image : images) {
        if (!image) continue;
        image->setTexture(texture);
        image->setColour(engine::Colour::white());
    }
    return true;
}

void UITextures::onRemove(LoadType loadType) {
    std::erase_if(dic_, [loadType](const auto& each) { return each.second.loadType == loadType; });
}

}
