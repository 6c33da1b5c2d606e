#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/items.h"
#include "data/staff_rules.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/tool_mgr.h"

struct ModelPlayerMemberItem;

// A piece of staff equipment, in the bag or worn.
struct GearPiece {
    std::string id;
    const vexa_table_equip* model = nullptr;
    bool in_bag = true;
    // What it adds. Work speed counts in hundredths of a percent.
    struct Line {
        int attribute = 0, value = 0;
    };
    std::vector<Line> lines;
};

// All equipment of the hospital on show.
class GearBag : public SessionModule<GearBag>, public interfaces::ToolMgr {
 public:
    // From now on it hears what the server says.
    void listen();

    // Something came, went, or is worn by somebody else.
    engine::Signal<> changed;

    // Null for one that isn't there, or no more.
    const GearPiece* find(const std::string& piece) const;
    // What lies in the bag and fits into a slot of this member, 1 to 3: the best first.
    std::vector<const GearPiece*> fitting(const ModelPlayerMemberItem& member, int slot) const;
    // Whether it could wear something where it wears nothing.
    bool isMemberCanEquip(const ModelPlayerMemberItem& member) const;

    int getEquipAttrBuffer(const std::string& piece, int attribute) override;
    int getEquipAttr(const std::string& piece, int attribute) override;
    bool isToolExist(int rune) override;
    void set_bag_list(const Value& bag) override;

 private:
    void tell();
    void get_bag_list_resp(const Value& message);
    void get_equip_update_resp(const Value& message);

    std::map<std::string, GearPiece> pieces_;
    std::vector<engine::Registration> listening_;
};
