#pragma once

namespace Pages {

// Every way back from a page goes through this, and all others before which nobody can stay. `hasBegun` is what the way
// has answered: where its target is closed, it leads home.
//
//     orHome(FramePageController::transPartyTopPage());
void orHome(bool hasBegun);

}
