#pragma once
#include "tables/JsonTableAccessorBase.h"

// Texts that are packaged with the client, for the time before it has the table bundle.
class PackagedMessages : public JsonTableAccessorBase {
public:
    using JsonTableAccessorBase::JsonTableAccessorBase;
    std::string getMessage(std::string_view key) const;
};
class PregameMessageTableAccessor : public PackagedMessages {
public:
    PregameMessageTableAccessor() : PackagedMessages("pregame_message", true) {}
};
