/*
 * Declares the bingo window together with its cells, their pictures and the lines drawn over them.
 * The window's Body owns the state of the card and hands the mission table to the list, from where
 * each cell passes it to its picture. Mission infos are shared between Body and the list, so
 * selecting one in Body is enough for its cell to show it. The list has to be set up before infos
 * are pushed into it.
 */
#pragma once
#include "engine/Routine.h"
#include "screens/home/bingo/BingoLines.h"
#include "screens/home/bingo/RewardListWin.h"
#include "tables/missions/Bingo_Card_MissionTableAccessor.h"

namespace UI::NumericText {
class Root;
}
namespace engine {
class Animator;
class Image;
class Sprite;
}
namespace WebApi::Decoder {
class CommonBingoMissionType;
class CommonRewardType;
namespace Api::Home {
class Bingo;
}
}

// The player's bingo card: a mission in each cell, and something more for each line of them.
namespace Pages::Frame::HomeTop::BingoWin {

using Missions = std::shared_ptr<const Bingo_Card_MissionTableAccessor>;

// The picture of a mission, which is made where its place is.
namespace BingoIcon {

// Shows one sprite of a fixed list, chosen by the sprite index in the mission table.
class Body : public ComponentEx {
public:
    void setPosIcon(const Missions& bcmt, int position);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> img_;
    std::vector<engine::Ref<engine::Sprite>> icons_;
};

// Holds the place of a picture and makes it from a template when started. The mission may be set
// before that or changed after it.
class Handler : public ComponentEx {
public:
    void setIcon(Missions bcmt, int position);
    void started() override;
    void fields(engine::Fields& f) override;

private:
    // The first is set from outside through fields; the second is the copy made from it and is
    // null until started has run.
    engine::Ref<Body> iconTemplate_, body_;
    // Counted from 1; 0 means that no mission has been set yet.
    int pos_ = 0;
    Missions bcmt_;
};

}

namespace Holder {

// One mission as the server reports it, with the marks the window adds. The window keeps the same
// object as the list, so a change is seen by both.
struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(const WebApi::Decoder::CommonBingoMissionType& mission);
    // Counted from 1, and running from 1 to 25 on a large card or from 1 to 9 on a small one.
    int position;
    MissionState state;
    int progressRate; // 1000: all of it
    int64_t progressValue;
    bool IsReach = false; // it would complete a line
};

// Draws one mission. reset sets what stays the same while an info is shown, and update follows the
// selection, which can change at any time.
class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    float GetAnimTime() const;
    void showGetEffect();
    // 0 while the cell has no info, which is no position on a card, so a search for a real one
    // passes over it.
    int position() const { return Info() ? Info()->position : 0; }
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    std::vector<engine::Ref<engine::Object>> base_, select_; // for even and odd cells; for open and done ones
    engine::Ref<engine::RectTransform> rotRoot_;
    engine::Ref<engine::Image> progress_;
    engine::Ref<BingoIcon::Handler> doneIcon_;
    engine::Ref<engine::Object> reach_, done_, get_;
    engine::Ref<engine::Animator> doneAnim_;
    // The largest tilt in degrees; the cell is turned by a random angle between minus this and
    // this.
    float rot_ = 8;
};

// The card's cells, a fixed number across. It keeps the mission table for them, since the infos
// carry only what the server sent.
class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    using Lines = std::vector<BingoLines::Line>;
    // Must be called before push: the cells take their scale and their pictures from what is set
    // here.
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, int row, Missions bcmt,
               std::function<void(const Info&)> onTapped);
    // Infos are pushed from position 1 on, each in front of the one before, so position 1 ends up
    // last in the list.
    void push(const Info& info) { pushFront(info); } // cells stand from the lower right one on
    const Missions& Bcmt() const { return bcmt_; }
    engine::Routine showLineEffect(BingoLines card, Lines lines, float totalTime);
    Elem* cellAt(int position) const;

private:
    Missions bcmt_;
};

}

// Drawn through a line by hand.
class BingoLine : public ComponentEx {
public:
    // The cell is the first one of the line and gives its starting place; row is the number of
    // cells that the line crosses.
    void setup(int row, const engine::RectTransform& cell, SearchMode mode);
    float GetAnimLen() const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
};

// The window itself. It is opened through create, and setup runs once the prefab is loaded.
// Without a usable card it still opens, but with the card's own parts hidden or switched off.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using OnClose = std::function<void(Body* window, bool isBingoClose)>; // there is no card any more
    using Answer = WebApi::Decoder::Api::Home::Bingo;
    static constexpr int LARGE_ROW = 5, SMALL_ROW = 3;

    static void create(TexMngr* texMngr, OnClose onClose);
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Info = Holder::ScrollHolder::Info;
    using Gained = std::vector<base::Value>; // rewards
    static void open(TexMngr* texMngr, const OnClose& onClose, const Answer& answer);
    using BodyBase::setup;
    // Has the name of a method of the base class, which the using line above keeps reachable.
    void setup(TexMngr* texMngr, const OnClose& onClose, const Answer& answer);
    // Returns false when the tables cannot describe the card; the lines and the list are not set
    // up then.
    bool setupCard(TexMngr* texMngr, const std::string& cardId);
    // Draws the lines that belong to one state and returns the length of their animation, or 0 if
    // there were none.
    float drawBingoLine(MissionState state);
    // Takes its rewards and lines by value, as it runs on over many frames after setup has ended.
    engine::Routine reveal(TexMngr* texMngr, Gained gained, Holder::ScrollHolder::Lines lines);
    void showLineCount(int count);
    void onTapped(const Info& info);
    void showInfo();

    engine::Ref<::UI::UITextEx> endAt_, closeInfo_, desc_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<::UI::UIButtonEx> rewardListBtn_, close_;
    engine::Ref<engine::Object> rewardAchive_, progressBase_, done_;
    engine::Ref<::UI::NumericText::Root> rewardAchiveNum_, progressValue_, progressMax_;
    engine::Ref<engine::Animator> missionInfo_;
    engine::Ref<engine::Image> progressBar_;
    engine::Ref<Common::CatalogIcon::AutoHandler> rewardIcon_;
    engine::Ref<Holder::ScrollHolder> bingoHolder_;
    engine::Ref<BingoLine> bingoLineTemplate_;

    // Has a row length from the start, so the reward list can ask for one; setupCard puts in that
    // of the real card.
    BingoLines lines_{LARGE_ROW};
    base::Hash cardId_;
    Missions bcmt_;
    // In order of position with no gaps, so the mission at position p is at index p - 1. It stays
    // empty when the card fails its checks.
    std::vector<Info> elemInfo_;
    // One entry per cell in the order of elemInfo_, true when its mission is done or received.
    BingoLines::Cells reach_;
    std::vector<LineReward> lineRewards_;
    // The mission last chosen, null while no panel is open. It points to an object that is also in
    // elemInfo_.
    Info lastInfo_;
    // Holds the short delay between hiding the panel and showing another mission.
    engine::Serial panel_;
};

}
