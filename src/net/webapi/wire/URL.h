/*
 * Makes a string constant for each call by reading the list with words that keep only the
 * constant's name and its path.
 */
#pragma once
#include <string_view>

#define RECORD(Name)
#define END
#define FIELD(key, Type, Getter)
#define OPTIONAL(key, Type, Getter)
#define CALL(CONSTANT, path, caller, Root, Domain, Operation) static constexpr std::string_view CONSTANT = path;
#define END_CALL
#define FREE_CALL CALL
namespace WebApi {

// The path of every call, such as URL::API_ACCOUNT_LOGIN.
struct URL {
#include "net/webapi/calls/All.def"
};

}
#include "net/webapi/wire/NoWords.h"
