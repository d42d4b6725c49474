/*
 * Turns server answers into the state that screens read, and answers questions about it. In the
 * full update a list that is present replaces the one held and a missing one leaves it alone, but
 * the parties are set up anew each time. Order matters there: actresses come before the characters
 * that are checked against them, and characters before the parties that share their objects.
 * getResourceCount looks up the catalog's category to choose the list to count in. Event
 * announcements are replaced as a whole and searched from the end.
 */
#include "user/UserStatus.h"
#include "battle/BattleResult.h"
#include "battle/BattleStartSetting.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "net/webapi/records/User.h"
#include "user/Unit.h"

using namespace UserData;
using base::Hash;
using base::Value;
using Diagnostics::Error;

// Made at once, so btlResult isn't null before the first battle.
UserStatus::UserStatus() : btlResult(std::make_shared<BattleResult>()) {}
UserStatus::~UserStatus() = default;

// A null among the records of a list ends what is going on: nothing can be read from it.
template <class Property>
void UserStatus::updateUserParams(const Property& property) {
    using namespace WebApi::Decoder;
    if (!property) return;

    userData.updateParams(property.Profile());
    resource.update(property.Resource(), property.MaxResource());
    if (auto weapons = property.Weapons()) {
        // Emptied first, so pieces that the server no longer lists disappear here too. The other
        // lists do the same.
        weaponList.clear();
        weaponList.addAll(weapons);
    }
    if (auto equipments = property.Equipments()) {
        equipmentList.clear();
        equipmentList.addAll(equipments);
    }
    // Kept in a local because the memocas further down need a capacity from it as well.
    CommonCapacitiesType capacities = property.Capacities();
    if (capacities) setCapacities(capacities);
    if (auto accessories = property.Accessories()) accessoryList = StrId::cnv(*accessories);
    if (auto costumes = property.Costumes()) costumeList = StrId::cnv(*costumes);
    if (auto actresses = property.Actresses()) {
        actressList.clear();
        for (CommonActressType data : actresses) {
            auto actress = std::make_shared<Actress>(data);
            // A second record with the same id throws, with the first already in the list.
            if (!actressList.add(actress->Id(), actress)) throw base::DuplicateKey("an actress comes twice");
        }
    }
    // Has to follow the actresses: each character's actress is looked up in the list filled above.
    if (auto units = property.Units()) {
        characterList.clear();
        for (CommonUnitV2Type data : units) {
            auto chara = std::make_shared<Chara>(data);
            // Skipped before she is added, so a party slot that names her finds nobody and stays
            // empty.
            if (!chara->HasLvData()) continue; // the tables don't know her; she is reported
            if (!characterList.add(chara->Id(), chara)) throw base::DuplicateKey("a character comes twice");
            if (Hash actress = chara->ActressId(); !actressList.contains(actress))
                Error::stop("actress \"" + std::to_string(actress.value) + "\" is not found");
        }
    }
    // After the characters, since the slots take their pointers from characterList. Otherwise they
    // would go on holding the objects that were just replaced.
    setParties(property.Parties());

    if (auto items = property.Items()) {
        itemList.clear();
        for (CommonItemType data : items) itemList.setAmount(StrId::cnv(data.ItemId()), data.Amount());
    }
    if (auto memocas = property.Memocas()) {
        // Read before the list is cleared and set again before the amounts go in. If the answer
        // has no capacities, the present maximum is carried over, whatever clear does to it.
        int64_t capacity = capacities ? capacities.Memoca() : memocaList.MaxTotalAmount();
        memocaList.clear();
        memocaList.setMaxTotalAmount(capacity);
        for (CommonMemocaType data : memocas) memocaList.setAmount(StrId::cnv(data.MemocaId()), data.Amount());
    }
    if (auto resources = property.ExchangeResources()) {
        exResourceList.clear();
        for (CommonExchangeResourceType data : resources)
            exResourceList.setAmount(StrId::cnv(data.ItemId()), data.Amount());
    }
    if (auto titles = property.Titles2()) {
        titleList.clear();
        for (CommonTitleType data : titles) titleList.emplace_back(data);
    }
    if (auto effects = property.ItemEffects()) {
        consumeList.clear();
        for (CommonItemEffectType data : effects) consumeList.emplace_back(data);
    }
    if (auto items = property.ExpirationItems()) {
        expItemList.clear();
        for (CommonExpirationItemType data : items)
            expItemList.add({data.Number(), StrId::cnv(data.CatalogId()), data.ExpireAt()});
    }
    if (auto olders = property.Olders()) newMarkData.reset(*olders);
    // Needs no check here: reset returns by itself if the record is missing.
    tutorialData.reset(property.TutorialProgress());
    if (auto orders = property.AnalyzeOrders()) analyzeSlots.refresh(orders);
    if (auto resources = property.FestaResources()) {
        festaResources.clear();
        for (CommonFestaResouceType data : resources)
            festaResources.setAmount(StrId::cnv(data.FestaResourceId()), data.Amount());
    }
    // Progress and projects go to two overloads of reset, as either can come without the other.
    if (auto progress = property.ArbeitProgress()) arbeitData.reset(progress);
    if (auto projects = property.ArbeitProjects()) arbeitData.reset(projects);
}
// Makes the template's code for this answer type, as its body can't be seen from the header.
template void UserStatus::updateUserParams(const WebApi::Decoder::Api::User::GetProperty::ResultType&);

