#pragma once
#include "base/Hash.h"

// Names an object of a battle, so that every player's device finds the same one without asking: "p_2_0" is the player
// in slot 2, "g_3_1" the second enemy of group 3, "g_3_1_0" its first part.
class ObjId {
public:
    enum class ManagedType : int { Default, Player, Enemy, Bullet, Gimmick, GroupUnit, Funnel };

    ObjId() = default;
    explicit ObjId(std::string id) : id_(std::move(id)) {}
    void setup(std::string id) { *this = ObjId(std::move(id)); }

    const std::string& Id() const { return id_; }
    base::Hash IdHash() const;
    bool operator==(const ObjId& other) const { return id_ == other.id_; }

    // Ids come from other players too. What one doesn't hold is "", 0 or Default.
    std::string ManageCode() const { return id_.substr(0, 2); }
    ManagedType ManageType() const;
    std::string Group() const { return field(1); }
    int GroupId() const;
    int FromId() const;     // its place within the group
    int PartsId() const;    // -1: not a part
    int PlayerSlot() const; // -1: not a player's

    static std::string generateId(ManagedType type); // a new one with each call
    static std::string generateId(ManagedType type, int id);
    static std::string generateGroup2Id(int group, int formId); // formId -1: the next running number
    static std::string generateGroup2Id(int group, int formId, int partsId);
    static ObjId generateObjId(ManagedType type) { return ObjId(generateId(type)); }
    static ObjId generateObjId(ManagedType type, int id) { return ObjId(generateId(type, id)); }
    static ObjId generateGroup2ObjId(int group, int formId) { return ObjId(generateGroup2Id(group, formId)); }
    static ObjId generateGroup2ObjId(int group, int formId, int partsId) {
        return ObjId(generateGroup2Id(group, formId, partsId));
    }

    void pack(auto& packer) const { packer.write(id_); }
    void unpack(auto& packer) {
        packer.read(id_);
        idHash_ = {};
    }
    int Size() const { return static_cast<int>(id_.size()) + 2; }

    static inline std::string userName_g = "0"; // whose ids these are, once the relay knows the player
    static inline int seedId_g = 0;

private:
    std::string field(size_t number) const;

    std::string id_;
    mutable base::Hash idHash_; // 0: not asked for yet
};
