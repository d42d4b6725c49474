/*
 * Joins what is told of a single piece, such as its level, memoca and number, with what the tables
 * say of its kind. Arma holds the shared state and the packing; Wep and Equip choose the tables
 * through rowOf. A piece made from server data or plain values first becomes a Told, then meets
 * its row in the constructor. A piece made with the default constructor has to be unpacked before
 * it is read, or its getters warn.
 */
#pragma once
#include "user/ArmaRow.h"
#include "user/BaseWithLvData.h"

namespace WebApi::Decoder {
// Incomplete types are enough here: the header only passes references, and these pick the right
// overload of tell.
class CommonWeaponV2Type;
class CommonEquipmentV2Type;
}

namespace UserData {

// A weapon or a piece of equipment. The list of what the player owns and the characters who wear it share it.
class Arma : public BaseWithLvData {
public:
    // The comma runs checkInit first, which only warns; the value is returned either way. The
    // getters below do the same.
    int64_t UniqueId() const { return checkInit(), uniqueId_; } // 0: a default piece, or another player's
    int MemocaSlotNum() const { return checkInit(), static_cast<int>(memocaList_.size()); }
    bool IsFav() const { return checkInit(), isFavorite_; }
    Armament_SeriesTableAccessor::Series Series() const { return checkInit(), series_; }
    bool IsDefault() const { return checkInit(), isDefault_; } // every character can fall back on it
    base::Hash ExgLmtGrpId() const { return checkInit(), exgLmtGrpId_; }

    void setFav(bool flag) { isFavorite_ = flag; }
    base::Hash getMemoca(int slotIndex) const; // 0: none
    void setMemoca(int slotIndex, base::Hash memocaId);

    ::UserData::LvData::QualType getQualType() const override { return rowOf(id_).qualType; }
    std::optional<::UserData::LvData> getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                IdList psvSkl, int16_t quality) override;

    using Base::pack;
    using Base::unpack;
    int Size() const override;
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

protected:
    // Static, so that values can be worked out for an id without a piece to hold them, as both
    // getBaseParamFromLevel functions do.
    static ::UserData::LvData levelOf(const ArmaRow& row, int lv, int upgCnt, int64_t exp, IdList&& psvSkl,
                                      int16_t quality) {
        return {row.qualType, row.valuesAt(lv, upgCnt, exp, std::move(psvSkl)), quality};
    }

    // What is told of a piece. The rest stands in the tables.
    struct Told {
        // The order of the fields matters: the public constructors of Wep and Equip fill them by
        // position, and tellAll names them in this order, as designated initializers must.
        int64_t exp = 0;
        int upgCnt = 0;
        bool isFavorite = false;
        int lv = 0;
        IdList memocaList, psvSkl;
        int16_t quality = 0;
        base::Hash id;
        int64_t uniqueId = 0;
    };
    static Told tell(const WebApi::Decoder::CommonWeaponV2Type& data);
    static Told tell(const WebApi::Decoder::CommonEquipmentV2Type& data);

    // Leaves isInitialized_ false until unpack runs.
    Arma() = default;
    Arma(Told&& told, const ArmaRow& row);
    void update(Told&& told);
    // An unknown id is no error here: it gives a row whose isKnown is false. Only the constructor
    // that takes a Told insists on a known one.
    virtual const ArmaRow& rowOf(base::Hash id) const = 0;
    // Copies the facts that depend on the id alone. An override has to call this one first or lose
    // them.
    virtual void setupParams(const ArmaRow& row);

private:
    // Its length comes from the told or unpacked data, not from the tables.
    IdList memocaList_; // one for each slot, 0 in empty ones
    int64_t uniqueId_ = 0;
    bool isFavorite_ = false, isDefault_ = false;
    Armament_SeriesTableAccessor::Series series_ = Armament_SeriesTableAccessor::Series::Mirel;
    base::Hash exgLmtGrpId_; // 0: none
};

// Adds skill points, the one fact of the row that Equip does not keep. They are not packed; the
// receiver looks them up again by the id.
class Wep final : public Arma {
public:
    Wep() = default; // to be unpacked
    explicit Wep(const WebApi::Decoder::CommonWeaponV2Type& data) : Wep(tell(data)) {}
    Wep(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList, int64_t uniqueId,
        bool isFavorite);
    // Only for news of the same weapon, since update refuses a different id.
    void updateByWebApi(const WebApi::Decoder::CommonWeaponV2Type& data) { update(tell(data)); }

    int SkillPoint() const { return checkInit(), skillPoint_; }

    static ::UserData::LvData getBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl,
                                                    int16_t quality) {
        return levelOf(ArmaRow::ofWeapon(id), lv, upgCnt, exp, std::move(psvSkl), quality);
    }

protected:
    const ArmaRow& rowOf(base::Hash id) const override { return ArmaRow::ofWeapon(id); }
    void setupParams(const ArmaRow& row) override;

private:
    // std::move only casts here, so told.id can still be read in the same call; the lists leave
    // told later, in Arma's constructor.
    explicit Wep(Told&& told) : Wep(std::move(told), ArmaRow::ofWeapon(told.id)) {}
    // Takes the points from the row directly, because Arma's constructor runs its own setupParams
    // and not the override.
    Wep(Told&& told, const ArmaRow& row) : Arma(std::move(told), row), skillPoint_(row.skillPoint) {}
    int skillPoint_ = 0;
};

// Has nothing beyond Arma, so the inherited setupParams is enough and only the tables differ.
class Equip final : public Arma {
public:
    Equip() = default;
    explicit Equip(const WebApi::Decoder::CommonEquipmentV2Type& data) : Equip(tell(data)) {}
    Equip(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList,
          int64_t uniqueId, bool isFavorite);
    void updateByWebApi(const WebApi::Decoder::CommonEquipmentV2Type& data) { update(tell(data)); }

    static ::UserData::LvData getBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl,
                                                    int16_t quality) {
        return levelOf(ArmaRow::ofEquipment(id), lv, upgCnt, exp, std::move(psvSkl), quality);
    }

protected:
    const ArmaRow& rowOf(base::Hash id) const override { return ArmaRow::ofEquipment(id); }

private:
    // Reading told.id beside the move is fine for the same reason as in Wep: nothing has been
    // moved yet.
    explicit Equip(Told&& told) : Arma(std::move(told), ArmaRow::ofEquipment(told.id)) {}
};

}
