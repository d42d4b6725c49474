#include "debug/viewers/ViewerTables.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "engine/files/Files.h"
#include <sstream>

namespace Sandbox::ViewerTables {

std::vector<std::string> fieldsOf(const std::string& line) {
    std::vector<std::string> fields;
    for (size_t at = 0; at != line.npos;) {
        size_t end = line.npos; // behind the closing sign
        if (line[at] == '[') end = line.find(']', at);
        if (line[at] == '"') {
            end = line.find('"', at + 1);
            while (end != line.npos && line[end + 1] == '"') end = line.find('"', end + 2);
        }
        end = end == line.npos ? std::min(line.find(',', at), line.size()) : end + 1;
        fields.push_back(line.substr(at, end - at));
        at = line.find(',', end);
        if (at != line.npos) ++at;
    }
    return fields;
}

// A line ends with a comma, so it has a field more than columns.
static Rows rowsOf(const std::string& file, size_t columns, size_t category) {
    Rows rows;
    std::istringstream lines(engine::Files::readText(file).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with('\r')) line.pop_back();
        const auto fields = fieldsOf(line);
        if (fields.size() == columns + 1)
            rows.set(fields[0], {fields[1].empty() ? "不明" : fields[1], category ? fields[category] : ""});
    }
    return rows;
}

Rows attachments(const std::string& file) { return rowsOf(file, 9, 6); }
Rows states(const std::string& file) { return rowsOf(file, 7, 0); }
Rows parts(const std::string& file) {
    Rows rows = rowsOf(file, 10, 4);
    for (const auto& [id, row] : rows)
        if (!base::tryParse<int64_t>(row.category)) return {};
    return rows;
}

Rows read(const char* table) {
    const std::string name = table, file = Configs::ApplicationDataPath() + "/sheet/csv/" + name + ".csv";
    try {
        return name == "avatarAttachment" ? attachments(file) : name == "avatarParts" ? parts(file) : states(file);
    } catch (const engine::Files::Error&) {
        return {};
    }
}

}
