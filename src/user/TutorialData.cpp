/*
 * Follows the player along two chains of tutorial steps and keeps a flag for each lesson. A server
 * answer goes through reset, which finds or builds the steps from the progress table and links
 * them; the advance calls then follow these links without asking the table again. The two maps own
 * the steps and none is taken out, so pointers given to screens hold as long as this object lives.
 * The flags get their entries in reset, so finishFlag needs one before it.
 */
#include "user/TutorialData.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "tables/home/Tutorial_FlagTableAccessor.h"
#include "tables/home/Tutorial_ProgressTableAccessor.h"
#include <algorithm>

namespace UserData {

static auto steps() { return Singleton<Tutorial_ProgressTableAccessor>::Instance(); }

// The index is looked up once, when the step is made. A step at index 3 compared with a key at
// index 5 gives -2: it lies before it.
struct TutorialData::Step : IProgInfo {
    explicit Step(base::Hash id) : id(id), stepIdx(steps()->getStepIndex(id)) {}
    base::Hash Id() const override { return id; }
    int64_t StepIdx() const override { return stepIdx; }
    const IProgInfo* Next() const override { return next; }
    int64_t compare(std::string_view stepKey) const override { return stepIdx - steps()->getStepIndex(stepKey); }

    base::Hash id;
    int64_t stepIdx;
    Step* next = nullptr;
};

TutorialData::TutorialData() = default;
TutorialData::~TutorialData() = default;

const TutorialData::IProgInfo* TutorialData::CurMainProg() const { return mainProg_; }
const TutorialData::IProgInfo* TutorialData::CurFroProg() const { return froProg_; }

// The step and all that follow it.
TutorialData::Step* TutorialData::create(base::Hash id, Steps& known) {
    // A known step already has its followers linked, and giving out the same object keeps pointer
    // comparison valid from one reset to the next.
    if (auto step = known.find(id)) return step->get();
    if (!steps()->containsKeyHash(id)) return nullptr;
    Step* first = known.set(id, std::make_unique<Step>(id)).get();
    Step* last = first;
    // A hash of 0 ends the chain. If C is known and A is asked for, A and B are made, B is linked
    // to C and the loop ends, since C has its own followers. That also ends a chain that leads
    // back into itself.
    for (base::Hash next; (next = steps()->getNext(last->id)).value;) {
        if (auto step = known.find(next)) {
            last->next = step->get();
            break;
        }
        last->next = known.set(next, std::make_unique<Step>(next)).get();
        last = last->next;
    }
    return first;
}

void TutorialData::reset(const WebApi::Decoder::CommonTutorialProgressType& progress) {
    if (!progress) return;
    auto mainId = progress.MainId(), frontierId = progress.FrontierId();
    // Both ids are looked up before either is checked, so a bad main id doesn't keep the frontier
    // from moving. An error below ends the reset before the flags are touched.
    mainProg_ = create(StrId::cnv(mainId), mainIdMap_);
    froProg_ = create(StrId::cnv(frontierId), froIdMap_);
    if (!mainProg_) return Diagnostics::Error::stop("invalid step id:" + mainId.value_or(""));
    if (!froProg_) return Diagnostics::Error::stop("invalid step id:" + frontierId.value_or(""));

    std::vector<int64_t> over = progress.Flags().value_or(std::vector<int64_t>());
    auto table = Singleton<Tutorial_FlagTableAccessor>::Instance();
    // Each flag of the table gets an entry, even if the answer lists none. One that was finished
    // here and isn't in the answer yet stays finished: true | false is true.
    for (base::Hash flag : table->HashKeys())
        finishFlags_[flag] |= std::ranges::count(over, table->getFlagId(flag)) > 0;
}

void TutorialData::advance(Step*& step) {
    step = step ? step->next : nullptr;
    if (!step) Diagnostics::Error::stop("next prog is not found");
}

void TutorialData::advanceMainNext() { advance(mainProg_); }
void TutorialData::advanceFroNext() { advance(froProg_); }

bool TutorialData::isFinishedFlag(base::Hash flag) const {
    // A flag without an entry counts as not finished; finishFlag throws for it instead.
    const bool* isFinished = finishFlags_.find(flag);
    return isFinished && *isFinished;
}

void TutorialData::finishFlag(base::Hash flag) {
    bool& isFinished = finishFlags_.at(flag);
    if (isFinished) return Diagnostics::Error::warn("");
    isFinished = true;
    auto table = Singleton<Tutorial_FlagTableAccessor>::Instance();
    if (table->getOnServer(flag)) return; // it knows by itself
    // The flag is already set here, so isFinishedFlag says yes without waiting for the answer.
    WebApi::Caller::api_user_set_tutorial_flag({{"flag", table->getFlagId(flag)}}).subscribe();
}

}
