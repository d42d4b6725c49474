#pragma once
#include "base/Bytes.h"
#include <optional>

namespace Vell::Library {

struct PayloadList {
    int16_t Command = 0;
    std::vector<base::Bytes> Payloads;
    size_t ListLength = 1;
};

// Keeps the newest payloads of one command.
class PayloadBuffer {
public:
    void SetListLength(size_t length) { list_ = PayloadList{.Command = 0, .Payloads = {}, .ListLength = length}; }
    void Add(int16_t command, base::Bytes payload) {
        if (!list_ || list_->ListLength == 0) return;
        if (command != list_->Command) Clear();
        list_->Command = command;
        if (list_->Payloads.size() == list_->ListLength) list_->Payloads.erase(list_->Payloads.begin());
        list_->Payloads.push_back(std::move(payload));
    }
    void Clear() {
        if (!list_) return;
        list_->Payloads.clear();
        list_->Command = 0;
    }
    const std::optional<PayloadList>& GetPayloads() const { return list_; }

private:
    std::optional<PayloadList> list_;
};

}
