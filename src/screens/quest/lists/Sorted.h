#pragma once

namespace Pages::Frame::QuestTop::SubPages {

// Before the first entry that belongs behind it; equal ones keep the order in which they came.
template <class List, class Info, class IsBehind>
void pushSorted(List& list, const Info& info, IsBehind isBehind) {
    auto* before = list.lastElemData();
    while (before && isBehind(*list.infoOf(before), *info)) before = before->PrevElem();
    list.pushAfter(before, info);
}

// By their priority, the lowest first.
template <class List, class Info>
void pushByPriority(List& list, const Info& info) {
    pushSorted(list, info, [](const auto& a, const auto& b) { return a.sortPriority > b.sortPriority; });
}

}
