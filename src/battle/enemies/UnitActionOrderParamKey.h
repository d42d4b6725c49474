#pragma once
#include "base/EnumNames.h"

// The parameters of orders. The hundreds say the type of the value; the first key of each hundred only names it.
enum class UnitActionOrderParamKey : int32_t {
#define KEY(name, number, what) name = number,
#include "battle/enemies/UnitActionOrderParams.def"
};
inline std::span<const base::EnumName> enumNamesOf(UnitActionOrderParamKey*) {
    static constexpr base::EnumName names[] = {
#define KEY(name, number, what) {#name, number},
#include "battle/enemies/UnitActionOrderParams.def"
    };
    return names;
}
