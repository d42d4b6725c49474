/*
 * Builds a character from table data, from server records or from another player's packet, and
 * keeps her gear, costume, accessories and special skill. Level values come from
 * getBaseParamFromLevelCore(), which has to succeed before the rest is set up. Changes of gear,
 * except the forced one for the tutorial, end in setupSeries(): it settles on one series, drops
 * the pieces of other series and fills the gaps with defaults from the player's lists. One new
 * piece can therefore replace the other three. Size(), pack() and unpack() describe the same byte
 * layout and must change together.
 */
#include "user/Chara.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_SkillsTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/windows/Snackbar.h"
#include "user/UserStatus.h"

namespace UserData {

using WebApi::Decoder::CommonEquipmentV2Type;
using WebApi::Decoder::CommonUnitV2Type;
using WebApi::Decoder::CommonWeaponV2Type;

// The bytes that stand for a missing piece, in Size() as well as in pack(). This must equal what a
// piece's unpack() reads, or what follows in the packet shifts.
constexpr int emptyPieceSize = 39;

static auto table() { return Singleton<Chara_BaseTableAccessor>::Instance(); }

// The skills that are open at the level. The tables name them by entries, whose first catalog id is the skill.
static IdList openSkills(base::Hash id, int lv) {
    std::vector<base::Hash> skills;
    auto entries = table()->getPassiveSkills(id);
    auto levels = table()->getPassiveSkillsOpenLevel(id);
    for (int i = 0; entries && i < entries.Count(); ++i) {
        std::string entry = entries[i];
        if (entry.empty()) continue;
        int first = 0; // an entry that stands there twice opens with the first
        while (entries[first] != entry) ++first;
        // An entry without a level counts as open. With entries {A, B, A} and levels {1, 20, 40},
        // level 10 opens A twice and leaves B out, because the third entry uses the level of the
        // first.
        if (levels && first < levels.Count() && lv < levels[first]) continue;
        auto catalogIds = Singleton<Chara_SkillsTableAccessor>::Instance()->getCatalogIds(entry);
        if (catalogIds && catalogIds.Count() > 0) skills.push_back(StrId::cnv(catalogIds[0]));
    }
    return IdList(skills);
}

// The server sends the list of skills ready made, so no levels are compared here, unlike in
// openSkills().
static IdList skillsOf(const CommonUnitV2Type& unit) { return IdList(StrId::cnv(unit.PassiveSkills())); }

static std::vector<base::Hash> accessoriesOf(const CommonUnitV2Type& unit) {
    // A unit without the list counts as one with no accessories.
    return StrId::cnv(unit.AccessoryIds()).value_or(std::vector<base::Hash>());
}

Chara::Chara(base::Hash id, int lv, int upgCnt, int64_t exp, int reliability, base::Hash costume,
             const std::vector<base::Hash>& accessories, std::shared_ptr<Wep> wepShort, std::shared_ptr<Wep> wepLong,
             std::shared_ptr<Equip> armEquip, std::shared_ptr<Equip> legEquip, base::Hash spSkill)
    : BaseWithLvData(id) {
    lvData_ = getBaseParamFromLevelCore(id, lv, upgCnt, exp, openSkills(id, lv), 0);
    // An unknown id leaves lvData_ empty, and gear, costume and skill are then not set up.
    if (!lvData_) return;
    setupCore(reliability, costume, accessories, std::move(wepShort), std::move(wepLong), std::move(armEquip),
              std::move(legEquip), spSkill);
}

Chara::Chara(const CommonUnitV2Type& unit) : Chara(unit, Weapons(), Equipments()) {}

Chara::Chara(const CommonUnitV2Type& unit, const Weapons& weapons, const Equipments& equipments)
    : BaseWithLvData(StrId::cnv(unit.UnitId())) {
    lvData_ = getBaseParamFromLevelCore(id_, static_cast<int>(unit.Level()), static_cast<int>(unit.GradeupCount()),
                                        static_cast<int32_t>(unit.Exp()), skillsOf(unit), 0);
    if (!lvData_) return;

    std::shared_ptr<Wep> wepShort, wepLong;
    std::shared_ptr<Equip> arm, leg;
    // The weapon list alone decides where the pieces come from: if it is there, even empty, the
    // records passed in are used, otherwise the numbers are looked up in the player's own lists.
    // Equipment records without a weapon list are not read.
    if (weapons) {
        using W = Weapon_BaseTableAccessor::Category;
        using E = Equipment_BaseTableAccessor::Category;
        auto weapon = [&](int64_t number, W category) -> std::shared_ptr<Wep> {
            for (CommonWeaponV2Type data : weapons) {
                // Both the number and the table's category must match. A right number in the wrong
                // category lets the search go on.
                if (data.WeaponNumber() != number) continue;
                auto line = Singleton<Weapon_BaseTableAccessor>::Instance()->get(StrId::cnv(data.WeaponId()));
                if (line && line->category == category) return std::make_shared<Wep>(data);
            }
            // Null is fine here: setupSeries() puts a default piece into the slot later.
            if (weapons.empty()) return nullptr;
            // No record fits the number and category, so the first of the list stands in.
            Diagnostics::Error::warn("");
            return std::make_shared<Wep>(weapons[0]);
        };
        auto equipment = [&](int64_t number, E category) -> std::shared_ptr<Equip> {
            // The equipment list can be missing even where weapons are given, so this checks for
            // that as well as for an empty one.
            if (!equipments || equipments.empty()) return nullptr;
            for (CommonEquipmentV2Type data : equipments) {
                if (data.EquipmentNumber() != number) continue;
                auto line = Singleton<Equipment_BaseTableAccessor>::Instance()->get(StrId::cnv(data.EquipmentId()));
                if (line && line->category == category) return std::make_shared<Equip>(data);
            }
            Diagnostics::Error::warn("");
            return std::make_shared<Equip>(equipments[0]);
        };
        wepShort = weapon(unit.CombatWeaponNumber(), W::Short);
        wepLong = weapon(unit.ShootingWeaponNumber(), W::Long);
        arm = equipment(unit.ArmNumber(), E::Arm);
        leg = equipment(unit.LegNumber(), E::Leg);
    } else {
        auto user = UserStatus::Instance();
        // DEFAULT0 goes with the short weapon and the arms, DEFAULT1 with the long weapon and the
        // legs. setupSeries() relies on the same pairs.
        wepShort = user->weaponList.getUnique(unit.CombatWeaponNumber(), WepList::DEFAULT0, id_, true);
        wepLong = user->weaponList.getUnique(unit.ShootingWeaponNumber(), WepList::DEFAULT1, id_, true);
        arm = user->equipmentList.getUnique(unit.ArmNumber(), EquipList::DEFAULT0, id_, true);
        leg = user->equipmentList.getUnique(unit.LegNumber(), EquipList::DEFAULT1, id_, true);
    }
    setupCore(static_cast<int>(unit.AffectionPoint().value_or(0)), StrId::cnv(unit.CostumeId()), accessoriesOf(unit),
              wepShort, wepLong, arm, leg, StrId::cnv(unit.SpSkillId()));
    createdAt_ = unit.CreatedAt();
}

void Chara::setupCore(int reliability, base::Hash costume, const std::vector<base::Hash>& accessories,
                      std::shared_ptr<Wep> wepShort, std::shared_ptr<Wep> wepLong, std::shared_ptr<Equip> armEquip,
                      std::shared_ptr<Equip> legEquip, base::Hash spSkill) {
    reliability_ = reliability;
    wepShort_ = std::move(wepShort);
    wepLong_ = std::move(wepLong);
    armEquip_ = std::move(armEquip);
    legEquip_ = std::move(legEquip);
    // Needs the four pieces in place, since the series is read from them.
    setupSeries(std::nullopt);
    setSpSkill(spSkill);
    setCostume(costume);
    // Goes through addAccessory(), so of two accessories that share a region the later one stays.
    for (base::Hash accessory : accessories) addAccessory(accessory);
}

void Chara::updateByWebApi(const CommonUnitV2Type& data) {
    // Data of another unit ends the update before anything has changed.
    if (StrId::cnv(data.UnitId()) != Id()) return Diagnostics::Error::stop("");
    lvData_ = getBaseParamFromLevelCore(id_, static_cast<int>(data.Level()), static_cast<int>(data.GradeupCount()),
                                        data.Exp(), skillsOf(data), 0);
    // A zero id clears the slots. Without this, old accessories in other regions would stay on
    // beside the new ones.
    removeAccessory({});
    for (base::Hash accessory : accessoriesOf(data)) addAccessory(accessory);
    setCostume(StrId::cnv(data.CostumeId()));
    auto user = UserStatus::Instance();
    // setArma() takes the long weapon first, while setupCore() takes the short one first. Both
    // have the same type, so the compiler doesn't notice a swap.
    setArma(user->weaponList.getUnique(data.ShootingWeaponNumber(), WepList::DEFAULT1, id_, true),
            user->weaponList.getUnique(data.CombatWeaponNumber(), WepList::DEFAULT0, id_, true),
            user->equipmentList.getUnique(data.ArmNumber(), EquipList::DEFAULT0, id_, true),
            user->equipmentList.getUnique(data.LegNumber(), EquipList::DEFAULT1, id_, true), true);
    setSpSkill(StrId::cnv(data.SpSkillId()));
}

void Chara::setArma(std::shared_ptr<Wep> wepLong, std::shared_ptr<Wep> wepShort, std::shared_ptr<Equip> armEquip,
                    std::shared_ptr<Equip> legEquip, bool showSeriesChangedSB) {
    wepLong_ = std::move(wepLong);
    wepShort_ = std::move(wepShort);
    armEquip_ = std::move(armEquip);
    legEquip_ = std::move(legEquip);
    // With four new pieces no single one has precedence, so setupSeries() works the series out
    // from them.
    setArmaCore(showSeriesChangedSB, std::nullopt);
}

// No piece gives no series. Taking a piece off therefore lets the remaining ones decide.
template <class T>
static std::optional<Chara::Series> seriesOf(const std::shared_ptr<T>& piece) {
    return piece ? std::optional(piece->Series()) : std::nullopt;
}

void Chara::setWepLong(std::shared_ptr<Wep> piece, bool showSeriesChangedSB) {
    wepLong_ = std::move(piece);
    // The new piece's series is forced, so the other slots follow it. It is read from the member
    // because `piece` has been moved from, and before setupSeries() can clear a default piece:
    // even a default one sets the series this way.
    setArmaCore(showSeriesChangedSB, seriesOf(wepLong_));
}

void Chara::setWepShort(std::shared_ptr<Wep> piece, bool showSeriesChangedSB) {
    wepShort_ = std::move(piece);
    setArmaCore(showSeriesChangedSB, seriesOf(wepShort_));
}

void Chara::setArmEquip(std::shared_ptr<Equip> piece, bool showSeriesChangedSB) {
    armEquip_ = std::move(piece);
    setArmaCore(showSeriesChangedSB, seriesOf(armEquip_));
}

void Chara::setLegEquip(std::shared_ptr<Equip> piece, bool showSeriesChangedSB) {
    legEquip_ = std::move(piece);
    setArmaCore(showSeriesChangedSB, seriesOf(legEquip_));
}

// Skips setupSeries(): the pieces stay as given, even if they are null, defaults or of mixed
// series. The series comes from the character's table line, and no message is shown.
void Chara::forceSetArma4Tuto(std::shared_ptr<Wep> wepLong, std::shared_ptr<Wep> wepShort,
                              std::shared_ptr<Equip> armEquip, std::shared_ptr<Equip> legEquip) {
    wepLong_ = std::move(wepLong);
    wepShort_ = std::move(wepShort);
    armEquip_ = std::move(armEquip);
    legEquip_ = std::move(legEquip);
    armaSeries_ = tableSeries();
}

Chara::Series Chara::tableSeries() const {
    return Armament_SeriesTableAccessor::getSeries(table()->getArmaSeriesId(id_));
}

void Chara::setArmaCore(bool showSeriesChangedSB, std::optional<Series> forced) {
    // Must be read before setupSeries() overwrites it, as the message depends on the difference.
    Series before = armaSeries_;
    setupSeries(forced);
    if (showSeriesChangedSB && armaSeries_ != before)
        Common::Snackbar::Root::show(Configs::getMessageStr("SYSTEM_MSG_ARMA_SERIES_CHANGED"), false);
}

void Chara::setupSeries(std::optional<Series> forced) {
    // The order matters: the legs come last and so have the strongest say when no series is
    // forced.
    auto eachSlot = [this](auto visit) {
        visit(wepLong_);
        visit(wepShort_);
        visit(armEquip_);
        visit(legEquip_);
    };
    // A default piece has no say in the series.
    eachSlot([](auto& piece) {
        // Cleared slots are filled again at the end, with the default of the series that was
        // chosen.
        if (piece && piece->IsDefault()) piece = nullptr;
    });
    // The table's series holds if nothing is forced and no piece other than a default is worn.
    armaSeries_ = forced.value_or(tableSeries());
    if (!forced) {
        eachSlot([this](auto& piece) {
            // With a Mirel long weapon, a Witch short weapon, Mirel arms and no legs, the arms
            // decide for Mirel, and the short weapon is dropped below.
            if (piece) armaSeries_ = piece->Series(); // the last one decides
        });
    }
    eachSlot([this](auto& piece) {
        if (piece && piece->Series() != armaSeries_) piece = nullptr;
    });

    auto user = UserStatus::Instance();
    auto fill = [&](auto& piece, const auto& list, int category) {
        // Pieces that got this far have the right series, so just the gaps are filled.
        if (!piece) piece = list.getDefault(armaSeries_, category, id_, true);
    };
    fill(wepLong_, user->weaponList, WepList::DEFAULT1);
    fill(wepShort_, user->weaponList, WepList::DEFAULT0);
    fill(armEquip_, user->equipmentList, EquipList::DEFAULT0);
    fill(legEquip_, user->equipmentList, EquipList::DEFAULT1);
}

void Chara::setSpSkill(base::Hash id) {
    spSklId_ = id;
    // Zero asks for the default, the first skill in the character's table line. If she has none
    // there, the id stays 0.
    if (id.value) return;
    auto ids = table()->getSpSkillIds(id_);
    if (ids && ids.Count() > 0) spSklId_ = ids[0];
}

// A zero id means the default costume, so the packet and the avatar get a real id wherever the
// table has one.
void Chara::setCostume(base::Hash id) { costumeId_ = id.value ? id : table()->getDefaultCostume(id_); }

void Chara::addAccessory(base::Hash id) {
    if (id.value) {
        auto accessories = Singleton<Accessory_BaseTableAccessor>::Instance();
        uint32_t mask = accessories->getRegionMask(id);
        // Each bit of the mask is a region, and one shared bit is enough to take the worn one off:
        // 0b0011 gives way to 0b0110 because of 0b0010.
        std::erase_if(acsSlots_, [&](base::Hash worn) { return accessories->getRegionMask(worn) & mask; });
    }
    // A zero id is kept as an empty slot and takes nothing off. getAvatarAttachments() skips it.
    acsSlots_.push_back(id);
}

void Chara::removeAccessory(base::Hash id) {
    // Zero means the lot here, not an empty slot.
    if (id.value)
        std::erase(acsSlots_, id);
    else
        acsSlots_.clear();
}

std::vector<base::Hash> Chara::getAvatarAttachments() const {
    std::vector<base::Hash> attachments;
    for (base::Hash id : acsSlots_) {
        if (id.value) attachments.push_back(Singleton<Accessory_BaseTableAccessor>::Instance()->getAttachmentId(id));
    }
    return attachments;
}

std::string Chara::CharaBaseId() const {
    checkInit();
    return Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(id_);
}

// The comma runs checkInit() before the lookup and returns the lookup's result.
base::Hash Chara::ActressId() const { return checkInit(), table()->getActressId(id_); }
base::Hash Chara::ExActressId() const { return checkInit(), table()->getExActressId(id_); }

// The character's pattern type picks the set of bonuses and the grade-up count the line in it.
// Callers have to pass a count that the table knows, which unpack() checks for itself.
static const Chara::BonusInfo& bonusOf(base::Hash id, int upgCnt) {
    return Singleton<Chara_Gradeup_BonusTableAccessor>::Instance()->get(table()->getGradeupBonusPatternType(id),
                                                                        upgCnt);
}

std::optional<::UserData::LvData> Chara::getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                   IdList psvSkl, int16_t) {
    // Sets upgBonus_ along with the level values, so that the two belong to the same count.
    // getBaseParamFromLevel() on its own doesn't touch the member.
    upgBonus_ = bonusOf(id, upgCnt);
    return getBaseParamFromLevel(id, lv, upgCnt, exp, std::move(psvSkl));
}

