/*
 * Fills a party slot and turns it into the form that players exchange: owner, character, then a
 * checksum over both.
 */
#include "user/Unit.h"
#include "base/NullReference.h"
#include "math/CRC32.h"

namespace UserData {

void Unit::reset(std::shared_ptr<Chara> chara, bool isAi) {
    chara_ = std::move(chara);
    isAi_ = isAi;
}

int Unit::Size() const {
    if (!chara_) throw base::NullReference("an empty slot has no size");
    // 8 bytes for playerId and 4 for hash: a character of 100 bytes makes 112.
    return chara_->Size() + 12;
}

RTC::Protocol::ByteArray Unit::pack(RTC::Protocol::Packer& packer) {
    checkInit();
    if (!chara_) throw base::NullReference("an empty slot can't be packed");
    int start = packer.Offset();
    packer.write(playerId);
    chara_->pack(packer);
    // Covers only what was written since start, so neither earlier content of the packer nor the
    // hash itself counts.
    hash = PMath::CRC32::compute(base::ByteView(*packer.Buffer()).subspan(start, packer.Offset() - start));
    packer.write(hash);
    return packer.Buffer();
}

void Unit::unpack(RTC::Protocol::Packer& packer) {
    isInitialized_ = true;
    packer.read(playerId);
    // Into a character of its own: the present one can be the player's, and her pieces too.
    auto chara = std::make_shared<Chara>();
    // Should this throw, the slot keeps its former character.
    chara->unpack(packer);
    chara_ = std::move(chara);
    packer.read(hash);
}

}
