# Makes two serial ports that are joined, and says their paths.
import os, pty, select, tty

ends = [pty.openpty() for _ in range(2)]
for _, port in ends:
    tty.setraw(port)
print(*(os.ttyname(port) for _, port in ends), flush=True)
first, second = (end for end, _ in ends)
while True:
    for end in select.select([first, second], [], [])[0]:
        os.write(second if end == first else first, os.read(end, 1024))
