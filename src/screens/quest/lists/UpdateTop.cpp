#include "screens/quest/lists/UpdateTop.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/records/Quest.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/GearOverWin.h"
#include "screens/quest/IDSearchWin.h"
#include "screens/quest/JoinStatus.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/room/RoomListWin.h"
#include "sound/Player.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"

namespace Pages::Frame::QuestTop::SubPages {

using base::Value;
using engine::Stream;
using engine::Unit;

bool canJoinRooms(const BattleReadyCheck::Result& readyCheck) {
    if (!SubPageRoot::checkSuppression(SubPageRoot::Mode::Multi, "SYSTEM_MSG_SPR_QUE_MLT")) return false;
    if (readyCheck.errorArmCapOver) GearOverWin::Body::create();
    return !readyCheck.errorArmCapOver;
}

namespace UpdateTop {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("recommendBtn_", recommendBtn_);
    f("idSearchBtn_", idSearchBtn_);
    f("frendSearchBtn_", frendSearchBtn_);
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const Unit&) {
    if (backableData_g.isKnown && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    const auto typed = [](const QuestType* type) { return Value::map({{"quest_type", type->Index()}}); };
    return WebApi::Caller::api_quest_get_parts(
               {{"conditions", Value::list({typed(QuestType::MultiQuest()), typed(QuestType::MultiEvent())})}})
        .flatMap([](const WebApi::Decoder::Api::Quest::GetParts& answer) {
            const auto& known = *Singleton<Update_Quest_PartTableAccessor>::Instance();
            std::vector<Value> conditions;
            for (const auto part : answer.Result().Parts()) {
                const std::string id = part.PartId().value_or("");
                if (!known.containsKey(id)) continue;
                const auto type = part.QuestType();
                conditions.push_back(Value::map({{"quest_type", type ? Value(*type) : Value()}, {"part_id", id}}));
            }
            return WebApi::Caller::api_quest_get_chapters({{"conditions", conditions}});
        })
        .map([](const WebApi::Decoder::Api::Quest::GetChapters& answer) {
            backableData_g = {true, answer.Result().Chapters()};
        });
}

void Main::setup(OnSelected onSelected) {
    readyCheck_ = BattleReadyCheck::evaluate();
    holder_->setup(texManager_, [onSelected](const EventChapList::Holder::ScrollHolder::Info& info) {
        Sound::Player::playSE("button_positive");
        onSelected(info->questType, info->partId, info->id);
    });
    resetupList(0);
    recommendBtn_->onClick.add([this] { joinRecommended(); });
    idSearchBtn_->onClick.add([this] { searchRoom(); });
    frendSearchBtn_->onClick.add([this] {
        if (!SubPageRoot::checkSuppression(SubPageRoot::Mode::Multi, "SYSTEM_MSG_SPR_QUE_MLT")) return;
        using Rooms = Common::RoomListWin::Body;
        Rooms::show(texManager_, {.type = Rooms::Type::MultFolow,
                                  .onJoin = [this](const auto& lobby) { Parent()->transBattleRoom(lobby); }});
    });
}

void Main::resetupList(float viewPos) {
    holder_->removeAll();
    holder_->pushAll(backableData_g.chapters, {});
    holder_->resetViewPos(viewPos);
}

void Main::joinRecommended() {
    if (!canJoinRooms(readyCheck_)) return;
    WebApi::Caller::api_matching_recommended_join_lobby(
        {{"party_number", PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx}})
        .bindTo(*this)
        .subscribe(Common::connecting([this](const WebApi::Decoder::Api::Matching::RecommendedJoinLobby& answer) {
            const auto result = answer.Result();
            if (!RandomJoinStatus::isSucress(result.State())) return RandomJoinStatus::openErrorWin(result.State());
            Parent()->transBattleRoom(result.Lobby());
        }));
}

void Main::searchRoom() {
    if (!SubPageRoot::checkSuppression(SubPageRoot::Mode::Multi, "SYSTEM_MSG_SPR_QUE_MLT")) return;
    const auto window = std::make_shared<engine::Ref<IDSearchWin::Body>>();
    IDSearchWin::Body::create(
        [self = engine::Ref<Main>(this), window](const std::string& code) {
            if (!self) return;
            WebApi::Caller::api_matching_join_lobby({{"room_id", code}})
                .bindTo(*self)
                .subscribe(Common::connecting([self, window](const WebApi::Decoder::Api::Matching::JoinLobby& answer) {
                    const auto result = answer.Result();
                    if (JoinStatus::isSucress(result.State()))
                        self->Parent()->transBattleRoom(result.Lobby());
                    else
                        JoinStatus::openErrorWin(result.State());
                    if (*window) (*window)->close();
                }));
        },
        [window](IDSearchWin::Body* body) { *window = body; });
}

}

}
