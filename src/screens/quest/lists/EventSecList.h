#pragma once
#include "screens/quest/SubPageBase.h"
#include "screens/quest/lists/ChapterHead.h"
#include "screens/quest/lists/SectionPlay.h"

// The sections of a chapter of an event, which all have one difficulty, and are over one day.
namespace Pages::Frame::QuestTop::SubPages::EventSecList {

struct OpenParam {
    base::Hash partId, chapId; // 0: the chapter that it showed last
};

struct BackableData {
    base::Hash partId, chapterId;
    WebApi::Decoder::CommonQuestChapterType chapter; // not there: the server knows none
    std::optional<Sections> sections;                // none: not asked for yet
    int festaUnreadCnt = 0;
};

class Main : public SubPageBaseT<Main, OpenParam> {
public:
    using OpenParam = EventSecList::OpenParam;
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageEventSecList"; }
        std::string BgmName() const override { return bgmName_; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const OpenParam& prm) override;

    private:
        std::string bgmName_;
    };
    using Info = std::shared_ptr<SectionList::ElemInfo>;
    struct Ways {
        std::function<void(const Section& section, Difficulty difficulty)> onSelected;
        std::function<void()> backToPartList;
        std::function<void(base::Hash newChapterId)> backToChapList;
    };

    static bool hasChapter() { return backableData_g.chapterId != base::Hash(); }
    void setup(Ways ways);
    void fields(engine::Fields& f) override;

protected:
    bool onTappedBackBtnCore() override;

private:
    void refreshList(float viewPos);
    void onTapped(const Info& info);
    void playScenario(const Info& info);
    static engine::Routine play(engine::Ref<Main> self, Info info);
    void take(const EndScenario& answer);

    ChapterHead head_;
    engine::Ref<SectionList::ScrollHolder> holder_;
    engine::Ref<SectionList::SwitchBtn> visModeBtn_;
    std::vector<SectionList::ToggleVisObj> onlyDfcObj_;
    Ways ways_;
    engine::Serial playScenarioHandle_;
    bool hasNewPart_ = false; // that the last play has opened
    base::Hash newChapId_;
    static inline BackableData backableData_g;
};

}
