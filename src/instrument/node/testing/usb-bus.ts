/*
 * Makes instruments on TCP ports look like USB devices to a program under test. A child process
 * keeps a simulated device tree and announces what is plugged in or removed, while a library
 * compiled here is preloaded into the program and reaches each device through a local socket.
 * Requests that arrive there are unpacked by serveDevice, passed to the UsbtmcDevice and answered
 * under the same id. Open the bus first, start the program with its environment, and close the bus
 * at the end.
 */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { UsbtmcDevice } from './usbtmc-device.ts';

/** Has the devices that the program sees. It tells of those that come and go, which only works under the same library. */
const TESTBED = `
const koffi = require('koffi');
const library = koffi.load('libumockdev.so.0');
const create = library.func('void *umockdev_testbed_new()');
const getFolder = library.func('const char *umockdev_testbed_get_root_dir(void *)');
const add = library.func('int umockdev_testbed_add_from_string(void *, const char *, void *)');
const tell = library.func('void umockdev_testbed_uevent(void *, const char *, const char *)');
const remove = library.func('void umockdev_testbed_remove_device(void *, const char *)');
const bed = create();
process.on('message', ({ description, path }) => {
    if (description) add(bed, description, null);
    tell(bed, path, description ? 'add' : 'remove');
    if (!description) remove(bed, path);
    process.send('done');
});
process.send(getFolder(bed));`;

const PRELOADED = 'libumockdev-preload.so.0';
const CONTROL = 2;
/**
 * Kinds below this one are transfers; this one and those above control a transfer or the driver.
 */
const CANCEL = 100;
const DRIVER_DETACHED = 101;
const CANCELLED = -2;

export interface PluggedDevice {
    device: UsbtmcDevice;
    /** Whether the system's own driver has it now. */
    hasDriver: boolean;
    server: Server;
    /**
     * Filled and emptied by serveDevice, so that unplugging can cut off programs that still have
     * the device open.
     */
    sockets: Set<Socket>;
    path: string;
}

/** USB sockets with instruments, for programs that are started with its environment. */
export class UsbBus {
    /**
     * Holds the compiled library and one socket file for each device.
     */
    readonly #folder = mkdtempSync(join(tmpdir(), 'usb-'));
    readonly #testbed: ChildProcess;
    /**
     * Empty until open has heard it from the child process, which is why the constructor is
     * private.
     */
    #root = '';

