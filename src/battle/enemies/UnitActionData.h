#pragma once
#include "battle/enemies/UnitActionTypes.h"
#include "engine/files/DataAsset.h"
#include <optional>

enum class UnitActionOrderParamKey : int32_t;

// A parameter of an order as it is stored.
struct UnitActionOrderParamPair {
    UnitActionOrderParamKey key{};
    std::string value;

    void fields(engine::Fields& f);
};

// One thing that a unit does within an action, and when.
class UnitActionOrder {
public:
    UnitActionOrder() = default;
    UnitActionOrder(const UnitActionOrder& source, std::optional<float> invokeTime);
    // All that an order holds, in the order in which it is stored.
    struct Content {
        bool enabled = false, checkRepeat = false;
        std::string invoke = {};
        float invokeCheckDuration = 0, invokeTime = 0;
        std::vector<float> invokeParams = {};
        float actionTime = 0;
        std::string type = {};
        bool isImportant = false;
        std::vector<UnitActionOrderParamPair> orderParams = {};
    };
    static UnitActionOrder create(Content content);

    bool Enabled() const { return content_.enabled; }
    bool CheckRepeat() const { return content_.checkRepeat; } // ends as soon as its condition fails
    UnitActionInvokeType Invoke();
    float InvokeCheckDuration() const { return content_.invokeCheckDuration; }
    float invokeTime() const { return content_.invokeTime; }
    const std::vector<float>& InvokeParams() const { return content_.invokeParams; }
    float ActionTime() const { return content_.actionTime; }
    UnitActionType Type(); // a text that names none becomes "Undef"
    bool isImportant() const { return content_.isImportant; }

    int getOrderParamIndex(UnitActionOrderParamKey key) const;                // -1: it doesn't say
    const std::string* getOrderParamValue(UnitActionOrderParamKey key) const; // null likewise

    void fields(engine::Fields& f);

private:
    Content content_;
};

// An action: a small script of orders in time that a unit plays.
class UnitActionData : public engine::DataAsset {
public:
    float FinishTime() const { return finishTime; }           // below 0: it doesn't end by itself
    float RepeatTime() const { return repeatTime; }           // above 0: the orders' clock begins anew after it
    bool motionKeep() const { return motionKeep_; }           // the last motion goes on after the end
    bool useAbsoluteTime() const { return useAbsoluteTime_; } // runs on in pauses and slow motion
    const std::string& Comment() const { return comment; }
    std::vector<UnitActionOrder>& Orders() { return orders; }

    static engine::Ref<UnitActionData> create(float finishTime, float repeatTime, bool motionKeep, bool useAbsoluteTime,
                                              std::string comment, std::vector<UnitActionOrder> orders);

    // As they are played: round after round, and by time within each.
    void getSortedOrders(std::vector<UnitActionOrder*>& list);

    void fields(engine::Fields& f) override;

private:
    float finishTime = 0, repeatTime = 0;
    bool motionKeep_ = false, useAbsoluteTime_ = false;
    std::string comment;
    std::vector<UnitActionOrder> orders;
};
