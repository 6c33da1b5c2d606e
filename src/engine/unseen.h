#pragma once

namespace engine {

// While this exists, no picture is read before it is drawn: for what is seldom seen, and for a game without a
// screen, which never draws most of them.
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
