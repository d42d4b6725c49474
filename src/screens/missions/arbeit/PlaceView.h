#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}

// Where a project or a task takes place, and who helps there.
namespace Common::Arbeit::PlaceView {

class Body : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager, const std::string& picture,
               const std::vector<base::Hash>& charaIds); // once
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> picture_;
    std::vector<engine::Ref<TexClusterForImage::ImageWithTexCluster>> girls_;
    engine::Ref<engine::Object> everyone_; // while nobody is named; may be missing
};

std::string pictureOf(base::Hash prjId);

}
