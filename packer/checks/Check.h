#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace packer {

class KnownRows;

// Templates that include themselves, also by way of others, would never end.
void checkInclusions(const std::filesystem::path& content);

// Makes every written template, scene and data asset once, as the game will, so that what doesn't fit its class is told
// now. `bundles`: by name, "packaged" as well.
void checkTemplates(const std::filesystem::path& content,
                    const std::vector<std::pair<std::string, std::filesystem::path>>& bundles);

// Whether each constant that the game reads is there, and of the right kind: `table` is the packed one.
void checkDefines(const std::filesystem::path& content, const base::Bytes& table);

// The tables that the client has before any download, and what a new account owns.
void checkPackagedTables(const std::filesystem::path& content, const std::set<std::string>& bundles);
void checkNewcomer(const std::filesystem::path& content);
base::Value strangersAccount(const std::filesystem::path& content); // who begins with the tutorial

// What the compiler lets through and the game would do otherwise than its writer meant.
void checkScripts(const std::filesystem::path& content, const KnownRows& rows);

// Whether each button says how it sounds, and each sound and text that templates and clips name is there.
void checkSounds(const std::filesystem::path& content, const KnownRows& rows);

// Whether all actions, logics, jumps and effects that enemies name are there: in actions, logics and tables.
void checkEnemies(const std::filesystem::path& content, const KnownRows& rows);

}
