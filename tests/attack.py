#!/usr/bin/env python3
"""A game is played on a server that strangers feed with garbage, floods and half sentences meanwhile.

    tests/attack.py build/test/hospital SCRIPT [SECONDS [LONGEST]]

Fails when the game can't be played to its end, or the server falls or grows. With LONGEST, an answer may take so many
seconds at most: that says something on an idle machine alone, so it is bench/run that asks for it.
"""
import os
import random
import re
import socket
import struct
import subprocess
import sys
import tempfile
import threading
import time
import urllib.error
import urllib.request

GAME, SCRIPT = map(os.path.abspath, sys.argv[1:3])
SECONDS = float(sys.argv[3]) if len(sys.argv) > 3 else 5
LONGEST = float(sys.argv[4]) if len(sys.argv) > 4 else None
PATIENCE = 300  # for what only a hanging server fails to do, however busy the machine is
MOST_MEMORY = 1_000_000 if "test" in os.path.realpath(GAME) else 200_000  # in KB; the sanitizers keep what was freed

dice = random.Random(int(os.environ.get("FUZZ_SEED", "1")))


# --- What a game says, as far as a stranger needs it.

def known_requests():
    """The number of each request, with the numbers and types of its fields."""
    requests, fields = {}, {}
    with open(os.path.join(os.path.dirname(__file__), "../res/proto/c2s.sproto"), encoding="utf-8") as schema:
        for line in schema:
            if found := re.match(r"(\w+) (\d+) {", line):
                fields = {}
                requests[found[1]] = int(found[2]), fields
            elif found := re.match(r"\s+(\w+) (\d+) : (\w+)", line):
                fields[found[1]] = int(found[2]), found[3]
    return requests


REQUESTS = known_requests()


def record(fields):
    """Of (number, type, value), in the order of their numbers."""
    words, data, following = [], b"", 0
    for number, kind, value in sorted(fields):
        if number > following:
            words.append((number - following) * 2 - 1)
        following = number + 1
        text = value.encode() if kind == "string" else struct.pack("<q", value)
        words.append(0)
        data += struct.pack("<I", len(text)) + text
    return struct.pack(f"<{len(words) + 1}H", len(words), *words) + data


