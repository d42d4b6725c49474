#pragma once
#include "base/Hash.h"
#include "tables/gear/Quality_GrowthTableAccessor.h"
#include "user/Base.h"
#include "user/SmallList.h"

namespace UserData {

using AttrList = SmallList<int16_t, 8>; // one value for each element
using IdList = SmallList<base::Hash, 4>;

// What a character or a piece is worth at its level. What its quality adds is worked out here, from this side's own
// tables, and never travels.
class LvData final : public Base {
public:
    struct Values {
        int16_t lv = 0;
        int64_t exp = 0;
        int16_t hp = 0, lAtk = 0;
        AttrList lAttr;
        int16_t sAtk = 0;
        AttrList sAttr;
        int16_t def = 0, spd = 0, upgCnt = 0, maxLv = 0;
        IdList psvSkills;
        int16_t cost = 0;
    };
    // What is to be another value. Quality is worked out anew in any case.
    struct Changes {
        std::optional<int16_t> lv;
        std::optional<int64_t> exp;
        std::optional<int16_t> hp, lAtk;
        std::optional<AttrList> lAttr;
        std::optional<int16_t> sAtk;
        std::optional<AttrList> sAttr;
        std::optional<int16_t> def, spd, upgCnt, maxLv;
        std::optional<IdList> psvSkills;
        std::optional<int16_t> cost, quality;
    };
    // The name of the table that says what quality adds; null where nothing has quality.
    using QualType = std::shared_ptr<const std::string>;

    explicit LvData(QualType qualType) : Base(false), qualType_(std::move(qualType)) {}
    LvData(QualType qualType, Values&& values, int16_t quality);
    void resetParam(const Changes& changes); // for previews of a level

    int16_t Lv() const { return checkInit(), values_.lv; }
    int64_t Exp() const { return checkInit(), values_.exp; }
    int16_t Hp() const;
    int16_t LAtk() const;
    int16_t SAtk() const;
    int16_t Def() const;
    int16_t Spd() const;
    AttrList LAttr() const;
    AttrList SAttr() const;
    int16_t UpgCnt() const { return checkInit(), values_.upgCnt; }
    int16_t MaxLv() const { return checkInit(), values_.maxLv; }
    int16_t Cost() const { return checkInit(), values_.cost; }
    std::span<const base::Hash> PsvSkills() const { return checkInit(), values_.psvSkills; }
    int16_t Quality() const { return checkInit(), quality_; }

    using Base::pack;
    using Base::unpack;
    int Size() const override;
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

private:
    void setQuality(int16_t quality);
    const Values& values() const { return checkInit(), values_; }

    Values values_; // without what quality adds
    int16_t quality_ = 0;
    std::shared_ptr<const Quality_GrowthTableAccessor::Data> growth_; // what it adds; null: nothing
    QualType qualType_;
};

}
