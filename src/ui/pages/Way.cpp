/*
 * Collects named functions that open pages. Each Way constructed with a name and a function puts
 * them into a shared map, and all returns a fixed table of controller calls followed by that map.
 */
#include "ui/pages/Way.h"
#include "ui/pages/FramePageController.h"
#include <map>

namespace Pages {

// The map is made on first use, so a Way that is a static object in another source file can
// register during start-up, whatever the order of initialisation.
static std::map<std::string, std::function<void()>>& allWays() {
    static std::map<std::string, std::function<void()>> ways;
    return ways;
}

Way::Way(std::string name, std::function<void()> open) { allWays()[std::move(name)] = std::move(open); }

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

Way::All Way::all() {
    All all(std::begin(pages), std::end(pages));
    // Coming from a std::map, these are sorted by name, after the fixed pages in their written
    // order. Of two Ways with one name only the later function is left.
    all.insert(all.end(), allWays().begin(), allWays().end());
    return all;
}

}
