#include "user/Arma.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"

namespace UserData {

namespace {

// The ids of a record's texts, hashed where the texts lie.
IdList idsOf(const base::Value& texts) {
    IdList ids(static_cast<uint32_t>(texts.asList().size()));
    for (uint32_t i = 0; i < ids.size(); ++i) {
        const base::Value& text = texts[i];
        if (!text.isNull()) ids[i] = StrId::cnv(text.asText());
    }
    return ids;
}

base::Hash idOf(const base::Value& text) { return text.isNull() ? base::Hash{} : StrId::cnv(text.asText()); }

}

base::Hash Arma::getMemoca(int slotIndex) const {
    bool isSlot = slotIndex >= 0 && static_cast<uint32_t>(slotIndex) < memocaList_.size();
    return isSlot ? memocaList_[static_cast<uint32_t>(slotIndex)] : base::Hash{};
}

void Arma::setMemoca(int slotIndex, base::Hash memocaId) {
    if (slotIndex < 0 || static_cast<uint32_t>(slotIndex) >= memocaList_.size())
        return Diagnostics::Error::warn("invalid memoca slot index:" + std::to_string(slotIndex));
    memocaList_[static_cast<uint32_t>(slotIndex)] = memocaId;
}

std::optional<::UserData::LvData> Arma::getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                  IdList psvSkl, int16_t quality) {
    return rowOf(id).levelData(lv, upgCnt, exp, std::move(psvSkl), quality);
}

void Arma::setupParams(const ArmaRow& row) {
    series_ = row.series;
    isDefault_ = row.isDefault;
    exgLmtGrpId_ = row.exgLmtGrpId;
}

void Arma::checkKnown(const ArmaRow& row) const {
    if (!row.isKnown) Diagnostics::Error::stop("invalid id:" + std::to_string(id_.value));
}

int Arma::Size() const { return BaseWithLvData::Size() + 4 + 4 * static_cast<int>(memocaList_.size()); }

RTC::Protocol::ByteArray Arma::pack(RTC::Protocol::Packer& packer) {
    BaseWithLvData::pack(packer);
    packer.write(static_cast<int>(memocaList_.size()));
    for (base::Hash memoca : memocaList_) packer.write(memoca.value);
    return packer.Buffer();
}

void Arma::unpack(RTC::Protocol::Packer& packer) {
    BaseWithLvData::unpack(packer);
    int count = packer.read_int();
    if (count < 0 || count > packer.Left() / 4) throw std::out_of_range("more memory cards than bytes");
    memocaList_.resize(static_cast<uint32_t>(count));
    for (base::Hash& memoca : std::span(memocaList_.data(), memocaList_.size())) memoca.value = packer.read_uint();
    setupParams(rowOf(id_));
}

// What a record tells of a piece's level, for a weapon and an equipment alike.
template <class Data>
static LvData levelOf(const ArmaRow& row, const Data& data) {
    return row.levelData(static_cast<int>(data.Level()), static_cast<int>(data.GradeupCount()), data.Exp(),
                         idsOf(data.asMapAny("passive_skills")), static_cast<int16_t>(data.Quality()));
}

Wep::Wep(const WebApi::Decoder::CommonWeaponV2Type& data)
    : Arma(idOf(data.asMapAny("weapon_id")), data.WeaponNumber()) {
    const ArmaRow& row = rowOf(id_);
    checkKnown(row);
    lvData_ = levelOf(row, data);
    memocaList_ = idsOf(data.asMapAny("memoca_slots"));
    isFavorite_ = data.IsFavorite();
    setupParams(row);
}

Wep::Wep(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList,
         int64_t uniqueId, bool isFavorite)
    : Arma(id, uniqueId) {
    const ArmaRow& row = rowOf(id);
    checkKnown(row);
    lvData_ = row.levelData(lv, upgCnt, exp, std::move(psvSkl), static_cast<int16_t>(quality));
    memocaList_ = std::move(memocaList);
    isFavorite_ = isFavorite;
    setupParams(row);
}

void Wep::updateByWebApi(const WebApi::Decoder::CommonWeaponV2Type& data) {
    if (idOf(data.asMapAny("weapon_id")) != Id()) return Diagnostics::Error::stop("");
    lvData_ = levelOf(rowOf(id_), data);
    memocaList_ = idsOf(data.asMapAny("memoca_slots"));
}

void Wep::setupParams(const ArmaRow& row) {
    Arma::setupParams(row);
    skillPoint_ = row.skillPoint;
}

Equip::Equip(const WebApi::Decoder::CommonEquipmentV2Type& data)
    : Arma(idOf(data.asMapAny("equipment_id")), data.EquipmentNumber()) {
    const ArmaRow& row = rowOf(id_);
    checkKnown(row);
    lvData_ = levelOf(row, data);
    memocaList_ = idsOf(data.asMapAny("memoca_slots"));
    isFavorite_ = data.IsFavorite();
    setupParams(row);
}

Equip::Equip(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList,
             int64_t uniqueId, bool isFavorite)
    : Arma(id, uniqueId) {
    const ArmaRow& row = rowOf(id);
    checkKnown(row);
    lvData_ = row.levelData(lv, upgCnt, exp, std::move(psvSkl), static_cast<int16_t>(quality));
    memocaList_ = std::move(memocaList);
    isFavorite_ = isFavorite;
    setupParams(row);
}

void Equip::updateByWebApi(const WebApi::Decoder::CommonEquipmentV2Type& data) {
    if (idOf(data.asMapAny("equipment_id")) != Id()) return Diagnostics::Error::stop("");
    lvData_ = levelOf(rowOf(id_), data);
    memocaList_ = idsOf(data.asMapAny("memoca_slots"));
}

}
