// What the player tells of herself.
#include "server/GameApi.h"
#include "server/Tables.h"
#include "server/rules/Social.h"
#include "server/rules/Upkeep.h"

namespace server {

using base::Value;

namespace {

// Refused stands for blank, too long and forbidden alike; the answer doesn't tell which.
enum Status { Taken = 0, Refused = 1 };

// As players count them: what follows another character's first byte belongs to it.
size_t length(std::string_view text) {
    // Bytes of the form 10xxxxxx are skipped: "aあ" has four bytes and counts as 2.
    return size_t(std::ranges::count_if(text, [](char c) { return (uint8_t(c) & 0xC0) != 0x80; }));
}

bool isBlank(std::string text) {
    // The wide space is three bytes long, and the search below compares single bytes, so it has to
    // be cut out first.
    for (const std::string_view wide = "\u3000"; text.find(wide) != std::string::npos;)
        text.erase(text.find(wide), wide.size());
    return text.find_first_not_of(" \t\r\n") == std::string::npos;
}

// Nothing is stored unless both checks pass, and the profile is told only then. Without the
// constant the limit is 10.
Value store(Call& call, const char* key, const std::string& text, const char* limit) {
    if (length(text) > size_t(Tables::constant(limit, 10)) || Social::isForbidden(text))
        return Value::map({{"status", int(Refused)}});
    call.setBlock("profile", call.block("profile").with(key, text));
    return Value::map({{"status", int(Taken)}, {"profile", blockOfToday(call, "profile")}});
}

Value setName(Call& call) {
    const std::string name(call.request["new_name"].asText());
    if (isBlank(name)) return Value::map({{"status", int(Refused)}});
    return store(call, "name", name, "playerNameMaxLength");
}

// Unlike a name, a comment isn't refused for being blank, so a player can empty hers.
Value setComment(Call& call) {
    return store(call, "comment", std::string(call.request["new_comment"].asText()), "playerCommentMaxLength");
}

const Endpoints endpoints{{"api/v2/user/set_name", setName}, {"api/v2/user/set_comment", setComment}};

}
}
