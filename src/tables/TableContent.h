#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <filesystem>
#include <map>
#include <string>
#include <vector>

class TableColumns;

// Makes table files of the tables that people write: {"FILE": {"row": {"column": cell, ...}, ...}}. Whatever the game
// would read as something else ends the work with a std::runtime_error that names file, row and column.
namespace TableContent {

// Ids are written as the names that they are made of, and a row can leave out its `id`.
base::Bytes pack(const std::string& file, const std::string& json, const TableColumns& columns);

// All table files that the game opens, by the names under which the table bundle holds them. Those that `folder` lacks
// have no rows. Files whose names the game learns from other tables stand in folders named after their layout. All
// other folders belong to features: what they bring to a table comes behind the common rows.
std::map<std::string, base::Bytes> packAll(const std::filesystem::path& folder);

// The files that have rows of a table, the common one first, and what they hold together.
std::vector<std::filesystem::path> filesOf(const std::filesystem::path& folder, const std::string& table);
base::Value rowsOf(const std::filesystem::path& folder, const std::string& table);

// The line of JSON that a message is about: the keys that it quotes stand there, one below the other, or it tells a
// byte.
int lineOf(const std::string& json, const std::string& message);

}
