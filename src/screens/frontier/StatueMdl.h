#pragma once
#include "core/ComponentEx.h"
#include "screens/frontier/HexData.h"

namespace engine {
class Renderer;
class Texture2D;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {
class KeyColorList;
}

// What stands on hexes.
namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground::StatueMdl {

class Elem : public ComponentEx {
public:
    engine::Ref<Elem> Origin;             // the template that it is a copy of
    virtual void setup(const HexData*) {} // null: there is only its cell
};

// Bears the colours of keys.
class ElemWithKeys : public Elem {
public:
    void fields(engine::Fields& f) override;

protected:
    void show(const std::vector<uint8_t>& keys, float scale);

private:
    engine::Ref<KeyColorList> keyColorList_;
    std::vector<engine::Ref<engine::Renderer>> needGradTexMR_;
    engine::Ref<engine::Texture2D> gradTex_;
};

class Elem4GuardATF : public ElemWithKeys { // those that the hex wants
public:
    void setup(const HexData* hex) override;
    void fields(engine::Fields& f) override;

private:
    float gradScale_ = 0.4f;
};

class Elem4KeyHint : public ElemWithKeys { // those that can be got there
public:
    void setup(const HexData* hex) override;
};

// A model for each cell, at most. One that stays the same is left alone.
class Root : public ComponentEx {
public:
    void begin(HexGrid grid);
    void place(Cell cell, const engine::Ref<Elem>& model, const HexData* hex); // null: none
    void end(); // nothing stands on cells that weren't named since it began
    void clear();

private:
    HexGrid grid_;
    std::vector<engine::Ref<Elem>> statues_; // column by column
    std::vector<bool> isNamed_;              // each of these cells
};

}
