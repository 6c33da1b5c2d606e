#!/usr/bin/env python3
"""A game is played on a server that strangers feed with garbage, floods and half sentences meanwhile.

    tests/attack.py build/test/hospital SCRIPT [SECONDS]

Fails when the game can't be played to its end, or the server doesn't answer quickly afterwards.
"""
import os
import random
import socket
import struct
import subprocess
import sys
import tempfile
import threading
import time
import urllib.error
import urllib.request

GAME, SCRIPT = sys.argv[1:3]
SECONDS = float(sys.argv[3]) if len(sys.argv) > 3 else 5
MOST_MEMORY = 1_000_000 if "test" in os.path.realpath(GAME) else 200_000  # in KB; the sanitizers keep what was freed

dice = random.Random(int(os.environ.get("FUZZ_SEED", "1")))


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


DEEDS = [garbage, flood, half_a_message, silence, hang_up, asks_for_much, half_a_page, looks_outside]
kept, faults = [], []


def attack(ports, until):
    while time.monotonic() < until():
        try:
            with socket.create_connection(("127.0.0.1", dice.choice(ports)), 2) as line:
                dice.choice(DEEDS)(line)
        except OSError:
            pass  # the server has every right to hang up
        while len(kept) > 300:
            kept.pop(0).close()


def answer_time(port):
    """The web server answers on the same thread as the game server."""
    start = time.monotonic()
    try:
        urllib.request.urlopen(f"http://127.0.0.1:{port}/version.manifest", timeout=10).read()
    except urllib.error.HTTPError:
        pass
    return time.monotonic() - start


def memory(process):
    with open(f"/proc/{process.pid}/status", encoding="utf-8") as status:
        return int(next(line.split()[1] for line in status if line.startswith("VmHWM")))


def play(port, folder):
    return subprocess.run([GAME, "--headless", "--seed", "1", "--data", folder, "--script", SCRIPT,
                           "--server", f"127.0.0.1:{port}"], capture_output=True, text=True, timeout=120)


def main():
    port = free_port()
    with tempfile.TemporaryDirectory() as folder:
        with open(folder + "/server.log", "w", encoding="utf-8") as log:
            server = subprocess.Popen([GAME, "server", "--port", str(port), "--data", folder + "/server"],
                                      stderr=log)
        try:
            for _ in range(100):
                try:
                    answer_time(port + 1)
                    break
                except OSError:
                    time.sleep(0.1)
            end = time.monotonic() + SECONDS
            playing = True
            strangers = [threading.Thread(target=attack, args=([port, port, port + 1],
                                                               lambda: end if not playing else end + 120))
                         for _ in range(4)]
            for stranger in strangers:
                stranger.start()
            games = 0
            while games == 0 or time.monotonic() < end:
                games += 1
                game = play(port, f"{folder}/game{games}")
                if game.returncode != 0:
                    faults.append(f"game {games} ended with {game.returncode}:\n{game.stderr[-2000:]}")
                    break
            playing = False
            for stranger in strangers:
                stranger.join()
            slow = answer_time(port + 1)
            print(f"{games} games were played; then an answer took {slow * 1000:.1f} ms; "
                  f"the server held {memory(server) // 1024} MB at most")
            if slow > 2:
                faults.append("the server is slow afterwards")
            if memory(server) > MOST_MEMORY:
                faults.append("the server has taken too much memory")
        finally:
            server.terminate()
            if server.wait(20) != 0:
                faults.append(f"the server ended with {server.returncode}")
        with open(folder + "/server.log", encoding="utf-8", errors="replace") as log:
            text = log.read()
            strange = [line for line in text.splitlines() if "rror" in line and "no message" not in line]
            faults.extend(strange[:50])
    print("\n".join(faults))
    return 1 if faults else 0


sys.exit(main())
