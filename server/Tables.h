#pragma once
#include "base/Value.h"

// What the packed world tells the server, read anew by the first request after it was packed anew. One request at a
// time asks, and what it has been given stays until the next one begins.
namespace server::Tables {

// The dates of the world count from its first day, in Unix seconds.
void open(const std::string& world, int64_t firstDay);
void beginRequest();

// The rows of any table of content/tables/ by their ids, as people wrote them: what a row leaves out isn't there.
const base::Value& rows(const std::string& table);
const base::Value* row(const std::string& table, std::string_view id); // null where there is none

// The row of a thing that players own. The catalogue has all of these: what it lacks no device knows.
const base::Value* thing(const std::string& table, std::string_view id);

// A cell, or the other value where the row has none.
int64_t number(const base::Value& row, const char* column, int64_t otherwise = 0);
std::string text(const base::Value& row, const char* column);
const base::Value& in(const base::Value& row, const char* column); // an empty list where it has none
int64_t constant(const char* name, int64_t otherwise = 0);         // a number of the table "defines"

// What only the server knows: content/server/NAME.json. Times in it such as "+7d" count from the world's first day, or
// from another moment. A record with "every" comes back: once all its times are over, they count from so much later.
base::Value own(const std::string& name);
base::Value own(const std::string& name, int64_t from);
// One part of it, by the names that lead there; an empty map where there is none.
base::Value own(const std::string& name, std::initializer_list<std::string_view> way);

// Whether a record's "start_at" is over, and its "end_at" or "expire_at" isn't. What has no such time has no such
// limit.
bool isOn(const base::Value& record);

// Whether something that comes back has begun anew for an account, which knows the "start_at" of another round. A clock
// that is turned back begins nothing anew; only a round that lies months ahead was noted by one that was wrong.
bool isNextRound(int64_t known, int64_t start);

}
