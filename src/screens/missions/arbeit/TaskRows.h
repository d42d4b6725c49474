#pragma once
#include "ui/lists/ScrollHolder.h"
#include "user/ArbeitData.h"

namespace Common::Arbeit::CharaIcon {
class Handler;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Common::Arbeit::Window::SubPages::TaskList::TaskHolder {

namespace CharaHukidashi {
class Handler;
}
namespace ComboView {
class Root;
}
using Task = UserData::ArbeitData::TaskData;
using TexManager = TexClusterForImage::ManagerRoot;

// A task, and who is to do it. What the player changes here the server learns when she begins the tasks.
struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(const Task& data);
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }

    void reset();                                // as the server has it
    int checkCharaApt(base::Hash charaId) const; // how good she is at this; 0: not at all
    bool assign(base::Hash charaId);             // false: nobody more fits in
    void unassign(base::Hash charaId);
    base::Hash unassignByIdx(int index);            // who it was; the others move up
    std::vector<base::Hash> assigned() const;       // without empty places
    std::optional<Task::ResultType> result() const; // what it was, or would be; none: nobody does it

    base::Hash infoId;
    Task data;
    bool isEditable = false;               // it can be selected
    std::vector<base::Hash> assignedChara; // 0: an empty place
    std::vector<bool> goodCharaApt;
    std::string name;
    std::vector<base::Hash> aptitudes; // one that is named twice counts twice
    int64_t goodScoreBorder, vGoodScoreBorder;
    int AptScore = 0;
    int score() const { return AptScore + pairScore_; }

private:
    void countPairs();

    int pairScore_ = 0; // what it brings that some of them get on well
    std::string spriteName_;
};

class Elem;

// A place for a character.
struct IconPack {
    engine::Ref<::UI::UIButtonEx> root_;
    engine::Ref<engine::Object> emptyRoot_;
    engine::Ref<CharaIcon::Handler> iconHdl_;
    engine::Ref<CharaHukidashi::Handler> hukidashi_;

    void setup(TexManager* texManager, std::function<void()> onTapped);
    void reset(bool isValid, base::Hash charaId);
    void update(float dt, base::Hash charaId, bool isGood, bool isRowSelected, bool isEnabled);
    bool IsHolded() const;
    void fields(engine::Fields& f);

private:
    void refreshIcon(base::Hash charaId);
    bool isValid_ = false;
    std::shared_ptr<int> enabledFrames_; // the tap that selects a row takes nobody out
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void onHoldingBegin() override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;
    PageLayout::BaseHolders::HoldingModeType HoldingMode() const override;

private:
    void takeOut(int index);
    void showResult();

    engine::Ref<::UI::UITextEx> nameLbl_, remainLbl_;
    std::vector<IconPack> iconPacks_;
    std::vector<engine::Ref<engine::Object>> stateRoot_; // by the task's status
    engine::Ref<ComboView::Root> comboView_;
    std::vector<engine::Ref<engine::Object>> result0Roots_, result1Roots_, result2Roots_;
    bool lastSelected_ = false;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    struct Acts {
        std::function<void(const Info&)> onTapped, onHolded;
        std::function<void(base::Hash charaId)> onCharaUnassigned;
    };
    Info Selected; // the first task that can begin, or the last one under way
    void setup(TexManager* texManager, Acts acts);
    void reset(const UserData::ArbeitData::ProgressData& progress);
    void deselect();
    void onCharaUnassigned(base::Hash charaId) { acts_.onCharaUnassigned(charaId); }

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   PageLayout::BaseHolders::InnerElemData* elem) override;

private:
    void onTappedRow(const Info& info);

    Acts acts_;
};

}
