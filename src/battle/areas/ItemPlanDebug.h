#pragma once
#include "base/EnumNames.h"
#include "engine/Component.h"

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonDropElementType;
class CommonTreasureType;
}
}

// All that a stage drops as one list, for looking at it in a tool.
class ItemPlanDebug : public engine::Component {
public:
    enum class DropType : int { Single, All };
    struct Unit {
        int area = 0;
        std::string waveId;
        DropType dropType{};
        int index = -1; // the member; -1: the whole group's
        int type = 0;   // of treasure
        std::string catalogId, category;
        int amount = 0;
        bool isDroped = false;
        void fields(engine::Fields& f);
    };

    void set(const WebApi::Records<WebApi::Decoder::CommonDropElementType>& plans);
    void addPlan(const WebApi::Decoder::CommonDropElementType& plan);
    void addDrop(Unit place, const WebApi::Decoder::CommonTreasureType& treasure);
    void onDrop(int area, const std::string& waveId, int index);
    const std::vector<Unit>& list() const { return list_; }

    void fields(engine::Fields& f) override;

private:
    std::vector<Unit> list_;
};
ENUM_NAMES(ItemPlanDebug::DropType, {"Single", 0}, {"All", 1})
