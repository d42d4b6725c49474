#include "user/LvData.h"
#include "core/Singleton.h"

namespace UserData {

namespace {

// Each list by its own length: a peer's two can differ, and a row of the table can be shorter than both.
AttrList sum(const AttrList& values, const std::vector<int16_t>& growth) {
    AttrList out = values;
    for (uint32_t i = 0; i < out.size() && i < growth.size(); ++i) out[i] = static_cast<int16_t>(out[i] + growth[i]);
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

LvData::LvData(QualType qualType, Values&& values, int16_t quality)
    : Base(true), values_(std::move(values)), qualType_(std::move(qualType)) {
    setQuality(quality);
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
    if (changes.quality) setQuality(*changes.quality);
}

void LvData::setQuality(int16_t quality) {
    quality_ = quality;
    growth_ = nullptr;
    if (quality <= 0 || quality >= Quality_GrowthTableAccessor::QUALITY_MAX || !qualType_)
        return; // a peer can send any
    auto table = Singleton<Quality_GrowthTableAccessor>::share();
    const Quality_GrowthTableAccessor::Data* row = &table->getRow(*qualType_, quality);
    growth_ = {std::move(table), row};
}

// Sums wrap.
int16_t LvData::Hp() const { return static_cast<int16_t>(values().hp + (growth_ ? growth_->Hp : 0)); }
int16_t LvData::LAtk() const { return static_cast<int16_t>(values().lAtk + (growth_ ? growth_->LongAtk : 0)); }
int16_t LvData::SAtk() const { return static_cast<int16_t>(values().sAtk + (growth_ ? growth_->ShortAtk : 0)); }
int16_t LvData::Def() const { return static_cast<int16_t>(values().def + (growth_ ? growth_->Def : 0)); }
int16_t LvData::Spd() const { return static_cast<int16_t>(values().spd + (growth_ ? growth_->Spd : 0)); }
AttrList LvData::LAttr() const { return growth_ ? sum(values().lAttr, growth_->LongAttr) : values().lAttr; }
AttrList LvData::SAttr() const { return growth_ ? sum(values().sAttr, growth_->ShortAttr) : values().sAttr; }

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
    setQuality(packer.read_short());
}

}
