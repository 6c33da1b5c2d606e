/*
 * Shows pictures from memory or queues them for fetching, one request at a time. Each answer is
 * stored by take() and starts the next request through fetchNext(), until the queue is empty.
 */
#include "app/views/web_pictures.h"

#include <utility>

#include "engine/engine.h"
#include "engine/http.h"
#include "engine/image_cache.h"
#include "engine/log.h"

namespace {

// As large as what was there before.
void put(const engine::ImagePtr& picture, engine::Sprite& place) {
    // Measured before the new picture changes the size: a sprite 100 wide at scale 0.5 keeps a
    // room of 50.
    place.setRoom({place.size().width * place.scaleX(), place.size().height * place.scaleY()});
    place.setImage(picture);
}

}  // namespace

void WebPictures::show(const std::string& whose, const std::string& address, engine::Sprite& place) {
    if (const auto found = pictures_.find(whose); found != pictures_.end()) return put(found->second, place);
    if (address.find_first_not_of(' ') == std::string::npos) return;
    wanted_.push_back({whose, address, place});
    // A running fetch comes to the new entry by itself.
    if (!fetches_) fetchNext();
}

void WebPictures::fetchNext() {
    constexpr std::size_t largest = 4u << 20;
    // Several places may have wanted the same one.
    for (; !wanted_.empty(); wanted_.pop_front()) {
        const Wanted& next = wanted_.front();
        const auto known = pictures_.find(next.whose);
        if (next.place && known == pictures_.end()) break;
        if (next.place) put(known->second, *next.place);
    }
    fetches_ = !wanted_.empty();
    if (!fetches_) return;
    // The entry stays in front during the request. That holds because show() only appends.
    fetching_ = engine::http().send({.url = wanted_.front().address, .sizeLimit = largest},
                                    [this](const engine::HttpResponse& answer) {
                                        const Wanted wanted = std::move(wanted_.front());
                                        wanted_.pop_front();
                                        if (answer.ok()) take(wanted, answer.body);
                                        // Goes on after a failure too, or the rest would wait
                                        // forever.
                                        fetchNext();
                                    });
}

void WebPictures::take(const Wanted& wanted, const std::string& bytes) {
    std::string fault;
    engine::ImagePtr picture = engine::readImage(bytes, engine::images().scale(), fault);
    if (!picture) return engine::logError("a player's picture: " + fault);
    // Kept even if the place has gone, for the next one that asks.
    pictures_[wanted.whose] = picture;
    if (wanted.place) put(picture, *wanted.place);
}
