#pragma once
#include "tables/PregameMessageTableAccessor.h"

// Texts of errors, which are packaged with the client too.
class ErrorMessageTableAccessor : public PackagedMessages {
public:
    ErrorMessageTableAccessor() : PackagedMessages("error_message", true) {}
};
