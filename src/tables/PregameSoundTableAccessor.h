/*
 * Reads cells of the packaged JSON table pregame_sound: each getter passes its row key on to
 * getCell with a fixed column name and the type it wants back.
 */
#pragma once
#include "tables/JsonTableAccessorBase.h"

// The sounds of the title, which are packaged with the client.
class PregameSoundTableAccessor : public JsonTableAccessorBase {
public:
    PregameSoundTableAccessor() : JsonTableAccessorBase("pregame_sound", true) {}

    std::string getPath(const auto& key) const { return getCell<std::string>(key, "path"); }
    int getType(const auto& key) const { return getCell<int32_t>(key, "type"); }
    float getVolume(const auto& key) const { return getCell<float>(key, "volume"); }
    std::string getCueName(const auto& key) const { return getCell<std::string>(key, "cueName"); }
};
