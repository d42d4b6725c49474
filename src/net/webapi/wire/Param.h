#pragma once
#include "net/webapi/wire/Record.h"

#include "net/webapi/wire/RecordWords.h"
// What each call is sent, for whoever answers it:
//     WebApi::Param::Api::Account::Login request(map);
//     request.LoginId();
namespace WebApi::Param {
#include "net/webapi/calls/All.def"
}
#include "net/webapi/wire/NoWords.h"
