/*
 * Copies the colour and effect type of each row into a map during construction and then releases
 * the table, so that later lookups need the map alone.
 */
#include "tables/skills/Power_Color_ParameterTableAccessor.h"
#include "core/Diagnostics.h"

Power_Color_ParameterTableAccessor::Power_Color_ParameterTableAccessor() {
    for (base::Hash key : HashKeys()) {
        auto color = getColor(key);
        if (color.Count() < 4) {
            Diagnostics::Error::stop("power_color_parameter: a colour has four numbers: " + *getKeyFromHash(key));
        }
        // Should stop() return, a colour of three numbers is completed with 1: 0.2, 0.4, 0.6
        // becomes 0.2, 0.4, 0.6, 1.
        datas[key] = {{color[0], color[1], color[2], color.Count() < 4 ? 1 : color[3]}, getEffectType(key)};
    }
    // Has to follow the loop, whose getters still read the rows.
    release();
}

const Power_Color_ParameterTableAccessor::Line* Power_Color_ParameterTableAccessor::get(base::Hash key) const {
    auto line = datas.find(key);
    if (line != datas.end()) return &line->second;
    Diagnostics::Error::stop("invalid hash key: " + std::to_string(key.value));
    return nullptr;
}
