/*
 * Makes up requests as a careless or lying game might send them. It starts from an example or from
 * a request that worked before and often spoils one field. The ids it may name are kept in one
 * table: those of the game's data are filled in once, those of the players' own things whenever
 * look is called. So look comes before the first request, next makes one, and remember keeps those
 * that the caller found to work. All draws come from one generator, so the same seed and the same
 * calls should lead to the same requests.
 */
#include "server/liar.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <variant>

#include "data/devices.h"
#include "data/expansions.h"
#include "data/items.h"
#include "data/patients.h"
#include "data/possessions.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/staff.h"
#include "data/unions.h"
#include "data/visitors.h"
#include "framework/serialize.h"

namespace {

// What a game sends when it changes something. A value is one of those between the strokes: a number between
// two, a name of something that the liar knows, or the word itself. What stands in brackets is a list of up
// to four, with "=" for records or for the keys of a table; in parentheses stands a single record.
constexpr std::string_view examples[] = {
    "ad_gain_reward pos=1-2",
    "ad_prepare_reward pos=1-2",
    "ad_to_sundry id=1-15",
    "chat_send_union msg=(tp=3|5|13|15,msg=Hello|1)",
    "chat_send_world msg=(tp=10|11|12|14,msg=Hello|1)",
    "fb_add_invide_friend rs=[Anna|Ben]",
    "fb_bind id=12345",
    "fb_find_byname fb_id=12345",
    "inform_somebody pid=players msg=Hello",
    "shield_somebody pid=players",
    "union_notice_edit msg=(msg=Hello)",
    "competion_accept_quest pos=1-3",
    "competion_retry pos=1-3",
    "tournament_result action=s|f num=1-2 bid=rooms t_id=staff m=diseases",
    "achievement_progress a_type=1-61",
    "active_member_execsive m_id=staff",
    "add_more_patient tp=1-3",
    "add_msg_log id=1-9 attr1=1-9",
    "add_pass_progress tp=1-33 add_num=1",
    "add_union_black black_pid=players",
    "addtoparking id=cars pos=1-4",
    "apply_union union_id=unions",
    "batch_sell items=[gear]",
    "begin_stage_match step=1-3 tp=0-2 attempt=0-2",
    "bind_statue id=devices mem_id=staff",
    "build_active id=rooms",
    "build_create tp=room_types x=10-60 y=10-60 dr=f|b|l|r t=yes",
    "build_killcd id=rooms",
    "build_remove id=rooms",
    "build_update id=rooms il=1",
    "build_update id=rooms px=10-60 py=10-60 dr=f|b|l|r part=1-2 parts=2",
    "build_update id=rooms px=10-60 py=10-60 dr=f|b|l|r",
    "build_update id=rooms w=wallpapers",
    "build_upgrade bid=rooms lv=0-2",
    "build_upgrade_cancel bid=rooms lv=1-3",
    "build_upgrade_cd bid=rooms",
    "build_upgrade_finished bid=rooms",
    "buy_build_wall w_id=wallpapers",
    "buy_car id=cars",
    "buy_egg egg_type=1-4",
    "buy_party_item item=1-10",
    "car_trip_report pos=1-4 event=1-2 carid=cars model=300600",
    "caught_rabbit id=1-9",
    "change_exp mid=staff t_mid=staff",
    "change_member_name m_id=staff name=Anna|Ben color=1-4",
    "buy_supperpass season=seasons",
    "clear_pass_reward m_id=kinds_of_staff season=seasons",
    "clear_over c_id=staff r_id=litter r_table=[litter]",
    "create_rubbish r_t=[t=0-9,x=0-9999,y=0-9999,z=90-95]",
    "create_union "
    "info=(name=Larks|Owls|Doves,type=1-3,level_limit=1-85,lang=1-13,icon=1-168,icon_bg=1-15,icon_color=1-4)",
    "cure_patient_add m=diseases",
    "daily_login_reward day=1-3",
    "daily_quest_reward pos=1-3",
    "del_union_black black_pid=players",
    "device_create tp=device_types px=10-60 py=10-60 t=yes",
    "device_delete id=devices",
    "device_repair gold=1 list=[device_types=[devices]]",
    "device_update id=devices il=1",
    "device_update id=devices px=10-60 py=10-60",
    "devices_refresh did=devices dtp=device_types",
    "distribute_exp t_id=staff num=1-30",
    "donate_gem_to_card card=b|y|p num=1-9",
    "edit_union info=(des=Hello,type=1-3,level_limit=1-9,lang=1-13)",
    "edit_union info=(icon=1-168,icon_bg=1-15,icon_color=1-4)",
    "equip_dress equip=gear member=staff pos=1-3",
    "equip_drop item=finds|60001-60003",
    "equip_enchant equip=gear pos=1-3 trans=yes",
    "equip_enchant10 equip=gear pos=1-3 tp=0-2",
    "equip_makeholes equip=gear pos=2-3",
    "equip_undress equip=gear",
    "exchange_account wanted=players",
    "exchange_unionkey box=1-3",
    "exchange_rewards ori=60008 id=1-9",
    "expansion_visit_done type=1-2",
    "finish_pass_quest index=1-21 season=seasons",
    "festival_drop id=60008",
    "finish_stage step=1-3 time=5|60|600 restart=1|2|3|4 attempt=0-2",
    "gem_to_card card=b|y|p num=1-9",
    "get_expansion_buy id=expansions cakes=yes",
    "get_expansion_buy id=expansions",
    "get_head head=1-20",
    "get_item_consume item_id=450|460 item_num=1",
    "get_pass_reward tp=1-2 index=1-40 m_id=kinds_of_staff season=seasons",
    "get_daily_reward t=1-2",
    "get_package action=1-2 group=0-6 tp=1-6",
    "get_questsystem_reward qid=quests",
    "get_recruit id=candidates|kinds_of_staff t=yes",
    "get_special_reward id=1-9",
    "get_stage_info slept=1-9999",
    "get_stage_rank step=1-45",
    "get_switch_scene id=expansions",
    "get_sys_reward type=1 id=letters",
    "get_system_reward type=1-2 r_type=1-4",
    "get_target_filled t_pid=players",
    "get_target_reward targetid=goals",
    "get_union_black tp=1-2",
    "get_union_member_list union_id=unions",
    "get_union_reward pos_list=[pos=1-7,index=1-2]",
    "gold_convert_money num=packs",
    "gongxian_gold add_gold=1-99",
    "heard number=1-9 waits=yes|no",
    "hospital_broke_action action=party|salary|bust",
    "hospital_name h_name=Seaside|Hillside|Lakeside",
    "inspection_reward action_type=1 item_id=60000-60010 id=verdicts",
    "inspection_reward action_type=2 item_id=60001-60003",
    "inspection_reward action_type=6 item_id=60004-60006",
    "item_grant m_id=60005 m_type=1 m_num=1-9999",
    "item_grant m_id=60005",
    "item_grant m_id=finds|60001-60003",
    "join_union type=1-2 union_id=unions apply_pid=players",
    "kick_member m_pid=players",
    "kill_quest_cd pos=1-12",
    "member_action action=1-2 m_id=staff",
    "member_action_585 m_id=staff",
    "member_place_update mem_id=staff room_id=rooms x=10-60 y=10-60 a3=0-99",
    "member_place_update mem_id=staff salary=1",
    "member_values r_t=[mem_id=staff,a1=0-99,a3=0-99]",
    "memberfire id=staff",
    "offline_mode mode=0-1",
    "patient_leave_log model=patients out_type=1-2 reasion=1-7 fenxi=1-14 room=room_types",
    "polish10_select index=1-10 item=gear pos=1-3",
    "promote_member m_pid=players title=2-3",
    "qiuqiu_clear_rublish rid=litter",
    "read_email id=letters",
    "read_msg msg_id=1-9",
    "reception_done mem_id=staff bid=rooms m=200006",
    "red_package_reward id=1-9",
    "refuse_apply union_id=unions apply_pid=players",
    "remove_msg msg_id=1-9",
    "removeall_msg newest=1-9",
    "remove_polish10 item=gear",
    "remove_union_quest pos=1-12 q_id=union_quests",
    "rename_union name=Larks|Owls|Doves",
    "reply_msg m_id=players msg=Hello",
    "resset_relation cmd=1-3 rt=[rooms=staff]",
    "role_event action=c|s|d|e|g|r t=p t_id=staff bid=rooms m=200006|diseases model=300600 num=1-2 "
    "event=0-11",
    "rune_create r_id=runes",
    "safe_over_search target_pid=players",
    "safe_over_update t=1-2",
    "save_control_buffer speed=1-7 hp=1-7 state=1-2",
    "search_union name=a|Owls lang=1|8",
    "sell_bag_item tp=1 item=gear",
    "sell_bag_item tp=2 item=items|runes num=1-3",
    "set_newbie_progress num=70000-70029",
    "set_person_saygood o_pid=players",
    "shield_persion t_pid=players",
    "special_cleaner_clear c_id=staff",
    "staff_room_link key=rooms v=staff",
    "start_gamble action_type=0-1",
    "start_gang_quest pos=1-12 q_id=union_quests",
    "strategy_add id=staff t=1003|1004 m=1 rate=1-99",
    "strategy_remove id=1-9",
    "study state=1 room_id=rooms m_id=staff time=1-9 study_room_type=room_types",
    "study state=2 m_id=staff study_room_type=room_types cancle=yes",
    "study_cancle_cd m_id=staff study_room_type=room_types",
    "study_remove_skill m_id=staff study_room_type=room_types",
    "summer_start star=1-12 patient_data=[model_id=patients,s_data=[1000=1-3]]",
    "summer_buy_item item=1-6",
    "summer_update",
    "switch_leader m_pid=players",
    "tech_create tech_id=research",
    "tech_god_service tech_id=research t_id=research",
    "tech_gold_active tech_id=research",
    "transfer_patient_accept transfer_id=1-9 model_id=patients",
    "transfer_patient_send model_id=patients event=0-5 face=0-3",
    "unlock_dorm dorm_index=1-3",
    "unlock_dorm_room dorm_index=1-3",
    "update_cd tp=1-3 id=rooms item=home_cdx|home_cdz|home_cdd",
    "update_dorm_info tp=0-1 dorm_index=1 pos=1-8 role_id=staff",
    "update_parking policy=1-5 pos=1-4",
    "upgrade_member_execsive m_id=staff",
    "upgrade_pass_lv season=seasons",
    "urgent_help_create id=1-3 h_id=emergencies d_id=patients jjjy=0-1",
    "urgent_help_progress id=1-3 f_num=1-9",
    "urgent_help_reward id=1-3",
    "urgent_help_store pos=1-3 model=patients",
    "use_box box_id=100001-100044",
    "use_expbook item=60011-60015 m_id=staff",
    "use_gem tp=1-6 num=1-9",
    "zone_all_unlock pid=players",
    "zone_unlock z_id=90-95",
    "zqbuy_item item=1-5",
};

// These have fields, and change nothing by them: they only ask, or take what is theirs whatever the fields
// say.
constexpr std::string_view questions[] = {
    "get_meterials",         "daily_login",     "get_gamble_info",
    "get_gamble_reward",     "get_pass_match",  "get_person_build",
    "get_person_device",     "get_person_info", "get_person_member",
    "get_person_tech",       "get_polish10",    "get_rabbit",
    "get_safe_over",         "get_urgetn_num",  "home_main",
    "multi_account",         "rubbish_list",    "setcarcd",
    "tech_active",           "tech_cancel",     "tech_killcd",
    "upload_hospital_score", "quit_union",
};

// Texts at the borders of what a number can be: 2147483648 is one more than 32 bits with a sign
// hold, the long negative one is the least of 64 bits, and above 9007199254740992 a double no
// longer holds every whole number. The rest are a fraction, words that are no numbers, an opening
// without an end and a byte that is no valid UTF-8.
constexpr std::string_view edges[] = {
    "",    "0",   "-1", "1",  "2147483648", "-9223372036854775808", "9007199254740992", "1e308",
    "nan", "0.5", "x",  "{{", "\xff"};

// Takes the text up to the next end sign that stands outside all brackets, and leaves in text what
// follows that sign. From "a=[b,c],d" a cut at the comma takes "a=[b,c]" and leaves "d". If there
// is no such sign, it takes everything and leaves nothing, which is how the loops that call it
// come to their end.
std::string_view cutAt(std::string_view& text, char end) {
    // Counts the brackets that are open. Both kinds share one count, so the examples must close
    // them properly.
    int depth = 0;
    std::size_t place = 0;
    for (; place < text.size() && (text[place] != end || depth > 0); ++place)
        depth += text[place] == '[' || text[place] == '('   ? 1
                 : text[place] == ']' || text[place] == ')' ? -1
                                                            : 0;
    const auto taken = text.substr(0, place);
    // The sign itself goes too. At the end of the text there is none, and without the limit one
    // character too many would be removed.
    text.remove_prefix(std::min(text.size(), place + 1));
    return taken;
}

// Works for any table whose rows have a numeric id. The ids become texts because the words of the
// examples are texts too.
template <class Row>
std::vector<std::string> idsOf() {
    std::vector<std::string> ids;
    for (const auto& row : Row::all()) ids.push_back(std::to_string(row.id));
    return ids;
}

// As the wire takes it: of a number that it doesn't take, nothing is left.
Value fitting(FieldType type, const Value& value) {
    // Two to the power of 53, up to which a double holds every whole number.
    constexpr double largest = 9007199254740992;
    // Only the word "yes" is true; any other, an edge value too, becomes false.
    if (type == FieldType::boolean) return value.bytes() == "yes";
    // A field of text can't hold a table, so lists and records are packed into a text first.
    if (type == FieldType::string) return value.isTable() ? Value(serialize(value)) : value;
    const double number = value.number();
    // Fractions are cut off, so 0.5 becomes 0. A value that is not a number fails the comparison
    // and is dropped like one that is too large.
    return std::abs(number) <= largest ? Value(std::trunc(number)) : Value();
}

}  // namespace

