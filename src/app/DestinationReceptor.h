#pragma once
#include "net/webapi/DestinationReceptorBase.h"

namespace Config {

// The server environments of this build: the one for which it was released.
class DestinationReceptor : public WebApi::DestinationReceptorBase {
protected:
    void getDestinationServerListCore(WebApi::Client& client, std::function<void()> callback) override;
};

}
