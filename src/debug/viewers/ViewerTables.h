#pragma once
#include "base/OrderedMap.h"
#include <string>
#include <vector>

// The names of gear and motions, as the packer writes them for the viewers: the column `jp_name` of their tables.
namespace Sandbox::ViewerTables {

struct Row {
    std::string name, category; // "不明" where it has no name
};
using Rows = base::OrderedMap<std::string, Row>; // by id

// Of a file in the world's folder sheet/csv. Nothing where it is missing, cut or wrong.
Rows attachments(const std::string& file);
Rows parts(const std::string& file);
Rows states(const std::string& file);
Rows read(const char* table); // "avatarAttachment", "avatarParts" or "mirel_state_list"

// A field may be "quoted" or [a list], with commas in it; it stays so.
std::vector<std::string> fieldsOf(const std::string& line);

}
