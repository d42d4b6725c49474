// How UserStatus takes in what single calls have changed.
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonInventory.h"
#include "screens/shop/GachaPtWin.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gacha/Gacha_Pt_FactorTableAccessor.h"
#include "tables/items/Unlock_ItemTableAccessor.h"
#include "tables/quest/Stage_MissionTableAccessor.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

using namespace UserData;
using namespace WebApi::Decoder;
using base::Hash;
using Diagnostics::Error;

void UserStatus::updateUserParams(const CommonInventoryType& inventory, const CommonResourceType& newResource,
                                  const CommonMaxResourceType& maxResource) {
    resource.update(newResource, maxResource);
    if (!inventory) return;

    for (CommonWeaponV2Type data : inventory.Weapons()) {
        if (auto weapon = weaponList.getUnique(data.WeaponNumber(), false))
            weapon->updateByWebApi(data);
        else
            weaponList.add(std::make_shared<Wep>(data));
    }
    for (CommonEquipmentV2Type data : inventory.Equipments()) {
        if (auto equipment = equipmentList.getUnique(data.EquipmentNumber(), false))
            equipment->updateByWebApi(data);
        else
            equipmentList.add(std::make_shared<Equip>(data));
    }
    for (Hash id : StrId::cnv(inventory.Costumes())) costumeList.push_back(id);
    for (Hash id : StrId::cnv(inventory.Accessories())) accessoryList.push_back(id);
    for (CommonMemocaType data : inventory.Memocas()) memocaList.setAmount(StrId::cnv(data.MemocaId()), data.Amount());
    for (CommonItemType data : inventory.Items()) {
        auto name = data.ItemId();
        const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(StrId::cnv(name));
        if (!line) continue; // reported there
        if (Items::isValidItem(line->category))
            itemList.setAmount(line->id, data.Amount());
        else
            Error::stop("invalid item catId : " + name.value_or(""));
    }
    for (CommonExpirationItemType data : inventory.ExpirationItems()) {
        switch (data.Status()) {
        case 0: expItemList.add({data.Number(), StrId::cnv(data.CatalogId()), data.ExpireAt()}); break;
        case 1: expItemList.tryRemove(data.Number()); break;
        default: Error::warn("invalid ExpirationItems state:" + std::to_string(data.Status()));
        }
    }
    if (auto resources = inventory.ExchangeResources()) {
        for (CommonExchangeResourceType data : resources)
            exResourceList.setAmount(StrId::cnv(data.ItemId()), data.Amount());
    }
    if (auto titles = inventory.Titles2()) {
        for (CommonTitleType data : titles) titleList.emplace_back(data);
    }
    updateActresses(inventory.Actresses());
    for (CommonUnitV2Type data : inventory.Units()) {
        auto name = data.UnitId();
        const Hash id = StrId::cnv(name);
        if (auto chara = characterList.find(id)) {
            (*chara)->updateByWebApi(data);
        } else {
            auto made = std::make_shared<Chara>(data);
            if (!made->HasLvData()) continue; // the tables don't know her; she is reported
            characterList.set(id, made);
        }
        const Hash actress = Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(id);
        if (!actressList.contains(actress)) {
            Error::warn("actress is not found:" + name.value_or(""));
            actressList.set(actress, std::make_shared<Actress>(actress, 0, 0));
        }
    }
    recordGachaPoints(inventory);
    tutorialData.reset(inventory.TutorialProgress());
    if (auto items = inventory.UnlockItems()) {
        for (CommonUnlockItemType data : items) {
            std::string message = Singleton<Unlock_ItemTableAccessor>::Instance()->getRewardToastMessage(
                data.UnlockItemId().value_or(""));
            Common::Toast::Root::show(Common::Toast::Mode::Gorgeous, Configs::getMessageStr(message), true);
        }
    }
    if (auto resources = inventory.FestaResources()) {
        for (CommonFestaResouceType data : resources)
            festaResources.setAmount(StrId::cnv(data.FestaResourceId()), data.Amount());
    }
    if (auto projects = inventory.ArbeitProjects()) arbeitData.reset(projects);
}

void UserStatus::updateActresses(const WebApi::Records<CommonActressType>& actresses) {
    for (CommonActressType data : actresses) {
        std::shared_ptr<Actress>& actress = actressList[StrId::cnv(data.ActressId())];
        if (!actress) actress = std::make_shared<Actress>(StrId::cnv(data.ActressId()), 0, 0);
        actress->setAP(data.ActressPoint());
        if (!data.LovePoint()) throw base::KeyNotFound("an actress lacks \"love_point\"");
        actress->setLP(*data.LovePoint());
    }
}

// Each factor explains a part of the points that came in; what is left goes to factor 0.
void UserStatus::recordGachaPoints(const CommonInventoryType& inventory) {
    constexpr int stageMission = 500, named = 1300;
    auto nameOf = [](int64_t factor) {
        return Configs::getMessageStr(
            Singleton<Gacha_Pt_FactorTableAccessor>::Instance()->getName(std::to_string(factor)));
    };
    auto manager = Singleton<Common::GachaPtWin::Manager>::Instance();
    if (auto factors = inventory.GachaPtFactors()) {
        for (CommonGachaPtFactorType data : factors) {
            std::string value = data.Value().value_or(""), text;
            if (data.Id() == stageMission)
                text = Configs::getMessageStr(Singleton<Stage_MissionTableAccessor>::Instance()->getName(value));
            else
                text = data.Id() == named ? base::format(nameOf(named), value) : nameOf(data.Id());
            manager->record(text, static_cast<int>(data.Point()));
        }
    }
    manager->record(nameOf(0));
}

void UserStatus::updateUserParams(const CommonProfileType& profile, const CommonResourceType& newResource,
                                  const CommonMaxResourceType& maxResource, const CommonCapacitiesType& capacities,
                                  const WebApi::Records<CommonUnitV2Type>& units,
                                  const WebApi::Records<CommonActressType>& actresses,
                                  const CommonInventoryType& inventory) {
    userData.updateParams(profile);
    updateUserParams(inventory, newResource, maxResource);
    if (capacities) setCapacities(capacities);
    updateActresses(actresses);

    for (CommonUnitV2Type data : units) {
        auto name = data.UnitId();
        auto chara = characterList.find(StrId::cnv(name));
        if (!chara) continue;
        auto made = std::make_shared<Chara>(data);
        if (!made->HasLvData()) continue;
        *chara = made;
        if (Hash actress = made->ActressId(); !actressList.contains(actress)) {
            Error::warn("actress is not found:" + name.value_or(""));
            actressList.set(actress, std::make_shared<Actress>(actress, 0, 0));
        }
    }
    // The parties still hold the old characters.
    for (auto& [mode, parties] : partySetting.parties) {
        for (auto& [index, party] : parties) {
            for (int slot = 0; slot < Party::FREE_SLOT_NUM; ++slot) {
                auto unit = party->getPlayerSetting(slot);
                if (!unit || !unit->Character()) continue;
                auto chara = characterList.find(unit->Character()->Id());
                party->setPlayerSetting(slot, chara ? *chara : nullptr);
            }
        }
    }
}
