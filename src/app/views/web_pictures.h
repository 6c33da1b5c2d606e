#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/image.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// Pictures of players and their friends, as shops and social networks keep them. Each is fetched once in a
// game session, one after the other, and only while somebody looks at its place.
class WebPictures : public SessionModule<WebPictures> {
 public:
    // `whose` it is tells it from others: names are shared, and addresses change. Until it has come, and when
    // it never does, the place shows what it showed before.
    void show(const std::string& whose, const std::string& address, engine::Sprite& place);

 private:
    struct Wanted {
        std::string whose, address;
        engine::Handle<engine::Sprite> place;
    };

    void fetchNext();
    void take(const Wanted& wanted, const std::string& bytes);

    std::map<std::string, engine::ImagePtr> pictures_;
    std::deque<Wanted> wanted_;
    bool fetches_ = false;
    engine::Registration fetching_;
};
