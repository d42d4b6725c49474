#pragma once
#include <cstdint>
#include <vector>

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonAnalyzeOrderType;
}
}

namespace UserData {

// What the laboratory analyses, slot by slot, until when. Times are seconds since 1970.
class AnalyzeSlots {
public:
    int Count() const { return int(endAt_.size()); }
    bool CanAnalyze() const; // a slot is open
    bool isOpen(int index) const;
    int64_t endAt(int index) const; // 0: open, -1: no such slot

    // Also sets the reminders of the device.
    void refresh(const WebApi::Records<WebApi::Decoder::CommonAnalyzeOrderType>& orders);
    void refresh(const WebApi::Decoder::CommonAnalyzeOrderType& order);

private:
    bool isSlot(int index) const; // warns

    std::vector<int64_t> endAt_; // 0: nothing lies there
};

}
