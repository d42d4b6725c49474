#pragma once
#include "screens/catalog/detail/DetailList.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

// The simple blocks.
namespace Common::DetailWin {

std::string message(const std::string& key); // none for an empty key

class Blank : public DetailCompenent {};

// A heading, with a button where its block can be changed.
class Label : public DetailCompenent {
public:
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void onHoldingBegin() override;
    void fields(engine::Fields& f) override;

private:
    void halt();                              // a press on the button doesn't move the list
    engine::Ref<::UI::UIButtonEx> changeBtn_; // may be missing
};

// What is told of an armament.
class Flavour : public DetailCompenent {
public:
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> desc_;
};

// A memory card in its place, or an empty place.
class CustomInfo : public DetailCompenent {
public:
    static constexpr const char* NO_MEMOCA_IMAGE = "itm2_04_000_01";
    static constexpr float NO_MEMOCA_HEIGHT = 102, MEMOCA_HEIGHT = 138;
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    FramePieces frame_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<::UI::UITextEx> name_, desc_;
    engine::Ref<engine::Object> cursor_;
};

// The same among the passive skills of a character.
class CustomInfoMini : public DetailCompenent {
public:
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    FramePieces frame_;
    engine::Ref<::UI::UITextEx> name_, desc_;
};

}
