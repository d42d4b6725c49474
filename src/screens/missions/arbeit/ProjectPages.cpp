/*
 * Builds three pages around projects: a sorted list to pick from, a question before one begins,
 * and a question before one replaces another. The list makes an ElemInfo for each project, which
 * reads tables and player data once; its rows show that info and renew just the remaining time as
 * they update. A tap or a submit hands the project's id to the callback given to setup, and the
 * progress itself isn't changed here.
 */
#include "screens/missions/arbeit/ProjectPages.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "screens/missions/arbeit/PlaceView.h"
#include "screens/missions/arbeit/ProjectDetailWin.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/DayCounter.h"
#include "ui/text/UITextEx.h"
#include "user/ArbeitData.h"
#include <algorithm>

namespace Common::Arbeit::Window::SubPages {

using base::Hash;

static std::string nameOf(Hash prjId) {
    return Configs::getMessageStr(Singleton<Arbeit_ProjectTableAccessor>::Instance()->getName(prjId));
}
static std::string descOf(Hash prjId) {
    return Configs::getMessageStr(Singleton<Arbeit_ProjectTableAccessor>::Instance()->getDesc(prjId));
}

// Measured against the server's clock: with endAt 1000 and a clock of 940, 60 seconds are
// converted, while at 1000 or later the text for done comes back.
std::string remainsUntil(int64_t endAt) {
    const int64_t seconds = endAt - Timer::ServerClock::CurrentUTS();
    if (seconds <= 0) return Configs::getMessageStr("ARBEIT_MSG_UI_DONE");
    return Sub::DayCounter::convert(seconds, Sub::DayCounter::Digit::Second,
                                    Sub::DayCounter::WordsMode::FixShortLength);
}

// --- the list

namespace PrjList {

COMPONENT(Main)

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(Hash id) : id(id) {
    // Without a catalogue row the priority stays 0 and the sprite name empty.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) {
        SortPrio = line->sortPriority;
        spriteName_ = line->icon;
    }
    const UserData::ArbeitData::ProgressData& progress = data().progressData;
    // The running project may be absent from Projects(); its amount then stays 0.
    if (const auto* project = data().Projects().TryGetValue(id)) amount = project->Amount();
    isOngoing = id == progress.PrjId();
    // A current project on which nobody works keeps endAt empty, which the row tells apart from an
    // end that has passed.
    if (isOngoing && progress.IsWorking()) endAt = progress.EndAt();
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
    f("amountLbl_", amountLbl_);
    f("ongoingRoot_", ongoingRoot_);
    f("remainLbl_", remainLbl_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    nameLbl_->setText(nameOf(Info()->id));
    descLbl_->setText(
        Configs::getMessageStr(Singleton<Arbeit_ProjectTableAccessor>::Instance()->getShortDesc(Info()->id)));
    amountLbl_->setText(std::to_string(Info()->amount));
    ongoingRoot_->setActive(Info()->isOngoing);
    refreshRemainLbl();
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    // The time left shrinks without a new reset, so the current project's row writes its label
    // again; Info() may be null here.
    if (Info() && Info()->isOngoing) refreshRemainLbl();
}

// Three cases: no end gives the word for not begun, a passed end gives the text for done, and an
// end still ahead is put into the pattern for time left.
void Elem::refreshRemainLbl() {
    const std::optional<int64_t> endAt = Info()->endAt;
    const bool isRunning = endAt && *endAt > Timer::ServerClock::CurrentUTS();
    const std::string remains = endAt ? remainsUntil(*endAt) : "未開始";
    remainLbl_->setText(isRunning ? base::format(Configs::getMessageStr("ARBEIT_MSG_UI_LEFT"), remains) : remains);
}

void ScrollHolder::setup(TexManager* texManager, Act onTapped, Act onHolded) {
    onHolded_ = std::move(onHolded);
    setupCore(rows(texManager, std::move(onTapped)));
}

// Walks past each entry whose priority is not greater, so equals keep their order: pushing 2 into
// 1, 2, 2, 5 puts it before the 5. If the list is empty or begins with a greater one, before stays
// null.
void ScrollHolder::push(const Info& info) {
    PageLayout::BaseHolders::InnerElemData* before = nullptr;
    for (auto* each = firstElemData(); each && infoOf(each)->SortPrio <= info->SortPrio; each = each->NextElem())
        before = each;
    pushAfter(before, info);
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             PageLayout::BaseHolders::InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    // Copied before control is given up, so the callback doesn't need elem any more.
    const Info info = infoOf(elem);
    haltControl();
    onHolded_(info);
}

}

void Main::fields(engine::Fields& f) { f("holder_", holder_); }

void Main::setup(TexManager* texManager, OnPrjSelect onPrjSelect) {
    holder_->setup(
        texManager,
        [onPrjSelect](const auto& info) {
            ::Sound::Player::playSE("button_positive");
            onPrjSelect(info->CatId());
        },
        [texManager](const auto& info) {
            ::Sound::Player::playSE("button_positive");
            DetailWin::Arbeit::Project::Body::create(texManager, Pages::FramePageController::WindowRoot(),
                                                     info->CatId());
        });
    std::vector<Hash> ids;
    for (const auto& [id, project] : data().Projects()) ids.push_back(id);
    // The running project is added if Projects() lacks it, and not twice: A and B with C running
    // give A, B, C, with B running just A, B. An empty Hash means that none runs.
    const Hash running = data().progressData.PrjId();
    if (running != Hash() && !std::ranges::count(ids, running)) ids.push_back(running);
    for (Hash id : ids) holder_->push(std::make_shared<Holder::ElemInfo>(id));
}

}

// --- the questions

namespace PrjCnf {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("place_", place_);
    f("name_", name_);
    f("desc_", desc_);
    f("submitBtn_", submitBtn_);
}

void Main::setup(TexManager* texManager, Hash prjId, OnPrjSelect onSubmit) {
    place_->setup(texManager, PlaceView::pictureOf(prjId), {});
    name_->setText(nameOf(prjId));
    desc_->setText(descOf(prjId));
    submitBtn_->onClick.add([=] { onSubmit(prjId); });
}

}

namespace PrjChange {

COMPONENT(Main)

void Main::PrjInfoPack::fields(engine::Fields& f) {
    f("place", place);
    f("name", name);
    f("desc", desc);
}
void Main::PrjInfoPack::reset(TexManager* texManager, Hash prjId) {
    place->setup(texManager, PlaceView::pictureOf(prjId), {});
    name->setText(nameOf(prjId));
    desc->setText(descOf(prjId));
}

void Main::fields(engine::Fields& f) {
    f("srcPrjInfo_", srcPrjInfo_);
    f("dstPrjInfo_", dstPrjInfo_);
    f("submitBtn_", submitBtn_);
}

void Main::setup(TexManager* texManager, Hash prjId, OnPrjSelect onSubmit) {
    // The old side is read from the progress as it stands now; the submit passes on the new id
    // alone.
    srcPrjInfo_.reset(texManager, data().progressData.PrjId());
    dstPrjInfo_.reset(texManager, prjId);
    submitBtn_->onClick.add([=] { onSubmit(prjId); });
}

}

}
