#pragma once
#include "engine/Stream.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace Common::Avatar {

// Moves the mouth while a line is spoken or shown. It doesn't listen: it steps through a fixed row of shapes, and the
// line chooses where that begins.
class MirelAvatarLipSyncPlayer {
public:
    using Done = engine::Stream<engine::Unit>;

    void setup(engine::SkinnedMeshRenderer* skin);
    void clear();

    // Each ends the one before. `hash`: of the line's text.
    Done play(int hash);                            // while a voice is heard
    Done play(int hash, float duration);            // for so many seconds
    Done play(const std::string& msg, float speed); // seconds for each character; it rests where the text does
    void stop();                                    // without telling whoever waits

    void update(); // after all updates

    static int textHash(std::string_view text);
    static int getLipPaturnIdx(int index); // 0: closed, 1 and 2: open
    static int getStartLipPaturnIdx(int hash);

private:
    struct Mode { // how long it goes on, and when it rests
        std::function<bool()> isOver;
        std::function<bool()> isSilent = {};
        bool isVoice = false;
    };
    Done run(std::function<Mode()> begin, int hash);
    static engine::Routine speak(engine::Observer<engine::Unit> observer, engine::CancelFlag cancel,
                                 MirelAvatarLipSyncPlayer* player, Mode mode, int hash);
    Done lerpWeight(float duration, float from, float to, bool isCheckPeakLv, engine::CancelFlag cancel);
    void setShapeWeight(float weight);
    void resetOperateShape();
    void write(int shape, float weight);
    void lowerMusic();
    void restoreMusic();

    int currentLipBlendShapeType_ = 0;
    float currentLipBlendShapeWeight_ = 0; // below 0: nothing is written
    std::vector<int> operateShapeIndices_, ignoreShapeIndices_;
    bool isPlaying_ = false, isMusicLow_ = false;
    engine::Ref<engine::SkinnedMeshRenderer> skin_;
    engine::Serial disposable_;
};

}
