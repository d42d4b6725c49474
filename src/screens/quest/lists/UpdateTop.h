#pragma once
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/lists/ChapterList.h"

namespace UI {
class UIButtonEx;
}
namespace WebApi::Decoder {
class CommonLobbyType;
}

namespace Pages::Frame::QuestTop::SubPages {

// What keeps a player from a room before any is chosen. It tells her.
bool canJoinRooms(const BattleReadyCheck::Result& readyCheck);

// Where friends fight together: the chapters, and ways into rooms without choosing one of them.
namespace UpdateTop {

struct BackableData {
    bool isKnown = false;
    Chapters chapters;
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageUpdateTop"; }
        std::string BgmName() const override { return "bgm_quest_page"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;
    };
    using OnSelected = std::function<void(const QuestType* questType, base::Hash partId, base::Hash chapterId)>;

    void setup(OnSelected onSelected);
    void fields(engine::Fields& f) override;

private:
    void resetupList(float viewPos);
    void joinRecommended();
    void searchRoom();

    engine::Ref<EventChapList::Holder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> recommendBtn_, idSearchBtn_, frendSearchBtn_;
    BattleReadyCheck::Result readyCheck_;
    static inline BackableData backableData_g;
};

}

}
