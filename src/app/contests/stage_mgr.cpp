/*
 * Runs one stage at a time, from the player's wish to the server's verdict, without waiting for
 * the server in between. A stage is opened at once, and a refusal closes it later; an ended one
 * joins a queue and is cleared before its answer is there. Both kinds of answers are matched to
 * the oldest entry of their queue, so they must come in the order of the requests. Meanwhile
 * patients and the clock change the running record, and each second decides whether it is won or
 * lost. What the server says of a running stage is only taken up while nothing is unanswered.
 */
#include "app/contests/stage_mgr.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/contests/stage_memory.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/map/expansion_mgr.h"
#include "app/server_link.h"
#include "app/sound/hospital_music.h"
#include "app/sound/sound_manager.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

using How = StageEnds::How;

namespace {

RunningStage& running() {
    return app().record<RunningStage>();
}

// Each end stays here until onFinishStage() takes it out, so its figures outlive the running
// stage.
std::deque<StageEnds::End>& ends() {
    return app().record<StageEnds>().told;
}

void askHowThingsStand() {
    ServerLink::getInstance().send("get_stage_info");
}

void report(const StageEnds::End& end) {
    // Only a stage that was won has a time to report; any other sends -1.
    ServerLink::getInstance().send("finish_stage",
                                   {{"step", std::to_string(end.stage.cur_step)},
                                    {"time", std::to_string(end.how == How::won ? end.stage.pass_time : -1)},
                                    {"restart", static_cast<int>(end.how)},
                                    {"attempt", end.stage.attempt}});
}

}  // namespace

StageMgr::StageMgr() : BringsPatients(PatientEvent::stage) {}

void StageMgr::begin() {
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"get_stage_info_resp", &StageMgr::onStageInfo},
                                                     {"get_stage_rank_resp", &StageMgr::onStageRank},
                                                     {"begin_stage_match_resp", &StageMgr::onBeginStageMatch},
                                                     {"finish_stage_resp", &StageMgr::onFinishStage}}));
    // The hospital has slept as well.
    listening_.push_back(app().background_time.listen([](double seconds) {
        ServerLink::getInstance().send("get_stage_info", {{"slept", std::lround(seconds)}});
    }));
    listening_.push_back(HospitalTime::getInstance().day_began.listen(askHowThingsStand));
    // Ends without an answer are reported again, before the question how things stand. While one
    // is left, onStageInfo() takes up no stage.
    for (const StageEnds::End& end : ends()) report(end);
    askHowThingsStand();
    // An interrupted stage goes on without waiting for the answer, which may correct it in
    // takeUp().
    if (isPlay()) open();
}

const RunningStage& StageMgr::present() const {
    return running();
}

// --- How far the player is

int StageMgr::bestTime(int step) const {
    const auto found = best_.find(step);
    return found == best_.end() ? 0 : found->second;
}

int StageMgr::starsOf(int step) const {
    const auto found = stars_.find(step);
    return found == stars_.end() ? 0 : found->second;
}

// The server has said so before it heard of what the player has begun since.
void StageMgr::setTries(int left) {
    // Each unanswered attempt is taken off: if the server says 3 and one is on its way, 2 are
    // left.
    tries_ = std::max(0, left - static_cast<int>(unanswered_.size()));
    tries_changed();
}

void StageMgr::onStageInfo(const Value& message) {
    setTries(message["num"].whole());
    highest_ = message["step"].whole();
    // Only the stages that are named change; the others keep their times.
    for (const auto& [step, seconds] : unserialize(message["tm"])) best_[step.whole()] = seconds.whole();
    for (const auto& [step, stars] : unserialize(message["stars"])) stars_[step.whole()] = stars.whole();
    // What the player has begun or ended since is still on its way there.
    if (unanswered_.empty() && ends().empty()) takeUp(unserialize(message["on"]));
    // Set after takeUp(), which must still see whether this is the first answer.
    is_known_ = true;
}

void StageMgr::askForRanks(int step) const {
    ServerLink::getInstance().send("get_stage_rank", {{"step", std::to_string(step)}});
}

