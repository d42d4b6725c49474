#pragma once
#include "screens/quest/SubPageBase.h"
#include "screens/quest/lists/ChapterHead.h"
#include "screens/quest/lists/SectionPlay.h"

// The sections of a chapter of the story. A story is played right here; a battle begins with its briefing.
namespace Pages::Frame::QuestTop::SubPages::StorySecList {

struct BackableData {
    base::Hash partId, chapterId;
    std::optional<Sections> sections; // none: not asked for yet
    int festaUnreadCnt = 0;
    std::optional<Difficulty> difficulty; // of this visit, also after a battle; none: it only begins
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageStorySecList"; }
        std::string BgmName() const override { return bgmName_; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;

    private:
        std::string bgmName_;
    };
    using Info = std::shared_ptr<SectionList::ElemInfo>;
    using OnSelected = std::function<void(const Section& section, Difficulty difficulty)>;
    using GotoNewChapList = std::function<void(base::Hash partId, base::Hash chapterId)>;

    static void preSetup(base::Hash partId, base::Hash chapterId); // 0: the chapter that it showed last
    static bool hasChapter() { return backableData_g.chapterId != base::Hash(); }
    static base::Hash partId() { return backableData_g.partId; }
    void setup(OnSelected onSelected, GotoNewChapList gotoNewChapList);
    void goOn(base::Hash newChapter); // after the rewards of a story or a battle; 0: it hasn't opened any
    void fields(engine::Fields& f) override;

private:
    void refreshList(float viewPos);
    void changeDifficulty(Difficulty difficulty);
    void showDifficulty(Difficulty difficulty);
    void onSelect(const Info& info);
    void playScenario(const Info& info);
    static engine::Routine play(engine::Ref<Main> self, Info info);
    void take(const EndScenario& answer);
    void guide();

    ChapterHead head_;
    engine::Ref<SectionList::ScrollHolder> holder_;
    engine::Ref<SectionList::SwitchBtn> difficultyBtn_, visModeBtn_;
    bool showDifficultyBtn_ = true;
    std::vector<SectionList::ToggleVisObj> onlyDfcObj_; // by difficulty
    OnSelected onSelected_;
    GotoNewChapList gotoNewChapList_;
    engine::Serial playing_;
    base::Hash newChapId_; // that the last play has opened
    static inline BackableData backableData_g;
};

}
