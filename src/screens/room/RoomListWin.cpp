#include "screens/room/RoomListWin.h"
#include "app/Configs.h"
#include "app/RestartSceneRoot.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/CommonUnit.h"
#include "net/webapi/records/Matching.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/GearOverWin.h"
#include "screens/quest/JoinStatus.h"
#include "sound/Player.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/TimeG.h"
#include "user/Chara.h"

namespace Common::RoomListWin {

COMPONENT(Body)

using base::Value;
using Pages::Frame::QuestTop::QuestType;
using TimeG::ExpireChecker;
using namespace Pages::Frame::BattleRoom;
using namespace WebApi::Decoder::Api::Matching;
namespace Status = Pages::Frame::QuestTop;

std::optional<RoomRefineWin::Body::Setting> Body::searchSet_g;

// --- a room

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("unitIcon_", unitIcon_);
    f("questName_", questName_);
    f("ownerName_", ownerName_);
    f("roomComment_", roomComment_);
    f("lv_", lv_);
    f("rank_", rank_);
    f("tagRank_", tagRank_);
    f("tagRound_", tagRound_);
    f("member_", seats_);
}

void Elem::firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           TexClusterForImage::ManagerRoot* texMngr) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    unitIcon_->setup(texMngr);
}

static UserData::Chara charaOf(const Lobby& lobby) {
    const auto unit = lobby.Owner().Unit();
    const auto accessories = StrId::cnv(unit.AccessoryIds()).value_or(std::vector<base::Hash>());
    return {StrId::cnv(unit.UnitId()),
            int(unit.Level()),
            int(unit.GradeupCount()),
            unit.Exp(),
            0,
            StrId::cnv(unit.CostumeId()),
            accessories,
            nullptr,
            nullptr,
            nullptr,
            nullptr,
            {}};
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    const Lobby& lobby = Info()->lobbyInfo;
    const auto* type = QuestType::getFromIndex(lobby.QuestType());
    const std::string section = lobby.SectionId().value_or("");
    const bool isKnown = type && type->SecTbl() && type->SecTbl()->containsKey(section);
    questName_->setText(isKnown ? Configs::getMessageStr(type->SecTbl()->getName(section)) : "");
    const auto owner = lobby.Owner().Profile();
    ownerName_->setText(owner.Name().value_or(""));
    roomComment_->setText(lobby.Comment().value_or(""));
    lv_->setValue(double(owner.Level()));
    rank_->setValue(double(owner.MultiLevel()));
    const auto showTag = [](::UI::UITextEx& label, const char* kind, int64_t tag) {
        const bool isTag = tag >= 1 && tag <= 2;
        label.transform()->parent()->object()->setActive(isTag);
        if (isTag)
            label.setText(
                Configs::getMessageStr("SYSTEM_MSG_ROOMLIST_ELEM_TAG_" + std::string(kind) + std::to_string(tag)));
    };
    showTag(*tagRank_, "RANK_", lobby.Tags().Rank());
    showTag(*tagRound_, "ROUND_", lobby.Tags().Round());
    for (size_t i = 0; i < seats_.size(); i++) seats_[i]->setActive(int64_t(i) < lobby.MemberCount());
    unitIcon_->load(charaOf(lobby));
}

}

// --- the window

void Body::fields(engine::Fields& f) {
    f("updateButton_", updateButton_);
    f("randomMatchButton_", randomMatchButton_);
    f("createRoomButton_", createRoomButton_);
    f("refineRoomButton_", refineRoomButton_);
    f("matchingBtnRoot_", matchingBtnRoot_);
    f("searchText_", searchText_);
    f("emptyText_", emptyText_);
    f("holder_", holder_);
    f("holderBase_", holderBase_);
    f("holderBottomS_", holderBottomS_);
    f("holderBottomL_", holderBottomL_);
}

FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, Param param) {
    return showCore(
        "RoomListWindow", Configs::getMessageStr("SYSTEM_MSG_ROOMLIST_WIN_TITLE_LBL"), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, param); }, nullptr, true);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, Param param) {
    param_ = std::move(param);
    const bool isFull = param_.type == Type::Full;
    holderBase_->setSizeDelta({holderBase_->sizeDelta().x, -(isFull ? holderBottomS_ : holderBottomL_)});
    matchingBtnRoot_->setActive(isFull);
    emptyText_->getInChildren<::UI::UITextEx>(true)->setText(Configs::getMessageStr(
        param_.type == Type::MultFolow ? "SYSTEM_MSG_ROOMLIST_EMPTY_FRIENDS" : "SYSTEM_MSG_ROOMLIST_EMPTY"));
    readyCheck_ = Status::BattleReadyCheck::evaluate();
    updateButton_->onClick.add([this] {
        if (!endWhenExpired()) loadList(true);
    });
    randomMatchButton_->onClick.add([this] { randomJoin(); });
    createRoomButton_->onClick.add([this] {
        if (!hasRoomForGear()) return;
        RoomConfigWin::Body::create(true,
                                    engine::whileAlive(*this, [this](const Setting& setting) { createRoom(setting); }),
                                    nullptr, {}, dialogRoot());
    });
    refineRoomButton_->onClick.add([this] { refine(); });
    holder_->setup(texMngr, [this](const Holder::ScrollHolder::Info& info) {
        ::Sound::Player::playSE("button_positive");
        if (hasRoomForGear()) enter(info->lobbyInfo);
    });
    loadList(false);
}

engine::RectTransform* Body::dialogRoot() const { return Parent()->transform()->parent()->object()->rect(); }

