#pragma once
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/SubPageBase.h"
#include "screens/quest/lists/ChapterEntry.h"

namespace engine {
class Animator;
}

// The chapters of a part, of the story and of events.
namespace Pages::Frame::QuestTop::SubPages {

using Chapters = WebApi::Records<WebApi::Decoder::CommonQuestChapterType>;
using Frontiers = WebApi::Records<WebApi::Decoder::CommonFrontierType>;

float heightOf(const Common::PageLayout::BaseHolders::ElemCore& row);

// A list of chapters with the lowest priority first.
template <class T, class Row>
class ChapterHolder
    : public Common::PageLayout::BaseHolders::RowList<T, Row, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    using Info = std::shared_ptr<T>;

    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void pushAll(const Chapters& chapters, const Frontiers& frontiers) { // of equal ones the chapters come first
        if (chapters)
            for (const auto chapter : chapters) this->push(std::make_shared<T>(chapter));
        if (frontiers)
            for (const auto frontier : frontiers) this->push(std::make_shared<T>(frontier));
    }
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* findElem(base::Hash id) const { // null while it isn't shown
        for (const Info& info : this->Elements())
            if (info->id == id) return this->getElemObj(info);
        return nullptr;
    }
    float ElemHeight() const override { return heightOf(*this->row_); }
};

// Lays the effect of a new chapter over its row.
void playOpened(engine::Animator& effect, engine::RectTransform& place,
                Sub::UI::FastScrollHolder::ElemBaseInnerTrick* row, const char* trigger);

namespace StoryChapList {

namespace Holder {

struct ElemInfo : FestaChapList::Holder::ElemInfoBase {
    explicit ElemInfo(const WebApi::Decoder::CommonQuestChapterType& chapter);
    explicit ElemInfo(const WebApi::Decoder::CommonFrontierType& frontier);
    int number = 0;
    std::string title;

private:
    void readRow(base::Hash chapter);
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<::UI::UITextEx> id_, title_, startAt_;
    std::vector<engine::Ref<engine::Object>> playStatusRoot_; // by status
    engine::Ref<engine::Object> notStart_;
};

class ScrollHolder : public ChapterHolder<ElemInfo, Elem> {};

}

struct BackableData {
    base::Hash partId, newChapId;
    Chapters chapters; // not there: not asked for yet
    Frontiers frontiers;
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageStoryChapList"; }
        std::string BgmName() const override { return "bgm_quest_page"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;
    };
    using OnSelected = std::function<void(base::Hash partId, base::Hash id)>;

    static void preSetup(base::Hash partId); // 0: the part that it showed last
    static void setNewChapOpen(base::Hash newChapId) { backableData_g.newChapId = newChapId; } // when it opens next
    void setup(OnSelected onSelectedQuest, OnSelected onSelectedFrontier);
    COPView::Info COPVInfo() const override { return {backableData_g.partId, COPView::Info::State::Chapter}; }
    void fields(engine::Fields& f) override;

private:
    void resetupList(float viewPos);
    void guide(const OnSelected& onSelectedQuest);
    static engine::Routine welcomeToRooms();

    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<engine::Animator> newOpenAnim_;
    engine::Ref<engine::RectTransform> newOpenRT_;
    static inline BackableData backableData_g;
};

}

namespace EventChapList {

namespace Holder {

struct ElemInfo : FestaChapList::Holder::ElemInfoBase {
    using ElemInfoBase::ElemInfoBase;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texManager) override;
    void setVisibleImage(bool visible) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<FestaChapList::Holder::ElemBody> body_;
};

class ScrollHolder : public ChapterHolder<ElemInfo, Elem> {};

}

struct BackableData {
    base::Hash partId, newChapId;
    Chapters chapters;
    Frontiers frontier;
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageEventChapList"; }
        std::string BgmName() const override { return "bgm_quest_page"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;
    };
    struct Ways {
        std::function<void(base::Hash partId, base::Hash chapterId)> onSelectedQuest;
        std::function<void(base::Hash id)> onSelectedFrontier;
        std::function<void()> backToPartList;
    };

    static void preSetup(base::Hash partId); // 0: the part that it showed last
    static void setNewChapOpen(base::Hash newChapId) { backableData_g.newChapId = newChapId; }
    void setup(Ways ways);
    void fields(engine::Fields& f) override;

private:
    void resetupList(float viewPos);
    void onTapped(const Holder::ElemInfo& info) const;

    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<engine::Animator> newOpenAnim_;
    engine::Ref<engine::RectTransform> newOpenRT_;
    Ways ways_;
    static inline BackableData backableData_g;
};

}

}
