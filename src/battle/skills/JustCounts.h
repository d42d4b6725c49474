#pragma once
#include <cstdint>
#include <vector>

namespace UnitCtrl::Skill {

// Follows a number and tells the one update in which it crosses a step. Its owner feeds it once a frame; skill triggers
// set the steps and ask.
class JustCounts {
public:
    struct Step {
        int value = 0, idNumber = 0;
        bool isLess = false;      // crossed downwards
        bool isRepeat = false;    // counts anew from each crossing
        int flagNum = 0;          // not 0: `value` is a mask, and the number's place in so many positions counts
        bool isOmitFirst = false; // what it starts from is no crossing
    };
    void addCountData(const Step& step); // once for each kind and id
    void addCountData(float value, int idNumber, bool isLess);
    bool checkCondition(int idNumber, bool isLess, bool isRepeat, bool isFlags) const;

    // A side update comes between two main ones, and lets a crossing be seen at once.
    void update(int targetValue, bool notMainUpdate);
    void update(float targetValue, bool notMainUpdate);
    void onRetryReset();
    void onDestroy() { countDatas_.clear(); }

private:
    struct CountData {
        int index = 0; // its kind
        int idNumber = 0;
        int countValue = 0, prevCount = 0;
        float countValueF = 0;
        uint8_t flagNum = 0;
        bool isLessData = false, IsRepeat = false, isZeroValueFirstOmit = false;
        bool isCurrent = false, isPrev = false;

        void update(int value);
        void updateRepeat(int value);
        void updateFlags(int value);
    };
    static int makeDataIndexFromValue(bool isLess, bool isRepeat, bool isFlags);
    const CountData* find(int index, int idNumber) const;

    std::vector<CountData> countDatas_;
};

}
