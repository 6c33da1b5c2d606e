#pragma once

#include <map>
#include <string>

#include "app/notices/notice_document.h"
#include "engine/node.h"
#include "engine/registration.h"

// Announcements to the players. They lie on the web server, so that they come through when no game server
// does. Before the game the newest open by themselves, one after the other; in the hospital they greet the
// player. The board of notices has them all.
class NoticeMgr {
 public:
    // The number under which servers find their notices: all but the main one share theirs.
    static constexpr int main_notices = 1, shared_notices = 300;

    // The earlier goes first; maintenance before all.
    enum Kind { notice = 1, all_server_notice, server_notice, maintain };

    // Once a run. Without the address of a web server there are none. `name` tells it from others on this
    // device: each counts its versions by itself.
    void begin(const std::string& web, const std::string& name = {});
    // The player is on a game server: it may have notices of its own.
    void setServer();

    // Null while there is none of that kind.
    const NoticeDocument* find(Kind kind) const;
    void show(Kind kind);
    bool isShowIng() const { return static_cast<bool>(popup_); }

 private:
    void request(Kind kind, const std::string& document);
    void getData(const std::string& body, Kind kind);
    void checkNotice();
    void closed(Kind kind);

    std::string web_, name_;
    std::map<Kind, NoticeDocument> notices_;
    engine::Handle<> popup_;
    // What the player hasn't closed yet: its scene may have gone meanwhile.
    std::optional<Kind> unread_;
    std::map<Kind, engine::Registration> asking_;
    engine::Registration checking_;
};
