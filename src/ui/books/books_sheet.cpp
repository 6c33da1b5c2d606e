/*
 * Opens the windows of the hospital's books on made-up figures. The tell functions hand
 * ServerMessages the kind of tables a server would send, so the records are filled by messages and
 * not set directly. The order matters: first the record is called up, then the message is
 * dispatched, and only then does the window open and read the record.
 */
#include "ui/books/books_sheet.h"

#include <cstdint>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/daily_bill.h"
#include "app/progress/disease_record.h"
#include "app/progress/staff_history.h"
#include "app/views/books_page.h"
#include "app/views/windows.h"
#include "data/day.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

void tell(const char* message, const Value& fields) {
    ServerMessages::getInstance().dispatch(message, fields);
}

void tellHospital() {
    HospitalInfo::getInstance().begin();
    tell("home_main_info", {{"rt", serialize({{"hl", 12},
                                              {"hn", "Sunny Hill"},
                                              {"h_exp", 12400},
                                              {"m_val", 1284500},
                                              {"hpsn", 1620},
                                              {"hpdn", 24},
                                              {"hpen", 131},
                                              {"hpgn", 9}})}});
}

// Each disease gets two thirds of the visitors of the one before, rounded down: 640, 426, 284 and
// so on to 16 for the tenth. The share of cured follows from the id and lies between 3 and 9
// tenths. For 200000 the remainder by 7 is 3, so 640 * 6 / 10 = 384 are cured.
void tellDiseases() {
    DiseaseRecord::getInstance().begin();
    Value list = Value::table();
    int visitors = 640;
    for (const int disease :
         {200000, 200001, 200003, 200006, 200010, 200011, 201000, 201001, 201002, 201004}) {
        list.set(std::to_string(disease), {{"income", visitors},
                                           {"succ", visitors * (disease % 7 + 3) / 10},
                                           {"dead", disease % 5},
                                           {"money", visitors * 24}});
        visitors = visitors * 2 / 3;
    }
    tell("get_disease_count_resp", {{"rs", serialize(list)}});
}

void tellStaff() {
    StaffHistory::getInstance();
    Value list = Value::table();
    // The loop adds a day before it uses this, so the first entry lies one day after this time and
    // the twelfth twelve days after.
    std::int64_t time = 1735000000;
    int place = 0;
    for (const int who : {11000, 21009, 31002, 11012, 11024, 22005, 11000, 12005, 31014, 21010, 11036, 21009})
        list.set(++place, serialize({{"id", who},
                                     {"name", place % 4 == 3   ? "exit"
                                              : place % 7 == 0 ? "fire"
                                                               : "recuilt"},
                                     {"time", time += seconds_a_day}}));
    tell("get_member_count_resp", {{"rs", serialize(list)}});
}

void tellBills() {
    DailyBill::getInstance().begin();
    // The six parts add up to all_money: 60 + 42 + 9 + 6 + 15 + 3 = 135 for each unit. With 92
    // units today comes to 12420, with 81 yesterday to 10935. Change a part and the sum has to
    // change with it.
    const auto costs = [](int unit) {
        return serialize({{"build_money", 60 * unit},
                          {"member_money", 42 * unit},
                          {"zw_money", 9 * unit},
                          {"kt_money", 6 * unit},
                          {"zone_money", 15 * unit},
                          {"rubb_money", 3 * unit},
                          {"all_money", 135 * unit}});
    };
    tell("get_repair_cost_list_resp", {{"rs", serialize({{"t", costs(92)}, {"y", costs(81)}})}});
}

}  // namespace

void books_sheet::hospital(engine::Node&) {
    tellHospital();
    openWindow(DialogId::hospital_books);
}
void books_sheet::diseases(engine::Node&) {
    tellDiseases();
    openWindow(DialogId::hospital_books, BooksPage::diseases);
}
void books_sheet::staff(engine::Node&) {
    tellStaff();
    openWindow(DialogId::hospital_books, BooksPage::staff);
}
void books_sheet::control(engine::Node&) {
    openWindow(DialogId::hospital_books, BooksPage::control);
}
// Sends no message first, so the page shows the record as it is without sample data.
void books_sheet::empty(engine::Node&) {
    openWindow(DialogId::hospital_books, BooksPage::diseases);
}
void books_sheet::bill(engine::Node&) {
    tellBills();
    openWindow(DialogId::bill);
}
// The bill has to arrive before the window opens, since the debt is shown only when there is a
// bill for today.
void books_sheet::broke(engine::Node&) {
    tellBills();
    openWindow(DialogId::out_of_money);
}
