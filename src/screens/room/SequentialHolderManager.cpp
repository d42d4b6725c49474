/*
 * Keeps a list as long as the server's and fills it page by page as the view comes near. Call
 * setup first, which makes empty entries for the given count, then reset, which fills or requests
 * page 0. After that eachUpdate watches the view position and ages the loaded pages. Each answer
 * passes through loadComplete, which adjusts the length before it fills the page.
 */
#include "screens/room/SequentialHolderManager.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "net/webapi/records/CommonPlayer.h"
#include <limits>

namespace Common::FollowWin {

COMPONENT(SequentialHolderManager)

void SequentialHolderManager::fields(engine::Fields& f) { f("holder_", holder_); }

void SequentialHolderManager::setup(TexClusterForImage::ManagerRoot* texMngr,
                                    std::function<void(const ScrollHolder::Info&)> onTapped, int count, LoadFunc load) {
    holder_->setup(texMngr, std::move(onTapped));
    loadFunc_ = std::move(load);
    pageList_.resize(1);
    adjustListNum(count);
    prevObservePage_ = -1;
    nextObservePage_ = std::numeric_limits<int>::max();
}

void SequentialHolderManager::reset(const OtherUsers* first) {
    // A load remembers the number it started with: one begun at 3 is ignored once this makes it 4.
    order_++;
    // With these two bounds the next check only records where the view is: no page is above the
    // largest int, and one below -1 is refused.
    prevObservePage_ = -1;
    nextObservePage_ = std::numeric_limits<int>::max();
    for (Page& page : pageList_) page.setDummy();
    first ? loadComplete(0, elemCount_, *first) : load(0);
    holder_->resetViewPos(0);
    holder_->refresh();
}

// Hidden by a scale of zero, which leaves the pages and their contents as they are.
void SequentialHolderManager::setEnable(bool enable) {
    transform()->setLocalScale(enable ? engine::Vector3::one() : engine::Vector3());
}

void SequentialHolderManager::eachUpdate() {
    // Without pages, margin would divide by zero.
    if (pageList_.empty()) return;
    check(holder_->ViewPos());
    for (Page& page : pageList_) {
        if (page.state != Page::State::Idle) continue;
        page.idleTime += engine::Time::delta();
        // This only marks the page. It is asked for again when check or requestReload next comes
        // to it.
        if (page.idleTime >= AUTO_REFRESH_TIME) page.state = Page::State::NeedRefresh;
    }
}

// --- what is near

float SequentialHolderManager::margin() const {
    return LOAD_PAGE_RATE * float(elemCount_) / float(pageList_.size() * PER_PAGE);
}

// With 90 entries, 0.5 gives 45 / 30 = page 1. At 1 it gives 3, one past the last, which
// requestPageLoad refuses.
int SequentialHolderManager::getPageIndex(float viewPos) const { return int(float(elemCount_) * viewPos) / PER_PAGE; }

void SequentialHolderManager::check(float viewPos) {
    if (viewPos > 1) return;
    const int low = getPageIndex(viewPos - margin()), high = getPageIndex(viewPos + margin());
    // Asks only when a bound moves on to another page, so a resting view sends nothing.
    if (low < prevObservePage_) requestPageLoad(low);
    prevObservePage_ = low;
    if (high > nextObservePage_) requestPageLoad(high);
    nextObservePage_ = high;
}

void SequentialHolderManager::requestReload() {
    for (Page& page : pageList_)
        if (page.state == Page::State::Idle && page.idleTime >= MIN_REFRESH_INTERVAL)
            page.state = Page::State::NeedRefresh;
    const float at = holder_->ViewPos();
    // These often name the same page; the first call makes it Loading, and the others then do
    // nothing.
    for (const float near : {at, at - margin(), at + margin()}) requestPageLoad(getPageIndex(near));
    holder_->refresh();
}

// --- pages

void SequentialHolderManager::Page::setDummy() {
    for (const auto& elem : elems) elem->setDummy();
    state = State::None;
}

void SequentialHolderManager::requestPageLoad(int page) {
    if (page < 0 || page >= int(pageList_.size())) return;
    Page& asked = pageList_[size_t(page)];
    if (asked.state != Page::State::None && asked.state != Page::State::NeedRefresh) return;
    asked.setDummy();
    asked.state = Page::State::Loading;
    load(page);
}

void SequentialHolderManager::load(int page) {
    loadFunc_(page, PER_PAGE,
              engine::whileAlive(*this, [this, order = order_](int page, int count, const OtherUsers& users) {
                  if (order_ == order) loadComplete(page, count, users);
              }));
}

void SequentialHolderManager::loadComplete(int page, int count, const OtherUsers& users) {
    // The count may have changed since the request. If page 2 arrives with a count of 50, only two
    // pages remain and the answer is dropped below.
    adjustListNum(count);
    if (page >= int(pageList_.size())) return;
    Page& loaded = pageList_[size_t(page)];
    for (size_t i = 0; i < std::min(users.size(), loaded.elems.size()); i++) loaded.elems[i]->set(users[i]);
    loaded.state = Page::State::Idle;
    loaded.idleTime = 0;
    holder_->refresh();
}

void SequentialHolderManager::adjustListNum(int count) {
    // A count of 0 or 30 gives one page, 31 gives two.
    const size_t pages = size_t(std::max(0, count - 1) / PER_PAGE + 1);
    if (pages > pageList_.size()) pageList_.resize(pages);
    // Surplus pages are emptied before they are dropped, or their entries would stay in holder_.
    // Going from 70 to 20, pages 1 and 2 get -10 and -40, which resize clamps to 0.
    for (size_t i = 0; i < pageList_.size(); i++) resize(i, count - PER_PAGE * int(i));
    pageList_.resize(pages);
    elemCount_ = count;
}

void SequentialHolderManager::resize(size_t page, int count) {
    auto& elems = pageList_[page].elems;
    const size_t wanted = size_t(std::clamp(count, 0, PER_PAGE));
    for (; elems.size() > wanted; elems.pop_back()) holder_->remove(elems.back());
    while (elems.size() < wanted) {
        elems.push_back(std::make_shared<ElemInfo>());
        // Appending keeps the order because pages are resized from the first on, and each is full
        // before the next gets entries.
        holder_->pushBack(elems.back());
    }
}

}
