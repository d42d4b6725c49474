#pragma once
#include "net/webapi/records/Stage.h"
#include "screens/quest/BootupPage.h"
#include "screens/quest/lists/SectionList.h"

namespace Pages::Frame::QuestTop::SubPages {

// The server doesn't let a section begin any more.
struct SectionClosed : std::runtime_error {
    SectionClosed() : std::runtime_error("the section is closed") {}
};

using EndScenario = WebApi::Decoder::Api::Singlequest::EndScenario;
using Section = WebApi::Decoder::CommonQuestSectionType;
using Sections = std::vector<Section>;

// Plays a section that is a story or a small game. `onEnd` hears of the server's answer while the screen is still
// covered. Fails with SectionClosed.
engine::Stream<EndScenario> playSection(BootupPage& page, const SectionList::ElemInfo& info,
                                        std::function<void(const EndScenario&)> onEnd);
engine::Stream<engine::Unit> showRewardsOf(BootupPage& page, const EndScenario& answer, bool showReview);

void reportPlay(std::exception_ptr error); // tells the player that a section is closed by now

// Gives once, when the routine has ended, however it ends.
engine::Stream<engine::Unit> toEnd(std::function<engine::Routine()> start);

// The player's state after it.
void takeEnd(const EndScenario& answer);

// Takes the place of the section with the same id, or comes last. Answers its place.
size_t merge(Sections& all, const Section& section);

}
