/*
 * Asks the server for the player's bingo card and shows it in a window. The answer passes from
 * create to open, which picks the prefab, and then to setup, which checks the card, fills the
 * cells and starts reveal. That routine draws the old lines, then the new ones, and ends with the
 * rewards just gained. Positions are counted from 1 in the answer, the tables and the cells, while
 * line and index arithmetic counts from 0, so many calls add or take away one. The mission infos
 * are shared pointers: a tap changes one, and its cell shows the change at its next update.
 */
#include "screens/home/bingo/BingoWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Home.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/home/bingo/BingoTexts.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "tables/missions/Bingo_CardTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::HomeTop::BingoWin {

COMPONENT(BingoLine)
COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using namespace Common::PageLayout::BaseHolders;

static float between(float from, float to) { return engine::Random::range(from, to); }
// The mission table is keyed by the hash of the position in decimal, so position 7 is looked up as
// the hash of "7".
static Hash rowOf(int position) { return base::hashName(std::to_string(position)); }

// --- the picture of a mission

namespace BingoIcon {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) {
    f("img_", img_);
    f("icons_", icons_);
}

// Without a table the index is 0, so a picture can be set before its card is known. An index
// outside the list is reported and becomes 0 too; with no sprites at all the image keeps the one
// it has.
void Body::setPosIcon(const Missions& bcmt, int position) {
    int index = bcmt ? bcmt->getSpriteId(rowOf(position)) : 0;
    if (index < 0 || index >= int(icons_.size())) {
        Diagnostics::Error::warn("invalid attr idx:" + std::to_string(index));
        index = 0;
    }
    if (!icons_.empty()) img_->setSprite(icons_[size_t(index)]);
    img_->setColour(engine::Colour::white());
}

void Handler::fields(engine::Fields& f) { f("iconTemplate_", iconTemplate_); }

// Works before and after started. The values are kept here, and started uses them once the body
// exists; when it already exists, the picture changes at once.
void Handler::setIcon(Missions bcmt, int position) {
    bcmt_ = std::move(bcmt);
    pos_ = position;
    if (body_) body_->setPosIcon(bcmt_, pos_);
}

void Handler::started() {
    if (!iconTemplate_) return Diagnostics::Error::warn("a mission has no picture");
    // The picture is a copy of the template placed under this object, and it shows whatever
    // setIcon has stored by now.
    body_ = engine::instantiate(iconTemplate_.get(), rectTransform());
    body_->object()->setActive(true);
    body_->setPosIcon(bcmt_, pos_);
}

}

// --- the cells

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const WebApi::Decoder::CommonBingoMissionType& mission)
    : position(int(mission.Position())),
      state(MissionState(mission.MissionStatus())),
      progressRate(int(mission.ProgressionRate())),
      progressValue(mission.ProgressionValue()) {}

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("base_", base_, 2);
    f("rotRoot_", rotRoot_);
    f("progress_", progress_);
    f("doneIcon_", doneIcon_);
    f("reach_", reach_);
    f("done_", done_);
    f("doneAnim_", doneAnim_, "Idle");
    f("select_", select_, 2);
    f("get_", get_);
    f("rot_", rot_);
}

// Fills the cell from its info. All that depends on the mission is set anew here, so nothing stays
// from an info the cell showed before.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    // Neighbours alternate: position 1 gives 0 and position 2 gives 1. As the rows have an odd
    // length, this makes a chequered card; in a row of five, position 6 gives 1 and so differs
    // from position 1 above it.
    for (size_t i = 0; i < base_.size(); ++i) base_[i]->setActive(int(i) == (info.position - 1) % 2);
    done_->setActive(info.state != MissionState::NotYet);
    // A mission received earlier goes straight to Idle. One that is Done is not sent there, and
    // reveal waits for the length of its animation.
    if (info.state == MissionState::Recieved) doneAnim_->play("Idle");
    reach_->setActive(info.IsReach);
    get_->setActive(false);
    // The rate is in thousandths and the fill runs from 0 to 1, so 250 fills a quarter.
    progress_->setFillAmount(float(info.progressRate) / 1000);
    animRoot_->object()->setActive(info.state == MissionState::NotYet);
    // The mission table belongs to the list, not to the info, so the cell gets it from its parent.
    // The list must have its table before the first cell is pushed.
    if (const auto* list = dynamic_cast<const ScrollHolder*>(&parent)) doneIcon_->setIcon(list->Bcmt(), info.position);
    // A new random tilt at each reset, up to rot_ degrees to either side.
    rotRoot_->setLocalAngles({0, 0, between(-rot_, rot_)});
    for (const auto& frame : select_) frame->setActive(false);
}