void StageMgr::onStageRank(const Value& message) {
    Ranks ranks{.step = message["step"].whole(), .own = message["rank"].whole()};
    for (const auto& [place, one] : unserialize(message["rs"]))
        ranks.first.push_back({one["name"].text(), one["time"].whole()});
    ranked(ranks);
}

// The server has counted what it was told. What was lost with a game that was closed doesn't count.
void StageMgr::takeUp(const Value& stage) {
    // Without a valid step nothing is on, and a stage that runs here is closed. Another attempt
    // replaces the present one. The same attempt gets the server's figures with the first answer
    // and is left alone afterwards.
    const int step = stage["step"].whole();
    if (!StageRow::get(step)) {
        if (isPlay()) close();
        return noneIsOn();
    }
    const int attempt = stage["attempt"].whole();
    // Must be found out before the attempt is overwritten below.
    const bool goes_on = isPlay() && running().attempt == attempt;
    // Now the game knows more of it: the server hears of everything a moment later. Since the last
    // connection, the player may have gone on with it on another device.
    if (goes_on && is_known_) return;
    if (isPlay() && !goes_on) close();
    running().cur_step = step;
    running().attempt = attempt;
    running().pass_time = stage["time"].whole();
    running().tally = {.money = stage["money"].whole(),
                       .cured = stage["cured"].whole(),
                       .of_disease = stage["of_disease"].whole(),
                       .ended = stage["ended"].whole(),
                       .lost = stage["lost"].whole(),
                       .died = stage["died"].whole()};
    // bring() passes this number on, so it has to be set before.
    running().visits = stage["visits"].whole();
    // The stage is open already: its map is lent and its beginning was signalled, so only the
    // patients are brought up to date.
    if (goes_on) return bring(0);
    // recall() compares the attempt set above. If the device knows it, no time has passed
    // elsewhere; if not, all of the server's time has.
    open(recall(running()) ? 0 : running().pass_time);
    quake_.ruinAgain();
}

// --- A stage is played

// A new attempt.
RunningStage StageMgr::payFor(int step, bool with_ticket) {
    constexpr int ticket = 2;
    // Starts at 1, since recall() takes 0 for no attempt. The number is chosen here, so the stage
    // can begin before the server knows of it.
    const int attempt = engine::random().between(1, std::numeric_limits<int>::max());
    Value request = {{"step", step}, {"attempt", attempt}};
    if (with_ticket) request.set("tp", ticket);
    ServerLink::getInstance().report("begin_stage_match", request);
    // Before the server has answered, the player may want the next one.
    unanswered_.push_back(attempt);
    // Shown at once, and corrected by the answer. An attempt that is paid for when none is left
    // keeps it at 0.
    tries_ = std::max(0, tries_ - 1);
    tries_changed();
    return {.cur_step = step, .attempt = attempt};
}

void StageMgr::startStage(int step, bool with_ticket) {
    if (isPlay() || !StageRow::get(step)) return;
    running() = payFor(step, with_ticket);
    open();
}

void StageMgr::onBeginStageMatch(const Value& message) {
    // One that was begun before the connection was lost is the present one.
    int attempt = running().attempt;
    // The answer belongs to the oldest attempt without one, which needn't be the one being played
    // after a quick restart.
    if (!unanswered_.empty()) {
        attempt = unanswered_.front();
        unanswered_.pop_front();
    }
    // Only after the attempt was taken from the queue; else setTries() would take it off once
    // more, though the server has counted it.
    setTries(message["num"].whole());
    // A refusal of an attempt that is over already must not close the one that followed it.
    if (message["result"].text() != "false" || !isPlay() || running().attempt != attempt) return;
    // Not by end(): the server never let it begin, so there is no end to report.
    close();
    toast(did_not_work);
}

void StageMgr::bring(int seconds_elsewhere) {
    letIn({.sent = running().visits, .running = seconds_elsewhere}, std::to_string(running().attempt));
}

// The running record must be filled before, as the patients, the map and the listeners depend on
// it.
void StageMgr::open(int seconds_elsewhere) {
    bring(seconds_elsewhere);
    ExpansionMgr::getInstance().lend(row().map);
    SoundManager::getInstance().playSound(hospitalMusic());
    began();
}

