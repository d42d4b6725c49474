/*
 * Finds the message key of a catalog line's name, description or short description in the table
 * that belongs to its category. The three Line methods at the end pass themselves to find, which
 * switches on the category and mostly hands over to the template read; upgrade items, cubes and a
 * few others take their own path. An absent table gives an empty text without a warning, whereas a
 * text that a category does not offer, or an invalid category, gives a warning and an empty text.
 */
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "tables/TableExType.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/festa/Festa_PointTableAccessor.h"
#include "tables/festa/Festa_ResourceTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/Analyze_CubeTableAccessor.h"
#include "tables/items/Analyze_Switch_TimeTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Item_ConsumeTableAccessor.h"
#include "tables/items/Item_EventTableAccessor.h"
#include "tables/items/Item_Exchange_ResourceTableAccessor.h"
#include "tables/items/Item_ExpirationTableAccessor.h"
#include "tables/items/Item_MaterialTableAccessor.h"
#include "tables/items/Item_Promo_TicketTableAccessor.h"
#include "tables/items/Item_TicketTableAccessor.h"
#include "tables/items/PresentTableAccessor.h"
#include "tables/items/ResourceTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"

namespace {

using Category = CatalogTableAccessor::Category;
using Line = CatalogTableAccessor::Line;
// Selects which of the three texts is wanted, so that one switch over the categories serves all
// three Line methods.
enum Text { Name, Desc, ShortDesc };

// Warns and gives an empty text in one expression, so that a case of find can return it directly.
std::string missing(const char* what) {
    Diagnostics::Error::warn(what);
    return "";
}

// Works for a table that has getName, getDesc and getShortDesc, all taking the line's id. The
// three calls are compiled whichever text is asked for, so a table without one of them needs its
// own case in find.
template <class Table>
std::string read(const Line& line, Text text) {
    auto table = Singleton<Table>::Instance();
    if (!table) return "";
    switch (text) {
    case Name: return table->getName(line.id);
    case Desc: return table->getDesc(line.id);
    default: return table->getShortDesc(line.id);
    }
}

// Upgrade items come as a whole line with plain fields instead of getters, so read does not fit.
// Here both the table and the line can be null, and either gives an empty text.
std::string readItem(const Line& line, Text text) {
    auto table = Singleton<Gradeup_ItemTableAccessor>::Instance();
    const Gradeup_ItemTableAccessor::Line* item = table ? table->get(line.id) : nullptr;
    if (!item) return "";
    return text == Name ? item->name : text == Desc ? item->desc : item->shortDesc;
}

// From a given moment on the descriptions of a cube are others, never its name.
std::string readCube(const Line& line, Text text) {
    auto later = Singleton<Analyze_Switch_TimeTableAccessor>::Instance();
    // The name is settled first, so it never depends on the switch table. A cube without a row
    // there also keeps its ordinary texts.
    if (text == Name || !later || !later->containsKeyHash(line.id)) return read<Analyze_CubeTableAccessor>(line, text);
    std::string moment = later->getSwitchDateTime(line.id);
    // The date is tested before it is converted; one that cannot be parsed is reported, and the
    // cube falls back to its ordinary texts.
    if (!TableExType::isParse(moment)) {
        Diagnostics::Error::warn("analyze_switch_time: no date: " + moment);
    } else if (TableExType::stringToDateTime(moment) < Timer::ServerClock::CurrentJP()) {
        return text == Desc ? later->getDesc(line.id) : later->getShortDesc(line.id);
    }
    return read<Analyze_CubeTableAccessor>(line, text);
}

// A new category needs a case here, or its lines end in the default with a warning and no text.
std::string find(const Line& line, Text text) {
    switch (line.category) {
    case Category::Resource: return read<ResourceTableAccessor>(line, text);
    case Category::ExResource: return read<Item_Exchange_ResourceTableAccessor>(line, text);
    case Category::UpgItem: return readItem(line, text);
    case Category::Character: {
        auto table = Singleton<Chara_BaseTableAccessor>::Instance();
        // Characters have no separate short description here: a request for ShortDesc gets the
        // same text as Desc.
        return !table ? "" : text == Name ? table->getName(line.id) : table->getDesc(line.id);
    }
    case Category::WeaponS:
    case Category::WeaponL: return read<Weapon_BaseTableAccessor>(line, text);
    case Category::EquipA:
    case Category::EquipL: return read<Equipment_BaseTableAccessor>(line, text);
    case Category::Costume: return read<Costume_BaseTableAccessor>(line, text);
    case Category::Accessory: return read<Accessory_BaseTableAccessor>(line, text);
    case Category::Memoca: return read<MemocaTableAccessor>(line, text);
    case Category::Present:
    case Category::ExpPresent: return read<PresentTableAccessor>(line, text);
    case Category::RecycleOpt:
        return missing(text == Name ? "Recycle_OptionTableAccessor.getNameが未実装"
                                    : "Recycle_OptionTableAccessor.getDescが未実装");
    case Category::Cube: return readCube(line, text);
    case Category::Title: return read<Title_BaseTableAccessor>(line, text);
    case Category::Consume: return read<Item_ConsumeTableAccessor>(line, text);
    case Category::Event: return read<Item_EventTableAccessor>(line, text);
    case Category::Material: return read<Item_MaterialTableAccessor>(line, text);
    case Category::ExpTicket: return read<Item_ExpirationTableAccessor>(line, text);
    case Category::Ticket: return read<Item_TicketTableAccessor>(line, text);
    case Category::FestaPt: return read<Festa_PointTableAccessor>(line, text);
    case Category::FestaRsc: return read<Festa_ResourceTableAccessor>(line, text);
    case Category::PromoTicket: {
        auto table = Singleton<Item_Promo_TicketTableAccessor>::Instance();
        // Item_Promo_TicketTableAccessor declares a name but no descriptions, so only the name is
        // looked up and the other two requests warn.
        if (text == Name) return table ? table->getName(line.id) : "";
        return missing(text == Desc ? "Promo_TicketTableAccessor.getDescが未実装"
                                    : "Promo_TicketTableAccessor.getShortDescが未実装");
    }
    case Category::ArbeitPrj: return read<Arbeit_ProjectTableAccessor>(line, text);
    case Category::SpSkill: {
        auto table = Singleton<SkillactiveTableAccessor>::Instance();
        // Tested before the table is used, so the warning comes even when the skill table is
        // absent.
        if (text == ShortDesc) return missing("SpSkillのgetShortDescが未実装");
        return !table ? "" : text == Name ? table->getName(line.id) : table->getDesc(line.id);
    }
    case Category::UnlockItem: return missing("invalid category:UnlockItem");
    // The category is a plain cast of the stored number, so values outside the enum do arrive
    // here; a stored 45, say, warns with "invalid category:45". The temporary string lives until
    // missing has returned, which keeps the pointer valid.
    default: return missing(("invalid category:" + std::to_string(static_cast<int>(line.category))).c_str());
    }
}

}

std::string CatalogTableAccessor::Line::getName() const { return find(*this, Name); }
std::string CatalogTableAccessor::Line::getDesc() const { return find(*this, Desc); }
std::string CatalogTableAccessor::Line::getShortDesc() const { return find(*this, ShortDesc); }