void Elem::update(float dt) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    // There may be no info before the first reset, and both frames are needed below.
    if (!Info() || select_.size() < 2) return;
    // Selection is polled here because onTapped and showInfo change the shared info without
    // telling the cell. An open mission uses the first frame, a finished one the second.
    const bool isOpen = Info()->state == MissionState::NotYet;
    select_[0]->setActive(isOpen && Info()->isSelected);
    select_[1]->setActive(!isOpen && Info()->isSelected);
}

// Seconds the current state takes at its own speed: a length of 1 at speed 2 gives 0.5. A speed of
// zero or less would make the division useless, so the plain length is given then.
float Elem::GetAnimTime() const {
    const engine::StateInfo state = doneAnim_->current();
    return state.speed > 0 ? state.length / state.speed : state.length;
}

void Elem::showGetEffect() {
    // Switching it off first starts the effect again when it is already on, as happens to a cell
    // where two new lines cross.
    get_->setActive(false);
    get_->setActive(true);
}

void ScrollHolder::setup(TexManager* texMngr, int row, Missions bcmt, std::function<void(const Info&)> onTapped) {
    // Stored before any cell is pushed, since the cells read it in their reset.
    bcmt_ = std::move(bcmt);
    // The three line counts are the same, so the number of cells across stays fixed. The scale
    // keeps the card's width: five cells of 120 make 600, and three at 5/3 of that size, 200 each,
    // make 600 as well.
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .scrollDirection = ScrollDirectionType::Horizontal,
               .pivot = PivotType::Top,
               .blankElementAlign = BlanckElementAlignType::TopXBottomY,
               .defaultElemLocalScale = 5.f / float(row),
               .defaultElementWidth = 120,
               .defaultLineCount = row,
               .maxLineCount = float(row),
               .minLineCount = float(row),
               .holdingMode = HoldingModeType::Select,
               .slidableDirection = SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

// Looks through the cells that exist now for one with this position, counted from 1. The result is
// null when there is none, and callers have to check for it.
Elem* ScrollHolder::cellAt(int position) const {
    for (Elem* cell : object()->getAllInChildren<Elem>())
        if (cell->position() == position) return cell;
    return nullptr;
}

// Runs along all the given lines together, lighting their k-th cells in the same step. The
// arguments are taken by value because the routine goes on after its caller has returned.
engine::Routine ScrollHolder::showLineEffect(BingoLines card, Lines lines, float totalTime) {
    for (int k = 0; k < card.Row(); ++k) {
        // The first step comes at once and the others a fifth of the total later. With a total of
        // 1 second, a row of five lights up at 0, 0.2, 0.4, 0.6 and 0.8.
        if (k) co_await engine::seconds(totalTime / 5);
        for (const auto& line : lines)
            if (Elem* cell = cellAt(card.cell(line, k) + 1)) cell->showGetEffect();
    }
}

}

// --- a line

void BingoLine::fields(engine::Fields& f) { f("anim_", anim_); }

// The length of the animator's current state, with its speed left out, unlike GetAnimTime of a
// cell.
float BingoLine::GetAnimLen() const { return anim_->current().length; }

