// Stands in for the VISA library of a computer. $VISA_INSTRUMENTS names its instruments, each by a port of this computer;
// one more is found by a search of the network.
#include <poll.h>
#include <stdint.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

typedef uint32_t Status, Object;
enum { DEFAULT_SESSION = 0xdead01, FIND_LIST = 9, TIMEOUT = 0xbfff0015, NOT_FOUND = 0xbfff0011, LOST = 0xbfff00a6, INVALID = 0xbfff000e, MORE = 0x3fff0006 };
#define WAIT 300

static int searchesNetwork;
static unsigned next;
// Bytes of a block that have to come before a line feed can end the message, by session.
static size_t blockLeft[4096];
static int hasBegun[4096];
// Serial lines tell nobody where a message ends.
static int isSerial[4096];

static int getPort(unsigned index) {
    const char *text = getenv("VISA_INSTRUMENTS");
    while (text && index-- > 0) text = strchr(text, ',') ? strchr(text, ',') + 1 : NULL;
    return text ? atoi(text) : 0;
}

static int describe(unsigned index, char *descriptor) {
    int port = getPort(index);
    // The last one is on the network.
    if (!port || (!getPort(index + 1) && !searchesNetwork)) return 0;
    sprintf(descriptor, "TCPIP0::127.0.0.1::%d::INSTR", port);
    return 1;
}

Status viOpenDefaultRM(Object *session) {
    *session = DEFAULT_SESSION;
    return 0;
}

Status viFindRsrc(Object session, const char *expression, Object *list, uint32_t *count, char *descriptor) {
    char ignored[512];
    if (session != DEFAULT_SESSION || strcmp(expression, "?*")) return INVALID;
    *list = FIND_LIST;
    for (*count = 0; describe(*count, ignored); ++*count);
    next = 1;
    return describe(0, descriptor) ? 0 : NOT_FOUND;
}

Status viFindNext(Object list, char *descriptor) { return list == FIND_LIST && describe(next++, descriptor) ? 0 : NOT_FOUND; }

Status viOpen(Object session, const char *name, uint32_t mode, uint32_t timeout, Object *opened) {
    (void)mode, (void)timeout;
    const char *port = strstr(name, "127.0.0.1::");
    struct sockaddr_in address = { .sin_family = AF_INET, .sin_addr.s_addr = htonl(INADDR_LOOPBACK), .sin_port = htons(port ? atoi(port + 11) : 0) };
    if (session != DEFAULT_SESSION) return INVALID;
    if (strstr(name, "::off::")) return TIMEOUT;
    int fd = socket(AF_INET, SOCK_STREAM, 0), on = 1;
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    if (connect(fd, (struct sockaddr *)&address, sizeof address) != 0) {
        close(fd);
        return NOT_FOUND;
    }
    blockLeft[fd] = hasBegun[fd] = 0;
    isSerial[fd] = !strncmp(name, "ASRL", 4);
    *opened = fd;
    return 0;
}

Status viClose(Object object) {
    if (object != DEFAULT_SESSION) close(object);
    return 0;
}

Status viSetAttribute(Object object, uint32_t attribute, uintptr_t value) {
    if (object == DEFAULT_SESSION && value == 7) searchesNetwork = 1;
    return attribute == 0x0faf0001 ? 0xbfff001d : 0;
}

Status viWrite(Object session, const char *bytes, uint32_t size, uint32_t *count) {
    // A message ends with the end of its transfer.
    char *message = malloc(size + 1);
    memcpy(message, bytes, size);
    message[size] = '\n';
    ssize_t sent = send(session, message, size + !isSerial[session], MSG_NOSIGNAL);
    free(message);
    *count = sent < 0 ? 0 : size;
    return sent < 0 ? LOST : 0;
}

Status viRead(Object session, char *bytes, uint32_t size, uint32_t *count) {
    struct pollfd poller = { .fd = session, .events = POLLIN };
    *count = 0;
    if (poll(&poller, 1, WAIT) == 0) return TIMEOUT;
    ssize_t length = recv(session, bytes, size, 0);
    if (length <= 0) return LOST;
    *count = length;
    if (!hasBegun[session] && bytes[0] == '#' && length > 12) {
        char digits[10] = "";
        memcpy(digits, bytes + 2, bytes[1] - '0');
        blockLeft[session] = 2 + bytes[1] - '0' + atol(digits);
    }
    hasBegun[session] = 1;
    int isWhole = (size_t)length > blockLeft[session] && bytes[length - 1] == '\n';
    blockLeft[session] -= (size_t)length < blockLeft[session] ? (size_t)length : blockLeft[session];
    if (isWhole) hasBegun[session] = 0;
    // Nothing more has come in time, but the message has not ended.
    return isWhole ? 0 : (uint32_t)length == size ? MORE : TIMEOUT;
}