// Searches all features in turn. An unknown name throws, with the name as the message, so a
// misspelt request in a test is noticed at once.
const server::Handler& handlerOf(std::string_view request) {
    for (const server::Feature* feature : server::allFeatures()) {
        for (const server::Handler& handler : feature->parts.handlers) {
            if (handler.request == request) return handler;
        }
    }
    throw std::invalid_argument(std::string(request));
}

Liar::Liar(unsigned seed) : random_(seed) {
    TestServer::protocol();
    // Only handlers that take a player are collected, so whoever sends these requests must be
    // logged in.
    for (const server::Feature* feature : server::allFeatures()) {
        for (const server::Handler& handler : feature->parts.handlers) {
            // The others let somebody in, and stand in the tests of the login.
            if (std::holds_alternative<void (*)(server::Player&, const Value&)>(handler.handle))
                requests_.push_back(handler.request);
        }
    }
    // These ids come from the game's tables and stay as they are. "finds" are the kinds of
    // equipment that exist, whereas "gear", which look adds, are pieces that somebody owns.
    known_ = {{"room_types", idsOf<RoomTypeRow>()},
              {"device_types", idsOf<DeviceRow>()},
              {"kinds_of_staff", idsOf<EmployeeRow>()},
              {"diseases", idsOf<DiseaseRow>()},
              {"patients", idsOf<PatientRow>()},
              {"items", idsOf<ItemRow>()},
              {"finds", idsOf<GearRow>()},
              {"runes", idsOf<RuneRow>()},
              {"expansions", idsOf<ExpansionRow>()},
              {"cars", idsOf<VehicleRow>()},
              {"wallpapers", idsOf<WallpaperRow>()},
              {"packs", idsOf<CoinPackRow>()},
              {"verdicts", idsOf<VerdictRow>()},
              {"research", idsOf<ResearchRow>()},
              {"goals", idsOf<GoalRow>()},
              {"quests", idsOf<MainQuestRow>()},
              {"emergencies", idsOf<EmergencyRow>()},
              {"union_quests", idsOf<UnionQuestRow>()}};
}

