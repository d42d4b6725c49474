#pragma once
#include <string>

class UnitBase;

// Conditions that attacks and skills ask for by name.
class UnitTriggerSet {
public:
    void setup(UnitBase*, const std::string&) {}
    bool check(UnitBase*, const std::string&) const { return false; }
};
