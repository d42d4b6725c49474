#pragma once
#include "base/Hash.h"
#include "engine/Ref.h"
#include <optional>
#include <vector>

class UnitBase;
enum class EnemyDestroyMode : int;

// A group of enemies in play: who belongs to it, and what became of each. The wave manager makes it, the unit manager
// fills it, and the battle's log keeps it.
class WaveGroup {
public:
    // One member. Members count from 1; the main unit of a boss is -1.
    struct Data {
        float aliveTime = 0;
        EnemyDestroyMode mode{1}; // Exit, until it leaves
        bool isContact = false;   // it was struck down, not shot
        int index = -1;
        engine::Ref<UnitBase> unit; // null once it has left
    };

    explicit WaveGroup(base::Hash hash) : WaveGroup("", hash) {}
    WaveGroup(std::string id, base::Hash hash); // 0: the id's

    std::string groupId; // the row of the wave table
    base::Hash groupIdHash;

    void add(UnitBase* unit);
    const Data* remove(UnitBase* unit, EnemyDestroyMode mode, bool isContact); // null: it is no member
    void onCreatedAll() { isCreatedAll_ = true; }
    bool isCreatedAll() const { return isCreatedAll_; }

    int Count() const { return static_cast<int>(list_.size()); }
    const Data& Item(int index) const { return list_.at(static_cast<size_t>(index)); }
    int UnitCount() const;
    std::vector<engine::Ref<UnitBase>> UnitArray() const; // of a boss its main unit

    // Gimmicks never hold a group open, and parts of a boss count for nothing once its main unit is beaten.
    bool IsAllRemove() const;
    bool IsAllDestroy() const;

    void begin() { beginTime_ = getTime(); }
    float BeginTime() const { return beginTime_; }
    float EndTime() const { return endTime_; }
    float ActiveTime() const { return std::max(0.f, endTime_ - beginTime_); }
    static float getTime();

private:
    enum class Kind : uint8_t { Nothing, Enemies, Boss, Gimmicks };

    void addMember(UnitBase* unit);
    bool areAllGone() const;

    Kind kind_ = Kind::Nothing; // the first unit decides
    std::vector<Data> list_;
    std::optional<Data> bodyUnit_; // of a boss
    float beginTime_ = 0, endTime_ = 0;
    bool isCreatedAll_ = false;
};
