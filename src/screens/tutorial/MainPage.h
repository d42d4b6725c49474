#pragma once
#include "ui/pages/PageBase.h"

// Leads a newcomer through the stories and battles before her first own steps. It shows nothing itself.
namespace Pages::Frame::Tutorial {

class MainPage : public PageBase {
public:
    void setup() override; // goes on where she is

private:
    struct Phase {
        int64_t stepIdx;
        std::function<void()> process;
    };
    void makePhases();
    void process();
    void transHome();
    void showScenario(const std::string& scriptName);
    void gotoBattle(const std::string& secId);

    std::vector<Phase> phases_;
};

}
