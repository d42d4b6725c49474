#pragma once
#include "net/webapi/records/CommonPlayer.h"
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/QuestType.h"
#include "screens/room/RoomConfigWin.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/FullscreenWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI::NumericText {
class Root;
}

// Rooms in which players meet: those of a quest, those to which the player is invited, those of her friends.
namespace Common::RoomListWin {

using Lobby = WebApi::Decoder::CommonLobbyType;
using Lobbies = WebApi::Records<Lobby>;

namespace Holder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(const Lobby& lobby) : lobbyInfo(lobby) {}
    Lobby lobbyInfo;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexClusterForImage::ManagerRoot* texMngr) override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<CatalogIcon::AutoHandler> unitIcon_;
    engine::Ref<::UI::UITextEx> questName_, ownerName_, roomComment_;
    engine::Ref<::UI::NumericText::Root> lv_, rank_;
    engine::Ref<::UI::UITextEx> tagRank_, tagRound_; // each on a plate of its own
    std::vector<engine::Ref<engine::Object>> seats_; // as many are shown as there are members
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem, PageLayout::BaseHolders::ElementPrefab> {
public:
    bool LinkSel2CatIcon() const override { return false; }
};

}

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    enum class Type { Full, Invite, MultFolow };
    using Setting = Pages::Frame::BattleRoom::RoomConfigWin::Body::Setting;
    struct Param {
        Type type = Type::Full;
        const Pages::Frame::QuestTop::QuestType* questType = nullptr; // of a quest's rooms only
        base::Hash sectionId;
        std::optional<int64_t> expireAt = {};
        std::function<void(const Lobby&)> onJoin = {}, onRandomJoin = {};
        std::function<void(const Lobby&, const Setting&)> onCreateRoom = {};
        std::function<void()> onGoTop = {};          // the quest is over
        std::function<void(int count)> onClose = {}; // how many rooms there are, once that is known
    };

    static FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, Param param);
    void onCloseBtn() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr float WAIT_MIN_SEC_LOADING = 3;

    void setup(TexClusterForImage::ManagerRoot* texMngr, Param param);
    void loadList(bool isForceWait);
    void resetHolder(const Lobbies& lobbies);
    void setSearching(bool isSearching);
    bool endWhenExpired(); // true: it is over
    bool hasRoomForGear(); // else it says so
    void enter(const Lobby& lobby);
    template <class Status, class Answer>
    void join(const engine::Stream<Answer>& call, std::function<void(const Lobby&)> onJoin, bool isRandom);
    void randomJoin();
    void createRoom(const Setting& setting);
    void refine();
    std::string sectionKey() const;
    engine::RectTransform* dialogRoot() const;

    engine::Ref<::UI::UIButtonEx> updateButton_, randomMatchButton_, createRoomButton_, refineRoomButton_;
    engine::Ref<engine::Object> matchingBtnRoot_, searchText_, emptyText_;
    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<engine::RectTransform> holderBase_;
    float holderBottomS_ = 240, holderBottomL_ = 140; // what its height lacks, with and without the buttons
    Param param_;
    engine::Serial loadingHandle_;
    bool isListed_ = false; // the server has answered
    Pages::Frame::QuestTop::BattleReadyCheck::Result readyCheck_;
    static std::optional<Pages::Frame::BattleRoom::RoomRefineWin::Body::Setting> searchSet_g;
};

}
