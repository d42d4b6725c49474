/*
 * Shows what a festa offers to play as one list and leads from a tapped row to the place where it
 * is played. Headers and playable entries are rows of the same type, and headerType alone tells
 * them apart. The festa's data lies in a static object, so it outlives the page. A row doesn't
 * know where it leads; the page gets its ways out as functions through setup.
 */
#pragma once
#include "screens/quest/lists/ChapterList.h"

// What is played for a festa: its events alone and together, frontiers, and a way into the story.
namespace Pages::Frame::QuestTop::SubPages::FestaChapList {

namespace Holder {

struct ElemInfo : ElemInfoBase {
    enum class HeaderType { None, Single, Frontier, Multi, Story }; // None: something to play

    explicit ElemInfo(HeaderType type);
    // Neither this constructor nor the next one sets headerType or isStory, so a row made from a
    // server record is an entry to play and never a header.
    explicit ElemInfo(const WebApi::Decoder::CommonQuestChapterType& chapter) : ElemInfoBase(chapter) {}
    explicit ElemInfo(const WebApi::Decoder::CommonFrontierType& frontier) : ElemInfoBase(frontier) {}
    static std::shared_ptr<ElemInfo> make4Story(base::Hash fesId);
    static std::shared_ptr<ElemInfo> make4MainFro(base::Hash fesId);
    int getCatSortIdx() const;

    HeaderType headerType = HeaderType::None;
    bool isStory = false;

private:
    // Private, so std::make_shared has no access to it; a function that makes such a row has to
    // build its shared_ptr in another way.
    ElemInfo(const QuestType* type, base::Hash wayTo, std::string banner, bool isFrontier);
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texManager) override;
    void setVisibleImage(bool visible) override;
    Common::PageLayout::BaseHolders::HoldingModeType HoldingMode() const override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& entry) override;

private:
    // Info() may be null, and such a row counts as no header.
    bool isHeader() const { return Info() && Info()->headerType != ElemInfo::HeaderType::None; }

    engine::Ref<ElemBody> body_;
    engine::Ref<engine::Object> headerSgl_, headerFro_, headerMlt_, headerStory_;
    float headerH_ = 50, bodyH_ = 100;
};

class ScrollHolder : public ChapterHolder<ElemInfo, Elem> {
public:
    void push(const Info& info); // by its kind, then by its priority
};

}

struct PreLoadingPrm {
    base::Hash fesId; // 0: the festa that was shown last
};

struct BackableData {
    base::Hash fesId;
    Chapters chapters;
    Frontiers frontier;
};

class Main : public SubPageBaseT<Main, PreLoadingPrm> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageFestaChapList"; }
        std::string BgmName() const override;
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const PreLoadingPrm& wanted) override;
    };
    // An empty std::function throws when it is called, so the caller of setup has to fill each way
    // that a row can take.
    struct Ways {
        std::function<void(base::Hash partId, base::Hash chapterId)> quest, multi;
        std::function<void(base::Hash id)> storyFrontier, eventFrontier;
        std::function<void()> story, back;
    };

    void setup(Ways ways);
    void fields(engine::Fields& f) override;

private:
    void resetupList(float viewPos);
    void onTapped(const Holder::ElemInfo& info) const;

    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<Holder::ScrollHolder> holder_;
    Ways ways_;
    // One object for all instances of the page: whatever writes it for one festa changes it for
    // the others too.
    static inline BackableData backableData_g;
};

}
