// Preloaded into a program that uses USB devices: what it asks of the kernel goes to whoever plays the device, on the
// socket BUS-DEVICE in the folder $USBFS_DEVICES. With $USBFS_DENIED, the program has no right to them.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <errno.h>
#include <fcntl.h>
#include <linux/usbdevice_fs.h>
#include <pthread.h>
#include <stdarg.h>
#include <stdint.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

typedef struct usbdevfs_urb Urb;

// To the player: a transfer with its bytes, or what was done to the kernel's driver.
typedef struct {
    uint64_t urb;
    uint32_t length;
    uint8_t kind, endpoint, padding[2];
} Request;
enum { CANCEL = 100, DRIVER_DETACHED, DRIVER_ATTACHED };

// From the player: how a transfer has ended, with its bytes if it was one from the device.
typedef struct {
    uint64_t urb;
    uint32_t length;
    int32_t status;
} Answer;

typedef struct {
    int socket, isGone, hasDriver;
    // The program waits until it may write to this pipe, which is full as long as no transfer has ended.
    int gate[2];
    pthread_mutex_t lock;
    Urb *done[256];
    unsigned first, last;
} Device;

static Device *devices[4096];

static int isFrom(Urb *urb) { return urb->type == USBDEVFS_URB_TYPE_CONTROL ? ((uint8_t *)urb->buffer)[0] & 0x80 : urb->endpoint & 0x80; }

static int take(int socket, void *bytes, size_t length) { return length == 0 || recv(socket, bytes, length, MSG_WAITALL) == (ssize_t)length; }

static void give(int socket, const void *bytes, size_t length) {
    for (size_t sent = 0; sent < length;) {
        ssize_t count = send(socket, (const char *)bytes + sent, length - sent, MSG_NOSIGNAL);
        if (count <= 0) return;
        sent += count;
    }
}

static void setGate(Device *device, int isOpen) {
    static char filling[4096];
    if (isOpen) while (read(device->gate[0], filling, sizeof filling) > 0);
    else while (write(device->gate[1], filling, sizeof filling) > 0);
}

static void *hear(void *argument) {
    Device *device = argument;
    Answer answer;
    while (take(device->socket, &answer, sizeof answer)) {
        Urb *urb = (Urb *)answer.urb;
        int offset = urb->type == USBDEVFS_URB_TYPE_CONTROL ? 8 : 0;
        if (isFrom(urb) && !take(device->socket, (char *)urb->buffer + offset, answer.length)) break;
        urb->status = answer.status;
        urb->actual_length = answer.length;
        pthread_mutex_lock(&device->lock);
        device->done[device->last++ % 256] = urb;
        setGate(device, 1);
        pthread_mutex_unlock(&device->lock);
    }
    pthread_mutex_lock(&device->lock);
    device->isGone = 1;
    close(device->gate[0]);
    close(device->socket);
    pthread_mutex_unlock(&device->lock);
    return NULL;
}

static Device *openDevice(int fd) {
    char link[64], path[512] = "";
    snprintf(link, sizeof link, "/proc/self/fd/%d", fd);
    ssize_t length = readlink(link, path, sizeof path - 1);
    char *place = length > 0 ? strstr(path, "/bus/usb/") : NULL;
    if (!place) return NULL;
    struct sockaddr_un address = { .sun_family = AF_UNIX };
    snprintf(address.sun_path, sizeof address.sun_path, "%s/%.3s-%.3s", getenv("USBFS_DEVICES"), place + 9, place + 13);
    Device *device = calloc(1, sizeof *device);
    device->hasDriver = 1;
    device->socket = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (connect(device->socket, (struct sockaddr *)&address, sizeof address) != 0 || pipe2(device->gate, O_NONBLOCK | O_CLOEXEC) != 0) {
        close(device->socket);
        free(device);
        return NULL;
    }
    pthread_mutex_init(&device->lock, NULL);
    fcntl(device->gate[1], F_SETPIPE_SZ, 4096);
    setGate(device, 0);
    dup2(device->gate[1], fd);
    pthread_t thread;
    pthread_create(&thread, NULL, hear, device);
    pthread_detach(thread);
    return devices[fd] = device;
}

