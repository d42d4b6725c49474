#pragma once

namespace Scenario::Home {

// The stage on which characters stand behind the home page. Nobody has built it yet.
struct HomeStageManager {
    static void destroy() {}
};

}