def request(name, /, **values):
    number, fields = REQUESTS[name]
    plain = record([(0, "integer", number)]) + record([(*fields[field], value) for field, value in values.items()])
    plain += bytes(-len(plain) % 8)
    runs = [plain[i:i + 2048] for i in range(0, len(plain), 2048)]
    packed = b"".join(bytes([255, len(run) // 8 - 1]) + run for run in runs)
    return struct.pack(">H", len(packed)) + packed


def login():
    return request("login", platform=2, id=f"a stranger {dice.random()}", mac="")


# --- What strangers do.

def free_port():
    """One with a free one behind it, which the web server takes."""
    while True:
        port = dice.randrange(20000, 30000)
        try:
            with socket.socket() as one, socket.socket() as other:
                one.bind(("", port))
                other.bind(("", port + 1))
            return port
        except OSError:
            continue


def garbage(line):
    line.sendall(dice.randbytes(dice.randrange(1, 3000)))


def flood(line):
    """Empty messages, as many as the line takes."""
    for _ in range(200):
        line.sendall(b"\0\1\0" * 1000)


def half_a_message(line):
    line.sendall(struct.pack(">H", 65535) + dice.randbytes(dice.randrange(60000)))
    kept.append(line.dup())


def silence(line):
    kept.append(line.dup())


def hang_up(line):
    """Without a word of parting: the server learns of it when it writes."""
    line.sendall(b"\0\4abcd")
    line.setsockopt(socket.SOL_SOCKET, socket.SO_LINGER, struct.pack("ii", 1, 0))


def founds_hospitals(line):
    line.sendall(b"".join(login() for _ in range(400)))
    kept.append(line.dup())


def asks_at_length(line):
    line.sendall(login() + 50 * request("build_active", id="9" * 3999))
    kept.append(line.dup())


def needs_many_passwords(line):
    for _ in range(20):
        line.sendall(request("signup", account=f"x{dice.randrange(10**9)}", pwd="0" * 32, email="x"))


def plays_nonsense(line):
    line.sendall(login())
    for _ in range(200):
        name = dice.choice(list(REQUESTS))
        values = {field: dice.choice(TEXTS) if kind == "string" else dice.choice(NUMBERS)
                  for field, (_, kind) in REQUESTS[name][1].items() if kind != "boolean" and dice.random() < 0.9}
        line.sendall(request(name, **values))


TEXTS = ["", "0", "-1", "1", "99", "f", "9223372036854775807", "1e308", "nan", "' OR 1 --", "{" * 500, "{{mem_id=1}}"]
NUMBERS = [0, 1, -1, 99, 2**31, 2**63 - 1, -2**63]


def asks_for_much(line):
    line.sendall(b"GET /version.manifest HTTP/1.1\r\n" + b"X: y\r\n" * dice.randrange(20000))


def half_a_page(line):
    line.sendall(b"POST /upload HTTP/1.1\r\nContent-Length: 60000\r\n\r\nmsg=" + dice.randbytes(999))
    kept.append(line.dup())


def looks_outside(line):
    path = dice.choice(["/../hospitals.db", "/%2e%2e/hospitals.db", "/..%2fhospitals.db", "//etc/passwd",
                        "/update/../../hospitals.db", "/%00", "/..%00/hospitals.db"])
    line.sendall(f"GET {path} HTTP/1.1\r\n\r\n".encode())
    answer = line.recv(100)
    if b" 200 " in answer:
        faults.append(f"{path} was answered: {answer}")


GAME_DEEDS = [garbage, flood, half_a_message, silence, hang_up, founds_hospitals, asks_at_length,
              needs_many_passwords, plays_nonsense]
WEB_DEEDS = [garbage, half_a_message, silence, hang_up, asks_for_much, half_a_page, looks_outside]
kept, faults, waits = [], [], []


def attack(port, until):
    while time.monotonic() < until():
        web = dice.random() < 0.3
        try:
            with socket.create_connection(("127.0.0.1", port + web), 2) as line:
                dice.choice(WEB_DEEDS if web else GAME_DEEDS)(line)
        except OSError:
            pass  # the server has every right to hang up
        while len(kept) > 300:
            kept.pop(0).close()


def wait_meanwhile(port, until):
    """How long somebody else, from another machine, waits for an answer at most."""
    longest = 0
    while time.monotonic() < until():
        start = time.monotonic()
        try:
            with socket.create_connection(("127.0.0.1", port), PATIENCE, ("127.0.0.2", 0)) as line:
                line.recv(1000)
                line.sendall(request("heartbeat"))
                line.recv(1000)
        except OSError as error:
            faults.append(f"somebody else was not answered: {error}")
        longest = max(longest, time.monotonic() - start)
        time.sleep(0.1)
    waits.append(longest)


def answer_time(port):
    """The web server answers on the same thread as the game server."""
    start = time.monotonic()
    try:
        urllib.request.urlopen(f"http://127.0.0.1:{port}/version.manifest", timeout=PATIENCE).read()
    except urllib.error.HTTPError:
        pass
    return time.monotonic() - start


def memory(process):
    with open(f"/proc/{process.pid}/status", encoding="utf-8") as status:
        return int(next(line.split()[1] for line in status if line.startswith("VmHWM")))


def play(port, folder):
    """The script, with patience: against a server of its own, a game keeps to real time."""
    with open(SCRIPT, encoding="utf-8") as script, open(folder + ".play", "w", encoding="utf-8") as patient:
        patient.write(re.sub(r"(wait-for .*) \d+$", rf"\1 {PATIENCE}", script.read(), flags=re.M))
    return subprocess.run([GAME, "--headless", "--seed", "1", "--data", folder, "--script", folder + ".play",
                           "--server", f"127.0.0.1:{port}"], capture_output=True, text=True, timeout=PATIENCE,
                          cwd=os.path.dirname(folder))


def main():
    port = free_port()
    with tempfile.TemporaryDirectory() as folder:
        with open(folder + "/server.log", "w", encoding="utf-8") as log:
            server = subprocess.Popen([GAME, "server", "--port", str(port), "--data", folder + "/server"],
                                      stderr=log)
        try:
            for _ in range(PATIENCE * 10):
                try:
                    answer_time(port + 1)
                    break
                except OSError:
                    time.sleep(0.1)
            end = time.monotonic() + SECONDS
            playing = True

            def until():
                return end if not playing else end + PATIENCE

            strangers = [threading.Thread(target=attack, args=(port, until)) for _ in range(4)]
            strangers.append(threading.Thread(target=wait_meanwhile, args=(port, until)))
            for stranger in strangers:
                stranger.start()
            games = 0
            while games == 0 or time.monotonic() < end:
                games += 1
                # The first is whoever runs the server: their game has the same folder.
                game = play(port, folder + ("/server" if games == 1 else f"/game{games}"))
                if game.returncode != 0:
                    faults.append(f"game {games} ended with {game.returncode}:\n{game.stderr[-2000:]}")
                    break
            playing = False
            for stranger in strangers:
                stranger.join()
            slow = answer_time(port + 1)
            print(f"{games} games were played; an answer took {waits[0] * 1000:.1f} ms at most, "
                  f"and {slow * 1000:.1f} ms afterwards; the server held {memory(server) // 1024} MB at most")
            if LONGEST and max(slow, waits[0]) > LONGEST:
                faults.append("the server is slow")
            if memory(server) > MOST_MEMORY:
                faults.append("the server has taken too much memory")
        finally:
            server.terminate()
            if server.wait(PATIENCE) != 0:
                faults.append(f"the server ended with {server.returncode}")
        with open(folder + "/server.log", encoding="utf-8", errors="replace") as log:
            text = log.read()
            expected = "no message", "asks too much", "leaves too much for later"
            strange = [line for line in text.splitlines()
                       if "rror" in line and not any(words in line for words in expected)]
            faults.extend(strange[:50])
    print("\n".join(faults))
    return 1 if faults else 0


sys.exit(main())
