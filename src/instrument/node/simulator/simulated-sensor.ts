/*
 * Sends made-up temperature and humidity lines over TCP, for trying out whatever reads plain text
 * lines. Each connection has its own timer and its own buffer of unfinished input, while the set
 * of sockets is shared so that closing can end them all. Incoming lines either change the rate of
 * that one connection or are answered with a hint.
 */
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';

/**
 * Higher rates are cut to this one: "rate 5000" gives an interval of 1 ms, as "rate 1000" does.
 */
const MAX_RATE = 1000;

export interface SimulatedSensorOptions {
    /** 0 takes any free port. */
    port?: number;
    host?: string;
    /** Told of every line as it is received. */
    onMessage?: (message: string) => void;
}

/** A small board that speaks no SCPI: it sends a line of readings ten times a second. "rate 100" makes it faster, "rate 0" silent. */
export class SimulatedSensor {
    #server: Server;
    #sockets = new Set<Socket>();

    private constructor({ onMessage }: SimulatedSensorOptions) {
        this.#server = createServer({ noDelay: true }, socket => this.#accept(socket, onMessage));
    }

    static async start(options: SimulatedSensorOptions = {}): Promise<SimulatedSensor> {
        const sensor = new SimulatedSensor(options);
        await new Promise<void>((resolve, reject) => {
            sensor.#server.once('error', reject);
            sensor.#server.listen(options.port ?? 0, options.host ?? '127.0.0.1', resolve);
        });
        return sensor;
    }

    get port(): number {
        return (this.#server.address() as AddressInfo).port;
    }

    async close(): Promise<void> {
        const closed = new Promise(resolve => this.#server.close(resolve));
        // The server's close only finishes when its connections have ended, so they are destroyed
        // before it is awaited.
        for (const socket of this.#sockets) socket.destroy();
        await closed;
    }

    #accept(socket: Socket, onMessage = (_message: string) => {}): void {
        this.#sockets.add(socket);
        let timer: NodeJS.Timeout | undefined;
        const measure = (rate: number) => {
            // The old timer goes first, so a connection never has two. "rate 100" then sends every
            // 10 ms, and "rate 0" starts none.
            clearInterval(timer);
            if (rate > 0) timer = setInterval(() => socket.write(readings(Date.now() / 1000)), 1000 / Math.min(rate, MAX_RATE));
        };
        socket.on('error', () => socket.destroy());
        socket.on('close', () => {
            clearInterval(timer);
            this.#sockets.delete(socket);
        });
        let received = '';
        socket.setEncoding('latin1').on('data', (text: string) => {
            const lines = (received + text).split(/[\r\n]+/);
            // The last piece has no line end yet and waits for more text: "rate 1" followed by
            // "00\n" is read as "rate 100".
            received = lines.pop()!;
            for (const line of lines) {
                onMessage(line);
                const rate = /^rate (\d+)$/.exec(line)?.[1];
                if (rate === undefined) socket.write('Say "rate", and how many lines a second\r\n');
                else measure(Number(rate));
            }
        });
        measure(10);
    }
}

/** The air of a room whose heating goes on and off every minute. */
function readings(time: number): string {
    // Fifteen seconds into a minute this is 1, which gives about 22 degrees and 41 percent; at 45
    // seconds it is -1, for 20 and 49.
    const warmth = Math.sin((2 * Math.PI * time) / 60);
    const unrest = () => Math.random() - 0.5;
    return `temperature:${(21 + warmth + 0.1 * unrest()).toFixed(2)},humidity:${(45 - 4 * warmth + unrest()).toFixed(1)}\r\n`;
}