void StageMgr::close() {
    sendHome();
    quake_.end();
    running() = {};
    ExpansionMgr::getInstance().takeBack();
    SoundManager::getInstance().playSound(hospitalMusic());
    // Signalled last, so listeners already find that no stage is on.
    over();
}

void StageMgr::end(How how) {
    if (!isPlay()) return;
    // A copy has to be taken before close() empties the record.
    ends().push_back({how, running()});
    report(ends().back());
    close();
    // What came of it follows, unless the next one has begun.
    if (how != How::restart) coverUntilAnswered();
}

void StageMgr::quit() {
    end(How::quit);
}

void StageMgr::restart(bool with_ticket) {
    if (!isPlay()) return;
    // Paid for first, as end() clears the step that is read here. The new attempt is only put in
    // place afterwards, or it would be the one that is ended and cleared.
    const RunningStage next = payFor(running().cur_step, with_ticket);
    end(How::restart);
    running() = next;
    open();
}

void StageMgr::onFinishStage(const Value& message) {
    // An answer for which no end is waiting is ignored.
    if (ends().empty()) return;
    StageEnds::End end = std::move(ends().front());
    // Taken out before anything else, so that it no longer keeps onStageInfo() from taking up a
    // stage.
    ends().pop_front();
    if (!isDone(message["result"])) {
        if (end.how != How::won) return;
        toast(did_not_work);
        // It may go on there.
        return askHowThingsStand();
    }
    setTries(message["num"].whole());
    highest_ = message["stage"].whole();
    // 0 leaves the best time that is known, and likewise the stars below.
    if (const int best = message["bt"].whole()) best_[end.stage.cur_step] = best;
    if (const int stars = message["stars"].whole()) stars_[end.stage.cur_step] = stars;
    // The server's time replaces the one counted here.
    if (end.how == How::won) end.stage.pass_time = message["time"].whole();
    ended({end.how,
           end.stage,
           message["rank"].whole(),
           {message["exp"].integer(), message["coins"].integer()}});
}

// --- What happens in it

void StageMgr::came(const hospital::Arrived& patient) {
    auto& disease = running().diseases[patient.m];
    // True only for the first with this disease; later ones don't change the model.
    if (!disease.patients++) disease.model = patient.model;
}

void StageMgr::treated(const hospital::StepDone& step) {
    running().tally.money += step.fee;
    // Treatment without a fee changes nothing that a goal could show, so nobody is told.
    if (step.fee) moved();
}

void StageMgr::left(const Visit& visit) {
    // Visits and patients are counted apart: one cured visit of 3 patients adds 1 here, but 3 to
    // those ended and cured in the tally. By disease it adds 1.
    ++running().visits;
    StageTally& tally = running().tally;
    tally.ended += visit.patients;
    if (visit.end == Visit::End::cured) tally.cured += visit.patients;
    if (visit.end == Visit::End::cured && row().asksFor(visit.left.m)) tally.of_disease += visit.patients;
    if (visit.end == Visit::End::lost) tally.lost += visit.patients;
    if (visit.end == Visit::End::died) tally.died += visit.patients;
    auto& disease = running().diseases[visit.left.m];
    disease.cured += visit.end == Visit::End::cured;
    disease.died += visit.end == Visit::End::died;
    // Written at once instead of with the next fifth second, so a game closed in between still
    // knows who was cured or died.
    remember(running());
    moved();
}

void StageMgr::second() {
    // Behind the question whether to connect again, nothing is won or lost.
    if (!ServerLink::getInstance().connected()) return;
    constexpr int remember_every = 5;
    const RunningStage& now = running();
    // Written at 5, 10, 15 seconds and so on; a game that is closed in between loses at most the
    // last few on its clock.
    if (++running().pass_time % remember_every == 0) remember(now);
    quake_.second();
    // Before any end, which empties the record: listeners still see the last second.
    moved();
    // Comes before the goals, so a stage that is lost and won in the same second is lost.
    // Returning matters, as `now` refers to the record that end() has emptied.
    if (row().isLost(now.tally)) return end(How::failed);
    // The last second still counts: with a limit of 300, goals reached at 300 win, and without
    // them the next line ends it as failed.
    if (row().isWon(now.tally) && now.pass_time <= row().time[0]) return end(How::won);
    if (now.pass_time >= row().time[0]) end(How::failed);
}
