/*
 * Fills a fixed set of lines with the missions of a stage, each with a mark and a colour for
 * cleared or not. A section is first turned into a mission list, then every line gets the mission
 * of its place or is blanked.
 */
#include "screens/quest/StgMsnView.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/quest/SectionLevel.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop {

COMPONENT(StgMsnView)

using Mission = BattleStartSetting::Mission;

void StgMsnView::OneLine::fields(engine::Fields& f) {
    f("chkMarkOn", chkMarkOn);
    f("chkMarkOff", chkMarkOff);
    f("label", label);
}

void StgMsnView::fields(engine::Fields& f) {
    f("lines_", lines_, 3);
    f("lineColReached_", lineColReached_);
    f("lineColUnreached_", lineColUnreached_);
    f("empty_", empty_);
}

void StgMsnView::show(const OneLine& line, const Mission* mission) {
    // A mission with an empty id blanks its line just as a missing one does, so the others keep
    // their places.
    const bool isThere = mission && mission->idHash != base::Hash();
    line.chkMarkOn->setActive(isThere && mission->isCleard);
    line.chkMarkOff->setActive(isThere && !mission->isCleard);
    if (!line.label) return;
    line.label->object()->setActive(isThere);
    if (!isThere) return;
    line.label->setText(mission->text);
    line.label->setColour(mission->isCleard ? lineColReached_ : lineColUnreached_);
}

void StgMsnView::reset(const WebApi::Decoder::CommonQuestSectionType& section, Difficulty difficulty) {
    reset(SectionLevel(section, difficulty).missions());
}

void StgMsnView::reset(const Missions& missions) {
    // Without a list the lines are blanked but empty_ stays as it is; a list with nothing in it
    // shows empty_.
    if (missions && empty_) empty_->setActive(missions->empty());
    for (size_t i = 0; i < lines_.size(); i++)
        show(lines_[i], missions && i < missions->size() ? &(*missions)[i] : nullptr);
}

}
