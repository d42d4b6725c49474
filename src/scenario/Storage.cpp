/*
 * Keeps values that scripts store under a hash; a later value with the same id replaces the
 * earlier one.
 */
#include "scenario/Storage.h"

namespace Scenario {

COMPONENT(Storage)

void Storage::setData(base::Hash id, const ScrArg& value) {
    ScrArg& stored = data_[id] = value;
    if (value.ArgType() == ScrArg::TypeFloat) stored.F(value.F()); // no finer than that
}

const ScrArg* Storage::getData(base::Hash id) const {
    auto found = data_.find(id);
    return found == data_.end() ? ScrArg::ret(0) : &found->second;
}

}
