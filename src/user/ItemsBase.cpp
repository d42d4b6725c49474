#include "user/ItemsBase.h"
#include "core/Diagnostics.h"

namespace UserData {

int64_t ItemsBase::getAmount(base::Hash id) const {
    auto found = dataMap_.find(id);
    return found == dataMap_.end() ? 0 : found->second->Value().amount;
}

void ItemsBase::setAmount(base::Hash id, int64_t amount) {
    if (!validate(id)) return Diagnostics::Error::stop("invalid item id: id=" + std::to_string(id.value));
    if (amount < 0) {
        return Diagnostics::Error::stop("invalid item amount: id=" + std::to_string(id.value) +
                                        ", amount=" + std::to_string(amount));
    }
    auto found = dataMap_.find(id);
    if (found == dataMap_.end()) {
        totalAmount_ += amount;
        if (amount) dataMap_[id] = datas_.addFirst({id, amount});
        return;
    }
    List::INode* node = found->second;
    totalAmount_ += amount - node->Value().amount;
    if (amount) {
        node->Value({id, amount});
    } else {
        dataMap_.erase(found);
        List::remove(node);
    }
}

void ItemsBase::clear() {
    datas_.clear();
    dataMap_.clear();
    totalAmount_ = 0;
}

}