// Lays the line over the card, starting from its first cell. The small random shifts and angles
// keep straight lines from looking ruled.
void BingoLine::setup(int row, const engine::RectTransform& cell, SearchMode mode) {
    engine::RectTransform& line = *rectTransform();
    // The pivot is half a cell in from the start of the line, 0.1 of its length for five cells and
    // about 0.17 for three, so the line turns about the middle of its first cell.
    line.setPivot({0.5f / float(row), 0.5f});
    line.setPosition(cell.position());
    // The cell gives a world position, which has to be set first; reading it back as a local one
    // gives the place in the line's own parent, where the offsets apply.
    engine::Vector3 at = line.localPosition() - engine::Vector3(60, 0, 0); // from the edge of the cell to its middle
    // These two angles are for the diagonals, a quarter turn apart. The straight directions
    // replace them below.
    float angle = mode == SearchMode::RightDown ? -42.f : -132.f;
    if (mode == SearchMode::Down || mode == SearchMode::Right) {
        const bool isDown = mode == SearchMode::Down;
        // The shift is subtracted, so the negative range for y moves a downward line up by 0 to
        // 15.
        at -= isDown ? engine::Vector3(between(-5, 5), between(-15, 0), 0)
                     : engine::Vector3(between(-10, 10), between(-6, 6), 0);
        // A line to the right ends up between -1 and 3 degrees, one downwards between -91 and -87.
        angle = between(-1, 3) - (isDown ? 90.f : 0.f);
    } else {
        // A diagonal is longer than a side by the square root of two, about 1.41.
        line.setLocalScale({1.4f, 1, 1});
    }
    line.setLocalPosition(at);
    line.setLocalAngles({0, 0, angle});
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("endAt_", endAt_);
    f("closeInfo_", closeInfo_);
    f("banner_", banner_);
    f("rewardListBtn_", rewardListBtn_);
    f("rewardAchive_", rewardAchive_);
    f("rewardAchiveNum_", rewardAchiveNum_);
    f("desc_", desc_);
    f("missionInfo_", missionInfo_, "Panel");
    f("progressBase_", progressBase_);
    f("progressBar_", progressBar_);
    f("progressValue_", progressValue_);
    f("progressMax_", progressMax_);
    f("rewardIcon_", rewardIcon_);
    f("done_", done_);
    f("bingoHolder_", bingoHolder_);
    f("bingoLineTemplate_", bingoLineTemplate_);
    f("close_", close_);
}

void Body::create(TexMngr* texMngr, OnClose onClose) {
    // The window is made when the answer arrives. By then create has returned, so the callback
    // holds copies of its arguments.
    WebApi::Caller::api_home_bingo().subscribe(
        Common::connecting([=](const Answer& answer) { open(texMngr, onClose, answer); }));
}

static bool hasCard(const Body::Answer& answer) {
    // Both a missing detail and one whose JSON is null mean that there is no card.
    const auto detail = answer.Result().Detail();
    return detail && !detail.CoreJson().isNull();
}

// A card can have a look of its own, in a bundle of that name.
void Body::open(TexMngr* texMngr, const OnClose& onClose, const Answer& answer) {
    const bool isBingoClose = !hasCard(answer);
    // The back button does the same as the close button that setup connects: collect, close, then
    // tell the caller. A change to one belongs in the other as well.
    const Sub::UI::SimpleWindow::WindowOptions options{.size = engine::Vector2(700, 952),
                                                       .backButtonCallback =
                                                           [=](SimpleWindow* window) {
                                                               Game::gcCollect();
                                                               window->close();
                                                               if (onClose)
                                                                   onClose(dynamic_cast<Body*>(window->Body()),
                                                                           isBingoClose);
                                                           },
                                                       .showCloseButton = false,
                                                       .showBodyFrame = false};
    const auto onLoaded = [=](Body* body) { body->setup(texMngr, onClose, answer); };
    // Without a card there is no id to look up, so the table is left alone and the common window
    // is used.
    const std::string own = isBingoClose ? ""
                                         : std::string(Singleton<Bingo_CardTableAccessor>::Instance()->getBodyPrefab(
                                               StrId::cnv(answer.Result().Detail().BingoCard().CardId())));
    if (own.empty())
        SimpleWindow::create<Body>(FramePageController::WindowRoot(), "BingoWindow", options, onLoaded);
    else
        SimpleWindow::create<Body>(FramePageController::WindowRoot(),
                                   IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Body>(
                                       Configs::AssetPathConverter()->convertAssetBundlePath(own), own),
                                   options, onLoaded);
}