// The memocas' capacity isn't stored here: the full update hands it to memocaList together with
// the memocas.
void UserStatus::setCapacities(const WebApi::Decoder::CommonCapacitiesType& capacities) {
    maxTotalArmamentAmount_ = capacities.Armament();
    maxTotalArmamentLimit_ = capacities.ArmamentExtension();
    maxTotalCubeAmount_ = capacities.Cube();
}

// A map of lists of parties. Its keys mean nothing.
void UserStatus::setParties(const Value& parties) {
    // Built once, at the first call. A type that isn't among these four costs only its own party,
    // with a warning.
    static const base::OrderedMap<std::string, PlayerParty::Mode> modes{{"normal", PlayerParty::Mode::Normal},
                                                                        {"multi", PlayerParty::Mode::Multi},
                                                                        {"favorite", PlayerParty::Mode::Favorite},
                                                                        {"rental", PlayerParty::Mode::Rental}};
    // Reads null as empty text. A null party type thus finds no mode, and its party is skipped.
    auto textOf = [](const Value& value) { return value.isNull() ? std::string_view() : value.asText(); };

    partySetting.clear();
    for (auto [key, list] : parties.asMap()) {
        for (const Value& data : list.asList()) {
            int index = static_cast<int>(data.at("party_number").asInt64());
            std::string_view type = textOf(data.at("party_type"));
            const Value& slots = data.at("slots");
            const PlayerParty::Mode* mode = modes.find(type);
            if (!mode) {
                Error::warn("invalid party mode:" + std::string(type));
                continue;
            }
            auto party = std::make_shared<Party>();
            int slot = 0;
            for (const Value& unit : slots.asList()) {
                // The party gets the same object that characterList holds, not a copy, so a change
                // to the character shows in both.
                const std::shared_ptr<Chara>* chara = characterList.find(StrId::cnv(textOf(unit.at("unit_id"))));
                // The number goes up for an empty slot too, so the others keep their places: a
                // known, an unknown and a known id fill 0, leave 1 empty and fill 2.
                party->setPlayerSetting(slot++, chara ? *chara : nullptr);
            }
            partySetting.addParty(*mode, index, party);
        }
    }
}

// 0 means that the player has none, -1 that the id can't be counted, so callers have to tell the
// two apart before they calculate.
int64_t UserStatus::getResourceCount(Hash catalogId) {
    using Category = CatalogTableAccessor::Category;
    // Weapons and equipment are held piece by piece, so the amount is the number of pieces with
    // this id: three of a kind give 3.
    auto owned = [&](const auto& list) {
        return static_cast<int64_t>(
            list.findAll([&](const auto& piece) { return piece.second->Id() == catalogId; }).size());
    };
    // Gives 1 or 0 as an amount, even if the list holds the id twice.
    auto has = [&](const std::vector<Hash>& list) { return std::ranges::count(list, catalogId) > 0; };

    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(catalogId);
    // An id that the catalog doesn't have gives -1 without the warning below.
    if (!line) return -1;
    switch (line->category) {
    case Category::Resource:
        if (catalogId == base::hashName("gold")) return resource.Gold();
        if (catalogId == base::hashName("gem")) return resource.Gem();
        if (catalogId == base::hashName("energy")) return resource.Energy();
        if (catalogId == base::hashName("gacha_point")) return resource.GachaPt();
        // Any other id of this category goes on to the warning and -1.
        break;
    case Category::ExResource: return exResourceList.getAmount(catalogId);
    case Category::Character: return characterList.contains(catalogId);
    case Category::WeaponS:
    case Category::WeaponL: return owned(weaponList);
    case Category::EquipA:
    case Category::EquipL: return owned(equipmentList);
    case Category::Costume: return has(costumeList);
    case Category::Accessory: return has(accessoryList);
    case Category::Memoca: return memocaList.getAmount(catalogId);
    case Category::ExpTicket: return expItemList.getAmount(catalogId);
    case Category::FestaPt:
    case Category::FestaRsc: return festaResources.getAmount(catalogId);
    default:
        // What is left counts as an item only if Items accepts its category; the rest ends at the
        // warning too.
        if (Items::isValidItem(line->category)) return itemList.getAmount(catalogId);
    }
    Error::warn("invalid catalogId");
    return -1;
}

// Takes the new list as a whole, so an empty one removes all announcements.
void UserStatus::setEventAnnouce(const WebApi::Records<WebApi::Decoder::CommonEventAnnounceType>& infoes) {
    eventAnnounce.clear();
    for (WebApi::Decoder::CommonEventAnnounceType info : infoes) eventAnnounce.emplace_back(info);
}

// The pointer leads into eventAnnounce and holds only until that list is next set or shortened.
const EventAnnouceInfo* UserStatus::findeEventAnnounce(EventAnnouceInfo::Target target) const {
    // Counts down without going below 0, which size_t can't hold: a size of 3 visits 2, 1 and 0,
    // and an empty list nothing.
    for (size_t i = eventAnnounce.size(); i-- > 0;) {
        if (eventAnnounce[i].targetId == target) return &eventAnnounce[i];
    }
    return nullptr;
}

// Removes one entry, the last for this target; an earlier one stays and is found next. If there is
// none, nothing happens.
void UserStatus::removeEventAnnounce(EventAnnouceInfo::Target target) {
    // The distance from the first element is the index: the third entry gives 2, and begin() + 2
    // is erased.
    if (const EventAnnouceInfo* info = findeEventAnnounce(target))
        eventAnnounce.erase(eventAnnounce.begin() + (info - eventAnnounce.data()));
}