// Must run before the first request is made: until then a word like "staff" is not known and would
// be sent as it stands. It should run again when the players' things have changed, or the requests
// name what is gone.
void Liar::look(const std::vector<server::Player>& players) {
    // Collects the ids of all players under one name, so a request may well name something that
    // belongs to somebody else. Each query takes the player as its only parameter and gives one
    // column of numbers.
    const auto learn = [&](const char* name, server::Sql sql) {
        Names& ids = known_[name];
        // The old ids have to go first, or those of things sold or removed would stay and the
        // others would be listed twice.
        ids.clear();
        for (const server::Player& player : players) {
            for (const auto id : player.database.all<std::int64_t>(sql, player.id))
                ids.push_back(std::to_string(id));
        }
    };
    learn("players", "SELECT player FROM hospital WHERE player = ?");
    learn("staff", "SELECT id FROM member WHERE player = ?");
    learn("rooms", "SELECT id FROM room WHERE player = ?");
    learn("devices", "SELECT id FROM device WHERE player = ?");
    learn("gear", "SELECT id FROM gear WHERE player = ?");
    learn("seasons", "SELECT begins FROM season_pass WHERE player = ?");
    learn("letters", "SELECT id FROM letter WHERE player = ?");
    learn("litter", "SELECT id FROM litter WHERE player = ?");
    learn("unions", "SELECT home FROM union_member WHERE player = ?");
    // Whoever has been hired is no longer a candidate.
    learn("candidates", "SELECT kind FROM candidate WHERE player = ? AND NOT hired");
}