static void tell(Device *device, uint8_t kind, Urb *urb, uint32_t length) {
    Request request = { .urb = (uint64_t)urb, .kind = kind, .endpoint = urb ? urb->endpoint : 0, .length = length };
    give(device->socket, &request, sizeof request);
}

static int submit(Device *device, Urb *urb) {
    int isControl = urb->type == USBDEVFS_URB_TYPE_CONTROL;
    tell(device, urb->type, urb, urb->buffer_length);
    give(device->socket, urb->buffer, isControl ? 8 : isFrom(urb) ? 0 : urb->buffer_length);
    return 0;
}

static int reap(Device *device, Urb **urb) {
    pthread_mutex_lock(&device->lock);
    int isEmpty = device->first == device->last;
    if (!isEmpty) *urb = device->done[device->first++ % 256];
    if (device->first == device->last && !device->isGone) setGate(device, 0);
    pthread_mutex_unlock(&device->lock);
    errno = device->isGone ? ENODEV : EAGAIN;
    return isEmpty ? -1 : 0;
}

static int changeDriver(Device *device, int isThere) {
    if (device->hasDriver != isThere) tell(device, isThere ? DRIVER_ATTACHED : DRIVER_DETACHED, NULL, 0);
    device->hasDriver = isThere;
    return isThere;
}

int ioctl(int fd, unsigned long request, ...) {
    static int (*next)(int, unsigned long, ...);
    if (!next) next = dlsym(RTLD_NEXT, "ioctl");
    va_list list;
    va_start(list, request);
    void *argument = va_arg(list, void *);
    va_end(list);
    if ((request >> 8 & 255) != 'U' || fd >= 4096) return next(fd, request, argument);
    Device *device = devices[fd] ? devices[fd] : openDevice(fd);
    if (!device || (device->isGone && request != USBDEVFS_REAPURBNDELAY)) {
        errno = ENODEV;
        return -1;
    }
    switch (request) {
        case USBDEVFS_GET_CAPABILITIES:
            *(uint32_t *)argument = USBDEVFS_CAP_ZERO_PACKET | USBDEVFS_CAP_NO_PACKET_SIZE_LIM | USBDEVFS_CAP_BULK_SCATTER_GATHER | USBDEVFS_CAP_REAP_AFTER_DISCONNECT;
            return 0;
        case USBDEVFS_GETDRIVER:
            strcpy(((struct usbdevfs_getdriver *)argument)->driver, "usbtmc");
            errno = ENODATA;
            return device->hasDriver ? 0 : -1;
        case USBDEVFS_DISCONNECT_CLAIM:
            return changeDriver(device, 0);
        case USBDEVFS_IOCTL:
            return changeDriver(device, ((struct usbdevfs_ioctl *)argument)->ioctl_code == (int)USBDEVFS_CONNECT);
        case USBDEVFS_SUBMITURB:
            return submit(device, argument);
        case USBDEVFS_DISCARDURB:
            tell(device, CANCEL, argument, 0);
            return 0;
        case USBDEVFS_REAPURBNDELAY:
            return reap(device, argument);
        default:
            return 0;
    }
}

static int isDenied(const char *path, int flags) { return getenv("USBFS_DENIED") && (flags & O_ACCMODE) == O_RDWR && strstr(path, "/bus/usb/"); }

#define OPEN(name)                                                  \
    int name(const char *path, int flags, ...) {                    \
        static int (*next)(const char *, int, ...);                 \
        if (!next) next = dlsym(RTLD_NEXT, #name);                  \
        va_list list;                                               \
        va_start(list, flags);                                      \
        mode_t mode = flags & O_CREAT ? va_arg(list, mode_t) : 0;   \
        va_end(list);                                               \
        if (!isDenied(path, flags)) return next(path, flags, mode); \
        errno = EACCES;                                             \
        return -1;                                                  \
    }
OPEN(open)
OPEN(open64)

int close(int fd) {
    static int (*next)(int);
    if (!next) next = dlsym(RTLD_NEXT, "close");
    if (fd >= 0 && fd < 4096 && devices[fd]) {
        Device *device = devices[fd];
        devices[fd] = NULL;
        next(device->gate[1]);
        shutdown(device->socket, SHUT_RDWR);
    }
    return next(fd);
}
