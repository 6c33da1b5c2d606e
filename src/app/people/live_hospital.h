#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/life/on_show.h"
#include "app/people/device_links.h"
#include "app/people/hospital_news.h"
#include "app/people/litter_book.h"
#include "app/people/patient_book.h"
#include "app/people/patient_table.h"
#include "app/people/role_pictures.h"
#include "app/people/room_links.h"
#include "app/people/skip_bubbles.h"
#include "app/people/staff_book.h"
#include "app/people/staff_links.h"
#include "app/people/study_book.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "hospital/hand.h"

// Runs the hospital on show: it moves it on with the frames, tells it what the player and the server want,
// and what stands on the map. Whoever only asks, listens or gives an order to the people there needs OnShow
// alone.
class LiveHospital : public SessionModule<LiveHospital> {
 public:
    ~LiveHospital();

    // The rooms of the own hospital stand: asks for the time and for the staff.
    void begin();
    // The staff is on the map: not in the layout editor, nor on the way to another hospital.
    bool isStaffThere() const { return hospital_ != nullptr; }
    // Before another hospital comes on show: nobody is there any more. The own patients come back later.
    void resetLocalData();

    // --- The layout editor: live_hospital_editor.cpp.

    // 0, or the text that tells why the hospital can't be closed for it now.
    int canOpenModifyMode() const;
    // Everybody goes home; or the staff comes back.
    void intoModifyMode(bool on);

    const StaffLinks& links() const { return links_; }

    // --- What the player does: live_hospital_player.cpp. True when it was possible.

    bool startDrag(const std::string& member_id);
    // Off to work in another room, which comes into view.
    void sendTo(const std::string& member_id, const std::string& room_id);
    // What has just happened counts at once, even if the connection breaks before the next frame.
    void tell();
    // A booster that acts at once: on the litter, or on the staff.
    void actAtOnce(int rune);
    // A raise makes a member happier.
    void cheerUp(const std::string& member_id);
    // What has changed in the staff's records, the hospital knows within a second, or at once.
    void copyStaff();
    // Somebody has reached a higher star: one sees what that brings.
    void memberUpgradeStar(const std::string& member_id, int from, int star) const;
    // One sees something on the person, if it is in view.
    void play(hospital::Id person, hospital::Shown shown) const;
    // A patient and all of the staff are glad for so long.
    void celebrate(hospital::Id patient, double seconds) const;
    // The staff, and whoever waits or walks about.
    void celebrate(double seconds) const;
    // Where on the screen the head is of somebody who is in view.
    std::optional<engine::Point> headOf(hospital::Id person) const;
    // Keeps somebody in the middle of the screen, until the player looks for something else: an empty id.
    void follow(std::string person) {
        eye_target_ = std::move(person);
        camera_asked_.reset();
    }
    bool isFollowed(const std::string& person) const { return eye_target_ == person; }
    // The camera goes to somebody, and an arrow points at it.
    void find(hospital::Id person) const;
    // The player puts out a fire, or waves a cloud away; and wakes somebody who sleeps where nobody should.
    void clear(hospital::Id hazard);
    void wake(hospital::Id patient);
    // Shows who waits for a room.
    void playBlink(const std::string& room_id) const;

 private:
    void onTime(const Value& message);
    void onMemberList(const Value& message);
    void onPersonMember(const Value& message);
    void onRecruit(const Value& message);
    void onNewbieProgress(const Value& message);
    void onRelation(const Value& message);
    void onCurePatientList(const Value& message);
    void onMemberFired(const Value& message);
    void onSavedCount(const Value& message);
    void onMemberAction(const Value& message);

    // The same during a visit, for the other player's staff, and after it.
    void beginAtVisit();
    void beginAtHome();
    void open();
    void addStaff(const std::string& member_id);
    void put(hospital::Id member, Tile tile);
    // Whoever waits in the player's hand goes into the room that was tapped, if it wants them.
    bool takeIn(const std::string& room);
    void sweep(hospital::Id litter);
    void run(double seconds);
    void rejoice(double seconds, const std::function<bool(const hospital::Person&)>& patients) const;
    void showPeople();
    void tell(const std::vector<hospital::Happening>& happenings);
    void tapped(hospital::Id person);
    void keepForNextTime();
    void reportLast();
    void resumeRescues();
    void keep(const hospital::RowChanged& row);

    // Owns the one that is on show, under the texts by which the server knows everybody.
    OnShow& on_show_ = OnShow::getInstance();
    // The same, while its people are there.
    hospital::Hospital* hospital_ = nullptr;
    std::unique_ptr<RolePictures> pictures_;
    RoomLinks rooms_;
    DeviceLinks devices_;
    LitterBook litter_;
    PatientTable table_;
    PatientBook patients_{*this};
    StaffBook staff_{*this};
    StaffLinks links_;
    StudyBook studies_{*this};
    SkipBubbles bubbles_;
    HospitalNews news_;
    std::string eye_target_;
    std::optional<int> camera_asked_;
    // In this game session: from then on it closes only for the editor or a visit.
    bool was_open_ = false;
    hospital::Step staff_copied_ = 0;
    double owed_ = 0;  // time that makes no whole step yet
    std::vector<engine::Registration> listening_;
    engine::Registration running_, returning_;
};
