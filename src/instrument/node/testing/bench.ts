/*
 * Sets up a real Connection over a transport that only records, so that a test can play the
 * instrument and decide when each answer arrives. What the connection writes goes through the
 * transport into the list of messages and on to onWrite; what the test passes to receive goes back
 * in through the host. Time is driven by vitest's fake timers, which have to be switched on before
 * connect, settle or pass is used.
 */
import { expect, vi } from 'vitest';
import type { ConnectionStatus } from '../../common/connection-state.ts';
import { Connection } from '../connection/connection.ts';
import type { ConnectedInstrument } from '../connection/connection-settings.ts';
import type { TransportHost } from '../connection/transport.ts';
import { parametersOf } from './connection-parameters.ts';
import { MemoryActivityLog } from './memory-activity-log.ts';

export const IDENTIFICATION = 'ACME,Model 1,0815,1.0';

/** A connection whose other end is the test itself. */
export class Bench {
    readonly log = new MemoryActivityLog();
    readonly written: string[] = [];
    readonly statuses: ConnectionStatus[] = [];
    identification: string | undefined;
    isPaused = false;
    /**
     * Set when the connection creates its transport, so nothing can be received before that.
     */
    host!: TransportHost;
    /** Plays the instrument. */
    onWrite: (message: string) => void = () => {};
    readonly connection: Connection;

    constructor(instrument: Partial<ConnectedInstrument> = {}) {
        // Fields given by the test replace these. The connection has to stay of the ethernet type,
        // the only one with a transport here.
        const stored: ConnectedInstrument = {
            id: '7',
            commandsProtocol: 'SCPI',
            commandLineEnding: 'newline',
            lastConnection: parametersOf({ timeout: 5000 }),
            ...instrument
        };
        this.connection = new Connection({
            instrument: () => stored,
            activityLog: this.log,
            transports: {
                ethernet: host => {
                    this.host = host;
                    return {
                        connect: () => {},
                        write: bytes => {
                            // Latin-1 turns every byte into one character and back, so binary data
                            // survives as a string too.
                            const message = Buffer.from(bytes).toString('latin1');
                            this.written.push(message);
                            this.onWrite(message);
                        },
                        pause: () => void (this.isPaused = true),
                        resume: () => void (this.isPaused = false),
                        // Confirms at once, without waiting for the test.
                        disconnect: () => host.disconnected()
                    };
                }
            },
            onStatus: status => this.statuses.push(status),
            onIdentified: text => (this.identification = text)
        });
    }

    /** With what the instrument says before it identifies itself. */
    async connect(...before: string[]): Promise<this> {
        this.connection.connect();
        this.host.connected();
        // The identification comes last, after whatever the test wants said before it, such as a
        // greeting.
        this.receive(...before, `${IDENTIFICATION}\n`);
        await settle();
        expect(this.connection.isConnected).toBe(true);
        // A test then sees only its own traffic. The arrays are emptied rather than replaced,
        // because others hold on to them; the statuses stay.
        this.written.length = 0;
        this.log.rows.length = 0;
        return this;
    }

    receive(...chunks: string[]): void {
        for (const chunk of chunks) this.host.onData(Buffer.from(chunk, 'latin1'));
    }

    /** The instrument answers one message after the other, and says everything twice. */
    repeatAnswers(answer: (message: string) => string): void {
        let end = performance.now();
        const sayTwice = (line: string) => {
            // The time at which the last planned line is said. Lines follow 10 ms apart, even when
            // messages overlap: two written at time 0 are answered at 10 and 20, and at 30 and 40.
            // After a pause the count goes on from now.
            end = Math.max(end, performance.now());
            for (let i = 0; i < 2; i++) setTimeout(() => this.receive(`${line}\n`), (end += 10) - performance.now());
        };
        this.onWrite = message => sayTwice(message === '*IDN?\n' ? IDENTIFICATION : answer(message));
        // One more identification that nobody asked for. It comes ahead of the planned answers,
        // the first of which takes 10 ms.
        setTimeout(() => this.receive(`${IDENTIFICATION}\n`), 1);
    }

    /** What the query gives in the end, as far as it's known now. */
    query(command: string, options = {}): { result?: unknown } {
        // Returned while still empty. The result appears in it once the promise settles, so let
        // time pass before reading it. A failure is put there as well, as the error itself, and
        // doesn't become an unhandled rejection.
        const outcome: { result?: unknown } = {};
        this.connection.send(command, { isQuery: true, ...options }).then(
            result => (outcome.result = result),
            error => (outcome.result = error)
        );
        return outcome;
    }

    get answers(): string[] {
        return this.log.messages('instrument/answer');
    }
}

/** Lets promises run that are settled. */
export const settle = async () => void (await vi.advanceTimersByTimeAsync(0));
/**
 * Runs the timers that fall due within this time, and the promises that settle between them.
 */
export const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
