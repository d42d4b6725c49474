// Brings up the service that begins the game anew.
#include "app/RestartCaller.h"
#include "core/ComponentEx.h"
#include "core/ServiceLocator.h"

namespace Sandbox {

class RxWebRequestTest : public ComponentEx {
public:
    void started() override { ServiceLocator<Restart::Caller>::create(); }
};

}

COMPONENT(Sandbox::RxWebRequestTest)
