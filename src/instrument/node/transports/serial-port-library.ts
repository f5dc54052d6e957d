import { stat } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { SerialPort } from 'serialport';
import type { SerialPortInfo } from '../../common/connection-service.ts';

const require = createRequire(import.meta.url);

/** The library brings native code, which is loaded when somebody first asks for serial ports. */
export function loadSerialPort(): typeof SerialPort {
    return require('serialport').SerialPort;
}

/** The ports that the system lists. It leaves out links and virtual ports: of those that have been used, the ones that are there. */
export async function listSerialPorts(used: Iterable<string>): Promise<SerialPortInfo[]> {
    const listed = (await loadSerialPort().list()).map(({ path, manufacturer, productId, pnpId }) => ({ path, manufacturer, productId, pnpId }));
    const others = [...new Set(used)].filter(path => path !== '' && listed.every(port => port.path !== path));
    const areThere = await Promise.all(others.map(path => stat(path).then(found => found.isCharacterDevice(), () => false)));
    return [...listed, ...others.filter((_, index) => areThere[index]).map(path => ({ path }))];
}

/** How often it is looked whether a port is still there, in milliseconds. */
const LOOK_INTERVAL = 100;

/** The library doesn't always hear of a device that is unplugged while it sends. Where ports are files, this one's is looked at. Answers the way to stop. */
export function watchPort(path: string, onGone: () => void): () => void {
    let timer: NodeJS.Timeout | undefined;
    let isStopped = false;
    // What has been plugged in again is another file.
    const identify = () => stat(path).then(({ dev, ino }) => `${dev} ${ino}`, () => undefined);
    const look = async (known: string) => {
        const found = await identify();
        if (isStopped) return;
        if (found === known) timer = setTimeout(look, LOOK_INTERVAL, known).unref();
        else onGone();
    };
    void identify().then(known => (known === undefined ? undefined : look(known)));
    return () => {
        isStopped = true;
        clearTimeout(timer);
    };
}
