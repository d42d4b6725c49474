// Bodies for what is still to come in this room: until scripts can be read, every script is this one of a battle's
// area.
#include "script/FunctionCallMediator.h"
#include "script/MirelFennicPlayerWrapper.h"

namespace Common::FennicScript {

namespace {

// One step of the script. Where onlyIf is set, that function is asked first, and the step runs
// only if its answer, taken as zero or not zero, equals `is`.
struct Line {
    const char* function;
    int argument = -1; // -1: none
    const char* onlyIf = nullptr;
    bool is = true;
};
constexpr Line areaBattle[] = {
    {"setDisableSyncUnit", 0},
    {"startBattleStartStageDemo", -1, "isFirstArea"},
    {"startBattleStartAreaDemo"},
    {"setPlayerEnableInput", 1},
    {"startWaveBattle"},
    {"waitEndWaveBattle"},
    {"setClearArea"},
    {"waitSlowMotionEffect"},
    {"waitAction"},
    {"startBattleClearStageDemo", -1, "isLastArea"},
    {"startBattleClearAreaDemo", -1, "isLastArea", false},
    {"setEndArea"},
};

}

struct MirelFennicPlayerWrapper::Player {
    std::shared_ptr<FunctionUtil::FunctionBinder> functions = std::make_shared<FunctionUtil::FunctionBinder>();
    FunctionUtil::FunctionCallMediatorUseFunctions mediator;
    FunctionUtil::WaitingCall waiting;
    size_t line = 0;

    int64_t call(const char* function, int argument) {
        const ScrArg arguments[FunctionUtil::FunctionBinder::MaxArgNum] = {ScrArg(argument)};
        // Stays 0 where the callback brings no result, so a condition without an answer counts as
        // false.
        int64_t answer = 0;
        mediator.call(function, arguments, argument >= 0, waiting, [&](const ScrArg* result) {
            if (result) answer = result->I64();
        });
        return answer;
    }
};

MirelFennicPlayerWrapper::MirelFennicPlayerWrapper() = default;
// Player is complete only in this file, so the destructor that deletes it has to be defined here.
MirelFennicPlayerWrapper::~MirelFennicPlayerWrapper() = default;

engine::Routine MirelFennicPlayerWrapper::setup(std::string, bool, Fennic::ConstValues) {
    player_ = std::make_unique<Player>();
    // addFunction and removeFunction go on changing this same binder. Before setup has made the
    // player they do nothing.
    player_->mediator.Functions(player_->functions);
    co_return;
}

void MirelFennicPlayerWrapper::addFunction(const std::string& name, const FunctionUtil::FunctionBinder& binder) {
    if (player_) player_->functions->regist(name, binder);
}

void MirelFennicPlayerWrapper::removeFunction(const std::string& name) {
    if (player_) player_->functions->unbindFromSubBinderName(name);
}

// Runs steps until one has to wait. True means that the script is still going; false means that it
// has ended or that there is no player.
bool MirelFennicPlayerWrapper::update() {
    if (!player_) return false;
    Player& player = *player_;
    for (;;) {
        if (player.waiting) {
            if (player.waiting.step()) return true;
            player.waiting = {};
        }
        if (player.line == std::size(areaBattle)) return false;
        // Moves on before the call, so that a step that waits isn't started again by the next
        // update.
        const Line& line = areaBattle[player.line++];
        // If isLastArea answers 1, the step with `is` true runs and the one with `is` false is
        // skipped; an answer of 0 turns this round.
        if (line.onlyIf && (player.call(line.onlyIf, -1) != 0) != line.is) continue;
        player.call(line.function, line.argument);
    }
}

void MirelFennicPlayerWrapper::stop() { player_.reset(); }

}
