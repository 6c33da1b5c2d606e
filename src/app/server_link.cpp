#include "app/server_link.h"

#include <algorithm>
#include <deque>
#include <map>
#include <string>
#include <utility>

#include "app/agreement.h"
#include "app/application.h"
#include "app/hospital_time.h"
#include "app/server_name.h"
#include "app/views/system_box.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_veil.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/resolver.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/interfaces/dialog_manager.h"
#include "net/report_number.h"
#include "net/server_messages.h"
#include "shell/shell.h"

namespace {

constexpr std::string_view heartbeat = "heartbeat";
constexpr double heartbeat_interval = 15;
constexpr int most_unanswered_beats = 2;

// Far more than a server has to say. One that never ends holds nobody up, and one that says more at once ends
// the connection.
constexpr int most_messages_a_frame = 200;
constexpr std::size_t longest_message = 4u << 20;

constexpr int text_lost = 502624, text_no_heartbeat = 600108, text_kicked = 606100, text_disk_full = 670091;

// A player of another server may have the same id.
std::string ownHospital() {
    return app().player_id + "@" + app().server_ip + ":" + std::to_string(app().server_port);
}

// What the server may not have heard. In each hospital the numbers grow, also from one start of the game to
// the next, and follow the clock of its server. Those of another hospital wait until the player is back
// there.
struct Reports {
    struct Report {
        std::string hospital;
        std::int64_t number;
        std::string request;
        Value fields;
        Price agreed;
    };
    std::deque<Report> unheard;
    std::map<std::string, std::int64_t> last;  // by hospital

    // With those that the player closed the game on.
    Reports() {
        for (const auto& [place, one] : unserialize(engine::store().text(key))) {
            unheard.push_back({one["hospital"].text(),
                               one["number"].integer(),
                               one["request"].text(),
                               one["fields"],
                               {one["money"].integer(), one["gems"].integer()}});
            last[unheard.back().hospital] = unheard.back().number;
        }
    }
    void keep() const {
        Value all = Value::table();
        for (const Report& one : unheard)
            all.add({{"hospital", one.hospital},
                     {"number", one.number},
                     {"request", one.request},
                     {"fields", one.fields},
                     {"money", one.agreed.money},
                     {"gems", one.agreed.gems}});
        engine::store().setText(key, serialize(all));
        engine::store().flush();
    }

 private:
    static constexpr const char* key = "unheard_reports";
};

// Who begins anew has done nothing yet.
void dropIfStartingOver() {
    if (app().starts_over)
        std::erase_if(app().record<Reports>().unheard,
                      [](const auto& one) { return one.hospital == ownHospital(); });
}

bool hasField(const Schema::Message& message, std::string_view name) {
    const auto& fields = message.fields.fields();
    return std::any_of(fields.begin(), fields.end(), [&](const auto& field) { return field.name == name; });
}

// Reports are numbered by it, and come again at each start until they are heard: beyond all calendars, no
// server could read them.
std::int64_t dateIn(const Value& time) {
    constexpr std::int64_t year_10000 = 253'402'300'800;
    const auto date = time.optionalInteger();
    return date && *date < year_10000 ? *date : -1;
}

ServerName chosenServer() {
    const std::uint16_t port = app().server_port;
    return readServerName(app().server_ip, port).value_or(ServerName{app().server_ip, port});
}

bool windowsExist() {
    return Services::get<interfaces::DialogManager>() != nullptr;
}

}  // namespace

ServerLink::ServerLink()
    : leaving_(engine::engine().toBackground.listen([] { app().record<Reports>().keep(); })) {}

ServerLink::~ServerLink() {
    dropIfStartingOver();
    app().record<Reports>().keep();
}

void ServerLink::connect() {
    heard_ = told_ = false;
    frames_ = FrameReader(Sender::server);
    const MyApp& to = app();
    if (to.own_server_port != 0 && to.server_ip == MyApp::own_server)
        return socket_.connect(to.server_ip, to.own_server_port);
    const ServerName server = chosenServer();
    socket_.connect(server.host, server.port);
}

void ServerLink::begin() {
    app().is_open_network_tips = true;
    unanswered_beats_ = 0;
    beats_sent_ = beats_answered_ = beats_slept_ = 0;
    waiting_.clear();
    heartbeat_ = engine::scheduler().every(heartbeat_interval, [this] { beat(); });
    // A slow start looks like a sleep, too, and until the first answer the game knows no time at all.
    returning_ = app().background_time.listen([this](double) {
        if (beats_answered_ > 0) beats_slept_ = beats_sent_;
    });
    auto& agent = ServerMessages::getInstance();
    agent.keepEarlyMessages();
    heartbeat_answers_.end();
    heartbeat_answers_ = agent.listen("heartbeat_resp", [this](const Value& answer) { onHeartBeat(answer); });
    kicks_.end();
    kicks_ = agent.listen("kick_by_other", [this](const Value&) { onLoggedInElsewhere(); });
}

void ServerLink::send(std::string_view request, Value fields) {
    if (!connected()) return logInfo("not connected");
    const Schema& schema = application().messages().c2s;
    const auto* message = schema.find(request);
    if (message && !fields["pid"].exists() && hasField(*message, "pid")) fields.set("pid", app().player_id);
    const Price agreed = agreedPrice();
    const auto encoded = schema.encode(request, fields,
                                       {.session = session_,
                                        .money = agreed.money,
                                        .gems = agreed.gems,
                                        .time = std::max<std::int64_t>(0, app().server_time)});
    if (!encoded) return;
    const auto framed = frame(Sender::game, *encoded);
    if (!framed) {
        return logError("not sent: " + std::string(request) + " has " + std::to_string(encoded->size()) +
                        " bytes, more than a frame holds");
    }
    socket_.send(*framed);
    ++session_;
    if (request == heartbeat) ++beats_sent_;
}

