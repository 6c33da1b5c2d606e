#pragma once

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// What visitors think of the own hospital, and how many others the player can still like today.
class VisitControlMgr : public SessionModule<VisitControlMgr> {
 public:
    struct LikeData {
        int like = 0, like_num = 0;
    };

    VisitControlMgr();
    const LikeData& getLikeData() const { return likes_; }

 private:
    void get_person_like_resp(const Value& answer);

    LikeData likes_;
    engine::Registration listening_, calling_;
};
