#pragma once
#include "core/ComponentEx.h"
#include "core/ServiceLocator.h"
#include "script/ScrArg.h"

namespace Scenario {

// Values that scripts leave for later ones, for as long as the game runs.
class Storage : public ComponentEx {
public:
    static engine::Ref<Storage> Instance() { return ServiceLocator<Storage>::Instance(); }

    void setData(base::Hash id, const ScrArg& value);
    const ScrArg* getData(base::Hash id) const; // 0 where nothing is stored; good until the next call
    void clear() { data_.clear(); }

private:
    std::unordered_map<base::Hash, ScrArg> data_;
};

}
