/*
 * Turns what the server or another player tells of a piece into a full record: the told part
 * travels in a Told, the rest comes from the ArmaRow of its id. Server data goes through tell and
 * tellAll to the constructor or to update, data from the room through unpack. The constructor and
 * unpack also copy the row's fixed facts with setupParams; update need not, because it refuses
 * another id. Size, pack and unpack describe one layout and have to change together.
 */
#include "user/Arma.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"

namespace UserData {

namespace {

// The ids of a record's texts, hashed where the texts lie.
IdList idsOf(const base::Value& texts) {
    // A null text keeps its place as a zero id, so positions still match: of two texts with the
    // second null, two ids come out and the second is 0.
    std::span<const base::Value> list = texts.asList();
    IdList ids(static_cast<uint32_t>(list.size()));
    base::Hash* id = ids.data();
    for (const base::Value& text : list) *id++ = text.isNull() ? base::Hash{} : StrId::cnv(text.asText());
    return ids;
}

base::Hash idOf(const base::Value& text) { return text.isNull() ? base::Hash{} : StrId::cnv(text.asText()); }

}

base::Hash Arma::getMemoca(int slotIndex) const {
    // The sign is tested before the cast, as -1 would become a huge unsigned index. Outside the
    // list the answer is the same zero that an empty slot gives.
    bool isSlot = slotIndex >= 0 && static_cast<uint32_t>(slotIndex) < memocaList_.size();
    return isSlot ? memocaList_[static_cast<uint32_t>(slotIndex)] : base::Hash{};
}

void Arma::setMemoca(int slotIndex, base::Hash memocaId) {
    // Sets only slots that the piece already has; the list does not grow here.
    if (slotIndex < 0 || static_cast<uint32_t>(slotIndex) >= memocaList_.size())
        return Diagnostics::Error::warn("invalid memoca slot index:" + std::to_string(slotIndex));
    memocaList_[static_cast<uint32_t>(slotIndex)] = memocaId;
}

std::optional<::UserData::LvData> Arma::getBaseParamFromLevelCore(base::Hash id, int lv, int upgCnt, int64_t exp,
                                                                  IdList psvSkl, int16_t quality) {
    // Goes by the given id, which need not be this piece's own. An unknown id gives a row of
    // zeros, so there is a level, but with stats of 0.
    return levelOf(rowOf(id), lv, upgCnt, exp, std::move(psvSkl), quality);
}

void Arma::setupParams(const ArmaRow& row) {
    series_ = row.series;
    isDefault_ = row.isDefault;
    exgLmtGrpId_ = row.exgLmtGrpId;
}

// The row comes in as an argument because rowOf is still pure virtual while this base is being
// built. Only the two lists are moved out of told; its numbers stay readable in the body.
Arma::Arma(Told&& told, const ArmaRow& row)
    : BaseWithLvData(told.id),
      memocaList_(std::move(told.memocaList)),
      uniqueId_(told.uniqueId),
      isFavorite_(told.isFavorite) {
    if (!row.isKnown) Diagnostics::Error::stop("invalid id:" + std::to_string(id_.value));
    lvData_.emplace(row.qualType, row.valuesAt(told.lv, told.upgCnt, told.exp, std::move(told.psvSkl)), told.quality);
    // A virtual call would not reach Wep from here, so Wep's constructor fills skillPoint_ itself.
    Arma::setupParams(row);
}

void Arma::update(Told&& told) {
    if (told.id != Id()) return Diagnostics::Error::stop("");
    lvData_ = levelOf(rowOf(id_), told.lv, told.upgCnt, told.exp, std::move(told.psvSkl), told.quality);
    memocaList_ = std::move(told.memocaList);
}

// One int for the count and four bytes for each id: three slots add 4 + 12 = 16 bytes.
int Arma::Size() const { return BaseWithLvData::Size() + 4 + 4 * static_cast<int>(memocaList_.size()); }

RTC::Protocol::ByteArray Arma::pack(RTC::Protocol::Packer& packer) {
    // The base part goes first, as unpack needs the id early. The unique number and the favorite
    // flag are not sent, so a freshly unpacked piece has 0 and false there.
    BaseWithLvData::pack(packer);
    packer.write(static_cast<int>(memocaList_.size()));
    for (base::Hash memoca : memocaList_) packer.write(memoca.value);
    return packer.Buffer();
}

void Arma::unpack(RTC::Protocol::Packer& packer) {
    BaseWithLvData::unpack(packer);
    int count = packer.read_int();
    // Tested before the list is allocated, so that a wrong count cannot ask for a huge block: with
    // 11 bytes left, at most 2 ids pass.
    if (count < 0 || count > packer.Left() / 4) throw std::out_of_range("more memory cards than bytes");
    memocaList_ = IdList(static_cast<uint32_t>(count));
    for (base::Hash& memoca : std::span(memocaList_.data(), memocaList_.size())) memoca.value = packer.read_uint();
    // Needs the id_ that the base part has read. Being virtual, it lets Wep take its skill points
    // too. An unknown id brings the defaults of an empty row and does not stop.
    setupParams(rowOf(id_));
}

// Reads all keys at once and past the getters, since an account can have twenty thousand pieces. It is fastest in the
// order in which they come.
template <class Told>
static Told tellAll(const JsonSchemaBakedClassGenerator::BakedBase& data, const base::Value::Key (&keys)[9]) {
    using Base = JsonSchemaBakedClassGenerator::BakedBase;
    // found[i] answers keys[i], so the order of the keys in both tell functions is tied to the
    // indices below. Told is a template parameter because it is protected in Arma and cannot be
    // named here.
    std::array<const base::Value*, 9> found = data.CoreJson().find(keys);
    for (size_t i = 0; i < found.size(); ++i) {
        if (!found[i]) data.asMapAny(keys[i]); // throws
    }
    return {.exp = Base::castInteger(*found[0]),
            .upgCnt = static_cast<int>(Base::castInteger(*found[1])),
            .isFavorite = Base::castBoolean(*found[2]),
            .lv = static_cast<int>(Base::castInteger(*found[3])),
            .memocaList = idsOf(*found[4]),
            .psvSkl = idsOf(*found[5]),
            .quality = static_cast<int16_t>(Base::castInteger(*found[6])),
            .id = idOf(*found[7]),
            .uniqueId = Base::castInteger(*found[8])};
}

Arma::Told Arma::tell(const WebApi::Decoder::CommonWeaponV2Type& data) {
    return tellAll<Told>(data, {"exp", "gradeup_count", "is_favorite", "level", "memoca_slots", "passive_skills",
                                "quality", "weapon_id", "weapon_number"});
}

Arma::Told Arma::tell(const WebApi::Decoder::CommonEquipmentV2Type& data) {
    return tellAll<Told>(data, {"exp", "gradeup_count", "is_favorite", "level", "memoca_slots", "passive_skills",
                                "quality", "equipment_id", "equipment_number"});
}

// Fills Told by position, so a field added or moved there has to be followed here and in Equip.
Wep::Wep(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList,
         int64_t uniqueId, bool isFavorite)
    : Wep(Told{exp, upgCnt, isFavorite, lv, std::move(memocaList), std::move(psvSkl), static_cast<int16_t>(quality), id,
               uniqueId}) {}

void Wep::setupParams(const ArmaRow& row) {
    Arma::setupParams(row);
    skillPoint_ = row.skillPoint;
}

Equip::Equip(base::Hash id, int lv, int upgCnt, int64_t exp, IdList psvSkl, int quality, IdList memocaList,
             int64_t uniqueId, bool isFavorite)
    : Equip(Told{exp, upgCnt, isFavorite, lv, std::move(memocaList), std::move(psvSkl), static_cast<int16_t>(quality),
                 id, uniqueId}) {}

}
