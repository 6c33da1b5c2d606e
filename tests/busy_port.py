"""A server whose port something else has for a moment waits for it: busy_port.py PROGRAM DIR."""
import socket
import subprocess
import sys

program, folder = sys.argv[1:]
# The second of its two ports, which it finds out about last.
held = socket.create_server(("127.0.0.1", 0))
port = held.getsockname()[1] - 1
server = subprocess.Popen([program, "server", "--data", folder, "--port", str(port)],
                          stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
starts = False
for line in server.stdout:
    print(line, end="")
    if "trying again" in line:
        held.close()
    if "listens on port" in line:
        starts = True
        server.terminate()
sys.exit(not starts)
