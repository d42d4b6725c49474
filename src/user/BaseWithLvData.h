#pragma once
#include "user/BaseWithId.h"
#include "user/LvData.h"

namespace UserData {

// What has a level. Each class works its values out from its own tables.
class BaseWithLvData : public BaseWithId {
public:
    bool HasLvData() const { return lvData_.has_value(); } // not where the tables don't know the id
    const ::UserData::LvData& LvData() const;              // else base::NullReference

    virtual ::UserData::LvData::QualType getQualType() const = 0; // null: has no quality
    virtual std::optional<::UserData::LvData> getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                        IdList psvSkl, int16_t quality) = 0;
    void setBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int16_t quality);

    using Base::pack;
    using Base::unpack;
    int Size() const override;
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

protected:
    BaseWithLvData() = default;
    explicit BaseWithLvData(base::Hash id) : BaseWithId(id) {} // the derived class then sets lvData_

    std::optional<::UserData::LvData> lvData_;
};

}