// Gathers the prizes for 1 to 12 finished lines and keeps the first count of them; a count of 8
// leaves positions 1 to 8. A position without prizes stays in the list with no ids, and the reward
// list window leaves it out.
static std::vector<LineReward> lineRewardsOf(Hash card, size_t count) {
    const auto& t = *Singleton<Bingo_CardTableAccessor>::Instance();
    const auto prize = [&](int position, const auto& ids, const auto& counts) {
        LineReward reward{.position = position};
        for (int i = 0; i < ids.Count(); ++i) {
            reward.catalogId.emplace_back(ids[i]);
            // A missing count means one piece, which keeps both lists the same length: two ids
            // with the single count 3 give the amounts 3 and 1.
            reward.amount.push_back(i < counts.Count() ? int(counts[i]) : 1);
        }
        return reward;
    };
    std::vector<LineReward> all{prize(1, t.getPrize1CatalogIds(card), t.getPrize1Counts(card)),
                                prize(2, t.getPrize2CatalogIds(card), t.getPrize2Counts(card)),
                                prize(3, t.getPrize3CatalogIds(card), t.getPrize3Counts(card)),
                                prize(4, t.getPrize4CatalogIds(card), t.getPrize4Counts(card)),
                                prize(5, t.getPrize5CatalogIds(card), t.getPrize5Counts(card)),
                                prize(6, t.getPrize6CatalogIds(card), t.getPrize6Counts(card)),
                                prize(7, t.getPrize7CatalogIds(card), t.getPrize7Counts(card)),
                                prize(8, t.getPrize8CatalogIds(card), t.getPrize8Counts(card)),
                                prize(9, t.getPrize9CatalogIds(card), t.getPrize9Counts(card)),
                                prize(10, t.getPrize10CatalogIds(card), t.getPrize10Counts(card)),
                                prize(11, t.getPrize11CatalogIds(card), t.getPrize11Counts(card)),
                                prize(12, t.getPrize12CatalogIds(card), t.getPrize12Counts(card))};
    // The smaller of the two sizes, so that resize cannot add empty rewards.
    all.resize(std::min(all.size(), count));
    return all;
}

// Reads the card's fixed data from the tables. False means that the card has no mission table or
// an unknown size; in that case nothing but cardId_ has changed.
bool Body::setupCard(TexMngr* texMngr, const std::string& cardId) {
    const auto& cards = *Singleton<Bingo_CardTableAccessor>::Instance();
    cardId_ = StrId::cnv(cardId);
    const std::string missions = cards.getCardMission(cardId_), banner = cards.getBanner(cardId_);
    // The size is a code, not a number of cells: 0 stands for rows of five and 1 for rows of
    // three. Rounding to the nearest whole number keeps a value such as 0.999 from becoming 0.
    const long size = std::lround(float(cards.getCardSize(cardId_)));
    if (missions.empty() || size < 0 || size > 1) return false;
    bcmt_ = std::make_shared<const Bingo_Card_MissionTableAccessor>(missions);
    lines_ = BingoLines(size == 0 ? LARGE_ROW : SMALL_ROW);
    if (!banner.empty()) banner_->load(banner, banner);
    // The rewards are cut to the number of lines, so lines_ must already have the row length of
    // this card.
    lineRewards_ = lineRewardsOf(cardId_, lines_.all().size());
    bingoHolder_->setup(texMngr, lines_.Row(), bcmt_, [this](const Info& info) { onTapped(info); });
    return true;
}

