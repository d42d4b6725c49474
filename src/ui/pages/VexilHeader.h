#pragma once

namespace Common::VexilHeader {

// The line with the player's goods above a page. Nobody has built it yet.
struct Root {
    static inline bool IsVisible = false;
};

}
