/*
 * Declares a scrolling list of the rewards a bingo card gives for its finished lines, and an icon
 * that can explain a single prize. Body::create takes the rewards together with the number of
 * finished lines. A LineReward becomes an ElemInfo, which settles there and then whether it has
 * been earned, and Elem is the type of row that shows it. RewardIcon is a component of its own,
 * with its own setup and finger input.
 */
#pragma once
#include "ui/input/FingerInput.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UIImageEx;
class UITextEx;
}

namespace Pages::Frame::HomeTop::BingoWin {

// What so many lines of a card bring.
struct LineReward {
    int position = 0;
    std::vector<base::Hash> catalogId;
    std::vector<int> amount;
};

namespace RewardListWin {

namespace Holder {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    // Copies both lists, so the row does not lean on the LineReward afterwards. With doneLine at
    // 3, rewards at positions 1 to 3 are done and one at 4 is not; isDone does not follow a line
    // finished later.
    ElemInfo(const LineReward& reward, int doneLine)
        : cId(reward.catalogId), amount(reward.amount), line(reward.position), isDone(doneLine >= reward.position) {}
    std::vector<base::Hash> cId;
    std::vector<int> amount;
    int line;
    bool isDone;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texMngr) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<::UI::UITextEx> descLbl_;
    engine::Ref<engine::Object> achieveBgDone_, lossLeader_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> icons_;
    std::vector<engine::Ref<::UI::UIImageEx>> checks_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    int BingoRow = 0;
    base::Hash CardId;
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, base::Hash cardId, int row);
};

}

// A prize that tells what it is when it is tapped or held.
class RewardIcon : public ComponentEx {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    void setup(TexMngr* texMngr, base::Hash id, int64_t amount, bool isDone);
    void setup(); // there is none
    void showDetailWin();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> image_;
    engine::Ref<engine::Object> emptyMark_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<::UI::UIButtonEx> btn_;
    InputSystem::FingerInput fInput_{true};
    // A plain pointer that keeps nothing alive: the manager has to outlast the icon's use of it.
    TexMngr* texManager_ = nullptr;
    base::Hash id_;
};

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Rewards = std::vector<LineReward>;
    static void create(TexMngr* texMngr, base::Hash cardId, const Rewards& rewards, int row, int doneLine);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    // Private, so outside code goes through create. Without the using line above, this overload
    // would hide the setup of BodyBase.
    void setup(TexMngr* texMngr, base::Hash cardId, const Rewards& rewards, int row, int doneLine);
    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeButton_;
};

}

}
