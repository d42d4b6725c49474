/*
 * Collects the items a level can give and shows them in a window with two lists. The window's
 * setup takes the reward ids from the level's row; for each, parallel index and ratio lists say
 * which places of a catalogue list can come up, and the ids at those places become the icons. A
 * list keeps the order in which its items first appear.
 */
#include "screens/quest/StageRewardWin.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Stage_RewardTableAccessor.h"
#include "tables/quest/Story_Drop_RewardTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::QuestTop::StageRewardWin {

COMPONENT(Body)
namespace Holder {
COMPONENT(ScrollHolder)
}

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

// --- what the tables tell

// The places that can come up at all.
static std::vector<int> placesOf(const auto& indexes, const auto& ratios) {
    // The lists run in parallel, and the shorter one sets the end. Indexes 3, 0, 5 with ratios 10,
    // 0, 40 give 3 and 5.
    std::vector<int> places;
    for (int i = 0; i < std::min(indexes.Count(), ratios.Count()); i++)
        if (ratios[i] != 0) places.push_back(int(indexes[i]));
    return places;
}

static void addAll(std::vector<Hash>& items, const std::vector<int>& places, const auto& ids) {
    for (const int place : places) {
        // An index outside the catalogue list is passed over, as are empty ids and items already
        // there, also those from earlier calls with the same items.
        if (place < 0 || place >= ids.Count()) continue;
        const Hash id = StrId::cnv(ids[place]);
        if (id != Hash() && !std::ranges::count(items, id)) items.push_back(id);
    }
}

std::vector<Hash> stageRewards(Hash reward) {
    const auto& table = *Singleton<Stage_RewardTableAccessor>::Instance();
    std::vector<Hash> items;
    addAll(items, placesOf(table.getIndexes1(reward), table.getRatios1(reward)), table.getCatalogIds(reward));
    return items;
}

std::vector<int> getDropRewardIndex(Hash reward, int group) {
    const auto& t = *Singleton<Story_Drop_RewardTableAccessor>::Instance();
    // Each group has its own pair of getters, hence the switch; a number outside 1 to 10 gives no
    // places.
    switch (group) {
    case 1: return placesOf(t.getIndexes1(reward), t.getRatios1(reward));
    case 2: return placesOf(t.getIndexes2(reward), t.getRatios2(reward));
    case 3: return placesOf(t.getIndexes3(reward), t.getRatios3(reward));
    case 4: return placesOf(t.getIndexes4(reward), t.getRatios4(reward));
    case 5: return placesOf(t.getIndexes5(reward), t.getRatios5(reward));
    case 6: return placesOf(t.getIndexes6(reward), t.getRatios6(reward));
    case 7: return placesOf(t.getIndexes7(reward), t.getRatios7(reward));
    case 8: return placesOf(t.getIndexes8(reward), t.getRatios8(reward));
    case 9: return placesOf(t.getIndexes9(reward), t.getRatios9(reward));
    case 10: return placesOf(t.getIndexes10(reward), t.getRatios10(reward));
    default: return {};
    }
}

std::vector<Hash> dropRewards(Hash reward) {
    const auto ids = Singleton<Story_Drop_RewardTableAccessor>::Instance()->getCatalogIds(reward);
    std::vector<Hash> items;
    // All groups point into the same catalogue list, and collecting them in one vector keeps an
    // item that two groups share from showing twice.
    for (int group = 1; group <= 10; group++) addAll(items, getDropRewardIndex(reward, group), ids);
    return items;
}

// --- the window

void Holder::ScrollHolder::onTapped(const InputSystem::FingerInput::TappedParam& param,
                                    Common::PageLayout::BaseHolders::InnerElemData* elem) {
    // Taps that are not short, or that hit no element, keep the behaviour of the base class.
    if (!param.isShortTap || !elem) return ScrollHolder_Old::onTapped(param, elem);
    stopAllElemAnim();
    showElemDetailWin(elem);
}

void Body::List::fields(engine::Fields& f) {
    f("emptyObj_", emptyObj_);
    f("holder_", holder_);
}

void Body::List::setup(TexClusterForImage::ManagerRoot* texMngr, const std::vector<Hash>& items) const {
    emptyObj_->setActive(items.empty());
    holder_->setup(texMngr, nullptr);
    for (const Hash id : items) holder_->push(std::make_shared<Common::CatalogHolder::ElemInfo>(id, -1, -1));
}

void Body::fields(engine::Fields& f) {
    f("closeButton_", closeButton_);
    f("stageReward_", stageReward_);
    f("dropReward_", dropReward_);
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, Hash level, bool isStory) {
    // The window's own close button is off because the body brings one, which setup wires to
    // close.
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "StageRewardWindow",
                               {.size = engine::Vector2(694, 980),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, level, isStory); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, Hash level, bool isStory) {
    closeButton_->onClick.add([this] { close(); });
    const auto& story = *Singleton<Story_Quest_LevelTableAccessor>::Instance();
    const auto& together = *Singleton<Update_Quest_LevelTableAccessor>::Instance();
    const Hash drop = StrId::cnv(isStory ? story.getDropReward(level) : together.getDropReward(level));
    // Outside the story one id serves both lists and is looked up in both reward tables.
    const Hash stage = isStory ? StrId::cnv(story.getStageReward(level)) : drop;
    // An empty id is not looked up at all; its list shows the empty object instead.
    stageReward_.setup(texMngr, stage == Hash() ? std::vector<Hash>() : stageRewards(stage));
    dropReward_.setup(texMngr, drop == Hash() ? std::vector<Hash>() : dropRewards(drop));
}

}
