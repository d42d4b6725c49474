#pragma once
#include "battle/enemies/LogicPerson.h"

// Where sections of the type Multi lead: jumps with weights, of which one is drawn. Several logics can share it.
class LogicSectionMultiJumpCond : public engine::DataAsset {
public:
    struct JudgeItem {
        int id = 0;
        LogicJudge judge;

        void fields(engine::Fields& f);
    };
    struct JumpItem {
        std::string currentLabel; // of the labelled section that was entered last
        std::string nextLabel;    // "": stays
        int judgeId = 0;          // 0: without a condition
        float judgeStartTime = 0; // from 0 on also while another section runs, after so many seconds
        int weight = 0;
        int round = 0; // from this round on; below 0: before it

        void fields(engine::Fields& f);
    };

    std::vector<JumpItem> jumpList;
    std::vector<JudgeItem> judgeList;

    void fields(engine::Fields& f) override;
    void loaded() override;
};
