/*
 * Starts a D-Bus daemon for the test, plays the input method on one connection and compares what
 * PassedKeys makes of the keys forwarded to the other. SetUp has to publish the daemon's address
 * in the environment first, because each Line opens its connection from there.
 */
#include "engine/passed_keys.h"

#include <SDL.h>
#include <dbus/dbus.h>
#include <gtest/gtest.h>
#include <signal.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>
#include <thread>

namespace {

// A session's bus of its own.
class PassedKeysTest : public testing::Test {
 protected:
    void SetUp() override {
        FILE* const started =
            ::popen("dbus-daemon --session --fork --print-address=1 --print-pid=1 2>/dev/null", "r");
        char address[300] = "";
        // Both values must arrive. 299 characters and the closing zero fill the buffer exactly,
        // and without a process id bus_ stays 0.
        const int read = std::fscanf(started, "%299s %d", address, &bus_);
        ::pclose(started);
        if (read != 2) GTEST_SKIP() << "there is no dbus-daemon";
        ::setenv("DBUS_SESSION_BUS_ADDRESS", address, 1);
    }
    void TearDown() override {
        ::unsetenv("DBUS_SESSION_BUS_ADDRESS");
        // TearDown also runs after a skip. kill() with 0 would signal the test's own process
        // group.
        if (bus_ > 0) ::kill(bus_, SIGTERM);
    }

    struct Line {
        Line() { dbus_bus_register(bus, nullptr); }
        ~Line() {
            // libdbus wants a private connection closed before its last reference goes.
            dbus_connection_close(bus);
            dbus_connection_unref(bus);
        }
        DBusConnection* const bus =
            dbus_connection_open_private(std::getenv("DBUS_SESSION_BUS_ADDRESS"), nullptr);
    };

    int bus_ = 0;
};

TEST_F(PassedKeysTest, HearsWhatTheInputMethodPassesOn) {
    const Line sdl, ibus;
    engine::PassedKeys keys;
    const auto pass = [&](dbus_uint32_t key, dbus_uint32_t held) {
        DBusMessage* const signal = dbus_message_new_signal(
            "/org/freedesktop/IBus/InputContext_1", "org.freedesktop.IBus.InputContext", "ForwardKeyEvent");
        // The signal goes to one connection by its unique name, not to everybody on the bus.
        dbus_message_set_destination(signal, dbus_bus_get_unique_name(sdl.bus));
        const dbus_uint32_t code = 0;
        dbus_message_append_args(signal, DBUS_TYPE_UINT32, &key, DBUS_TYPE_UINT32, &code, DBUS_TYPE_UINT32,
                                 &held, DBUS_TYPE_INVALID);
        dbus_connection_send(ibus.bus, signal, nullptr);
        dbus_message_unref(signal);
    };
    // Space, an arrow up, "1" of the number pad, Space that is let go, Backspace.
    pass(' ', 0), pass(0xff52, 0), pass(0xffb1, 0), pass(' ', 1 << 30), pass(0xff08, 0);
    // Sending only queues the messages; this writes them out.
    dbus_connection_flush(ibus.bus);
    std::string heard;
    // Backspace was sent last, so hearing it means the rest has been dealt with. 500 rounds of 10
    // ms give up after about 5 seconds.
    for (int i = 0; i < 500 && !heard.ends_with('\b'); ++i) {
        for (const SDL_Event& event : keys.take())
            heard += event.type == SDL_TEXTINPUT ? std::string("'") + event.text.text + "'"
                                                 : std::string(1, static_cast<char>(event.key.keysym.sym));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // Space gives a key and then its text in quotes, the number pad's 1 likewise, and Backspace a
    // key alone. The arrow and the Space let go leave nothing.
    EXPECT_EQ(heard, " ' '1'1'\b");
}

}  // namespace