// Connects what works without a card first, then checks the card, and fills the window only when
// all of it is there.
void Body::setup(TexMngr* texMngr, const OnClose& onClose, const Answer& answer) {
    // With no card this is an empty detail, so testing it is enough from here on.
    const auto detail = hasCard(answer) ? answer.Result().Detail() : decltype(answer.Result().Detail())();
    banner_->setup(texMngr);
    desc_->setText("");
    for (const auto& hidden : {progressBase_, done_, rewardAchive_}) hidden->setActive(false);
    rewardIcon_->setup(texMngr);
    // The members are read at the tap, not now: the card's id, its rewards and reach_ are filled
    // in further down.
    rewardListBtn_->onClick.add([this, texMngr] {
        RewardListWin::Body::create(texMngr, cardId_, lineRewards_, lines_.Row(), lines_.countLine(reach_));
    });
    close_->onClick.add([this, onClose, isBingoClose = !detail] {
        Game::gcCollect();
        close();
        if (onClose) onClose(this, isBingoClose);
    });

    std::vector<Info> cells;
    if (detail)
        for (const auto mission : detail.BingoCard().Missions())
            cells.push_back(std::make_shared<Holder::ElemInfo>(mission));
    // The order matters: setupCard sets the row length that the count is compared with, 25 cells
    // for rows of five and 9 for rows of three.
    bool isWhole = detail && setupCard(texMngr, detail.BingoCard().CardId().value_or("")) &&
                   cells.size() == size_t(lines_.Row()) * size_t(lines_.Row());
    // The cells must come in order from 1 without gaps, because elemInfo_ and reach_ are indexed
    // by position less one. Positions 1, 2, 4 fail at the third cell.
    for (size_t i = 0; isWhole && i < cells.size(); ++i) isWhole = cells[i]->position == int(i) + 1;
    // Having no card is a normal case and is not reported; a card that fails the checks is.
    if (detail && !isWhole) Diagnostics::Error::stop("a bingo card without all its cells");
    // What belongs to a card is hidden or switched off, while closeInfo_ stays as it is. The close
    // button is already connected, so the window can still be left.
    if (!isWhole) {
        endAt_->object()->setActive(false);
        rewardListBtn_->setInteractable(false);
        banner_->object()->setActive(false);
        return;
    }
    if (closeInfo_) closeInfo_->object()->setActive(false);
    const base::DateTime end = Timer::Statics::uts2JPTime(detail.BingoCard().EndAt());
    endAt_->setText(
        base::format(Configs::getMessageStr("BINGO_MSG_END_AT"), end.month(), end.day(), end.hour(), end.minute()));
    elemInfo_ = std::move(cells);
    // Done and received missions both count as filled. This must come before reachCells and the
    // line counts, which work on it.
    for (const Info& cell : elemInfo_) reach_.push_back(cell->state != MissionState::NotYet);
    // Set before the cells are pushed, so that their reset already finds the mark.
    for (const int cell : lines_.reachCells(reach_)) elemInfo_[size_t(cell)]->IsReach = true;
    for (const Info& cell : elemInfo_) bingoHolder_->push(cell);
    UserStatus::Instance()->updateUserParams(detail.Inventory(), detail.Resource(), {});

    Gained gained;
    std::vector<int> achieved;
    for (const auto mission : detail.MissionRewards()) {
        // Turned into an index from 0, as reach_ uses.
        achieved.push_back(int(mission.Position()) - 1);
        for (const auto reward : mission.Rewards()) gained.push_back(reward.CoreJson());
    }
    for (const auto line : detail.LineRewards())
        for (const auto reward : line.Rewards()) gained.push_back(reward.CoreJson());
    // These are handled as the new lines: the count shown first leaves them out, and reveal adds
    // them later. With three lines finished and one of them new, the window opens with 2 and goes
    // on to 3.
    const auto lines = lines_.linesThrough(reach_, achieved);
    showLineCount(lines_.countLine(reach_) - int(lines.size()));
    start(reveal(texMngr, std::move(gained), lines));
}

// At zero the whole mark is hidden, not just the number.
void Body::showLineCount(int count) {
    rewardAchive_->setActive(count > 0);
    rewardAchiveNum_->setValue(count);
}

void Body::destroyed() {
    // This goes first, as it holds the delayed call that would show a mission after a tap.
    panel_ = nullptr;
    lineRewards_.clear();
    elemInfo_.clear();
    bcmt_ = nullptr;
}

// --- what is new

float Body::drawBingoLine(MissionState state) {
    if (state == MissionState::Done) ::Sound::Player::playSE("p_mb_panel_bingo");
    std::vector<MissionState> states;
    for (const Info& cell : elemInfo_) states.push_back(cell->state);
    float length = 0;
    // Draws a line for each result, starting at its first cell. The start is an index, hence the
    // one added for cellAt.
    for (const auto& line : lines_.linesOf(states, state)) {
        const Holder::Elem* cell = bingoHolder_->cellAt(line.start + 1);
        if (!cell) continue;
        auto* drawn = engine::instantiate(bingoLineTemplate_.get(), bingoHolder_->rectTransform());
        drawn->object()->setActive(true);
        drawn->setup(lines_.Row(), *cell->rectTransform(), line.mode);
        // The last line drawn gives the length; with none drawn it stays 0.
        length = drawn->GetAnimLen();
    }
    return length;
}

