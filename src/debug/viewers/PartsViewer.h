#pragma once
#include "debug/viewers/ModelViewer.h"

namespace Common::Avatar {
class AttachmentParts;
class BlendingParts;
}

namespace Sandbox::MirelViewer {

// Shows one part without a figure: gear on a skeleton that nobody sees, with all that hangs on it, or a weapon or an
// accessory by itself.
class PartsBuilder : public ComponentEx {
public:
    // Takes the place of what was there.
    engine::Stream<engine::Unit> load(const std::string& id, engine::Transform* parent);
    std::vector<std::string> PartsKeys() const; // what can be hidden
    void setActiveParts(const std::string& key, bool on);
    void playAnimAttach(const std::string& state);
    bool hasAnimState(int layer, const std::string& state) const;
    void release();

    void destroyed() override { release(); }
    void fields(engine::Fields& f) override;

private:
    using BlendingParts = Common::Avatar::BlendingParts;
    using Attachment = std::shared_ptr<Common::Avatar::AttachmentParts>;

    engine::Stream<engine::Unit> loadGear(const std::string& id);
    engine::Stream<engine::Unit> loadAttachments(const std::vector<std::string>& ids);
    void mount(const BlendingParts& loaded);
    void hang();
    void setSideActive(char side, bool on);

    std::string skeleton_; // a body whose joints carry the gear
    engine::Ref<engine::Object> root_;
    std::vector<std::shared_ptr<BlendingParts>> blendParts_;
    std::vector<Attachment> attachParts_;
    std::vector<std::pair<std::string, std::function<void(bool on)>>> activeProcess_;
};

class PartsViewer : public ViewerElem {
public:
    enum class PartsType { Arm, Leg, Other };

    void setup(MirelViewer& parent) override;
    void onGUI() override;
    void destroyed() override { loadDisposable_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    void load(const std::string& id, PartsType type);
    void showAnimations();
    void showSwitches();

    engine::Ref<PartsBuilder> builder_;
    std::vector<std::unique_ptr<List>> lists_;
    std::unique_ptr<List> animView_;
    std::unique_ptr<GUIMultiSelectScrollWindow> partsActiveListView_;
    std::map<std::string, std::string> idNameMap_;
    engine::Composite choices_;
    engine::Serial animChange_, switchChange_;
    PartsType currentType_ = PartsType::Other;
    std::string currentId_;
};

}
