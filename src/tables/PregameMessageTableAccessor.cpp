/*
 * Reads a packaged text from the column of the current language.
 */
#include "tables/PregameMessageTableAccessor.h"
#include "app/Configs.h"

std::string PackagedMessages::getMessage(std::string_view key) const {
    return getCell<std::string>(key, Configs::Language());
}