engine::Routine Body::reveal(TexMngr* texMngr, Gained gained, Holder::ScrollHolder::Lines lines) {
    while (!Parent()->IsCompletelyVisible()) co_await engine::nextFrame(); // the cells stand where they will stay
    // Lines from earlier visits are drawn straight away, with no sound and no waiting.
    drawBingoLine(MissionState::Recieved);
    if (gained.empty()) co_return;
    // The first newly done cell stands for all of them, so there is one wait for the stamps and
    // not one per cell.
    const auto stamped = std::ranges::find(elemInfo_, MissionState::Done, [](const Info& cell) { return cell->state; });
    if (stamped != elemInfo_.end())
        if (const auto* cell = bingoHolder_->cellAt((*stamped)->position))
            co_await engine::seconds(cell->GetAnimTime());
    const float time = drawBingoLine(MissionState::Done);
    // Started beside this routine and not awaited, so the cells light up while the lines are
    // drawn.
    bingoHolder_->start(bingoHolder_->showLineEffect(lines_, lines, time));
    if (!lines.empty()) co_await engine::seconds(1);
    showLineCount(lines_.countLine(reach_));
    // The rewards of missions and of lines are shown in one window. The callback handed to it
    // tries to open the next one.
    Common::RewardWin::Body::createForBingo(texMngr, Common::RewardWin::Body::Rewards(base::Value(gained)), [] {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow(nullptr);
    });
}

// --- a mission

void Body::onTapped(const Info& info) {
    ::Sound::Player::playSE("button_negative");
    // The old mission loses its mark in every case; showInfo marks the new one.
    if (lastInfo_) lastInfo_->isSelected = false;
    // A second tap on the same cell closes the panel. Clearing lastInfo_ also makes a delayed call
    // that is still waiting do nothing.
    if (lastInfo_ && lastInfo_->position == info->position) {
        missionInfo_->setFlag("Visible", false);
        lastInfo_ = nullptr;
        return;
    }
    // Read before lastInfo_ is replaced. With no panel open the mission appears at once; otherwise
    // the panel hides first and comes back with the new text 0.1 seconds later.
    const bool isShown = lastInfo_ != nullptr;
    lastInfo_ = info;
    if (!isShown) return showInfo();
    missionInfo_->setFlag("Visible", false);
    engine::track<int64_t>(panel_, engine::timer(0.1).bindTo(*this), [this](int64_t) {
        // lastInfo_ is read when the time is up, so after quick taps on several cells the latest
        // is shown, and nothing if that one was tapped away.
        if (lastInfo_) showInfo();
    });
}

// Fills the panel from lastInfo_, which must not be null. Texts and rewards come from the mission
// table, progress from the server's answer.
void Body::showInfo() {
    const Hash row = rowOf(lastInfo_->position);
    const auto texts = bcmt_->getValues(row);
    std::vector<std::string> values;
    for (int i = 0; i < texts.Count(); ++i) values.emplace_back(texts[i]);
    // Decided by the rate and not by the state: 1000 or more is done, 999 still shows the bar.
    const bool isDone = lastInfo_->progressRate >= 1000;
    lastInfo_->isSelected = true;
    desc_->setText(createMsg(Hash(bcmt_->getCategoryId(row)), values));
    desc_->setColour(isDone ? engine::Colour{0.686f, 0.686f, 0.686f, 1} : engine::Colour::white());
    progressBase_->setActive(!isDone);
    progressBar_->setFillAmount(float(lastInfo_->progressRate) / 1000);
    progressValue_->setValue(double(lastInfo_->progressValue));
    // The first value of a mission is taken as its goal, so "30" gives 30. With no value, or one
    // that is not a number, 0 is shown.
    progressMax_->setValue(values.empty() ? 0 : base::tryParse<int>(values[0]).value_or(0));
    done_->setActive(isDone);
    const auto ids = bcmt_->getCatalogIds(row);
    const auto counts = bcmt_->getCounts(row);
    // Let go first, because a mission without rewards loads nothing and would leave the previous
    // picture standing.
    rewardIcon_->release();
    if (ids.Count() > 0) rewardIcon_->load(Hash(ids[0]), counts.Count() > 0 ? int64_t(counts[0]) : 1);
    // There may be no picture inside the icon, for instance when nothing was loaded.
    if (rewardIcon_->Body) {
        rewardIcon_->Body->isSelected = isDone;
        rewardIcon_->Body->isValid = !isDone;
    }
    missionInfo_->setFlag("Visible", true);
}

}
