#pragma once
#include "engine/Subscription.h"
#include "engine/machine/Input.h"
#include <optional>
#include <vector>

namespace InputSystem {

// Keeps what the fingers did in every pass of the immediate GUI, until its owner has read it. The mouse is one finger.
class ImmediateInputAccumulator {
public:
    static constexpr int MouseFingerId_g = 99999;
    static constexpr size_t MostRecords = 120;

    struct Param {
        enum class Type { Up, Down, Touch };
        int fingerId = MouseFingerId_g;
        float time = 0; // real seconds since the start
        Type type = Type::Up;
        engine::Vector2 pos; // screen pixels
        Param(const engine::Touch& touch, Type type);
        Param(engine::Vector2 pos, Type type);
    };
    using Found = std::optional<Param>;

    ImmediateInputAccumulator();
    ~ImmediateInputAccumulator() { Dispose(); }
    ImmediateInputAccumulator(const ImmediateInputAccumulator&) = delete;

    bool IsEnable() const { return isEnable_; }
    void IsEnable(bool enable); // a change forgets all records
    int Count() const { return int(inputEventList_.size()); }
    const std::vector<Param>& List() const { return inputEventList_; }

    // A negative finger is any.
    Found getDown(int fingerId = -1) const { return find(fingerId, false, false, Param::Type::Down); }
    Found getDownLast(int fingerId = -1) const { return find(fingerId, true, false, Param::Type::Down); }
    Found getUp(int fingerId = -1) const { return find(fingerId, false, false, Param::Type::Up); }
    Found getUpLast(int fingerId = -1) const { return find(fingerId, true, false, Param::Type::Up); }
    Found getTouch(int fingerId = -1) const { return find(fingerId, false, true, Param::Type::Down); }
    Found getTouchLast(int fingerId = -1) const { return find(fingerId, true, true, Param::Type::Down); }

    void reset() { inputEventList_.clear(); }
    void Dispose() { clear(); }
    void clear();

private:
    void record();
    Found find(int fingerId, bool last, bool touchToo, Param::Type type) const;

    std::vector<Param> inputEventList_;
    bool isEnable_ = false;
    engine::Subscription disposable_;
    std::shared_ptr<ImmediateInputAccumulator*> self_; // empty once it is disposed: one more pass may come
};

}