bool Body::endWhenExpired() {
    const bool isOver = ExpireChecker::isExpire(param_.expireAt);
    if (isOver) {
        ExpireChecker::openEndedDiag(param_.onGoTop, dialogRoot());
        Parent()->close();
    }
    return isOver;
}

bool Body::hasRoomForGear() {
    if (readyCheck_.errorArmCapOver)
        Status::SubPages::GearOverWin::Body::create(dialogRoot(), engine::whileAlive(*this, [this] { onCloseBtn(); }));
    return !readyCheck_.errorArmCapOver;
}

void Body::onCloseBtn() {
    if (param_.onClose && isListed_) param_.onClose(holder_->ElemNum());
    BodyBaseT::onCloseBtn();
}

// --- its list

std::string Body::sectionKey() const {
    return param_.questType->SecTbl()->getKeyFromHash(param_.sectionId).value_or("");
}

void Body::setSearching(bool isSearching) {
    searchText_->setActive(isSearching);
    refineRoomButton_->setInteractable(!isSearching);
    updateButton_->setInteractable(!isSearching);
}

void Body::loadList(bool isForceWait) {
    emptyText_->setActive(false);
    setSearching(true);
    const auto lobbies = [](const auto& answer) { return answer.Result().Lobbies(); };
    const auto call = [=, this](int64_t) -> engine::Stream<Lobbies> {
        if (param_.type == Type::Invite) return WebApi::Caller::api_matching_list_invitation().map(lobbies);
        if (param_.type == Type::MultFolow) return WebApi::Caller::api_matching_list_mutual_follow_lobby().map(lobbies);
        return WebApi::Caller::api_matching_list_lobby(
                   {{"quest_type", param_.questType->Index()},
                    {"section_id", sectionKey()},
                    {"tags", searchSet_g.value_or(RoomRefineWin::Body::Setting()).tags()}})
            .map(lobbies);
    };
    const auto wait = isForceWait ? engine::timer(WAIT_MIN_SEC_LOADING) : engine::Stream<int64_t>::value(0);
    engine::track<Lobbies>(loadingHandle_, wait.flatMap(call),
                           [this](const Lobbies& lobbies) { resetHolder(lobbies); });
}

void Body::resetHolder(const Lobbies& lobbies) {
    isListed_ = true;
    setSearching(false);
    emptyText_->setActive(lobbies.empty());
    holder_->removeAll();
    for (const Lobby& lobby : lobbies) holder_->pushBack(std::make_shared<Holder::ElemInfo>(lobby));
}

void Body::refine() {
    if (endWhenExpired()) return;
    RoomRefineWin::Body::create(
        [self = engine::Ref<Body>(this)](const RoomRefineWin::Body::Setting& setting) {
            if (!searchSet_g) Restart::SceneRoot::addStaticResetProcess([] { searchSet_g.reset(); });
            searchSet_g = setting;
            if (self) self->loadList(true);
        },
        {}, dialogRoot());
}

// --- into a room

template <class Way, class Answer>
void Body::join(const engine::Stream<Answer>& call, std::function<void(const Lobby&)> onJoin, bool isRandom) {
    call.bindTo(*this).subscribe(connecting([=, this](const Answer& answer) {
        const auto result = answer.Result();
        const bool isJoined = Way::isSucress(result.State());
        if (!(isJoined && isRandom) && endWhenExpired()) return;
        if (!isJoined) {
            Way::openErrorWin(result.State(), dialogRoot());
            return loadList(false);
        }
        Parent()->close();
        if (onJoin) onJoin(result.Lobby());
    }));
}

void Body::enter(const Lobby& lobby) {
    const Value::Map request{
        {"lobby_id", lobby.LobbyId()},
        {"party_number", Pages::Frame::PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx}};
    if (param_.type == Type::Invite)
        join<Status::InviteJoinStatus>(WebApi::Caller::api_matching_accept_invitation(request), param_.onJoin, false);
    else
        join<Status::JoinStatus>(WebApi::Caller::api_matching_join_lobby(request), param_.onJoin, false);
}

void Body::randomJoin() {
    if (!hasRoomForGear()) return;
    const auto sections = param_.questType->SecTbl();
    const base::Hash part = sections->getPartId(param_.sectionId), chapter = sections->getChapterId(param_.sectionId);
    const std::string section = sectionKey(); // before another table takes its place
    join<Status::RandomJoinStatus>(
        WebApi::Caller::api_matching_random_join_lobby(
            {{"quest_type", param_.questType->Index()},
             {"part_id", Singleton<Update_Quest_PartTableAccessor>::Instance()->getKeyFromHash(part).value_or("")},
             {"chapter_id", param_.questType->ChapTbl()->getKeyFromHash(chapter).value_or("")},
             {"section_id", section},
             {"party_number", Pages::Frame::PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx},
             {"tags", searchSet_g.value_or(RoomRefineWin::Body::Setting()).tags()}}),
        param_.onRandomJoin, true);
}

void Body::createRoom(const Setting& setting) {
    Value::Map request = setting.toRequest();
    request.set("quest_type", param_.questType->Index());
    request.set("section_id", sectionKey());
    request.set("party_number", Pages::Frame::PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx);
    WebApi::Caller::api_matching_create_lobby(request).bindTo(*this).subscribe(
        connecting([=, this](const CreateLobby& answer) {
            if (endWhenExpired()) return;
            const auto status = answer.Result().Status();
            if (!RoomConfigWin::ConfigStatus::isSucress(status))
                return RoomConfigWin::ConfigStatus::openErrorWin(status, dialogRoot());
            Parent()->close();
            if (param_.onCreateRoom) param_.onCreateRoom(answer.Result().Lobby(), setting);
        }));
}

}
