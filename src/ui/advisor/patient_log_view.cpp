/*
 * Lists the patients who left and what the advisor has said, on two tabs, from a log that the
 * server sends. The constructor asks for the log and shows an empty board; onPatientLog then sorts
 * both lists and drops the reports that are settled. showDataByType builds the rows of one tab
 * through toldOnce, which merges entries that say the same. The lists are kept as raw values, so
 * changing tabs makes the rows anew without asking the server again.
 */
#include "ui/advisor/patient_log_view.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "app/advisor/advisor.h"
#include "app/advisor/report_mark.h"
#include "app/app.h"
#include "app/server_link.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/advisor/advisor_view.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/scenery.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/patientresult_ui.layout";
constexpr int left = 606452, died = 606453, uncured = 600267, deaths = 600257;
// The texts for the causes have consecutive numbers, from 606459 for cause 1 to 606465 for cause
// 7.
constexpr int why = 606454, first_cause = 606459, causes = 7;
constexpr int ago = 606614, nobody_left = 676551, nothing_said = 676552;

// "3 min ago", "il y a 3 min".
std::string timeSince(std::int64_t then) {
    // Counted by the server's clock, as the times in the log come from the server; the device's
    // own clock may differ.
    const std::string time = formatAge(app().server_time - then), word(getlang(ago));
    constexpr std::array word_first = {"fr", "gr", "sp"}, without_blank = {"cn", "tr", "jp"};
    const auto isOneOf = [](const auto& languages) {
        return std::ranges::count(languages, selectedLanguage()) > 0;
    };
    if (isOneOf(word_first)) return word + " " + time;
    return time + (isOneOf(without_blank) ? "" : " ") + word;
}

// By its number in the log.
std::string causeText(int cause) {
    // Any number outside 1 to 7 gives an empty text, so the row then shows only the words that
    // come before the cause.
    return cause >= 1 && cause <= causes ? std::string(getlang(first_cause + cause - 1)) : "";
}

// The row must be a Button in the layout, since the cast isn't checked. Without a way the sign
// that it leads somewhere is hidden, and a tap does nothing.
void letLead(engine::Node& row, std::function<void()> way) {
    row.find("leads")->setVisible(way != nullptr);
    if (!way) return;
    // The log closes first, so that whatever the way opens doesn't come up beneath it.
    static_cast<engine::Button&>(row).onClick([way = std::move(way)] {
        closeWindow(DialogId::patient_log);
        way();
    });
}

// What would have helped.
std::string_view signOf(LeaveReason reason) {
    // The result is part of a file name, "kit/icon_<sign>.png", so a new sign needs a picture of
    // that name. Reasons not listed get the doctor.
    switch (reason) {
        case LeaveReason::litter:
            return "bin";
        case LeaveReason::plants:
            return "plant";
        case LeaveReason::thirst:
            return "thirst";
        case LeaveReason::cold:
            return "warmth";
        case LeaveReason::waiting:
        case LeaveReason::no_room:
            return "home";
        case LeaveReason::sent_away:
            return "wave";
        case LeaveReason::no_time:
            return "heart";
        case LeaveReason::emergency:
            return "moon";
        case LeaveReason::no_research:
            return "research";
        case LeaveReason::fire:
            return "warning";
        case LeaveReason::death:
            return "ambulance";
        default:
            return "doctor";
    }
}

bool isDeadly(const Value& log) {
    return log["out_type"].whole() == 2;
}