std::optional<::UserData::LvData> Chara::getBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                               IdList psvSkl) {
    auto chara = table();
    // Callers must be ready for an empty result: the constructors stop their setup on it.
    if (!chara->containsKeyHash(id)) {
        Diagnostics::Error::stop("invalid charaId:" + std::to_string(id.value));
        return std::nullopt;
    }

    // Up to maxLv a level is a full step from minimum to maximum, beyond it so many hundredths of one.
    int maxLv = chara->getMaxLv(id);
    // With maxLv 50 and a rate of 40, level 52 gives 5000 + 80 - 100 = 4980 of 4900, so a value
    // from 100 to 590 becomes 100 + 4980 * 490 / 4900 = 598. Level 1 gives 0 and thus the minimum.
    int way = 100 * std::min(lv, maxLv) + chara->getGradeupPowUpRate(id) * std::max(0, lv - maxLv) - 100;
    int whole = 100 * maxLv - 100;
    auto value = [&](int min, int max) {
        // Multiplies before it divides, to lose just the last fraction. A character whose maxLv is
        // 1 has a whole of 0 and keeps the minimum instead of dividing by it.
        return static_cast<int16_t>(whole > 0 ? min + way * (max - min) / whole : min);
    };
    auto list = [&](auto min, auto max) {
        // The list of minimums sets the length, and a missing maximum counts as 0.
        AttrList out(min ? static_cast<uint32_t>(min.Count()) : 0);
        for (int i = 0; i < static_cast<int>(out.size()); ++i)
            out[static_cast<uint32_t>(i)] = value(min[i], max && i < max.Count() ? max[i] : 0);
        return out;
    };
    // The stored maxLv rises by one per grade-up, 50 with 3 of them becoming 53, while the values
    // above are still scaled to the table's 50. The cost is what she can carry, with the grade-up
    // bonus in it.
    return ::UserData::LvData(nullptr,
                              {.lv = static_cast<int16_t>(lv),
                               .exp = exp,
                               .hp = value(chara->getHpMin(id), chara->getHpMax(id)),
                               .lAtk = value(chara->getLongAtkMin(id), chara->getLongAtkMax(id)),
                               .lAttr = list(chara->getLongAttrMin(id), chara->getLongAttrMax(id)),
                               .sAtk = value(chara->getShortAtkMin(id), chara->getShortAtkMax(id)),
                               .sAttr = list(chara->getShortAttrMin(id), chara->getShortAttrMax(id)),
                               .def = value(chara->getDefMin(id), chara->getDefMax(id)),
                               .spd = value(chara->getSpdMin(id), chara->getSpdMax(id)),
                               .upgCnt = static_cast<int16_t>(upgCnt),
                               .maxLv = static_cast<int16_t>(maxLv + upgCnt),
                               .psvSkills = std::move(psvSkl),
                               .cost = static_cast<int16_t>(chara->getCostLimit(id) + bonusOf(id, upgCnt).cost)},
                              0);
}

