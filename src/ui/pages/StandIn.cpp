#include "ui/pages/StandIn.h"
#include "engine/Layout.h"
#include "engine/RectTransform.h"
#include "ui/SystemButtonListener.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"
#include "ui/pages/FramePageController.h"
#include <map>

namespace Pages {

COMPONENT(StandIn)

static std::map<std::string, std::function<void()>>& allWays() {
    static std::map<std::string, std::function<void()>> ways;
    return ways;
}

StandIn::Way::Way(std::string name, std::function<void()> open) { allWays()[std::move(name)] = std::move(open); }

void StandIn::fields(engine::Fields& f) {
    f("panel_", panel_);
    f("title_", title_);
    f("ways_", ways_);
    f("wayPrefab_", wayPrefab_);
    f("systemButtonListener_", systemButtonListener_);
}

// --- the pages that the controller opens

using Controller = FramePageController;
using Frame::ArmamentTop::BackPage;

static const std::pair<const char*, void (*)()> pages[] = {
    {"Home", [] { Controller::transHomePage(false); }},
    {"Tutorial", [] { Controller::transTutorialPage(); }},
    {"Quest", [] { Controller::transQuestPage(false, false); }},
    {"Multi", [] { Controller::transQuestPage(true, false); }},
    {"Festa", [] { Controller::transFestaPage({}); }},
    {"Party", [] { Controller::transPartyTopPage(); }},
    {"Hangar", [] { Controller::transHangerPage({}, Frame::Hanger::PageBackType::Home); }},
    {"Characters", [] { Controller::transCharaListPage(false, BackPage::Home); }},
    {"Scenarios", [] { Controller::transScenaListPage({}, BackPage::Home); }},
    {"Gacha", [] { Controller::transGachaPage({}, false); }},
    {"Config", [] { Controller::transConfigPage(); }},
    {"Laboratory", [] { Controller::transLabPage(); }},
};

StandIn::Ways StandIn::ways() {
    Ways all(std::begin(pages), std::end(pages));
    all.insert(all.end(), allWays().begin(), allWays().end());
    return all;
}

void StandIn::setup() {
    panel_->setActive(ChildPages().empty()); // of two on top of each other the leaf speaks
    if (!ChildPages().empty()) {
        systemButtonListener_->setForceDisabled(true);
        return;
    }
    title_->setText(name());
    for (const auto& [name, open] : ways()) {
        engine::Object* way = engine::instantiate(wayPrefab_.get(), ways_);
        way->setName(name);
        way->setActive(true);
        way->get<UI::UIButtonEx>()->setLabel(name);
        way->get<UI::UIButtonEx>()->onClick.add(open);
    }
    const auto& grid = *ways_->object()->get<engine::GridLayout>();
    const int lines = (ways_->childCount() + grid.columns() - 1) / grid.columns();
    ways_->setSizeDelta({0, float(lines) * (grid.cellSize().y + grid.spacing().y)});
    Common::UniversalFader::TransitionFade::openUnivFade();
}

void StandIn::eachUpdate() {
    if (systemButtonListener_->IsEscapeKeyTapped(false)) Controller::transHomePage(false);
}

}
