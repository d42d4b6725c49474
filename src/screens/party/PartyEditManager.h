#pragma once
#include "core/Singleton.h"
#include "user/Party.h"
#include "user/UserStatus.h"
#include <optional>

namespace Pages::Frame {

struct SelectBaseManager {
    static constexpr int EMPTY_INDEX = -1;
};

namespace PartyTop {

// Changes the player's parties. What a screen changes counts at once; the server hears of a party when its editing
// ends, and only if others are in it than before.
class PartyEditManager : public SelectBaseManager {
public:
    using Mode = UserData::PlayerParty::Mode;
    using UnitPtr = std::shared_ptr<UserData::Unit>;

    static Singleton<PartyEditManager>::Pointer Instance() { return Singleton<PartyEditManager>::Instance(); }

    static UserData::PlayerParty& PartySetting() { return UserStatus::Instance()->partySetting; }
    static UserData::WepList& WeaponList() { return UserStatus::Instance()->weaponList; }
    static UserData::EquipList& EquipmentList() { return UserStatus::Instance()->equipmentList; }

    void open(); // when a screen begins to edit, and
    void close();
    void refresh(); // sends what has changed

    void setLastMode(Mode partyType, int partyIdx); // this one is being edited now
    void partyModify(Mode partyType, int partyIdx);
    void partyModifyApi(Mode partyType, int partyIdx); // sends it in any case

    std::shared_ptr<UserData::Party> getParty(Mode partyType, int partyIdx) const;
    UnitPtr getPartySlot(Mode partyType, int partyIdx, int slotIdx) const;
    void setPartySlot(Mode partyType, int partyIdx, int slotIdx, UnitPtr setting);
    void setSlotCharacter(Mode partyType, int partyIdx, int slotIdx, base::Hash charaId); // 0: takes her out
    void setEmptyPlayerSetting(Mode partyType, int partyIdx, int slotIdx);                // the others move up

    // Where else in the party a card of the actress stands; EMPTY_INDEX: nowhere.
    int getOverlapPartySlot(Mode partyType, int partyIdx, int slotIdx, base::Hash actressId) const;
    bool isPartyJoinPermit(Mode partyType, int partyIdx, int slotIdx, base::Hash actressId) const {
        return getOverlapPartySlot(partyType, partyIdx, slotIdx, actressId) == EMPTY_INDEX;
    }

    bool IsForceAwake() { return std::exchange(isForceAwake_, false); } // true once
    void setForceAwake(bool flag) { isForceAwake_ = flag; }

    int showingNormalPartyIdx = 0; // which party a list showed last: other screens' "party_number"

private:
    // Who was in each party when editing began.
    class PrePartySetting {
    public:
        using Slots = base::OrderedMap<int, base::Hash>; // 0: nobody
        void updatePrePartySetting(const UserData::PlayerParty& setting);
        void clear() { playerSetting_.clear(); }
        const Slots* getId(Mode type, int index) const;
        bool isChange(Mode type, int index, const UserData::PlayerParty& setting) const;

    private:
        base::OrderedMap<Mode, base::OrderedMap<int, Slots>> playerSetting_;
    };
    struct ModInfo {
        Mode partyType;
        int partyIdx;
        bool operator==(const ModInfo&) const = default;
    };

    std::optional<ModInfo> lastModInfo_;
    bool isForceAwake_ = false;
    PrePartySetting prePartySetting_;
};

}
}
