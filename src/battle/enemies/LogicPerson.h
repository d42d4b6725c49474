#pragma once
#include "engine/DataAsset.h"

// A decision logic: sections with conditions, and the actions that each of them chooses from.
class LogicPerson : public engine::DataAsset {
public:
    std::vector<std::string> GetAllActions() const; // by name, with repeats

    void fields(engine::Fields& f) override;
};
