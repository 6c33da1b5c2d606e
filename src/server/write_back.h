#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

struct sqlite3;

namespace server {

// What is committed lies in a log first. A thread of its own brings it into the file and to the disk, a
// moment later, so that the log stays short, a power cut takes only the last seconds, and nobody waits for
// the disk.
class WriteBack {
 public:
    // The file must be open already, and stay open for longer.
    explicit WriteBack(const std::string& file);
    ~WriteBack();
    WriteBack(const WriteBack&) = delete;
    WriteBack& operator=(const WriteBack&) = delete;

    // After each commit: how many pages the log has now.
    void committed(int logged_pages);

 private:
    void run();
    void tidy();

    sqlite3* const database_;
    // Reads the newest state for as long as the log shall go on: the first commit to a new log waits for the
    // disk, and somebody for that commit.
    sqlite3* const reader_;
    std::mutex mutex_;
    std::condition_variable woken_;
    int logged_pages_ = 0, new_pages_ = 0;
    bool ending_ = false;
    std::thread thread_;
};

}  // namespace server
