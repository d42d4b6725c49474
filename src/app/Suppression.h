#pragma once
#include "core/ServiceLocator.h"
#include "engine/Component.h"
#include <map>

namespace WebApi::Decoder {
class CommonMaintenanceStatusType;
namespace Api::Server {
class MaintenanceStatus;
}
}

namespace Common {

// The server can take single features out of service for a while. Screens ask here before they open one.
class Suppression : public engine::Component {
public:
    // The server's numbers. Those that no screen asks for close nothing.
    enum class Mode {
        Gacha = 2,
        Item, // 3: nothing
        Multi,
        Event,
        SpecialEvent, // 6: nothing
        Quest,
        Party,
        ArmaList, // 9: nothing
        CharaList,
        SenarioList,
        Analyze,
        Laboratory,
        Hanger, // 14: nothing
        Frontier,
        Festa,
        AprilFool
    };
    enum class CodeType { Ok, Invalid, Maintenance };
    using Record = WebApi::Decoder::CommonMaintenanceStatusType;

    static engine::Ref<Suppression> Instance() { return ServiceLocator<Suppression>::Instance(); }

    // Stages can be played; from the first such service on.
    static inline bool isEnablePlayStage_g = false;

    bool isEnable(Mode mode) const { return getStatus(mode) == CodeType::Ok; }
    CodeType getStatus(Mode mode) const;
    CodeType getStatusServer(Mode mode) const; // as its window says, by the server's clock now
    const Record* getParam(Mode mode) const;   // null: the server says nothing about it
    bool isEnableAprilFoolEvent(int64_t nowTime) const;

    // Takes the place of all it was told before. False for an answer that isn't there.
    bool update(const WebApi::Decoder::Api::Server::MaintenanceStatus& status);

    void created() override { isEnablePlayStage_g = true; }
    Suppression();
    ~Suppression() override;

private:
    std::map<int, Record> statuses_; // by the server's number; of two for one the last counts
};

}
