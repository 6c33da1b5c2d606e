#pragma once

namespace engine {

// For a game without a screen, which never draws most of its pictures: while this exists, none is read before
// it is drawn.
class Unseen {
 public:
    Unseen() : before_(exists_) { exists_ = true; }
    ~Unseen() { exists_ = before_; }
    Unseen(const Unseen&) = delete;
    Unseen& operator=(const Unseen&) = delete;

    static bool exists() { return exists_; }

 private:
    static inline bool exists_ = false;
    bool before_;
};

}  // namespace engine
