#pragma once
#include "screens/frontier/HexData.h"
#include "screens/quest/SubPageBase.h"

namespace Common::AnalyzeButton {
class Handler;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}
namespace Pages::Frame::QuestTop::FestaBtn {
class Handle;
}
namespace Pages::Frame::QuestTop::SubPages::FestaTop {
class OneShotUIFx;
}
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {
struct OpenParamFrontier;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

class HexDetail;
class HexGround;
class MapCamera;
class MapHead;
namespace Background {
class Handler;
}
namespace Fx::HexFx {
class Root;
enum class FxType;
}

struct PreLoadingPrm {
    const QuestType* questType = nullptr; // null: the frontier that was shown last
    base::Hash id, partId;
};
using Numbers = std::vector<int64_t>; // of hexes whose time has come since the last visit

// A frontier: the player clears its map hex by hex, and then goes on to the next one.
class Main : public SubPageBaseT<Main, PreLoadingPrm, Numbers> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageFrontierMap"; }
        std::string BgmName() const override;
        std::string Title() const override { return ""; }
        engine::Stream<Numbers> preLoadingProcess(const PreLoadingPrm& wanted) override;
    };

    struct Ways {
        std::function<void(std::shared_ptr<const StoryBriefing::OpenParamFrontier>)> toBattle;
        std::function<void()> back;
        std::function<void(const QuestType* questType, base::Hash partId, base::Hash chapterId)> toNewChapter;
    };
    void setup(const Numbers& released, bool fromBattle, Ways ways);
    bool VisStoryBG() const override { return false; }
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    using MapPtr = std::shared_ptr<MapData>;
    struct Sorted; // what the hexes of an answer mean

    void showMap(Cell seen);
    engine::Stream<engine::Unit> showBgOpening();
    engine::Vector3 placeOf(const HexPtr& hex) const { return map_g->grid.place(hex->cell); }
    void lookAt(const HexPtr& hex);
    bool isOver(); // tells the player so

    // What the player does.
    void tap(const HexPtr& hex);
    void select(const HexPtr& hex); // null: none
    void go(const HexPtr& hex);
    void occupy(const HexPtr& hex);
    void askHowToSkip(const HexPtr& hex);
    void skip(const HexPtr& hex, bool withGold);
    void askForNext();
    template <class Answer>
    void ask(const engine::Stream<Answer>& call, std::function<void(const Changes&)> next);
    engine::Stream<engine::Unit> play(const std::string& script, bool isClear, base::Hash tips);
    void showInfo();

    static bool isAtLesson(std::string_view step);
    static void finishLesson();
    engine::Stream<engine::Unit> playLesson(const std::string& script);
    void endLesson(); // its last scene, and what has opened with it

    // What follows from it, in this order.
    engine::Routine open(Numbers released, Changes changes, bool isFirst);
    engine::Routine refresh(Changes changes);
    engine::Routine showOnMap(Sorted hexes, float rest); // rest: seconds until something may cover the map
    engine::Stream<engine::Unit> celebrate(const engine::Ref<FestaTop::OneShotUIFx>& fx); // until the player taps it
    engine::Routine showRewards(Changes changes, std::vector<HexPtr> cleared);
    engine::Routine giveGifts(); // as long as the gauge is full
    engine::Routine showHints(std::vector<HexPtr> cleared);
    engine::Routine release(Numbers hexes);
    template <class Answer>
    engine::Routine goOn(engine::Stream<Answer> call);
    void change(const HexPtr& hex, HexData::Status status, Fx::HexFx::FxType fx);
    void showFx(const HexPtr& hex, Fx::HexFx::FxType fx);

    engine::Ref<::UI::UIGraphicPointerInsideChecker> touch_;
    engine::Ref<MapCamera> camera_;
    engine::Ref<HexGround> ground_;
    engine::Ref<Background::Handler> bgHdl_;
    engine::Ref<Fx::HexFx::Root> fxHexFx_;
    engine::Ref<FestaTop::OneShotUIFx> fxStgClr_, fxStgCmp_, shownFx_; // two templates, and what is seen of them
    engine::Ref<HexDetail> detail_;
    engine::Ref<MapHead> head_;
    engine::Ref<FestaBtn::Handle> festa_;
    engine::Ref<::Common::AnalyzeButton::Handler> analyze_;
    Ways ways_;

    static inline MapPtr map_g;
};

}
