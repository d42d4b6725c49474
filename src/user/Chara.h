#pragma once
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include "user/Arma.h"

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonUnitV2Type;
}
}

namespace UserData {

// A character: one of the player's, another player's, or one that a screen shows beforehand. All four of her pieces are
// of one series; where she wears none, she has a default piece.
class Chara : public BaseWithLvData {
public:
    using Series = Armament_SeriesTableAccessor::Series;
    using BonusInfo = Chara_Gradeup_BonusTableAccessor::BonusInfo;
    using Weapons = WebApi::Records<WebApi::Decoder::CommonWeaponV2Type>;
    using Equipments = WebApi::Records<WebApi::Decoder::CommonEquipmentV2Type>;

    Chara() = default; // to be unpacked
    Chara(base::Hash id, int lv, int upgCnt, int64_t exp, int reliability, base::Hash costume,
          const std::vector<base::Hash>& accessories, std::shared_ptr<Wep> wepShort, std::shared_ptr<Wep> wepLong,
          std::shared_ptr<Equip> armEquip, std::shared_ptr<Equip> legEquip, base::Hash spSkill);
    // Finds her pieces in what the player owns.
    explicit Chara(const WebApi::Decoder::CommonUnitV2Type& unit);
    // Finds them in lists that came along; without a list, as above.
    Chara(const WebApi::Decoder::CommonUnitV2Type& unit, const Weapons& weapons, const Equipments& equipments);

    void updateByWebApi(const WebApi::Decoder::CommonUnitV2Type& data);

    void setArma(std::shared_ptr<Wep> wepLong, std::shared_ptr<Wep> wepShort, std::shared_ptr<Equip> armEquip,
                 std::shared_ptr<Equip> legEquip, bool showSeriesChangedSB);
    // A piece of the other series takes the whole character there.
    void setWepLong(std::shared_ptr<Wep> piece, bool showSeriesChangedSB);
    void setWepShort(std::shared_ptr<Wep> piece, bool showSeriesChangedSB);
    void setArmEquip(std::shared_ptr<Equip> piece, bool showSeriesChangedSB);
    void setLegEquip(std::shared_ptr<Equip> piece, bool showSeriesChangedSB);
    void forceSetArma4Tuto(std::shared_ptr<Wep> wepLong, std::shared_ptr<Wep> wepShort, std::shared_ptr<Equip> armEquip,
                           std::shared_ptr<Equip> legEquip);

    void setSpSkill(base::Hash id);      // 0: her first one
    void setCostume(base::Hash id);      // 0: her own
    void addAccessory(base::Hash id);    // takes off what is worn in the same place
    void removeAccessory(base::Hash id); // 0: all
    std::vector<base::Hash> getAvatarAttachments() const;

    std::string CharaBaseId() const;
    base::Hash ActressId() const;
    base::Hash ExActressId() const;
    base::Hash CostumeId() const { return checkInit(), costumeId_; }
    int Reliability() const { return checkInit(), reliability_; }
    base::Hash SpSklId() const { return checkInit(), spSklId_; }
    Series ArmaSeries() const { return checkInit(), armaSeries_; }
    const BonusInfo& UpgBonus() const { return checkInit(), upgBonus_; }
    int64_t CreatedAt() const { return checkInit(), createdAt_; }
    const std::vector<base::Hash>& AcsSlots() const { return checkInit(), acsSlots_; } // 0 in empty ones
    const std::shared_ptr<Wep>& WepShort() const { return checkInit(), wepShort_; }
    const std::shared_ptr<Wep>& WepLong() const { return checkInit(), wepLong_; }
    const std::shared_ptr<Equip>& ArmEquip() const { return checkInit(), armEquip_; }
    const std::shared_ptr<Equip>& LegEquip() const { return checkInit(), legEquip_; }

    ::UserData::LvData::QualType getQualType() const override { return nullptr; }
    // None, and a report, for an id that the tables don't know.
    std::optional<::UserData::LvData> getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                IdList psvSkl, int16_t quality) override;
    static std::optional<::UserData::LvData> getBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                   IdList psvSkl);

    using Base::pack;
    using Base::unpack;
    int Size() const override;
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

private:
    void setupCore(int reliability, base::Hash costume, const std::vector<base::Hash>& accessories,
                   std::shared_ptr<Wep> wepShort, std::shared_ptr<Wep> wepLong, std::shared_ptr<Equip> armEquip,
                   std::shared_ptr<Equip> legEquip, base::Hash spSkill);
    void setArmaCore(bool showSeriesChangedSB, std::optional<Series> forced);
    void setupSeries(std::optional<Series> forced);
    Series tableSeries() const;

    std::shared_ptr<Wep> wepShort_, wepLong_;
    std::shared_ptr<Equip> armEquip_, legEquip_;
    base::Hash spSklId_, costumeId_;
    std::vector<base::Hash> acsSlots_;
    Series armaSeries_ = Series::Mirel;
    int reliability_ = 0;
    int64_t createdAt_ = 0;
    BonusInfo upgBonus_;
};

}
