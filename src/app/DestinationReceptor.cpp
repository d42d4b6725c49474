#include "app/DestinationReceptor.h"
#include "app/Configs.h"

void Config::DestinationReceptor::getDestinationServerListCore(WebApi::Client&, std::function<void()> callback) {
    setupEnvList({{.Name = "pub",
                   .AssetAddress = Configs::ReleaseAssetServerURL(),
                   .ApiAddress = Configs::ReleaseApiServerURL(),
                   .ApkAddress = "",
                   .BootMode = "pub",
                   .DBVersion = "0",
                   .IsSSLPinning = true}});
    if (callback) callback();
}
