/*
 * Reads JSON files below one folder and hands out their records. open() names the folder and the
 * first day; beginRequest() lets files be looked at again, as each is checked on disk once for a
 * request and read anew only when its time has changed. rows(), row() and thing() give the content
 * as it stands, while own() gives a copy in which spans have become points in time, counted from
 * the first day or from the round of a repeating record.
 */
#include "server/Tables.h"
#include "base/Convert.h"
#include "base/File.h"
#include "base/Json.h"
#include "server/Clock.h"
#include <filesystem>

namespace server::Tables {

namespace fs = std::filesystem;
using base::Value;

namespace {

std::string world;
int64_t firstDay = 0;
uint64_t request = 1;

struct File {
    uint64_t lookedAt = 0; // by which request
    fs::file_time_type written;
    Value content;
};

// The reference outlives the adding of other files, as a std::map doesn't move its entries, but
// the content behind it is replaced when a later request finds the file changed. A missing file
// reads as an empty map.
const Value& read(const std::string& name) {
    static std::map<std::string, File> all;
    File& file = all[name];
    if (file.lookedAt == request) return file.content;
    const std::string path = world + "/" + name + ".json";
    std::error_code error;
    const fs::file_time_type written = fs::last_write_time(path, error);
    if (error)
        file.content = Value::map();
    else if (file.content.isNull() || file.written != written)
        file.content = base::readJson(base::readFile(path).value());
    file.written = written;
    file.lookedAt = request;
    return file.content;
}

// From when on the times of a record count.
int64_t roundOf(const Value& record, int64_t from) {
    const Value* every = record.find("every");
    const int64_t period = every ? Clock::span(every->asText()).value_or(0) : 0;
    if (period <= 0) return from;
    int64_t end = from;
    for (auto [key, one] : record.asMap())
        if (const auto span = one.isText() && key.text() != "every" ? Clock::span(one.asText()) : std::nullopt)
            end = std::max(end, from + *span);
    // With every 7 days and a longest span of 2, the first round holds until day 2. Then late is
    // 0, which gives day 7; on day 9 it is 7 days, which gives day 14. So a round that is over
    // gives way to the next at once.
    const int64_t late = Clock::now() - end;
    return late < 0 ? from : from + (late / period + 1) * period;
}

Value inTime(const Value& value, int64_t from) {
    if (value.isText()) {
        auto span = Clock::span(value.asText());
        return span ? Value(from + *span) : value;
    }
    if (value.isList()) {
        std::vector<Value> list;
        for (const Value& one : value.asList()) list.push_back(inTime(one, from));
        return list;
    }
    if (!value.isMap()) return value;
    // Spans inside count from this record's round, so a repeating record moves what is nested in
    // it too.
    const int64_t round = roundOf(value, from);
    Value::Map map;
    for (auto [key, one] : value.asMap())
        if (key.text() != "every") map.set(key.string(), inTime(one, round));
    return map;
}

}

void open(const std::string& folder, int64_t first) { world = folder, firstDay = first; }
void beginRequest() { ++request; }

const Value& rows(const std::string& table) { return read("tables/" + table); }
const Value* row(const std::string& table, std::string_view id) { return rows(table).find(id); }
const Value* thing(const std::string& table, std::string_view id) {
    return row("catalog", id) ? row(table, id) : nullptr;
}

int64_t number(const Value& row, const char* column, int64_t otherwise) {
    const Value* cell = row.find(column);
    if (!cell || !cell->isNumber()) return otherwise;
    return cell->isInteger() ? cell->asInt64() : base::toInteger<int64_t>(cell->asDouble());
}

std::string text(const Value& row, const char* column) {
    const Value* cell = row.find(column);
    return cell && cell->isText() ? std::string(cell->asText()) : "";
}

const Value& in(const Value& row, const char* column) {
    static const Value none = Value::list({});
    const Value* cell = row.isMap() ? row.find(column) : nullptr;
    return cell ? *cell : none;
}

int64_t constant(const char* name, int64_t otherwise) {
    const Value* row = Tables::row("defines", name);
    return row ? number(*row, "value", otherwise) : otherwise;
}

Value own(const std::string& name) { return own(name, firstDay); }
Value own(const std::string& name, int64_t from) { return inTime(read(name), from); }

Value own(const std::string& name, std::initializer_list<std::string_view> way) {
    const Value* record = &read(name);
    int64_t from = firstDay;
    for (const std::string_view part : way) {
        if (!record->isMap()) return Value::map();
        // Goes through the same rounds as inTime() would, without converting what lies beside the
        // way.
        from = roundOf(*record, from);
        record = record->find(part);
        if (!record) return Value::map();
    }
    return inTime(*record, from);
}

bool isOn(const Value& record) {
    // end_at goes before expire_at, and 0 means no end. With an end of 100 the record is on at 99
    // and off at 100.
    const int64_t end = number(record, "end_at", number(record, "expire_at"));
    return number(record, "start_at") <= Clock::now() && (end == 0 || Clock::now() < end);
}

bool isNextRound(int64_t known, int64_t start) {
    constexpr int64_t months = 60 * 86400;
    // A known time equal to start still belongs to this round.
    return known < start || known > Clock::now() + months;
}

}