// Keeps the two lists above complete as requests are added. It names those whose fields say
// something but which stand in neither list, and also those that stand in both.
std::vector<std::string_view> Liar::withoutExample() const {
    std::vector<std::string_view> names;
    for (const std::string_view name : requests_) {
        const bool has_example = std::ranges::any_of(examples, [name](std::string_view example) {
            // The whole first word is compared; an example without fields has no blank and is
            // taken as it is.
            return example.substr(0, example.find(' ')) == name;
        });
        const auto& fields = TestServer::protocol().c2s.find(name)->fields.fields();
        // A request that has only these two fields needs no example.
        const bool says_something = std::ranges::any_of(
            fields, [](const RecordField& field) { return field.name != "pid" && field.name != "report"; });
        const bool is_question = std::ranges::count(questions, name) > 0;
        // Equal means in both lists or in neither; exactly one of them is right.
        if (says_something && has_example == is_question) names.push_back(name);
    }
    return names;
}

// Turns the words of an example into a value, calling itself for what stands inside brackets.
// "[t=0-9,x=0-9999]" may become three records, each with its own t and x, and "[gear]" a plain
// list of ids.
Value Liar::read(std::string_view words) {
    const bool is_record = words.starts_with('(');
    // Without brackets it is a single value.
    if (!is_record && !words.starts_with('[')) return readOne(words);
    // Takes off the outer pair of brackets.
    words = words.substr(1, words.size() - 2);
    Value list = Value::table();
    // A record is read once, a list nought to four times, so empty lists occur too.
    for (auto left = is_record ? 1 : random_() % 5; left > 0; --left) {
        Value entry = Value::table();
        // Begins again with the same words for each entry, so each draws its values anew.
        for (std::string_view rest = words; !rest.empty();) {
            std::string_view one = cutAt(rest, ',');
            // Leaves in one what follows the "=", which is nothing if there is none.
            const std::string_view key = cutAt(one, '=');
            if (one.empty()) {
                // Without a key the entry is no record but the value itself.
                entry = read(key);
            } else if (known_.contains(key)) {
                list.set(readOne(key), read(one));
            } else {
                entry.set(key, read(one));
            }
        }
        if (is_record) return entry;
        // Where the pairs went straight into the list, the entry has stayed empty and must not be
        // added as well.
        if (!entry.isTable() || entry.size()) list.add(entry);
    }
    return list;
}

