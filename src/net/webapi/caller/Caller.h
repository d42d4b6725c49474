#pragma once
#include "base/Value.h"
#include "engine/Stream.h"

// The typed calls to the game server, one header for each domain; include those you call, and records/ for what they
// answer. A call waits its turn on the RpcQueue.
//
//     #include "net/webapi/caller/Unit.h"
//     #include "net/webapi/records/Unit.h"
//
//     WebApi::Caller::api_unit_enhance({{"unit_id", id}, {"energy", 5}})
//         .bindTo(*this)
//         .subscribe([this](const WebApi::Decoder::Api::Unit::Enhance& answer) { … });
//
// Each subscription sends the request anew; none is sent without one. With a second argument, a function, the call is
// queued at once. Where the server can't be reached or refuses, the restarter takes over: the caller hears nothing.
namespace WebApi::Caller {

using Map = base::Value::Map;

}
