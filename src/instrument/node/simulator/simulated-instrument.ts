import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { BENCH_COMMANDS } from './bench-commands.ts';
import { BenchModel } from './bench-model.ts';
import { findMessageEnd, type MessageUnit, parseMessage, trim } from './message-units.ts';
import { COMMON_COMMANDS } from './common-commands.ts';
import { FAULT_COMMANDS } from './fault-commands.ts';
import { FILE_COMMANDS } from './file-commands.ts';
import { HAND_COMMANDS } from './hand-commands.ts';
import { type CommandContext, CommandError, type SimulatedCommand } from './simulated-command.ts';
import { StatusModel } from './status-model.ts';
import { SYSTEM_COMMANDS } from './system-commands.ts';

export const COMMAND_GROUPS: Record<string, SimulatedCommand[]> = {
    Common: COMMON_COMMANDS,
    'Power supply': BENCH_COMMANDS,
    Files: FILE_COMMANDS,
    System: SYSTEM_COMMANDS,
    'By hand': HAND_COMMANDS,
    'Hard times': FAULT_COMMANDS
};

const COMMANDS: SimulatedCommand[] = Object.values(COMMAND_GROUPS).flat();

export interface SimulatedInstrumentOptions {
    /** 0 takes any free port. */
    port?: number;
    host?: string;
    identification?: string;
    /** As most real ones: a mistake is told to who asks for it with "SYST:ERR?", and a wrong question is not answered. */
    keepsErrors?: boolean;
    /** A line for everybody who connects. */
    greeting?: string;
    /** It says again what it hears. */
    echoes?: boolean;
    /** How long it takes to start again and to install firmware, in milliseconds. */
    pace?: number;
    /** Told of every message as it is received. */
    onMessage?: (message: string) => void;
}

/**
 * A bench instrument on a TCP port: a power supply with two outputs that speaks SCPI, and that can be slow, silent or
 * broken on request. Like a real one it handles its messages strictly one after the other.
 */
export class SimulatedInstrument {
    readonly model = new BenchModel();
    readonly status = new StatusModel();
    /** Every message received, in order, without its line end. */
    readonly messages: string[] = [];
    #options: SimulatedInstrumentOptions;
    #server: Server;
    #sockets = new Set<Socket>();
    #isStarting = false;

    private constructor(options: SimulatedInstrumentOptions) {
        this.#options = options;
        this.#server = createServer({ noDelay: true }, socket => this.#accept(socket));
    }

    static async start(options: SimulatedInstrumentOptions = {}): Promise<SimulatedInstrument> {
        const instrument = new SimulatedInstrument(options);
        await new Promise<void>((resolve, reject) => {
            instrument.#server.once('error', reject);
            instrument.#server.listen(options.port ?? 0, options.host ?? '127.0.0.1', resolve);
        });
        return instrument;
    }

    get port(): number {
        return (this.#server.address() as AddressInfo).port;
    }

    get connectionCount(): number {
        return this.#sockets.size;
    }

    /** Ends every connection, as pulling the cable and plugging it in again would. */
    dropConnections(): void {
        for (const socket of this.#sockets) socket.destroy();
    }

    /** Until it has started, it hangs up on everybody. */
    restart(): void {
        const { pace = 0 } = this.#options;
        const start = () => {
            this.model.reset();
            this.model.system.restart();
            this.#isStarting = false;
        };
        this.#isStarting = true;
        this.dropConnections();
        if (pace) setTimeout(start, pace);
        else start();
    }

    async close(): Promise<void> {
        const closed = new Promise(resolve => this.#server.close(resolve));
        this.dropConnections();
        await closed;
    }

    #accept(socket: Socket): void {
        if (this.#isStarting) return void socket.destroy();
        this.#sockets.add(socket);
        socket.on('close', () => this.#sockets.delete(socket));
        socket.on('error', () => socket.destroy());
        socket.setEncoding('latin1');
        const { greeting, echoes } = this.#options;
        if (greeting) socket.write(`${greeting}\r\n`);
        let received = '';
        let last = Promise.resolve();
        socket.on('data', (text: string) => {
            received += text;
            for (let end = findMessageEnd(received); end > 0; end = findMessageEnd(received)) {
                const message = trim(received.slice(0, end - 1));
                received = received.slice(end);
                if (echoes) socket.write(`${message}\r\n`, 'latin1');
                if (message) last = last.then(() => this.#handle(socket, message));
            }
        });
    }

    async #handle(socket: Socket, message: string): Promise<void> {
        if (socket.destroyed) return;
        this.messages.push(message);
        this.#options.onMessage?.(message);
        const answers: Buffer[] = [];
        let path = '';
        for (const unit of parseMessage(message)) {
            try {
                const result = await this.#run(socket, unit, path);
                if (result !== undefined) answers.push(typeof result === 'string' ? Buffer.from(result, 'latin1') : Buffer.from(result));
            } catch (error) {
                if (!(error instanceof CommandError)) throw error;
                this.status.addError(error.number, error.message);
                if (!this.#options.keepsErrors) answers.push(Buffer.from(`**ERROR: ${error.number},"${error.message}"`));
            }
            if (!unit.header.startsWith('*')) path = absolute(unit.header, path).replace(/:[^:]*$/, '');
        }
        if (answers.length === 0 || socket.destroyed) return;
        socket.write(Buffer.concat(answers.flatMap((answer, index) => (index ? [Buffer.from(';'), answer] : [answer])).concat(Buffer.from('\n'))));
    }

    #run(socket: Socket, unit: MessageUnit, path: string) {
        for (const header of unit.header.startsWith('*') ? [unit.header] : [absolute(unit.header, path), absolute(unit.header, '')]) {
            for (const command of COMMANDS) {
                const match = command.header.exec(header);
                if (match) return command.run(this.#context(socket, unit, match));
            }
        }
        throw new CommandError(-113, 'Undefined header');
    }

    #context(socket: Socket, unit: MessageUnit, match: RegExpExecArray): CommandContext {
        // An instrument that is being switched off waits for nothing.
        const wait = (milliseconds: number) =>
            new Promise<void>(resolve => {
                const done = () => {
                    clearTimeout(timer);
                    socket.off('close', done);
                    resolve();
                };
                const timer = setTimeout(done, milliseconds);
                socket.on('close', done);
            });
        return {
            model: this.model,
            status: this.status,
            identification: this.#options.identification ?? 'QEL,Simulated Bench,SIM0001,1.0',
            parameters: unit.parameters,
            suffixes: match.slice(1).map(suffix => (suffix ? Number(suffix) : 1)),
            send: bytes => {
                if (!socket.destroyed) socket.write(bytes);
            },
            wait,
            takeTime: () => wait(this.#options.pace ?? 0),
            drop: () => socket.destroySoon(),
            restart: () => this.restart()
        };
    }
}

/** A header without a leading colon continues in the branch of the command before it. */
function absolute(header: string, path: string): string {
    return header.startsWith(':') ? header : `${path}:${header}`;
}

/** What real instruments do to those who talk to them. */
export const UNKIND = { keepsErrors: true, greeting: 'Welcome to the simulated bench', echoes: true } as const;
