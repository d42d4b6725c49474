/*
 * Gives one fixed object for each family of quests and finds the table accessors that go with it.
 * A lookup by number ends at one of eight static objects, and the address of that object then
 * tells whose table is open. Chapter, section and level tables have one slot each, which a request
 * from another type overwrites, while stage tables gather in a map and stay open. Several types
 * share a kind of table and some have none, so callers must be ready for null.
 */
#include "screens/quest/QuestType.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include <map>

namespace Pages::Frame::QuestTop {

// What is open. A restart closes it, since the tables may be others after that.
struct QuestType::Tables {
    template <class T>
    struct Slot {
        const QuestType* owner = nullptr;
        std::shared_ptr<const T> table;

        // Hands back the held table while the same type asks, else replaces it through open. A
        // null result is not kept as an answer, so a type without a table calls open each time.
        // Going from SingleQuest to SingleTutorial opens anew too, though both use the same
        // accessor class.
        const std::shared_ptr<const T>& get(const QuestType& type, std::shared_ptr<const T> (*open)(IdxT)) {
            if (table && owner == &type) return table;
            // A caller that still holds the old pointer keeps the old table alive beyond this.
            table = nullptr; // two never lie in memory beside each other
            owner = &type;
            return table = open(type.idx_);
        }
    };
    Slot<Quest_ChapterTableAccessor> chapters;
    Slot<Quest_SectionTableAccessor> sections;
    Slot<Quest_LevelTableAccessor> levels;
    std::map<IdxT, Stages> stages;
};

const QuestType* QuestType::of(IdxT idx) {
    // These live as long as the program, so pointers to them can be kept and compared.
    static constexpr QuestType all[]{QuestType(IdxT::SingleQuest),    QuestType(IdxT::SingleEvent),
                                     QuestType(IdxT::SingleTutorial), QuestType(IdxT::FrontierQuest),
                                     QuestType(IdxT::FrontierEvent),  QuestType(IdxT::FrontierStory),
                                     QuestType(IdxT::MultiEvent),     QuestType(IdxT::MultiQuest)};
    for (const QuestType& each : all)
        if (each.idx_ == idx) return &each;
    return nullptr;
}

const QuestType* QuestType::getFromIndex(int64_t index) {
    // The number must survive the cut to 32 bits unchanged, or 4294967297 would become 1 and could
    // pass for a type.
    const QuestType* found = index == int32_t(index) ? of(IdxT(index)) : nullptr;
    if (!found) Diagnostics::Error::warn("invalid index :" + std::to_string(index));
    return found;
}

QuestType::Chapters QuestType::ChapTbl() const {
    return Singleton<Tables>::Instance()->chapters.get(*this, [](IdxT type) -> Chapters {
        switch (type) {
        case IdxT::SingleQuest:
        case IdxT::SingleTutorial:
        case IdxT::FrontierStory: return std::make_shared<Story_Quest_ChapterTableAccessor>();
        case IdxT::SingleEvent:
        case IdxT::FrontierEvent:
        case IdxT::MultiEvent:
        case IdxT::MultiQuest: return std::make_shared<Update_Quest_ChapterTableAccessor>();
        // The one family without chapters. SecTbl and LvTbl have nothing for all three frontier
        // types.
        case IdxT::FrontierQuest: break;
        }
        return nullptr;
    });
}

QuestType::Sections QuestType::SecTbl() const {
    return Singleton<Tables>::Instance()->sections.get(*this, [](IdxT type) -> Sections {
        switch (type) {
        case IdxT::SingleQuest:
        case IdxT::SingleTutorial: return std::make_shared<Story_Quest_SectionTableAccessor>();
        case IdxT::SingleEvent: return std::make_shared<Update_Ev_Sgl_Quest_SectionTableAccessor>();
        case IdxT::MultiEvent: return std::make_shared<Update_Ev_Mlt_Quest_SectionTableAccessor>();
        case IdxT::MultiQuest: return std::make_shared<Update_Quest_SectionTableAccessor>();
        default: return nullptr;
        }
    });
}

QuestType::Levels QuestType::LvTbl() const {
    return Singleton<Tables>::Instance()->levels.get(*this, [](IdxT type) -> Levels {
        switch (type) {
        case IdxT::SingleQuest:
        case IdxT::SingleTutorial: return std::make_shared<Story_Quest_LevelTableAccessor>();
        case IdxT::SingleEvent: return std::make_shared<Update_Ev_Sgl_Quest_LevelTableAccessor>();
        case IdxT::MultiEvent: return std::make_shared<Update_Ev_Mlt_Quest_LevelTableAccessor>();
        case IdxT::MultiQuest: return std::make_shared<Update_Quest_LevelTableAccessor>();
        default: return nullptr;
        }
    });
}

QuestType::Stages QuestType::StgTbl() const {
    // The entry is made empty on first use and then filled through this reference, so each type
    // opens its stage table once.
    Stages& stages = Singleton<Tables>::Instance()->stages[idx_];
    if (stages) return stages;
    switch (idx_) {
    case IdxT::SingleQuest:
    case IdxT::SingleTutorial: return stages = std::make_shared<Stage_Data_StoryTableAccessor>();
    case IdxT::SingleEvent: return stages = std::make_shared<Stage_Data_Update_Ev_SglTableAccessor>();
    case IdxT::MultiEvent: return stages = std::make_shared<Stage_Data_Update_Ev_MltTableAccessor>();
    case IdxT::MultiQuest: return stages = std::make_shared<Stage_Data_UpdateTableAccessor>();
    case IdxT::FrontierQuest:
    case IdxT::FrontierEvent:
    case IdxT::FrontierStory: return stages = std::make_shared<Stage_Data_FrontierTableAccessor>();
    }
    return nullptr;
}

}
