#include "user/Items.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"

namespace UserData {

using Category = CatalogTableAccessor::Category;

bool Items::isValidItem(Category category) {
    switch (category) {
    case Category::UpgItem:
    case Category::Present:
    case Category::RecycleOpt:
    case Category::Cube:
    case Category::Consume:
    case Category::Event:
    case Category::Material:
    case Category::Ticket: return true;
    default: return false;
    }
}

bool FestaResources::isValidItem(Category category) {
    return category == Category::FestaPt || category == Category::FestaRsc;
}

bool Items::validate(base::Hash id) const { return isValidItem(CatalogTableAccessor::categoryOf(id)); }
bool ExResource::validate(base::Hash id) const { return CatalogTableAccessor::categoryOf(id) == Category::ExResource; }
bool FestaResources::validate(base::Hash id) const { return isValidItem(CatalogTableAccessor::categoryOf(id)); }
bool Memocas::validate(base::Hash id) const { return CatalogTableAccessor::categoryOf(id) == Category::Memoca; }

void Memocas::setAmount(base::Hash id, int64_t amount) {
    ItemsBase::setAmount(id, amount);
    if (TotalAmout() <= maxTotalAmount_) return;
    Diagnostics::Error::warn("outrange invalid amount:id=" + std::to_string(id.value) +
                             ", amout=" + std::to_string(amount) + ", totalAmount=" + std::to_string(TotalAmout()) +
                             ", maxTotalAmount=" + std::to_string(maxTotalAmount_));
}

void Memocas::clear() {
    ItemsBase::clear();
    maxTotalAmount_ = 0;
}

}