// So many accessories travel, whatever she wears.
static int accessorySlots() { return Singleton<DefinesTableAccessor>::Instance()->accessoryCostLimit; }

int Chara::Size() const {
    // Four bytes for each accessory slot, and 12 for special skill, costume and series at four
    // bytes each. With 5 slots that makes 32.
    int size = BaseWithLvData::Size() + 4 * accessorySlots() + 12;
    for (const Arma* piece : {static_cast<const Arma*>(wepShort_.get()), static_cast<const Arma*>(wepLong_.get()),
                              static_cast<const Arma*>(armEquip_.get()), static_cast<const Arma*>(legEquip_.get())})
        size += piece ? piece->Size() : emptyPieceSize;
    return size;
}

RTC::Protocol::ByteArray Chara::pack(RTC::Protocol::Packer& packer) {
    // The base part goes first, then the pieces in the order short, long, arms, legs. unpack()
    // reads by position, so the order must be the same there.
    BaseWithLvData::pack(packer);
    auto write = [&](Arma* piece) {
        if (piece)
            piece->pack(packer);
        else // reads as a piece without an id
            for (int i = 0; i < emptyPieceSize; ++i) packer.write(uint8_t{0});
    };
    write(wepShort_.get());
    write(wepLong_.get());
    write(armEquip_.get());
    write(legEquip_.get());
    packer.write(spSklId_.value);
    packer.write(costumeId_.value);
    // The number of slots is fixed for the reader's sake: two accessories with a limit of 5 are
    // followed by three zeros, and those beyond the limit stay behind.
    for (int i = 0; i < accessorySlots(); ++i)
        packer.write(i < static_cast<int>(acsSlots_.size()) ? acsSlots_[static_cast<size_t>(i)].value : 0u);
    packer.write(static_cast<int>(armaSeries_));
    return packer.Buffer();
}