void ServerLink::report(std::string_view request, Value fields) {
    // On another device the hospital goes on without this one.
    if (is_elsewhere_ || (lost_at_ && engine::clock().now() > *lost_at_ + longest_delay_of_a_report)) return;
    auto& reports = app().record<Reports>();
    const std::string hospital = ownHospital();
    std::int64_t& last = reports.last[hospital];
    last = nextReportNumber(last, app().server_time);
    fields.set("report", last);
    reports.unheard.push_back({hospital, last, std::string(request), fields, agreedPrice()});
    forgetWhenHeard(last);
    send(request, std::move(fields));
}

void ServerLink::reportAgain() {
    dropIfStartingOver();
    auto& unheard = app().record<Reports>().unheard;
    // More than comes together before a connection is given up. Whoever says too much at once is turned
    // away, at each start anew.
    constexpr std::size_t most_at_once = 500;
    while (unheard.size() > most_at_once) unheard.pop_front();
    for (const auto& report : unheard) {
        if (report.hospital != ownHospital()) continue;
        forgetWhenHeard(report.number);
        agreeTo(report.agreed);
        send(report.request, report.fields);
    }
}

// The next heartbeat tells, whenever it goes out.
void ServerLink::forgetWhenHeard(std::int64_t report) {
    waiting_.emplace(beats_sent_ + 1, [report] {
        std::erase_if(app().record<Reports>().unheard, [report](const auto& one) {
            return one.number == report && one.hospital == ownHospital();
        });
    });
}

void ServerLink::whenAnswered(std::function<void()> then) {
    if (!connected()) return;
    send(heartbeat);
    waiting_.emplace(beats_sent_, std::move(then));
}

bool ServerLink::receive(std::string_view bytes) {
    // What it says to somebody whom it doesn't let in is nothing: its disk may be full.
    heard_ = app().login;
    frames_.add(bytes);
    // A handler may close the connection: what came behind is then no longer for this game session.
    for (int left = most_messages_a_frame; connected() && left > 0; --left) {
        const auto frame = frames_.next();
        if (!frame) {
            if (frames_.waiting() > longest_message) giveUp();
            return true;
        }
        if (const auto message = application().messages().s2c.decode(*frame)) {
            // A server inside the game answers in the frame of the tap. What follows is agreed to anew.
            agreeAnew();
            const std::int64_t number = message->heading.session;
            ServerMessages::Heard heard;
            if (number)
                heard = [this, number](bool waits) { send("heard", {{"number", number}, {"waits", waits}}); };
            ServerMessages::getInstance().dispatch(message->message->name, message->fields, std::move(heard));
        }
    }
    return !connected();
}

void ServerLink::giveUp() {
    if (!connected()) return;
    socket_.close();
    lost(Loss::heartbeat);
}

void ServerLink::beat() {
    if (unanswered_beats_ >= most_unanswered_beats) return giveUp();
    send(heartbeat);
    ++unanswered_beats_;
}

void ServerLink::onHeartBeat(const Value& answer) {
    unanswered_beats_ = 0;
    const Value& time = answer["time"];
    if (++beats_answered_ > beats_slept_ && time.exists())
        HospitalTime::getInstance().setServerTime(dateIn(time));
    while (!waiting_.empty() && waiting_.begin()->first <= beats_answered_)
        waiting_.extract(waiting_.begin()).mapped()();
}

void ServerLink::onLoggedInElsewhere() {
    told_ = is_elsewhere_ = true;
    ask(text_kicked, false);
}

void ServerLink::netBroken() {
    if (!connected()) return;
    socket_.close();
    // Whoever hangs up has somewhere to go.
    heard_ = true;
    app().is_open_network_tips = false;
    lost(Loss::connection);
}

void ServerLink::lost(Loss loss) {
    heartbeat_.end();
    if (!lost_at_) lost_at_ = engine::clock().now();
    // A game that is killed now says no goodbye.
    app().record<Reports>().keep();
    const bool no_heartbeat = loss == Loss::heartbeat;
    if (told_ && !no_heartbeat) return;
    if (!app().own_server_stores) return ask(text_disk_full, true);
    if (!heard_) return ask(text_lost, true);
    if (!no_heartbeat && shell().platform() == "ios") return checkNetwork();
    if (!app().is_open_network_tips) return application().replaceScene();
    ask(no_heartbeat && windowsExist() ? text_no_heartbeat : text_lost, true);
}

// Phones change from one network to another all the time: the game goes on without a question.
void ServerLink::checkNetwork() {
    checking_ = shell().checkNetWork([this](bool reachable) {
        if (!reachable) return ask(text_lost, false);
        told_ = true;
        Reload();
    });
}

void ServerLink::ask(int text, bool pause) {
    // What has no connection any more loads anew already.
    if (application().reloading()) return;
    const bool asks = SystemBox::getInstance().openBox([this] { Reload(); }, getlang(text));
    // Another box may be on its way out: it needs time for that.
    if (asks && pause) engine::engine().setPaused(true);
}

void ServerLink::Reload() {
    // A bad network takes long to find the server, and whatever is tapped meanwhile would reach nobody.
    WaitingVeil::getInstance().playReload();
    resolving_ = engine::resolver().resolve(chosenServer().host, [this](const auto& addresses) {
        if (!addresses.empty()) return application().replaceScene();
        WaitingVeil::getInstance().clearWaiting();
        toast(text_lost);
        ask(text_lost, false);
    });
}
