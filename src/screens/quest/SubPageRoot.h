#pragma once
#include "app/Suppression.h"
#include "screens/quest/QuestType.h"
#include "ui/pages/OpenParams.h"
#include "ui/pages/SubPageRoot.h"

namespace WebApi::Decoder {
class CommonLobbyType;
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop {

class BootupPage;
namespace COPView {
class Root;
}
namespace SubPages::StoryBriefing {
struct OpenParam;
}

// Every way through the quests: which sub page leads to which, and where back leads. An id of 0 means the part or the
// chapter that the sub page showed last.
class SubPageRoot : public Common::PageLayout::SubPageRootBaseT<SubPageRoot> {
public:
    using FirstPageType = QuestTop::FirstPageType;
    using Mode = Common::Suppression::Mode;
    using OpenParamPtr = std::shared_ptr<const SubPages::StoryBriefing::OpenParam>;

    void setup(BootupPage& parentPage, const BootupPageOpenParam& param, TexManager* texManager);
    BootupPage* ParentPage() const;

    void showStoryTop(bool isFirstPage);
    void showStoryChapList(base::Hash partId, bool isFirstPage);
    void showStorySecList(base::Hash partId, base::Hash chapterId, bool isFirstPage);
    void showEventChapList(base::Hash partId, bool isFirstPage);
    void showEventSecList(base::Hash partId, base::Hash chapterId, bool isFirstPage);
    void showUpdateTop(bool isFirstPage);
    void showUpdateSecList(const QuestType* questType, base::Hash partId, base::Hash chapterId, bool isFirstPage);
    void showFestaTop(base::Hash id, bool isFirstPage);
    void showFestaChapList(base::Hash id, bool isFirstPage);
    void showFestaScenaList(base::Hash id);
    void showFrontierMap(const QuestType* questType, base::Hash id, base::Hash partId, bool isFirstPage, bool fromBtl);
    void showStoryBriefing(const OpenParamPtr& openPrm);

    // Whether a feature is in service. If it isn't, a toast tells so: what the server says of it, or else that message.
    static bool checkSuppression(Mode mode, const std::string& defMsgId);
    // To the room that a join has led to.
    void transBattleRoom(const WebApi::Decoder::CommonLobbyType& lobby);

    std::function<void()> BackFirstPageProcess() override;
    BackProcesses BackSubPageProcesses() override;
    void showPageCore(Show show) override;
    void update() override;
    void fields(engine::Fields& f) override;

private:
    void showBattleRewards(BootupPage& page);
    void backReloading(int depth); // what lies before has to ask the server again
    void gotoNewStoryChap(base::Hash oldPartId, base::Hash newPartId, base::Hash newChapId);
    void gotoNewEventChap(base::Hash newChapId);
    void openRoomList(const QuestType& questType, base::Hash sectionId, int64_t expireAt);

    engine::Ref<COPView::Root> copView_;        // may be missing
    engine::Ref<engine::Animator> storyBgAnim_; // may be missing
};

}
