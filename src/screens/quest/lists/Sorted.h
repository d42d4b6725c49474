#pragma once

namespace Pages::Frame::QuestTop::SubPages {

// Before the first entry that belongs behind it; equal ones keep the order in which they came.
template <class List, class Info, class IsBehind>
void pushSorted(List& list, const Info& info, IsBehind isBehind) {
    auto* before = list.lastElemData();
    while (before && isBehind(*list.infoOf(before), *info)) before = before->PrevElem();
    list.pushAfter(before, info);
}

}
