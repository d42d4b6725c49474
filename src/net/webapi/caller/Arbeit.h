#pragma once
#include "net/webapi/caller/Caller.h"

#include "net/webapi/wire/CallerWords.h"
namespace WebApi {
#include "net/webapi/calls/Arbeit.def"
}
#include "net/webapi/wire/NoWords.h"
