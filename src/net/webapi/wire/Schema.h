#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace base {
class Value;
}

// The lists of answers and calls as data.
namespace WebApi::Schema {

// What is wrong with an answer, the envelope included, or with what a call was sent: a line for each fault, such as
// "result.units[1].level: missing", "…: null", "…: text instead of integer", or "…: unknown" for a key that no list
// has. Values are never told, since they can be secret. A path that no list has is a fault too.
std::vector<std::string> check(std::string_view path, const base::Value& answer);
std::vector<std::string> checkRequest(std::string_view path, const base::Value& request);

bool isCall(std::string_view path);
std::vector<std::string> argumentsOf(std::string_view path); // the keys of all that a call can be sent

// "api/v2/user/get_property" is answered by "Api::User::GetProperty", "" where the path has another form.
std::string answerOf(std::string_view path);
// "session_id" is read by "SessionId".
std::string getterOf(std::string_view key);

// The lists word by word, as SchemaWords.h reads them.
enum class Word : uint8_t { Record, End, Field, Optional, Answer, EndAnswer, MapAnswer, Call, EndCall, FreeCall };
struct Line {
    Word word;
    const char* name = "";   // a field's key, a call's path, else the name of the record or answer
    const char* type = "";   // of a field
    const char* getter = ""; // of a field; of a call the answer's name
    const char* constant = "";
    const char* caller = "";
};
std::span<const Line> answers();
std::span<const Line> calls();

// The same check for a record of any list.
std::vector<std::string> check(std::span<const Line> list, std::string_view record, const base::Value& value);

}
