#pragma once

namespace Common::ConnectionStatus::Overlay {

// Shows how good the connection to the other players is. Nobody has built it yet.
struct Handler {
    static void show(bool) {}
    static void hide(bool) {}
};

}
