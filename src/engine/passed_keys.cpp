/*
 * Listens on the session bus for keys that the input method hands back to this program, and turns
 * them into SDL events. The constructor opens a connection, looks among the names on the bus for
 * those of its own process, and subscribes to the key signals sent to them. After that, take()
 * empties the queue without waiting. Without an address or a connection, it gives an empty list.
 */
#include "engine/passed_keys.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <dbus/dbus.h>
#include <unistd.h>

#include <cstdint>
#include <string>

namespace engine {
namespace {

using Message = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

// libdbus wants a private connection closed before its last reference goes; dropping the reference
// alone isn't enough.
void hangUp(DBusConnection* bus) {
    dbus_connection_close(bus);
    dbus_connection_unref(bus);
}

// Empty if the bus refuses.
Message ask(DBusConnection* bus, const char* what, const char* about = nullptr) {
    const Message question(
        dbus_message_new_method_call(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, what),
        dbus_message_unref);
    // For a string, libdbus takes the address of the pointer, not the pointer itself.
    if (about) dbus_message_append_args(question.get(), DBUS_TYPE_STRING, &about, DBUS_TYPE_INVALID);
    // Waits for the answer, at most 1000 milliseconds. With no place given for an error, a refusal
    // and a timeout both come back as null.
    return Message(dbus_connection_send_with_reply_and_block(bus, question.get(), 1000, nullptr),
                   dbus_message_unref);
}

// Whether it is a connection of this very program.
bool isOwn(DBusConnection* bus, const char* name) {
    // The bus itself says which process stands behind a name. If it doesn't answer, the name
    // counts as foreign.
    const Message answer = ask(bus, "GetConnectionUnixProcessID", name);
    dbus_uint32_t process = 0;
    return answer &&
           dbus_message_get_args(answer.get(), nullptr, DBUS_TYPE_UINT32, &process, DBUS_TYPE_INVALID) &&
           process == static_cast<dbus_uint32_t>(getpid());
}

// X's number of a key, as SDL's.
SDL_Keycode keyOf(std::uint32_t number) {
    switch (number) {
        case 0xff08:
            return SDLK_BACKSPACE;
        case 0xff09:
        case 0xfe20:
            return SDLK_TAB;
        case 0xff0d:
        case 0xff8d:
            return SDLK_RETURN;
        case 0xff1b:
            return SDLK_ESCAPE;
        case 0xff50:
            return SDLK_HOME;
        case 0xff51:
            return SDLK_LEFT;
        case 0xff53:
            return SDLK_RIGHT;
        case 0xff57:
            return SDLK_END;
        case 0xffff:
            return SDLK_DELETE;
        default:
            // The number pad has its signs once more.
            if (number >= 0xffaa && number <= 0xffb9) number -= 0xff80;
            // Printable ASCII goes on by its own number. From the number pad, 0xffb5 less 0xff80
            // is 0x35, the digit 5. What is left is unknown, and take() drops it.
            return number >= ' ' && number <= '~' ? static_cast<SDL_Keycode>(number) : SDLK_UNKNOWN;
    }
}

#ifdef SDL_VIDEO_DRIVER_X11
// SDL tells the input method whether Ctrl is held, and has to know it before the next key.
int seeCtrl(void*, SDL_Event* event) {
    if (event->type != SDL_SYSWMEVENT || event->syswm.msg->subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& told = event->syswm.msg->msg.x11.event;
    if (told.type != KeyPress) return 0;
    // Only the two Ctrl bits are replaced; Shift, Alt and the locks stay as SDL has them. Either
    // Ctrl key is then reported as the left one.
    const int others = SDL_GetModState() & ~KMOD_CTRL;
    SDL_SetModState(static_cast<SDL_Keymod>(others | (told.xkey.state & ControlMask ? KMOD_LCTRL : 0)));
    return 0;
}
#endif

// Once the input method has taken Ctrl, SDL no longer sees it.
void watchCtrl() {
#ifdef SDL_VIDEO_DRIVER_X11
    // SDL doesn't deliver raw window system events unless they are switched on, and seeCtrl lives
    // on them.
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    // Removed before it is added, so that repeated calls leave a single watch.
    SDL_DelEventWatch(seeCtrl, nullptr);
    SDL_AddEventWatch(seeCtrl, nullptr);
#endif
}

}  // namespace

PassedKeys::PassedKeys() : bus_(nullptr, hangUp) {
    const char* const address = SDL_getenv("DBUS_SESSION_BUS_ADDRESS");
    if (!address) return;
    // A private connection belongs to this object alone, so hangUp may close it without cutting
    // off others in the process.
    bus_.reset(dbus_connection_open_private(address, nullptr));
    if (!bus_ || !dbus_bus_register(bus_.get(), nullptr)) return;
    const Message names = ask(bus_.get(), "ListNames");
    char** all = nullptr;
    int count = 0;
    if (!names || !dbus_message_get_args(names.get(), nullptr, DBUS_TYPE_ARRAY, DBUS_TYPE_STRING, &all,
                                         &count, DBUS_TYPE_INVALID))
        return;
    // What is meant for other programs is none of the game's business.
    for (int i = 0; i < count; ++i) {
        // Names with a colon are the unique ones, one for each connection; other names would only
        // lead to the same connections again. Testing that first also saves a question to the bus.
        // The list is fetched once, so connections made later aren't heard.
        if (*all[i] != ':' || !isOwn(bus_.get(), all[i])) continue;
        // The signals are addressed to another connection, so the bus would not deliver them here
        // without eavesdropping. The destination narrows that to this program's own.
        const std::string rule =
            "eavesdrop='true',type='signal',interface='org.freedesktop.IBus.InputContext',"
            "member='ForwardKeyEvent',destination='" +
            std::string(all[i]) + "'";
        ask(bus_.get(), "AddMatch", rule.c_str());
    }
    dbus_free_string_array(all);
}

std::vector<SDL_Event> PassedKeys::take() {
    std::vector<SDL_Event> keys;
    if (!bus_) return keys;
    // A timeout of 0 fetches what has already arrived and returns at once, so this can be called
    // in a running loop.
    dbus_connection_read_write(bus_.get(), 0);
    while (const Message message{dbus_connection_pop_message(bus_.get()), dbus_message_unref}) {
        dbus_uint32_t number = 0, code = 0, held = 0;
        if (!dbus_message_is_signal(message.get(), "org.freedesktop.IBus.InputContext", "ForwardKeyEvent") ||
            !dbus_message_get_args(message.get(), nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_UINT32, &code,
                                   DBUS_TYPE_UINT32, &held, DBUS_TYPE_INVALID))
            continue;
        constexpr dbus_uint32_t shift = 1, ctrl = 1 << 2, released = 1 << 30;
        // This has to come before the next test: keyOf doesn't know these two numbers, so the
        // message would be dropped there.
        if (number == 0xffe3 || number == 0xffe4) watchCtrl();
        const SDL_Keycode key = keyOf(number);
        if (key == SDLK_UNKNOWN || held & released) continue;
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        event.key.keysym.mod = (held & shift ? KMOD_SHIFT : 0) | (held & ctrl ? KMOD_CTRL : 0);
        keys.push_back(event);
        // Space gives two events, a key press and then its text. Backspace, Delete and the arrows
        // lie outside the printable range and give only the first.
        if (key < ' ' || key > '~') continue;
        event = {};
        event.type = SDL_TEXTINPUT;
        event.text.text[0] = static_cast<char>(key);
        keys.push_back(event);
    }
    return keys;
}

}  // namespace engine