// Empty when the patient or the disease is unknown here.
engine::NodePtr makeDeparture(const Value& log) {
    // The log names only the patient's model; the disease is looked up from it. toldOnce skips the
    // entry when this returns null.
    const auto* const patient = PatientRow::get(log["model"].whole());
    const auto* const disease = patient ? DiseaseRow::get(patient->disease) : nullptr;
    if (!disease) return nullptr;
    auto row = engine::makeFromLayout(layout, "departure");
    widget<engine::Sprite>(*row, "portrait").setImage(portraitOf(patient->id));
    const bool is_dead = isDeadly(log);
    widget<Label>(*row, "what").setText(fillText(is_dead ? died : left, getlang(disease->name)));
    widget<engine::Sprite>(*row, "how")
        .setImage(is_dead ? "img/statistic_icon_7.png" : "img/statistic_icon_9.png");
    // Two fields tell of the cause: "reasion" picks the sentence here, "fenxi" picks the advice,
    // the picture and the way to a remedy. The keys have to stay spelled like this to match the
    // answer.
    widget<Label>(*row, "why").setText(std::string(getlang(why)) + causeText(log["reasion"].whole()));
    // Takes any number, even one without a named reason; signOf then falls back to its default.
    const LeaveReason reason{log["fenxi"].whole()};
    const int room = log["room"].whole();
    widget<Label>(*row, "advice").setText(adviceText(reason, room, disease->id));
    widget<engine::Sprite>(*row, "remedy").setImage("kit/icon_" + std::string(signOf(reason)) + ".png");
    letLead(*row, remedyFor(reason, room, disease->id));
    return row;
}

TalkEvent messageIn(const Value& said) {
    TalkEvent message{said["id"].whole()};
    // A report without a whole number in attr1 has no subject, which isn't the same as subject 0
    // for those who read the message.
    if (const auto subject = said["attr1"].optionalInteger()) message.subject = static_cast<int>(*subject);
    return message;
}

// Most of it was said more than once.
void leaveOutWhatIsSettled(std::vector<Value>& reports) {
    // Remembers the verdict for each type and subject, so isSettled is asked once however often
    // the advisor repeated it. A missing subject shares its place with subject 0. Erasing keeps
    // the order of the rest, so the list stays newest first.
    std::map<std::pair<int, int>, bool> settled;
    std::erase_if(reports, [&](const Value& said) {
        const TalkEvent message = messageIn(said);
        const auto [found, is_new] = settled.try_emplace({message.type, message.subject.value_or(0)});
        if (is_new) found->second = isSettled(message);
        return found->second;
    });
}

engine::NodePtr makeReport(const Value& said) {
    const TalkEvent message = messageIn(said);
    const std::string words = wordsOf(message);
    if (words.empty()) return nullptr;
    auto row = engine::makeFromLayout(layout, "report");
    widget<Label>(*row, "words").setText(words);
    letLead(*row, wayFromAdvice(message));
    return row;
}

// What it says, but for the names.
std::string keyOf(const engine::Node& row) {
    // Read from the finished row: departures have "why" and "advice", reports have "words", and a
    // part that isn't there is passed over. The illness is left out on purpose, so that patients
    // who left for the same reason fall together.
    std::string key;
    for (const char* const part : {"why", "advice", "words"}) {
        if (const auto* const label = dynamic_cast<const Label*>(row.find(part))) key += label->text() + "\n";
    }
    return key;
}

struct Told {
    engine::NodePtr row;
    std::int64_t when;
    int times = 1;
};

// Who left for the same reason stands there once, as does what the advisor has said again: the newest. What
// has cost most patients comes first.
std::vector<Told> toldOnce(const std::vector<Value>& entries, bool departures) {
    std::vector<Told> all;
    // Holds indexes into the list, not pointers, because the list moves its items as it grows.
    // Deaths are kept apart from other departures even when the reason is the same.
    std::map<std::pair<bool, std::string>, std::size_t> places;
    for (const Value& entry : entries) {
        auto row = departures ? makeDeparture(entry) : makeReport(entry);
        if (!row) continue;
        const bool is_dead = isDeadly(entry);
        // The size before the push is the index that the new row will get.
        const auto [place, is_new] = places.try_emplace({is_dead, keyOf(*row)}, all.size());
        if (is_new) {
            // Entries come newest first, so the row and the time that stay are those of the latest
            // one.
            all.push_back({std::move(row), entry["add_time"].integer()});
            continue;
        }
        Told& told = all[place->second];
        ++told.times;
        if (!departures) continue;
        widget<Label>(*told.row, "many").setText("×" + std::to_string(told.times));
        // Of several illnesses, none is named.
        auto& what = widget<Label>(*told.row, "what");
        // With one row for flu and another for a cold the heading turns into the general one.
        // Further entries differ from that too and set it again, so it doesn't go back to a single
        // illness.
        if (what.text() != widget<Label>(*row, "what").text())
            what.setText(getlang(is_dead ? deaths : uncured));
    }
    // Counts of 2, 5 and 2 become 5, 2 and 2; the sort is stable, so among equals the newest stays
    // first.
    if (departures) std::ranges::stable_sort(all, std::greater(), &Told::times);
    return all;
}

