/*
 * Defines the functions that the headers in caller/ declare, by giving the words of the lists a
 * meaning and then including All.def. Each CALL becomes a function that passes its URL, parameters
 * and handler to CallerBase::callerCore, with the answer's record as the type. The words for
 * records and fields expand to nothing.
 */
#include "net/webapi/caller/Caller.h"
#include "net/webapi/CallerBase.h"
#include "net/webapi/records/Account.h"
#include "net/webapi/records/Analyze.h"
#include "net/webapi/records/Arbeit.h"
#include "net/webapi/records/Armament.h"
#include "net/webapi/records/Debug.h"
#include "net/webapi/records/Festa.h"
#include "net/webapi/records/Frontier.h"
#include "net/webapi/records/Gacha.h"
#include "net/webapi/records/Home.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/records/Mission.h"
#include "net/webapi/records/Quest.h"
#include "net/webapi/records/Server.h"
#include "net/webapi/records/Shop.h"
#include "net/webapi/records/Stage.h"
#include "net/webapi/records/Unit.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/URL.h"

// clang-format off
#define RECORD(Name)
#define END
// Has to stand below the includes: records' headers such as Gacha.h end with NoWords.h, which
// removes these words again.
#define FIELD(key, Type, Getter)
#define OPTIONAL(key, Type, Getter)
#define CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    engine::Stream<Decoder::Root::Domain::Operation> caller( \
        Map param, std::function<void(const Decoder::Root::Domain::Operation&)> res) { \
        return CallerBase::callerCore<Decoder::Root::Domain::Operation>(URL::CONSTANT, std::move(param), std::move(res)); \
    }
#define END_CALL
// Expands to the bare name CALL, which the preprocessor then expands with the arguments that
// follow, so both words give the same function here.
#define FREE_CALL CALL
// clang-format on

namespace WebApi::Caller {
#include "net/webapi/calls/All.def"
}
#include "net/webapi/wire/NoWords.h"
