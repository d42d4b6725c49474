#include "debug/CatalogPage.h"
#include "app/Game.h"
#include "assets/SceneResources.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "screens/catalog/CalcArmaList.h"
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/detail/AcsCosDetailWin.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/catalog/detail/ResumeWin.h"
#include "screens/catalog/detail/SkillDetailWin.h"
#include "screens/catalog/detail/TitleDetailWin.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/catalog/levelup/UpgWin.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Debug {

COMPONENT(CatalogPage)

using namespace Common;
using Window = SelectCatWin::Body;

void CatalogPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("body_", body_);
    f("menu_", menu_);
    f("button_", button_);
    f("place_", place_);
}

void CatalogPage::started() { start(open()); }

engine::Routine CatalogPage::open() {
    while (!Pages::FramePageController::IsActive()) co_await engine::nextFrame();
    co_await engine::seconds(2);
    engine::Transform* windows = Pages::FramePageController::WindowRoot();
    body_->transform()->setParent(windows->parent(), false); // over the page, below all windows
    body_->transform()->setSiblingIndex(windows->siblingIndex());
    body_->setActive(true);
    const auto place = [this](const char* name) {
        return engine::instantiate(SceneResources::load<engine::Object>(name).get(), place_.get());
    };
    list_ = place("ListPlace")->get<CatalogHolder::ScrollHoldersRootHandler>();
    list_->rectTransform()->setAnchors({0.5f, 0}, {0.5f, 1});
    list_->rectTransform()->setSizeDelta({660, 0});
    grid_ = place("GridPlace")->get<CatalogHolder::ScrollHolder_Old>();
    strip_ = place("StripPlace")->get<Common::UI::BtmCatHolder::Handler>();
    const auto told = [this](const auto& info) { report_->setText("tapped " + info->name); };
    list_->setup(Game::TexManager(), told, true);
    grid_->setup(Game::TexManager(), told);
    strip_->setup(Game::TexManager());
    fill(true);
    addWays();
    report_->setText("ready");
}

void CatalogPage::eachUpdate() {
    if (strip_) strip_->update();
}

void CatalogPage::fill(bool isChara) {
    const Gear::InUse inUse;
    std::vector<std::shared_ptr<CatalogHolder::ElemInfo>> infos;
    const auto status = UserStatus::Instance();
    const auto add = [&](const auto& data) { infos.push_back(std::make_shared<CatalogHolder::ElemInfo>(data, inUse)); };
    if (isChara) {
        for (const auto& [id, chara] : status->characterList) add(chara);
    } else {
        const auto owned = [](const auto& piece) { return piece.second->UniqueId() != 0; };
        for (const auto& piece : status->weaponList.findAll(owned)) add(piece);
        for (const auto& piece : status->equipmentList.findAll(owned)) add(piece);
        for (const auto& item : status->itemList)
            infos.push_back(std::make_shared<CatalogHolder::ElemInfo>(item.id, item.amount));
    }
    if (isChara) {
        list_->removeAll();
        list_->pushAll(infos);
    } else {
        grid_->removeAll();
        grid_->pushAll(infos);
    }
    list_->object()->setActive(isChara);
    grid_->object()->setActive(!isChara);
}

void CatalogPage::nextGirl() {
    const auto& all = UserStatus::Instance()->characterList;
    auto next = std::ranges::find(all, her_, [](const auto& each) { return each.second; });
    if (next != all.end()) ++next;
    her_ = (next == all.end() ? all.begin() : next)->second;
    report_->setText("now " + her_->CharaBaseId());
}

// Each button says what it opens.
void CatalogPage::addWays() {
    const auto status = UserStatus::Instance();
    her_ = status->characterList.front().second;
    const auto parent = [] { return Pages::FramePageController::WindowRoot(); };
    const auto owned = [](const auto& piece) { return piece.second->UniqueId() != 0; };
    const auto weapons = status->weaponList.findAll(owned);
    const auto legs = status->equipmentList.findAll(owned);
    const auto say = [this](const char* what) {
        return
            [this, what](bool isChanged) { report_->setText(std::string(what) + (isChanged ? " changed" : " same")); };
    };
    const auto choose = [=, this](Window::ListType type) {
        return [=, this] {
            Window::show(Game::TexManager(), {.lType = type,
                                              .onSubmit = [this](base::Hash) { report_->setText("chosen"); },
                                              .data = her_,
                                              .canDetach = true,
                                              .idx = 0});
        };
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"All girls", [this] { fill(true); }},
        {"All gear", [this] { fill(false); }},
        {"Next girl", [this] { nextGirl(); }},
        {"Chara", [=, this] { DetailWin::Chara::Body::create(parent(), her_, nullptr, true); }},
        {"Weapon",
         [=] {
             if (!weapons.empty()) DetailWin::Armament::Body::create(parent(), weapons.back(), nullptr);
         }},
        {"Equip",
         [=] {
             if (!legs.empty()) DetailWin::Armament::Body::create(parent(), legs.back(), nullptr);
         }},
        {"Costume",
         [=, this] { DetailWin::AcsCos::Body::create(parent(), Game::TexManager(), her_->CostumeId(), nullptr); }},
        {"Profile", [this] { CharaDetailWin::Resume::Body::create(Game::TexManager(), her_); }},
        {"Skills", [=, this] { DetailWin::Skill::Body::create(parent(), her_, say("skill")); }},
        {"Title", [=] { DetailWin::Title::Body::create(parent(), status->titleList.front().id, nullptr); }},
        {"Raise her", [this] { LvUpUpgWindow::LvUpWin::create(Game::TexManager(), her_, {}); }},
        {"Raise it",
         [=] {
             if (weapons.size() > 1) LvUpUpgWindow::LvUpWin::create(Game::TexManager(), weapons[1], {});
         }},
        {"Grade up", [this] { LvUpUpgWindow::UpgWin::create(Game::TexManager(), her_, nullptr); }},
        {"Pick her", choose(Window::ListType::Character)},
        {"Pick sword", choose(Window::ListType::WeaponS)},
        {"Pick gun", choose(Window::ListType::WeaponL)},
        {"Pick legs", choose(Window::ListType::EquipL)},
        {"Strip gear", [=, this] { strip_->Body()->showArmament(her_, [](auto&, bool) {}, say("gear"), say("gear")); }},
        {"Strip dress",
         [=, this] { strip_->Body()->showCostume(her_, [](auto&, bool) {}, say("dress"), say("dress")); }},
        {"Strip skill",
         [=, this] { strip_->Body()->showSpSkill(her_->Id(), [](auto&, bool) {}, say("skill"), say("skill")); }},
        {"Strip her",
         [=, this] { strip_->Body()->showCharacter(her_->Id(), [this](auto) { report_->setText("her"); }, [] {}); }},
    };
    for (const auto& [name, open] : ways) {
        ::UI::UIButtonEx* button = engine::instantiate(button_.get(), menu_->transform());
        button->object()->setName(name);
        button->object()->setActive(true);
        button->setLabel(name);
        button->onClick.add(open);
    }
}

}