std::vector<Value> newestFirst(const Value& text) {
    std::vector<Value> list;
    // The text is serialized twice: once as a whole, and once more for each entry. The keys aren't
    // needed.
    for (const auto& [key, entry] : unserialize(text)) list.push_back(unserialize(entry));
    std::ranges::stable_sort(list, std::greater<>(),
                             [](const Value& entry) { return entry["add_time"].integer(); });
    return list;
}

}  // namespace

// A change of tab also scrolls back to the top. An answer from the server calls showDataByType
// directly and doesn't ask for that.
PatientLogView::PatientLogView(Panel& window)
    : window_(window), tabs_(window, "tab", 2, [this](int tab) {
          showDataByType(tab);
          widget<engine::List>(window_, "entries").scrollTo({});
      }) {
    // Has to be asked before readAll, so that it tells what was new when the window was opened.
    advice_is_new_ = ReportMark::getInstance().isOnlyAdvice();
    ReportMark::getInstance().readAll();
    // Listens before it sends, so the answer can't be missed. The registration is a member and
    // ends with the window.
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_patient_log_resp", &PatientLogView::onPatientLog}});
    ServerLink::getInstance().send("get_patient_log");
    auto& silent = widget<engine::CheckBox>(window, "silent");
    silent.setSelected(AdvisorView::isSilent());
    silent.onChange(AdvisorView::silence);
    showDataByType(departures);
}

void PatientLogView::onPatientLog(const Value& answer) {
    lists_ = {newestFirst(answer["out_rt"]), newestFirst(answer["msg_rt"])};
    leaveOutWhatIsSettled(lists_.back());
    // The advisor's words may be all the news there is.
    const bool only_reports = (lists_.front().empty() || advice_is_new_) && !lists_.back().empty();
    // Only the first answer may change the tab; later ones leave the player where they are. The
    // reports are counted after the settled ones are gone, so a list of nothing but those doesn't
    // open their tab.
    const bool is_first = !std::exchange(loaded_, true);
    showDataByType(is_first && only_reports ? reports : tab_);
}

void PatientLogView::showDataByType(int tab) {
    tab_ = tab;
    tabs_.show(tab);
    auto& list = widget<engine::List>(window_, "entries");
    list.clear();
    // Tabs count from 1, the lists from 0; at() throws for any other tab.
    for (Told& told : toldOnce(lists_.at(static_cast<std::size_t>(tab) - 1), tab == departures)) {
        auto& age = widget<Label>(*told.row, "ago");
        // The time is copied, as told is gone after this turn of the loop. The label stays where
        // it is when its row is moved into the list, so the reference to it holds.
        const auto show_age = [&age, then = told.when] { age.setText(timeSince(then)); };
        show_age();
        age.every(30, show_age);
        list.addItem(std::move(told.row));
    }
    auto& nothing = widget<Panel>(window_, "nothing");
    // Before the answer has come, an empty list says nothing yet, so the message waits for
    // loaded_.
    nothing.setVisible(loaded_ && list.items().empty());
    widget<Label>(nothing, "words").setText(getlang(tab == departures ? nobody_left : nothing_said));
    list.arrange();
    window_.arrange();
    showRoomLeft(window_, list);
    // Has to follow showRoomLeft, so that for an empty list this has the last word.
    if (list.items().empty()) window_.find("room_left")->setVisible(false);
}
