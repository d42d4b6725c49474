#pragma once
#include "engine/Routine.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/lists/FastScrollHolder.h"

// The first steps of the game, as far as they lead through the lists of quests. What a lesson would point at and isn't
// there is left out.
namespace Pages::Frame::QuestTop::SubPages::Guide {

using Mask = Common::TutorialMask::Root;

// To which section the player is led now.
struct Section {
    base::Hash id, chapterId, partId;
};
std::optional<Section> section();

// Whether a list leads there: it has the row, which has begun and isn't over. Elsewhere the page is free, since any
// other story or battle ends the lesson, too.
template <class T>
bool canReach(const engine::Ref<T>& list, base::Hash id) {
    for (const auto& info : list->Elements()) {
        if (info->id != id) continue;
        using Status = decltype(info->playStatus);
        if constexpr (requires { info->IsNotStart(); })
            if (info->IsNotStart()) return false;
        return info->playStatus == Status::New || info->playStatus == Status::Played;
    }
    return false;
}

// Points at the row that `find` gives, or at the first one, then acts in the player's place.
using List = engine::Ref<Sub::UI::FastScrollHolder::HolderBase>;
using FindRow = std::function<Sub::UI::FastScrollHolder::ElemBaseInnerTrick*()>; // null where it isn't shown
engine::Routine point(List list, FindRow find, std::string messageId, std::function<void()> act);
template <class T>
engine::Routine point(const engine::Ref<T>& list, base::Hash id, std::string messageId, std::function<void()> act) {
    const auto find = [list, id]() -> Sub::UI::FastScrollHolder::ElemBaseInnerTrick* {
        for (const auto& info : list->Elements())
            if (info->id == id) return list->getElemObj(info);
        return nullptr;
    };
    return point(List(list.get()), find, std::move(messageId), std::move(act));
}
engine::Routine sayAndPoint(std::string chara, Mask::Texts words, std::string footerButton, std::string messageId);

}
