#pragma once
#include "core/ComponentEx.h"
#include "screens/frontier/HexData.h"

namespace engine {
class Mesh;
class MeshRenderer;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// How a hex looks from above.
struct HexLook {
    enum class Plate { None, Edge, Locked, Open, Reached, Special };
    // As they stand in the picture that holds all of them, line by line.
    enum class Mark {
        Start,
        Goal,
        Enemy,
        Rare,
        Boss,
        Scenario,
        Bonus,
        Endless,
        Up,
        Down,
        Person,
        Guard,
        Timed,
        Hint,
        None
    };
    Plate plate = Plate::None;
    Mark mark = Mark::None, second = Mark::None; // beside it

    static HexLook of(const HexData& hex);
};

// The hexes of a map, lying on the ground. All of them are one mesh.
class HexGround : public ComponentEx {
public:
    void build(const MapData& map);
    void pulse(engine::Vector3 place, engine::Colour colour); // a ring that spreads and fades
    void choose(const HexData* hex);                          // null: none

    static engine::Colour colourOfKey(size_t key);
    engine::Colour openColour() const { return open_; }
    engine::Colour goodColour() const { return good_; }

    void fields(engine::Fields& f) override;

private:
    engine::Routine spread(engine::Ref<engine::Object> ring, engine::Colour colour);

    engine::Ref<engine::Object> plates_, marks_; // with a mesh and a renderer each
    engine::Ref<engine::Object> ring_, chosen_;
    engine::Colour locked_, open_, accent_, reached_, good_, edge_;
    HexGrid grid_;
};

}