// Draws one of the words between the strokes first and only then looks at what it means: a known
// name, a range or the word itself. So "finds|60001-60003" gives each of the two the same weight,
// however many finds there are.
Value Liar::readOne(std::string_view words) {
    std::vector<std::string_view> choice;
    while (!words.empty()) choice.push_back(cutAt(words, '|'));
    const std::string one(any(choice));
    // A name without any ids gives "0", since there is nothing to draw from.
    if (const auto found = known_.find(one); found != known_.end())
        return found->second.empty() ? "0" : any(found->second);
    const auto stroke = one.find('-');
    // A minus at the start belongs to a number and makes no range.
    if (stroke == one.npos || stroke == 0) return one;
    // stoi stops at the minus, so "10-60" gives 10 and then 60. A word with a minus further in
    // must be such a range, or stoi throws.
    const int first = std::stoi(one), last = std::stoi(one.substr(stroke + 1));
    // Both ends may be drawn: for 10 and 60 the remainder lies between 0 and 50. The last number
    // must not be smaller than the first.
    return std::to_string(first + static_cast<int>(random_() % static_cast<unsigned>(last - first + 1)));
}

// Makes a request as a proper game would send it, after one of its examples drawn at random.
// Fields that the example doesn't name stay unset.
Liar::Request Liar::honest(std::string_view name) {
    std::vector<std::string_view> own;
    for (const std::string_view example : examples) {
        // The blank belongs to the comparison: without it "build_upgrade" would also take the
        // examples of "build_upgrade_cd".
        if (example.starts_with(std::string(name) + " ")) own.push_back(example.substr(name.size() + 1));
    }
    Request request{name, Value::table()};
    // Requests that only ask, and those without fields, are sent empty.
    if (own.empty()) return request;
    const RecordType& fields = TestServer::protocol().c2s.find(name)->fields;
    for (std::string_view rest = any(own); !rest.empty();) {
        // Fields are parted by blanks, so a word outside brackets can't contain one.
        std::string_view one = cutAt(rest, ' ');
        const std::string_view field = cutAt(one, '=');
        const auto known = std::ranges::find(fields.fields(), field, &RecordField::name);
        EXPECT_NE(known, fields.fields().end()) << name << " has no " << field;
        // Brings the value into the type that the protocol has for this field, as all words are
        // texts until here.
        request.fields.set(field, fitting(known->type, read(one)));
    }
    return request;
}

