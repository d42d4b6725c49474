/*
 * Finds for a call's path the function that builds its answer's record. The table is made in two
 * steps: the answer lists give a maker for each record name, then the schema's calls tie each path
 * to one of those makers.
 */
#include "net/webapi/Generator.h"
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
#include "net/webapi/wire/Schema.h"
#include <map>

namespace WebApi::Decoder {

namespace {

template <class Answer>
base::Value make(const base::Value& param) {
    return base::Value::object(std::make_shared<Answer>(param));
}

// Some answers are in the lists though no call leads to them.
std::map<std::string_view, Base::GenerateFunction> makeTable() {
    std::map<std::string_view, Base::GenerateFunction> byName, byPath;
// Only the answers count here, so records and their fields expand to nothing.
#define RECORD(Name)
#define END
#define FIELD(key, Type, Getter)
#define OPTIONAL(key, Type, Getter)
// ANSWER(Api::Home, Top) would add the key "Api::Home::Top" with a maker for that type.
#define ANSWER(Domain, Operation) byName[#Domain "::" #Operation] = make<Domain::Operation>;
#define END_ANSWER
#define MAP_ANSWER ANSWER
#include "net/webapi/records/All.def"
#include "net/webapi/wire/NoWords.h"
    // A call whose getter is not among the answers makes at() throw. The keys are views, so the
    // schema's names must outlive the table.
    for (const Schema::Line& call : Schema::calls()) {
        if (call.word == Schema::Word::Call || call.word == Schema::Word::FreeCall)
            byPath[call.name] = byName.at(call.getter);
    }
    return byPath;
}

std::map<std::string_view, Base::GenerateFunction>& table() {
    // Built when first asked for; C++ lets one thread do it while others wait.
    static auto decoderTypeTable_g = makeTable();
    return decoderTypeTable_g;
}

}

Base::GenerateFunction Generator::getGenerateFunction(std::string_view name) {
    auto found = table().find(name);
    return found == table().end() ? nullptr : found->second;
}

void Generator::remove(std::string_view name) { table().erase(name); }

base::Value Generator::process(std::string_view name, const base::Value& param) {
    GenerateFunction generate = getGenerateFunction(name);
    return generate ? generate(param) : param;
}

}
