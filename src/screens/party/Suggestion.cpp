#include "screens/party/Suggestion.h"
#include "screens/catalog/Outfits.h"
#include "screens/party/CalcSuggestPoint.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"

namespace Pages::Frame::PartyTop {

namespace Gear = Common::Gear;
using Common::Helper::CalcCharacterParameter;
using Gear::ArmaPtr;
using PartyHolder::CalcSuggestPoint;

// far and near attack, hit points, defence, speed
static std::array<int, 5> valuesOf(const CalcCharacterParameter& worth) {
    return {worth.LAtk().Total(), worth.SAtk().Total(), worth.Hp().Total(), worth.Def().Total(), worth.Spd().Total()};
}

Suggestion::Suggestion(const std::array<CharaPtr, 3>& members, bool takesWorn) {
    std::array<std::array<int, 5>, 3> before{};
    for (size_t i = 0; i < members.size(); ++i) {
        if (!members[i]) continue;
        members_[i].chara = members[i];
        members_[i].before = Gear::allPieces(*members[i]);
        before[i] = valuesOf(CalcCharacterParameter(members[i]));
        remember(members[i]);
        Gear::wearAll(*members[i], {}, false); // what they wore is free for all of them
    }
    for (size_t i = 0; i < members.size(); ++i) {
        Member& member = members_[i];
        if (!member.chara) continue;
        choose(member, takesWorn);
        const auto& [wepL, wepS, equA, equL] = member.now;
        const auto now = valuesOf(CalcCharacterParameter(member.chara, std::dynamic_pointer_cast<UserData::Equip>(equA),
                                                         std::dynamic_pointer_cast<UserData::Equip>(equL),
                                                         std::dynamic_pointer_cast<UserData::Wep>(wepS),
                                                         std::dynamic_pointer_cast<UserData::Wep>(wepL)));
        for (size_t value = 0; value < now.size(); ++value) member.isRaised[value] = now[value] > before[i][value];
        for (size_t slot = 0; slot < Gear::Slots.size(); ++slot)
            Gear::wear(*member.chara, Gear::Slots[slot], member.now[slot], false);
        noteSeries(member);
    }
}

void Suggestion::remember(const CharaPtr& chara) {
    if (std::ranges::find(touched_, chara, &std::pair<CharaPtr, Pieces>::first) != touched_.end()) return;
    touched_.emplace_back(chara, Gear::allPieces(*chara));
    Gear::Outfits::keep(*chara);
}

// In this order each piece leaves less of what she can carry.
void Suggestion::choose(Member& member, bool takesWorn) {
    int budget = Gear::capacityOf(member.chara.get());
    for (size_t slot = 0; slot < Gear::Slots.size(); ++slot) {
        std::vector<ArmaPtr> taken;
        for (const Member& other : members_)
            if (other.now[slot]) taken.push_back(other.now[slot]);
        const ArmaPtr piece = CalcSuggestPoint::find(*member.chara, {Gear::Slots[slot], budget, taken, takesWorn});
        if (!piece) continue;
        member.now[slot] = piece;
        budget -= Gear::costOf(piece.get());
        const auto wearers = Gear::InUse().wearersOf(Gear::Slots[slot], piece->UniqueId());
        if (wearers.empty()) continue;
        member.lostBy[slot] = wearers.front();
        remember(wearers.front());
        Gear::wear(*wearers.front(), Gear::Slots[slot], nullptr, false);
    }
}

void Suggestion::noteSeries(const Member& member) {
    using Series = UserData::Chara::Series;
    const Series before = member.before[0] ? member.before[0]->Series() : Series::Mirel;
    const Series now = member.now[0] ? member.now[0]->Series() : member.chara->ArmaSeries();
    if (before == now) return;
    seriesChange_ = seriesChange_ != SeriesChange::None ? SeriesChange::Other // also where all change the same way
                    : before == Series::Mirel           ? SeriesChange::NormalToSpecial
                                                        : SeriesChange::SpecialToNormal;
}

void Suggestion::undo() const {
    for (const auto& [chara, pieces] : touched_) Gear::wearAll(*chara, pieces, false);
}

void Suggestion::send() const {
    for (const auto& [chara, pieces] : touched_) Gear::sendModified(*chara);
}

bool Suggestion::isOtherEquipping() const {
    return std::ranges::any_of(
        members_, [](const Member& member) { return std::ranges::any_of(member.lostBy, [](auto& c) { return !!c; }); });
}

Suggestion::CharaPtr Suggestion::formerOwner(size_t at, size_t slot) const {
    const auto isSame = [](const ArmaPtr& a, const ArmaPtr& b) {
        return a == b || (a && b && a->Id() == b->Id() && a->UniqueId() == b->UniqueId());
    };
    const Member& member = members_[at];
    const CharaPtr& former = member.lostBy[slot];
    if ((!former || former == member.chara) && isSame(member.now[slot], member.before[slot])) return nullptr;
    if (former) return former;
    CharaPtr owner;
    for (size_t i = 0; member.now[slot] && i < members_.size(); ++i)
        if (i != at && members_[i].chara && isSame(member.now[slot], members_[i].before[slot]))
            owner = members_[i].chara;
    return owner;
}

}
