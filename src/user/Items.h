#pragma once
#include "tables/items/CatalogTableAccessor.h"
#include "user/ItemsBase.h"

namespace UserData {

class Items : public ItemsBase {
public:
    static bool isValidItem(CatalogTableAccessor::Category category);
    bool validate(base::Hash id) const override;
};

// Exchange currencies.
class ExResource : public ItemsBase {
public:
    bool validate(base::Hash id) const override;
};

class FestaResources : public ItemsBase {
public:
    static bool isValidItem(CatalogTableAccessor::Category category);
    bool validate(base::Hash id) const override;
};

// Memory cards. All together have a capacity; what exceeds it stays, but no battle begins then.
class Memocas : public ItemsBase {
public:
    int64_t MaxTotalAmount() const { return maxTotalAmount_; }
    void setMaxTotalAmount(int64_t amount) { maxTotalAmount_ = amount; }

    void setAmount(base::Hash id, int64_t amount) override;
    void clear() override;
    bool validate(base::Hash id) const override;

private:
    int64_t maxTotalAmount_ = 0;
};

}
