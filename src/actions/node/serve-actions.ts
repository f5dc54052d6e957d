import type { Pages } from '../../platform/node/messages/pages.ts';
import { serveFlowFiles } from './serve-flow-files.ts';
import { serveHttpRequests } from './serve-http-requests.ts';
import { serveMqtt } from './serve-mqtt.ts';
import { servePrograms } from './serve-programs.ts';
import { serveSerialPorts } from './serve-serial-ports.ts';
import { serveSockets } from './serve-sockets.ts';
import { serveUdp } from './serve-udp.ts';

/** What flows do outside of their page. Everything that a run has opened ends with it, and all that is left with the page. */
export function serveActions(pages: Pages): void {
    serveFlowFiles(pages);
    servePrograms(pages);
    serveHttpRequests(pages);
    serveMqtt(pages);
    serveSerialPorts(pages);
    serveSockets(pages);
    serveUdp(pages);
}
