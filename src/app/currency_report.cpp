/*
 * Turns a change of money, gems or land cards into a labelled line for the statistics that the
 * shell keeps. A change of money or gems goes out only if its reason number has a row in the table
 * for that currency and isn't on the list of those to leave out; land cards are told when land is
 * opened with them or when they are bought. All three report functions send nothing unless
 * hasStatistics agrees. Nothing is remembered between calls, so the caller brings the counts.
 */
#include "app/currency_report.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/app.h"
#include "data/items.h"
#include "data/reasons.h"
#include "data/rooms.h"
#include "shell/shell.h"

namespace {

// The words of the statistics, as they have always been: with their spaces in front, and with the numbers of
// the blue and the purple card changed round.
struct Label {
    // The server's number for the reason. It is looked up per currency, since one number can mean
    // different things: 35 is a gain in the table for money and the price of a spin in the one for
    // gems.
    int event;
    const char* label;
};
constexpr Label money_reasons[] = {
    {1, "社区后台发放奖励金币"},
    {3, "医生诊断或治疗事件"},
    {4, "护士诊断或治疗事件"},
    {8, "接待台诊断"},
    {10, "钻石换游戏币"},
    {11, "发薪"},
    {12, "创建设施"},
    {17, "招募职员"},
    {18, "科技升级"},
    {19, "取消科技升级"},
    {21, "创建建筑"},
    {22, "取消正在创建的建筑"},
    {23, "拆除建筑"},
    {25, "解雇职员"},
    {27, "医院名字修改"},
    {29, "每日任务获得金钱"},
    {30, " 表扬事件获得金钱"},
    {31, " 紧急救援获得金钱"},
    {32, " 升级奖励获得金钱"},
    {33, " 转盘获得金钱"},
    {35, " 转盘获得金钱"},
    {38, "每日账单消耗金钱"},
    {39, "浇花和维修空调消耗金钱"},
    {44, "目标系统获得金钱"},
    {50, "装备洗练消耗金钱"},
    {54, "在背包卖出物品获得金钱"},
    {61, "使用宝石购买金钱"},
    {83, "花费金钱购买病人1"},
    {87, "升级科室消耗金钱"},
};
constexpr Label gem_reasons[] = {
    {1, "社区后台发放奖励宝石"},
    {9, "付费刷新招募列表"},
    {10, "钻石换游戏币"},
    {14, "钻石购买卡牌"},
    {15, "钻石自动兑换为卡牌"},
    {17, "招募职员"},
    {20, "使用钻石消除科技CD"},
    {24, "建筑使用钻石消除CD"},
    {34, "转盘获得钻石"},
    {35, "花费钻石启动转盘"},
    {40, "升级奖励获得钻石"},
    {43, "破产使用宝石补足工资差额"},
    {45, "目标系统获得宝石"},
    {46, "购买符文消耗钻石"},
    {48, " 购买墙纸消耗钻石"},
    {49, " 任务系统产出钻石"},
    {50, " 装备洗练消耗钻石"},
    {51, " 装备开槽消耗钻石"},
    {53, " 点赞获得钻石"},
    {55, " 观看视频奖励宝石"},
    {60, "招募高级职员消耗钻石"},
    {61, "使用宝石购买金钱消耗钻石"},
    {76, "使用宝石购买关卡挑战次数"},
    {79, "使用宝石刷新紧急救援"},
    {80, "使用宝石再次挑战紧急救援"},
    {81, "花费宝石增加关卡挑战次数"},
    {82, "仓库开格子扣宝石"},
    {84, "花费宝石购买病人2"},
    {85, "花费宝石购买永久病人3"},
    {86, "升级科室消耗宝石"},
    {88, "消科室升级CD消耗宝石"},
    {89, "消被锁科室CD消耗宝石"},
    {90, "消拯救者工作CD消耗宝石"},
    {95, "花费宝石购买建筑工人队列"},
};

// The statistics have always had the items of the purple and the blue card the other way round.
struct Card {
    HospitalKey key;
    // Also the key under which reportCardsBought finds the price.
    int item;
    const char* name;
};
constexpr Card cards[] = {{HospitalKey::purple_cards, 60001, "紫卡"},
                          {HospitalKey::yellow_cards, 60002, "黄卡"},
                          {HospitalKey::blue_cards, 60003, "蓝卡"}};

// Null for a key that is no land card, which the callers take as nothing to report. Otherwise it
// points into the constant table and stays valid.
const Card* cardOf(HospitalKey key) {
    const auto card = std::ranges::find(cards, key, &Card::key);
    return card == std::end(cards) ? nullptr : card;
}

// Changes that another line of the statistics counts already.
constexpr int money_not_gained[] = {50};
// The sign of the change picks the list: reason 3 is left out when money goes, but told when money
// comes.
constexpr int money_not_spent[] = {3, 4, 8};
constexpr int gems_not_gained[] = {46, 50, 51};

template <class Events>
bool isOneOf(const Events& events, int event) {
    return std::find(std::begin(events), std::end(events), event) != std::end(events);
}

template <class Reasons>
std::string labelOf(const Reasons& reasons, int event) {
    // The first row that fits wins, so a number should stand only once in a table.
    const auto reason = std::find_if(std::begin(reasons), std::end(reasons),
                                     [&](const Label& row) { return row.event == event; });
    return reason == std::end(reasons) ? "" : reason->label;
}

bool hasStatistics() {
    if (!app().analyticsOpen || shell().platform() != "ios") return false;
    // A device that gives no name fits neither prefix and so counts as one without statistics.
    const std::string model = shell().deviceName().value_or("");
    return model.starts_with("iPhone") || model.starts_with("iPad");
}

}  // namespace