// Gives an edge value, an id of any kind or the value unchanged. The id need not suit the field: a
// room's may land where a member is asked for, which is a number that exists but means something
// else.
Value Liar::spoil(const Value& value) {
    if (chance(2)) return any(edges);
    auto all = known_.begin();
    // The names can't be reached by index, so the iterator walks a random number of steps.
    std::advance(all, random_() % known_.size());
    // The check for an empty list comes first, as nothing can be drawn from it.
    return all->second.empty() || chance(4) ? value : Value(any(all->second));
}

// Decided by the protocol, not by what this request has filled in.
bool Liar::Request::isReport() const {
    const auto& all = TestServer::protocol().c2s.find(name)->fields.fields();
    return std::ranges::count(all, "report", &RecordField::name) > 0;
}

Liar::Request Liar::next() {
    const auto name = any(requests_);
    // The first use of a name creates an empty list here.
    const auto& worked = worked_[name];
    // As long as nothing has worked for this name, only an example can serve as the start.
    Request request = worked.empty() || chance(2) ? honest(name) : Request{name, any(worked)};
    const auto& fields = TestServer::protocol().c2s.find(name)->fields.fields();
    // Some requests go out unspoiled, so that there are some that can work and be remembered.
    if (fields.empty() || chance(2)) return request;
    const RecordField& field = any(fields);
    // At most one field is spoiled, either emptied or replaced, while the others stay as they
    // were. The new value is fitted again, because an edge value is a text whatever the field's
    // type.
    request.fields.set(field.name,
                       chance(4) ? Value() : fitting(field.type, spoil(request.fields[field.name])));
    return request;
}

// The caller decides what has worked; this only stores the fields under the request's name, for
// next to start from.
void Liar::remember(const Request& request) {
    auto& worked = worked_[request.name];
    constexpr std::size_t enough = 20;
    // Up to twenty are simply added.
    if (worked.size() < enough) return worked.push_back(request.fields);
    // After that a new one takes the place of a random old one, so the memory stays small but
    // keeps changing with the players' state.
    worked[random_() % enough] = request.fields;
}
