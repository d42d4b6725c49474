/*
 * Hands the base class the table of name beginnings and the folder path to use by default.
 */
#pragma once
#include "assets/AssetPathConverterBase.h"

namespace Config {

// Where the game's assets lie.
class AssetPathConverter : public IO::AssetPathConverterBase {
public:
    static constexpr const char* DEFAULT_FILE_PATH_NAME = "assets/scene/";

    const PrefixNameMap& PrefixNames() const override;
    std::string DeafultFilePathName() const override { return DEFAULT_FILE_PATH_NAME; }
};

}
