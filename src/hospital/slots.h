#pragma once

#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <utility>
#include <vector>

namespace hospital {

// Names a person, a room or a thing for as long as it is there. Its place is taken by another one later, but
// never its id: an old one finds nothing.
struct Id {
    std::uint32_t slot = 0, generation = 0;

    explicit operator bool() const { return generation != 0; }
    friend auto operator<=>(Id one, Id other) = default;
};

// Things that come and go, found by their ids and walked through in the order of their places, which is the
// same in every run. None of them moves in memory while it is there, and what is added or removed during a
// walk does no harm to it.
//
//     for (Room& room : rooms) ...
template <class Thing>
class Slots {
 public:
    Thing& add(Thing thing) {
        std::uint32_t slot = used_;
        if (free_.empty()) {
            if (used_++ % chunk_size == 0) chunks_.emplace_back();
            generations_.push_back(0);
        } else {
            slot = free_.back();
            free_.pop_back();
        }
        ++size_;
        Thing& added = at(slot) = std::move(thing);
        added.id = {slot, ++generations_[slot]};
        return added;
    }
    // Null when it has gone.
    Thing* find(Id id) {
        if (!id || id.slot >= used_) return nullptr;
        Thing& thing = at(id.slot);
        return thing.id == id ? &thing : nullptr;
    }
    const Thing* find(Id id) const { return const_cast<Slots*>(this)->find(id); }
    void remove(Id id) {
        Thing* const thing = find(id);
        if (!thing) return;
        *thing = Thing();
        free_.push_back(id.slot);
        --size_;
    }
    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }

    template <class Owner, class Element>
    class Iterator {
     public:
        Iterator(Owner* owner, std::uint32_t slot) : owner_(owner), slot_(slot) { skip(); }
        Element& operator*() const { return owner_->at(slot_); }
        Iterator& operator++() {
            ++slot_;
            skip();
            return *this;
        }
        // Only ever compared with the end, which may have moved on meanwhile.
        bool operator!=(const Iterator&) const { return slot_ < owner_->used_; }

     private:
        void skip() {
            while (slot_ < owner_->used_ && !owner_->at(slot_).id) ++slot_;
        }
        Owner* owner_;
        std::uint32_t slot_;
    };
    auto begin() { return Iterator<Slots, Thing>(this, 0); }
    auto end() { return Iterator<Slots, Thing>(this, used_); }
    auto begin() const { return Iterator<const Slots, const Thing>(this, 0); }
    auto end() const { return Iterator<const Slots, const Thing>(this, used_); }

 private:
    static constexpr std::uint32_t chunk_size = 64;
    using Chunk = std::array<Thing, chunk_size>;

    Thing& at(std::uint32_t slot) { return chunks_[slot / chunk_size][slot % chunk_size]; }
    const Thing& at(std::uint32_t slot) const { return chunks_[slot / chunk_size][slot % chunk_size]; }

    std::deque<Chunk> chunks_;
    std::vector<std::uint32_t> generations_, free_;
    std::uint32_t used_ = 0;
    std::size_t size_ = 0;
};

}  // namespace hospital
