#include "server/rules/Goods.h"

namespace server {

using base::Value;

namespace {

// Only a title that she has won; "none" takes it off.
Value setTitle(Call& call) {
    const std::string title(call.request["title_id"].asText());
    if (title == "none" || title.empty() || Goods(call).owned(title))
        call.setBlock("profile", call.block("profile").with("title_id", title.empty() ? "none" : title));
    return Value::map();
}

const Endpoints endpoints{{"api/v2/user/set_title", setTitle}};

}
}
