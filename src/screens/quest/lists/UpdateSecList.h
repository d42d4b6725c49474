#pragma once
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/SubPageBase.h"
#include "screens/quest/lists/ChapterHead.h"
#include "screens/quest/lists/SectionPlay.h"

// The sections of a chapter that players fight together. Each leads to its rooms.
namespace Pages::Frame::QuestTop::SubPages::UpdateSecList {

struct OpenParam {
    const QuestType* questType = nullptr; // null: the chapter that it showed last
    base::Hash partId, chapId;
};

struct BackableData {
    const QuestType* questType = nullptr;
    base::Hash partId, chapterId;
    WebApi::Decoder::CommonQuestChapterType chapter; // not there: the server knows none
    std::optional<Sections> sections;                // none: not asked for yet
};

class Main : public SubPageBaseT<Main, OpenParam> {
public:
    using OpenParam = UpdateSecList::OpenParam;
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageUpdateSecList"; }
        std::string BgmName() const override { return bgmName_; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const OpenParam& prm) override;

    private:
        std::string bgmName_;
    };
    using OnSelected = std::function<void(const QuestType* questType, base::Hash sectionId, int64_t expireAt)>;

    void setup(OnSelected onSelected, std::function<void()> backToPartList);
    void fields(engine::Fields& f) override;

protected:
    bool onTappedBackBtnCore() override;

private:
    void resetupList(float viewPos);
    void onTapped(const SectionList::ElemInfo& info) const;
    void updateSectionList();
    void joinRecommended();

    ChapterHead head_;
    engine::Ref<SectionList::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> updateBtn_, recommendBtn_;
    engine::Serial getSectionDisp_, chapRandomDisp_;
    OnSelected onSelected_;
    std::function<void()> backToPartList_;
    BattleReadyCheck::Result readyCheck_;
    static inline BackableData backableData_g;
};

}
