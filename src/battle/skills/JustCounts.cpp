/*
 * Watches a number against registered conditions and reports the moment one becomes met, not the
 * time it stays so. addCountData registers, update feeds the number in, and checkCondition
 * compares the new result with the one before. Registering and asking must use the same idNumber
 * and the same flags, which makeDataIndexFromValue turns into the key.
 */
#include "battle/skills/JustCounts.h"
#include <algorithm>

namespace UnitCtrl::Skill {

// Each flag has its own decimal place, so no two combinations meet: less, repeating and with flags
// gives 1110000.
int JustCounts::makeDataIndexFromValue(bool isLess, bool isRepeat, bool isFlags) {
    return (isLess ? 10000 : 20000) + (isRepeat ? 100000 : 0) + (isFlags ? 1000000 : 0);
}

const JustCounts::CountData* JustCounts::find(int index, int idNumber) const {
    for (const CountData& data : countDatas_)
        if (data.index == index && data.idNumber == idNumber) return &data;
    return nullptr;
}

void JustCounts::addCountData(const Step& step) {
    const bool isFlags = step.flagNum >= 1;
    const int index = makeDataIndexFromValue(step.isLess, step.isRepeat, isFlags);
    // The first entry under a key stays; a later one with another value is ignored.
    if (find(index, step.idNumber)) return;
    CountData data;
    data.index = index;
    data.idNumber = step.idNumber;
    data.countValue = step.value;
    data.isLessData = step.isLess;
    data.IsRepeat = step.isRepeat;
    data.isZeroValueFirstOmit = step.isOmitFirst && (isFlags || step.value == 0);
    if (isFlags) {
        data.flagNum = uint8_t(step.flagNum);
        // No position is -1, so the very first update counts as a change, even at position 0.
        if (!step.isOmitFirst) data.prevCount = -1;
    }
    countDatas_.push_back(data);
}

void JustCounts::addCountData(float value, int idNumber, bool isLess) {
    // The same key as a plain whole-number condition, so either kind blocks the other under one
    // idNumber.
    const int index = makeDataIndexFromValue(isLess, false, false);
    if (find(index, idNumber)) return;
    CountData data;
    data.index = index;
    data.idNumber = idNumber;
    data.countValueF = value;
    data.isLessData = isLess;
    countDatas_.push_back(data);
}

bool JustCounts::checkCondition(int idNumber, bool isLess, bool isRepeat, bool isFlags) const {
    const CountData* data = find(makeDataIndexFromValue(isLess, isRepeat, isFlags), idNumber);
    return data && data->isCurrent && !data->isPrev;
}

void JustCounts::update(int targetValue, bool notMainUpdate) {
    for (CountData& data : countDatas_) {
        // An extra update leaves isPrev alone, so the result is still compared with the state
        // before the last main update.
        if (!notMainUpdate) data.isPrev = data.isCurrent;
        data.update(targetValue);
    }
}

void JustCounts::update(float targetValue, bool notMainUpdate) {
    for (CountData& data : countDatas_) {
        if (!notMainUpdate) data.isPrev = data.isCurrent;
        if (data.countValueF == 0) continue;
        data.isCurrent = data.isLessData ? targetValue < data.countValueF : targetValue >= data.countValueF;
    }
}

void JustCounts::CountData::update(int value) {
    if (flagNum != 0)
        updateFlags(value);
    else if (IsRepeat)
        updateRepeat(value);
    else
        isCurrent = isLessData ? value < countValue : value >= countValue;
}

// Counts from one behind the last crossing: steps of 2 fall at 2, 5, 8.
void JustCounts::CountData::updateRepeat(int value) {
    // With steps of 2, reaching 2 sets prevCount to 3, so 5 is next. It moves only on a fresh
    // crossing, not while the condition stays met.
    isCurrent = isLessData ? prevCount - value < countValue : value - prevCount >= countValue;
    if (value == 0 && isZeroValueFirstOmit)
        isCurrent = false;
    else if (isCurrent && !isPrev)
        prevCount = isLessData ? value - 1 : value + 1;
}

void JustCounts::CountData::updateFlags(int value) {
    // The value walks round a pattern of bits: with flagNum 4, a value of 6 is position 2 and
    // reads bit 2 of countValue. A flagNum of 1 only tells odd from even and reads bit 0 for both.
    // Staying at one position is not met again.
    const int position = std::max(value, 0) % (flagNum == 1 ? 2 : flagNum);
    isCurrent = position != prevCount && (countValue >> (flagNum == 1 ? 0 : position & 31) & 1);
    prevCount = position;
}

void JustCounts::onRetryReset() {
    for (CountData& data : countDatas_) {
        // Flag conditions that do not omit the first get -1 again, as when they were added.
        data.prevCount = data.flagNum != 0 && !data.isZeroValueFirstOmit ? -1 : 0;
        data.isCurrent = data.isPrev = false;
    }
}

}