void Chara::unpack(RTC::Protocol::Packer& packer) {
    // Fills lvData_ and id_, which the bonus lookup below needs.
    BaseWithLvData::unpack(packer);
    int upgCnt = lvData_->UpgCnt(); // another player can send any
    // A count outside the character's range gets an empty bonus instead of a lookup for a line
    // that the table may not have.
    upgBonus_ = upgCnt >= 0 && upgCnt <= table()->getGradeupLimit(id_) ? bonusOf(id_, upgCnt) : BonusInfo();
    auto read = [&](auto& piece) {
        // decltype doesn't evaluate `*piece`, so this works for an empty slot as well.
        piece = std::make_shared<std::decay_t<decltype(*piece)>>(); // the old one can be the player's own
        piece->unpack(packer);
    };
    read(wepShort_);
    read(wepLong_);
    read(armEquip_);
    read(legEquip_);
    packer.read(spSklId_.value);
    packer.read(costumeId_.value);
    acsSlots_.clear();
    // Ids go in as they come, zeros included and without the region check of addAccessory(), so
    // the list is as long as the limit afterwards.
    for (int i = 0; i < accessorySlots(); ++i) acsSlots_.push_back({packer.read_uint()});
    // Numbers other than 1 become Mirel, so no value outside the enum gets in.
    armaSeries_ = packer.read_int() == 1 ? Series::Witch : Series::Mirel;
}

}
