#pragma once
#include "screens/catalog/Gear.h"

namespace Pages::Frame::PartyTop {

// From which series of armaments to which other one the members of a party change.
enum class SeriesChange { None, NormalToSpecial, SpecialToNormal, Other };

// Gives members of a party the best that the player owns. They wear it at once; `undo` puts everything back.
class Suggestion {
public:
    using CharaPtr = Common::Gear::CharaPtr;
    using Pieces = std::array<Common::Gear::ArmaPtr, 4>; // as in Gear::Slots

    struct Member {
        CharaPtr chara;                 // null: isn't changed
        Pieces before, now;             // now: null where nothing was found
        std::array<CharaPtr, 4> lostBy; // who has worn it until now; null: nobody
        std::array<bool, 5> isRaised{}; // far and near attack, hit points, defence, speed
    };

    Suggestion(const std::array<CharaPtr, 3>& members, bool takesWorn);
    void undo() const;
    void send() const; // each of them once, and who has lost something

    const std::array<Member, 3>& members() const { return members_; }
    bool isOtherEquipping() const;
    ::Pages::Frame::PartyTop::SeriesChange seriesChange() const { return seriesChange_; }

    // Whose piece a member gets, to be told on it: null where it stays, or was free.
    CharaPtr formerOwner(size_t member, size_t slot) const;

private:
    void remember(const CharaPtr& chara);
    void choose(Member& member, bool takesWorn);
    void noteSeries(const Member& member);

    std::array<Member, 3> members_;
    std::vector<std::pair<CharaPtr, Pieces>> touched_; // with what each of them wore
    ::Pages::Frame::PartyTop::SeriesChange seriesChange_ = ::Pages::Frame::PartyTop::SeriesChange::None;
};

}
