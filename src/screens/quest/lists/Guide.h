#pragma once
#include "engine/Routine.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/FastScrollHolder.h"

// The first steps of the game, as far as they lead through the lists of quests. What a lesson would point at and isn't
// there is left out.
namespace Pages::Frame::QuestTop::SubPages::Guide {

using Mask = Common::TutorialMask::Root;

bool isAt(const char* mainStep);
bool isAtFrontier(const char* step);

// To which section the player is led now.
struct Section {
    base::Hash id, chapterId, partId;
};
std::optional<Section> section();

// Points at a row of the list, then acts in the player's place.
engine::Routine point(engine::Ref<Sub::UI::FastScrollHolder::HolderBase> list, std::string messageId,
                      std::function<void()> act);
engine::Routine sayAndPoint(std::string chara, Mask::Texts words, std::string footerButton, std::string messageId);

}
