#include "user/LvData.h"
#include "core/Singleton.h"
#include "tables/Quality_GrowthTableAccessor.h"

namespace UserData {

namespace {

int16_t sum(int a, int b) { return static_cast<int16_t>(a + b); } // wraps

// Each list by its own length: a peer's two can differ, and a row of the table can be shorter than both.
AttrList sum(const AttrList& values, std::span<const int16_t> growth) {
    AttrList out = values;
    for (uint32_t i = 0; i < out.size() && i < growth.size(); ++i) out[i] = sum(out[i], growth[i]);
    return out;
}

template <class List>
List readList(RTC::Protocol::Packer& packer) {
    List out(packer.read_byte());
    for (uint32_t i = 0; i < out.size(); ++i) {
        if constexpr (std::is_same_v<List, IdList>)
            out[i].value = packer.read_uint();
        else
            out[i] = packer.read_short();
    }
    return out;
}

void writeList(RTC::Protocol::Packer& packer, const AttrList& list) {
    packer.write(static_cast<uint8_t>(list.size()));
    for (int16_t value : list) packer.write(value);
}

}

LvData::LvData(QualType qualType, Values values, int16_t quality)
    : Base(true), values_(std::move(values)), quality_(quality), qualType_(std::move(qualType)) {
    addQuality();
}

void LvData::resetParam(const Changes& changes) {
    auto change = [](auto& value, const auto& to) {
        if (to) value = *to;
    };
    change(values_.lv, changes.lv);
    change(values_.exp, changes.exp);
    change(values_.hp, changes.hp);
    change(values_.lAtk, changes.lAtk);
    change(values_.lAttr, changes.lAttr);
    change(values_.sAtk, changes.sAtk);
    change(values_.sAttr, changes.sAttr);
    change(values_.def, changes.def);
    change(values_.spd, changes.spd);
    change(values_.upgCnt, changes.upgCnt);
    change(values_.maxLv, changes.maxLv);
    change(values_.psvSkills, changes.psvSkills);
    change(values_.cost, changes.cost);
    change(quality_, changes.quality);
    addQuality();
}

void LvData::addQuality() {
    hp_ = values_.hp;
    lAtk_ = values_.lAtk;
    sAtk_ = values_.sAtk;
    def_ = values_.def;
    spd_ = values_.spd;
    lAttr_ = values_.lAttr;
    sAttr_ = values_.sAttr;
    // A peer can send any quality.
    if (quality_ <= 0 || quality_ >= Quality_GrowthTableAccessor::QUALITY_MAX || !qualType_) return;

    const Quality_GrowthTableAccessor::Data& row =
        Singleton<Quality_GrowthTableAccessor>::Instance()->getRow(*qualType_, quality_);
    hp_ = sum(hp_, row.Hp);
    lAtk_ = sum(lAtk_, row.LongAtk);
    sAtk_ = sum(sAtk_, row.ShortAtk);
    def_ = sum(def_, row.Def);
    spd_ = sum(spd_, row.Spd);
    lAttr_ = sum(lAttr_, row.LongAttr);
    sAttr_ = sum(sAttr_, row.ShortAttr);
}

int LvData::Size() const {
    return static_cast<int>(31 + 2 * (values_.lAttr.size() + values_.sAttr.size()) + 4 * values_.psvSkills.size());
}

RTC::Protocol::ByteArray LvData::pack(RTC::Protocol::Packer& packer) {
    checkInit();
    packer.write(values_.lv);
    packer.write(values_.exp);
    packer.write(values_.hp);
    packer.write(values_.lAtk);
    writeList(packer, values_.lAttr);
    packer.write(values_.sAtk);
    writeList(packer, values_.sAttr);
    packer.write(values_.def);
    packer.write(values_.spd);
    packer.write(values_.upgCnt);
    packer.write(values_.maxLv);
    packer.write(static_cast<uint8_t>(values_.psvSkills.size()));
    for (base::Hash skill : values_.psvSkills) packer.write(skill.value);
    packer.write(values_.cost);
    packer.write(quality_);
    return packer.Buffer();
}

void LvData::unpack(RTC::Protocol::Packer& packer) {
    isInitialized_ = true;
    packer.read(values_.lv);
    packer.read(values_.exp);
    packer.read(values_.hp);
    packer.read(values_.lAtk);
    values_.lAttr = readList<AttrList>(packer);
    packer.read(values_.sAtk);
    values_.sAttr = readList<AttrList>(packer);
    packer.read(values_.def);
    packer.read(values_.spd);
    packer.read(values_.upgCnt);
    packer.read(values_.maxLv);
    values_.psvSkills = readList<IdList>(packer);
    packer.read(values_.cost);
    packer.read(quality_);
    addQuality();
}

}