void reportChange(HospitalKey key, std::int64_t before, std::int64_t now, int event) {
    if (!hasStatistics()) return;
    const std::int64_t by = now - before;
    if (key == HospitalKey::money) {
        const std::string label = labelOf(money_reasons, event);
        // From 500 to 450 for reason 50, `by` is -50; only the list for spending is asked, 50
        // isn't on it, and the change goes out. A gain for the same reason would be held back.
        const bool known = by > 0 ? isOneOf(money_not_gained, event) : isOneOf(money_not_spent, event);
        if (!label.empty() && !known) shell().currencyChanged(label, "金钱", by, now);
    } else if (key == HospitalKey::gems) {
        const std::string label = labelOf(gem_reasons, event);
        // For gems only gains can be left out; what was spent goes out whenever the reason has a
        // row.
        const bool known = by > 0 && isOneOf(gems_not_gained, event);
        if (!label.empty() && !known) shell().currencyChanged(label, "宝石", by, now);
    } else if (Reason{event} == Reason::land_opened) {
        // The statistics want the number used as a positive one: from 5 cards to 3, `by` is -2 and
        // 2 is sent.
        if (const Card* card = cardOf(key))
            shell().itemUsed(std::to_string(card->item), card->name, -by, now);
    }
}

void reportWallpaper(int wallpaper) {
    constexpr struct {
        int id;
        const char* name;
    } sold[] = {{481, "墙纸99"}, {482, "墙纸199"}, {483, "墙纸399"}, {484, "墙纸999"}};
    if (!hasStatistics()) return;
    // A wallpaper that isn't in this list passes through without a report.
    for (const auto& [id, name] : sold) {
        if (id == wallpaper)
            shell().itemBought(std::to_string(id), name, 1, WallpaperRow::get(id)->price, "宝石", "购买墙纸");
    }
}

void reportCardsBought(HospitalKey key, std::int64_t now) {
    const Card* const card = cardOf(key);
    if (!card || now <= 0 || !hasStatistics()) return;
    const auto number = static_cast<int>(now);
    // Number and price both rest on the whole count held now: with 3 cards, 3 are reported at
    // three times the price of one.
    shell().itemBought(std::to_string(card->item), card->name, number,
                       number * ItemRow::get(card->item)->price, "宝石", "购买道具");
}
