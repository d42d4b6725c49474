/*
 * Packs the id and then the level values, and replaces those values on request; reading, sizing or
 * packing without a level throws.
 */
#include "user/BaseWithLvData.h"
#include "base/NullReference.h"

namespace UserData {

const ::UserData::LvData& BaseWithLvData::LvData() const {
    checkInit();
    if (!lvData_) throw base::NullReference("there is no level");
    return *lvData_;
}

void BaseWithLvData::setBaseParamFromLevel(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl,
                                           int16_t quality) {
    checkInit();
    // Changes the values only; id_ stays, even if another id was given.
    lvData_ = getBaseParamFromLevelCore(id, lv, upgCnt, exp, std::move(psvSkl), quality);
}

int BaseWithLvData::Size() const { return LvData().Size() + 4; }

RTC::Protocol::ByteArray BaseWithLvData::pack(RTC::Protocol::Packer& packer) {
    BaseWithId::pack(packer);
    if (!lvData_) throw base::NullReference("there is no level");
    return lvData_->pack(packer);
}

void BaseWithLvData::unpack(RTC::Protocol::Packer& packer) {
    BaseWithId::unpack(packer);
    // getQualType looks the row up by id_, so the id has to be unpacked first.
    lvData_.emplace(getQualType());
    lvData_->unpack(packer);
}

}
