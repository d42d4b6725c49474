/*
 * Moves the player from page to page behind a covered screen. Each way builds the open parameter
 * for its target and calls manualTrans, which asks whether the services are enabled;
 * manualTransCore then fades out, and change has the frame page open the target through
 * transOrRestart. It all hangs on self_g, the one controller, which create sets once its template
 * has loaded and destory clears. While it is null the ways do nothing, and WindowRoot falls back
 * to the foreground.
 */
#include "ui/pages/FramePageController.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/GameRestarter.h"
#include "assets/SceneResources.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "net/webapi/records/Server.h"
#include "sound/Player.h"
#include "ui/covers/Foreground.h"
#include "ui/pages/FramePages.h"
#include "ui/pages/VexilHeader.h"
#include "ui/pages/WayBack.h"
#include "ui/windows/Toast.h"

namespace Pages {

COMPONENT(FramePageController)

void FramePageController::fields(engine::Fields& f) { f("windowRoot_", windowRoot_); }

// Nobody uncovers the screen without it, so what goes wrong ends in a restart.
static void giveUp(const std::exception_ptr& error) {
    engine::report(error, "opening the frame of the pages");
    ServiceLocator<GameRestarter>::Instance()->notifyForce("");
}

void FramePageController::create(FramePage& framePage, engine::Object* pageRoot) {
    auto load = SceneResources::loadAsync<engine::Object>("FramePage");
    if (!load) return giveUp(std::make_exception_ptr(std::runtime_error("there is no template FramePage")));
    // Held as Refs because the template may arrive later than this call returns: place looks at
    // root again before it hangs anything below it.
    engine::Ref<FramePage> page = &framePage;
    engine::Ref<engine::Object> root = pageRoot;
    auto place = [=](const engine::Ref<engine::Object>& prefab) {
        if (!root) return;
        if (!prefab || !prefab->get<FramePageController>())
            return giveUp(std::make_exception_ptr(std::runtime_error("the template FramePage has no controller")));
        engine::Object* object = engine::instantiate(prefab.get(), root->transform());
        // Whatever scale, position or size delta the template was saved with is overwritten, so
        // that the frame sits plainly on the root.
        object->transform()->setLocalScale({1, 1, 1});
        object->transform()->setLocalPosition({});
        if (object->rect()) object->rect()->setSizeDelta({});
        // From here on IsActive() answers true, which BootupPage::dispatch waits for before it
        // takes its first way.
        self_g = object->get<FramePageController>();
        self_g->frameRoot_ = page;
    };
    // A load that fails ends in giveUp too, just like a missing template or one without a
    // controller.
    load->bindTo(framePage).subscribe(place, giveUp);
}

// Called from FramePage::destroyed, also when the template never arrived; then there is nothing to
// destroy.
void FramePageController::destory() {
    if (self_g) engine::destroyNow(self_g->object());
    self_g = nullptr;
}

// Callers have to allow for null, which comes back when there is neither a controller nor a
// foreground.
engine::RectTransform* FramePageController::WindowRoot() {
    if (self_g) return self_g->windowRoot_;
    auto* foreground = Foreground::Instance();
    return foreground ? foreground->FrontWindowRoot() : nullptr;
}

// FramePage shows and hides the backdrop in enabled() and disabled(), since that picture doesn't
// hang below the object switched here.
void FramePageController::visibleAll() {
    if (self_g) self_g->frameRoot_->object()->setActive(true);
}
void FramePageController::invisibleAll() {
    if (self_g) self_g->frameRoot_->object()->setActive(false);
}

// --- the change

// What the server says of a service that is closed, or what we say.
static std::string refusalOf(FramePageController::Mode mode, const std::string& messageKey) {
    // No record and a record without a message come to the same empty string, and then the text of
    // messageKey is taken from Configs.
    const Common::Suppression::Record* record = Common::Suppression::Instance()->getParam(mode);
    const std::string message = record ? record->Message().value_or("") : "";
    return message.empty() ? Configs::getMessageStr(messageKey) : message;
}

// True means that the fade has begun, not that the page is open; change follows when the screen is
// covered. With an empty list of modes nothing is asked, and only a missing controller refuses.
bool FramePageController::manualTrans(PageType target, const std::vector<Mode>& modes, Trans trans,
                                      const PageBase::OpenParamPtr& openParam,
                                      const std::vector<std::string>& messageKeys) {
    if (!self_g) return false;
    // Modes and keys are matched by their index. With the modes {Party, Gacha} and a single key, a
    // closed Party shows a toast with key 0, while a closed Gacha at i = 1 finds no key and
    // refuses without a word.
    for (size_t i = 0; i < modes.size(); i++) {
        if (Common::Suppression::Instance()->isEnable(modes[i])) continue;
        if (i < messageKeys.size())
            Common::Toast::Root::show(Common::Toast::Mode::Normal, refusalOf(modes[i], messageKeys[i]), false);
        return false;
    }
    self_g->manualTransCore(target, trans, openParam);
    return true;
}

void FramePageController::manualTransCore(PageType target, Trans trans, const PageBase::OpenParamPtr& openParam) {
    // Stays true until change runs, and is what IsTrans() reports in between.
    isTrans_ = true;
    engine::Ref<FramePageController> self = this;
    Common::UniversalFader::TransitionFade::Instance().fadeOut(trans, [=] {
        if (self) self->change(target, openParam); // a battle may have begun meanwhile
    });
}

void FramePageController::change(PageType target, const PageBase::OpenParamPtr& openParam) {
    // FramePage::setup switched the conceal on so that nothing half made is seen. By now the fade
    // covers the screen, and the conceal can go.
    if (auto* foreground = Foreground::Instance()) foreground->setConcealActive(false);
    // Reset before the page changes, so the setup of the new page, which runs inside
    // transOrRestart, already finds IsTrans() false.
    isTrans_ = false;
    if (frameRoot_) frameRoot_->transOrRestart(target, openParam);
}

// --- the ways

using Frame::ArmamentTop::BackPage;

void FramePageController::transHomePage(bool isDressView) {
    // manualTrans asks this as well, but the music, the memory and the title would be touched
    // before it is reached.
    if (!self_g) return;
    ::Sound::Player::stopBGM(0.5f);
    // Subscribed without a handler: the change of page doesn't wait for the collection to end.
    Game::gcCollectAsObservable().subscribe();
    if (auto header = Common::VexilHeader::Root::Instance()) header->setTitle("");
    manualTrans(PageType::HomeTopPage, {}, Trans::Home,
                std::make_shared<Frame::HomeTop::MainPageOpenParam>(isDressView), {});
}

// Takes the answer of a way, and leads home if that way was refused.
void orHome(bool hasBegun) {
    if (!hasBegun) FramePageController::transHomePage(false);
}

void FramePageController::transTutorialPage() { manualTrans(PageType::TutorialPage, {}, Trans::None, nullptr, {}); }

// The story names no mode here, so only a missing controller can refuse it, and firstPage keeps
// its default StoryTop. The update quests need Mode::Multi.
bool FramePageController::transQuestPage(bool isUpdateQuest, bool recycleHistory) {
    auto param = std::make_shared<Frame::QuestTop::BootupPageOpenParam>();
    param->recycleHistory = recycleHistory;
    if (!isUpdateQuest) return manualTrans(PageType::QuestTopPage, {}, Trans::StoryQuest, param, {});
    param->firstPage = Frame::QuestTop::FirstPageType::UpdateTop;
    return manualTrans(PageType::QuestTopPage, {Mode::Multi}, Trans::UpdateQuest, param, {"SYSTEM_MSG_SPR_QUE_MLT"});
}

// Opens the same QuestTopPage as the quests do; firstPage and partId make the difference.
bool FramePageController::transFestaPage(base::Hash id) {
    auto param = std::make_shared<Frame::QuestTop::BootupPageOpenParam>();
    param->firstPage = Frame::QuestTop::FirstPageType::FestaTop;
    param->partId = id;
    return manualTrans(PageType::QuestTopPage, {Mode::Festa}, Trans::Festa, param, {"SYSTEM_MSG_SPR_FESTA"});
}

bool FramePageController::transPartyTopPage() {
    return manualTrans(PageType::PartyTopPage, {Mode::Party}, Trans::Party, nullptr, {"SYSTEM_MSG_SPR_PARTY"});
}

bool FramePageController::transHangerPage(base::Hash charaId, Frame::Hanger::PageBackType backType) {
    return manualTrans(PageType::HangerPage, {}, Trans::Hanger,
                       std::make_shared<Frame::Hanger::MainPageOpenParam>(charaId, backType), {});
}

bool FramePageController::transCharaListPage(bool isBack, BackPage backType) {
    return manualTrans(PageType::ArmamentTopPage, {Mode::CharaList}, Trans::CharaList,
                       Frame::ArmamentTop::BootupPageOpenParam::charaList(isBack, backType), {"SYSTEM_MSG_SPR_CHARA"});
}

// Shares the page and the fade with the list of characters, but asks for a mode of its own. isBack
// is fixed to false, so the list doesn't keep its selection.
bool FramePageController::transScenaListPage(base::Hash charaId, BackPage backType) {
    return manualTrans(PageType::ArmamentTopPage, {Mode::SenarioList}, Trans::CharaList,
                       Frame::ArmamentTop::BootupPageOpenParam::scenaList(charaId, false, backType),
                       {"SYSTEM_MSG_SPR_SCENA"});
}

bool FramePageController::transGachaPage(base::Hash gachaId, bool viaMenu,
                                         Frame::GachaTop::FirstPageBackType backType) {
    return manualTrans(PageType::GachaTopPage, {Mode::Gacha}, Trans::Gacha,
                       std::make_shared<Frame::GachaTop::MainPageOpenParam>(gachaId, viaMenu, backType),
                       {"SYSTEM_MSG_SPR_GACHA"});
}

void FramePageController::transConfigPage() { manualTrans(PageType::ConfigPage, {}, Trans::Config, nullptr, {}); }

bool FramePageController::transLabPage() {
    return manualTrans(PageType::LaboratoryPage, {Mode::Laboratory}, Trans::Laboratory,
                       std::make_shared<Frame::Laboratory::MainPageOpenParam>(Frame::Laboratory::FirstPageType::Top),
                       {"SYSTEM_MSG_SPR_LAB"});
}

}
