#pragma once
#include "engine/Routine.h"
#include "math/Xorshift.h"
#include "ui/text/UITextEx.h"

namespace Common::UI {

// A text that types itself whenever it appears, with a few flickering letters ahead of it.
class TextTypeGlitch : public ::UI::UITextEx {
public:
    void play(); // from the beginning
    void stop(); // shows all of it
    std::string onPopulateText(const std::string& src) const override;

    void enabled() override;
    void fields(engine::Fields& f) override;

private:
    // Which letters flicker now, one for each place.
    class RandomIdx {
    public:
        explicit RandomIdx(int length);
        int get(int len, int idx);
        void refresh();

    private:
        std::vector<int> lst_;
        PMath::Xorshift rand_;
    };
    engine::Routine animate();

    float animTLen_ = 0.6f;
    int width_ = 3;
    std::string glitchChar_ = "abcdefg023456789$%%%ABCDEFGHKLMNPRSTUVWXYZ";
    float glitchSepT_ = 0.04f; // between two changes
    float leftAnimT_ = 0;
    mutable std::optional<RandomIdx> randomIdx_;
    engine::Run playCoroutine_;
};

}
