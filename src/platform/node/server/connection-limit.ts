import type { Socket } from 'node:net';

/** More than any number of windows needs. Every program on the computer can connect, and file handles are limited. */
export const MAX_CONNECTIONS = 500;

/**
 * Keeps the connections to a number. Who comes last may be a window that loads again: the oldest goes of those that have not shown
 * the secret, and none of a window ever does.
 */
export class ConnectionLimit {
    #all = new Set<Socket>();
    #strangers = new Set<Socket>();

    admit(socket: Socket): void {
        if (this.#all.has(socket)) return;
        this.#all.add(socket);
        this.#strangers.add(socket);
        socket.once('close', () => this.#forget(socket));
        if (this.#all.size <= MAX_CONNECTIONS) return;
        const [oldest] = this.#strangers;
        this.#forget(oldest!);
        oldest!.destroy();
    }

    /** It has shown the secret. */
    know(socket: Socket): void {
        this.#strangers.delete(socket);
    }

    #forget(socket: Socket): void {
        this.#all.delete(socket);
        this.#strangers.delete(socket);
    }
}
