#pragma once
#include "scenario/view/MessageWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
}

namespace Scenario {

class Icon;

// A message window with the portrait of who speaks; noise flickers over it while that loads.
class IconMsgWindow : public MessageWindow {
public:
    void setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos) override;
    void noizeAnim(bool enabled);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Icon> icon_;
    engine::Serial loadDisp_;
};

class CustomMsgWindow : public IconMsgWindow {
public:
    void onWriting(const std::string& body) override;
    void fields(engine::Fields& f) override;

private:
    bool calcTextPos_ = true; // its balloon fits itself
};

// In battles. Its balloon keeps its size.
class BattleMsgWindow : public IconMsgWindow {
public:
    void onWriting(const std::string&) override {}
};

// For hints: one line, with a picture that loads when somebody else speaks. It stays open between lines.
class HitokoeMsgWindow : public MessageWindow {
public:
    void initialize(TexClusterForImage::ManagerRoot* texManager, EffectiveText::KeyWait processNextWait,
                    EffectiveText::Test next, bool defaultActive) override;
    void setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos) override;
    void setWindowActive(bool active, const std::string& animState) override;
    void onWriting(const std::string&) override {}
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    std::string spriteName_;
};

}
