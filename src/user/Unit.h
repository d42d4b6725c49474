#pragma once
#include "user/Chara.h"

class UnitBattleParam;

namespace UserData {

// One slot of a party. In a room it is what players tell each other of their characters.
class Unit : public Base {
public:
    Unit() : Base(false) {} // to be unpacked
    explicit Unit(const Unit& other)
        : Base(true), chara_(other.chara_) {} // for another party: the AI doesn't come along
    Unit(std::shared_ptr<Chara> chara, bool isAi) : Base(true), chara_(std::move(chara)), isAi_(isAi) {}
    void reset(std::shared_ptr<Chara> chara, bool isAi);

    const std::shared_ptr<Chara>& Character() const { return checkInit(), chara_; } // null: an empty slot
    bool IsAi() const { return checkInit(), isAi_; }

    std::shared_ptr<UnitBattleParam> GetBattleParam() const; // of its character and her four pieces

    int64_t playerId = 0; // whose it is; 0 until a room knows
    uint32_t hash = 0;    // of what was last packed or unpacked: tells whether the unit has changed

    using Base::pack;
    using Base::unpack;
    int Size() const override;
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

private:
    std::shared_ptr<Chara> chara_; // shared with the player's list of characters
    bool isAi_ = false;
};

}
