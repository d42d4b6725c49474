#include "avatar/AvatarAssetsCache.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"

std::string Common::Avatar::AvatarAssetsCache::AllStatesAnimationControllerPath() {
    return Configs::AssetPathConverter()->convertAssetBundlePath("allStatesAnimationController");
}