    private constructor() {
        const source = join(import.meta.dirname, 'usbfs.c');
        // Runs to its end before the constructor goes on, and throws if gcc is missing or fails.
        execFileSync('gcc', ['-shared', '-fPIC', '-o', join(this.#folder, 'usbfs.so'), source, '-ldl', '-lpthread']);
        // The simulated device tree needs its library loaded from the start, hence a process of
        // its own. Messages use the IPC channel, and only its error output is shown.
        this.#testbed = spawn(process.execPath, ['--eval', TESTBED], { env: { ...process.env, LD_PRELOAD: PRELOADED }, stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });
    }

    static async open(): Promise<UsbBus> {
        const bus = new UsbBus();
        // The first message of the child is the root folder of its device tree. It has to be taken
        // before anything is told, or it would pass for the reply to that.
        bus.#root = await bus.#hear();
        return bus;
    }

    get environment(): Record<string, string> {
        return { UMOCKDEV_DIR: this.#root, USBFS_DEVICES: this.#folder, LD_PRELOAD: `${join(this.#folder, 'usbfs.so')}:${PRELOADED}` };
    }

    /** An instrument on the network gets a USB socket, the one with this number. */
    async plugIn(socket: number, { port, name, serialNumber }: { port: number; name: string; serialNumber: string }): Promise<PluggedDevice> {
        const path = `/sys/devices/pci0000:00/0000:00:14.0/usb1/1-${socket}`;
        // Socket 1 becomes device 002, with the path ending in 1-1 and the minor number 1. The
        // socket file is then named 001-002, for bus and device.
        const number = String(socket + 1).padStart(3, '0');
        const plugged: PluggedDevice = { device: new UsbtmcDevice(port), hasDriver: true, server: createServer(), sockets: new Set(), path };
        plugged.server.on('connection', connection => serveDevice(plugged, connection));
        // Socket and device have to be ready before the device is announced, since a program may
        // open it as soon as it hears of it.
        await new Promise<void>(resolve => plugged.server.listen(join(this.#folder, `001-${number}`), resolve));
        await plugged.device.ready;
        await this.#tell({ description: describe(path, number, name, serialNumber), path });
        return plugged;
    }

    async unplug({ server, sockets, device, path }: PluggedDevice): Promise<void> {
        // Takes no new connections first, then ends those there are, and only then announces the
        // removal. Without a description the child process takes the message as one.
        server.close();
        for (const socket of sockets) socket.destroy();
        device.unplug();
        await this.#tell({ path });
    }

    async close(): Promise<void> {
        // Listens before the kill, so that the exit can't be missed. The folders are deleted once
        // the process that uses them has gone.
        const ended = new Promise(resolve => this.#testbed.once('exit', resolve));
        this.#testbed.kill();
        await ended;
        rmSync(this.#folder, { recursive: true });
        rmSync(this.#root, { recursive: true });
    }

    #tell(message: object): Promise<string> {
        // Replies carry no number, so wait for one before telling the next: two calls at once
        // would both take the first "done" as theirs.
        this.#testbed.send(message);
        return this.#hear();
    }

    #hear(): Promise<string> {
        return new Promise((resolve, reject) => {
            const fail = (code: number) => reject(new Error(`There are no simulated USB devices: ${code}`));
            // Whichever comes first decides. After an answer the exit listener is removed, or one
            // would be left behind by every message and by the final kill be called for nothing.
            this.#testbed.once('exit', fail).once('message', answer => {
                this.#testbed.off('exit', fail);
                resolve(answer as string);
            });
        });
    }
}

/** What the kernel tells of it. */
const describe = (path: string, number: string, name: string, serialNumber: string) => `P: ${path.slice(4)}
N: bus/usb/001/${number}
E: BUSNUM=001
E: DEVNAME=/dev/bus/usb/001/${number}
E: DEVNUM=${number}
E: DEVTYPE=usb_device
E: MAJOR=189
E: MINOR=${Number(number) - 1}
E: PRODUCT=1ab1/4ce/100
E: SUBSYSTEM=usb
E: TYPE=0/0/0
A: bConfigurationValue=1
A: bNumConfigurations=1
A: bNumInterfaces= 1
A: busnum=1
A: devnum=${Number(number)}
A: devpath=${Number(number) - 1}
A: idProduct=04ce
A: idVendor=1ab1
A: product=${name}
A: serial=${serialNumber}
A: speed=480
H: descriptors=1201000200000040B11ACE0400010102030109022700010100C0320904000003FE030100070582020002000705010200020007058303080001

`;

/** Speaks with the library that the program is preloaded with. */
function serveDevice(plugged: PluggedDevice, socket: Socket): void {
    const { device, sockets } = plugged;
    // By request id, what device.give returned for a transfer to the program. Calling it withdraws
    // the transfer and tells whether a cancelled answer is due.
    const cancelling = new Map<bigint, () => boolean>();
    let received = Buffer.alloc(0);
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket)).on('error', () => {});
    const answer = (urb: bigint, length: number, status: number, bytes?: Buffer) => {
        // An answer begins with 16 bytes: the id in eight, the length in four and the signed
        // status in four. Five bytes of data make 21 in all.
        const header = Buffer.alloc(16);
        header.writeBigUInt64LE(urb);
        header.writeUInt32LE(length, 8);
        header.writeInt32LE(status, 12);
        socket.write(bytes ? Buffer.concat([header, bytes]) : header);
    };
    // The order of the cases matters, since the kinds from 100 on are no transfers and their
    // endpoint means nothing. Driver messages get no answer. A transfer with the high bit in its
    // endpoint is answered when the device has something to give, any other as soon as the device
    // has taken the data.
    const take = (urb: bigint, kind: number, endpoint: number, length: number, data: Buffer) => {
        if (kind === CANCEL) {
            if (cancelling.get(urb)?.()) answer(urb, 0, CANCELLED);
            cancelling.delete(urb);
        } else if (kind >= DRIVER_DETACHED) plugged.hasDriver = kind !== DRIVER_DETACHED;
        else if (kind === CONTROL) {
            // In a USB setup packet, bytes 6 and 7 hold the length asked for and byte 1 the
            // request.
            const size = data.readUInt16LE(6);
            answer(urb, size, 0, device.control(data[1]!, size));
        } else if (endpoint & 0x80) cancelling.set(urb, device.give(length, bytes => answer(urb, bytes.length, 0, bytes)));
        else {
            device.take(data);
            answer(urb, length, 0);
        }
    };
    socket.on('data', chunk => {
        // A chunk may end within a request or hold several, so the rest is kept and joined with
        // the next one.
        received = received.length > 0 ? Buffer.concat([received, chunk]) : chunk;
        while (received.length >= 16) {
            // A request header has 16 bytes as well: the id first, then the length at 8, the kind
            // at 12 and the endpoint at 13.
            const [length, kind, endpoint] = [received.readUInt32LE(8), received[12]!, received[13]!];
            const isOut = kind === CONTROL || (kind < CANCEL && !(endpoint & 0x80));
            // Only data going to the device follows the header: 20 bytes for endpoint 2 make a
            // request of 36, while one for endpoint 0x81 is 16 long whatever length it asks for. A
            // control request always brings its setup packet of 8.
            const size = kind === CONTROL ? 8 : isOut ? length : 0;
            // The header stays in the buffer too, and is read again when the rest has come.
            if (received.length < 16 + size) break;
            // Copied, so that the data doesn't share memory with the receive buffer.
            take(received.readBigUInt64LE(), kind, endpoint, length, Buffer.from(received.subarray(16, 16 + size)));
            received = received.subarray(16 + size);
        }
    });
}
