/*
 * Finds the code that answers a message from the other side of a connection. Serving and listening
 * fill two maps, one of methods by service and method name, one of listeners by event name, and a
 * Peer looks there for each call or event that it receives. A call has its arguments checked
 * first, and its result or error goes back to the peer; an event gives nothing back.
 */
import * as v from 'valibot';
import type { EventContract, ServiceContract, ServiceImplementation } from './contract.ts';

type Listener<Caller> = (caller: Caller, data: any) => void;

interface ServedMethod<Caller> {
    args: v.GenericSchema<unknown, unknown>;
    run: (caller: Caller, ...args: unknown[]) => unknown;
}

/** What one process offers to the others: the services that it serves and the events that it hears. */
export class Endpoint<Caller> {
    #methods = new Map<string, ServedMethod<Caller>>();
    #listeners = new Map<string, Set<Listener<Caller>>>();

    serve<Contract extends ServiceContract<any>>(contract: Contract, implementation: ServiceImplementation<Contract, Caller>): void {
        const methods = implementation as Record<string, ServedMethod<Caller>['run']>;
        for (const name of Object.keys(contract.methods)) {
            const key = `${contract.name}.${name}`;
            // Two contracts may share a service name as long as no method name is in both.
            if (this.#methods.has(key)) throw new Error(`The service "${contract.name}" is served twice`);
            // Bound because it is later run off the record stored here, which would otherwise be
            // its "this".
            this.#methods.set(key, { args: contract.methods[name]!.args, run: methods[name]!.bind(implementation) });
        }
    }

    /** The method that a message may call, with its arguments checked. */
    call(caller: Caller, service: unknown, method: unknown, args: unknown): unknown {
        // The names come out of a message and can be anything. A map finds only what was served,
        // where a plain object would also find what it inherits.
        const served = this.#methods.get(`${service}.${method}`);
        if (!served) throw new Error(`There is no operation "${service}.${method}"`);
        const checked = v.safeParse(served.args, args);
        if (!checked.success) {
            const [issue] = checked.issues;
            throw new Error(`"${service}.${method}" was called wrongly: argument ${v.getDotPath(issue) ?? ''}: ${issue.message}`);
        }
        // What the schema puts out is passed on, not what came: items and fields that the contract
        // doesn't name are left out by v.tuple and v.object.
        return served.run(caller, ...(checked.output as unknown[]));
    }

    on<Data>(contract: EventContract<Data>, listener: (caller: Caller, data: Data) => void): () => void {
        const listeners = this.#listeners.get(contract.event) ?? new Set();
        this.#listeners.set(contract.event, listeners);
        listeners.add(listener);
        // A listener added twice is in the set once, so the first removal ends both.
        return () => listeners.delete(listener);
    }

    /** A listener that fails disturbs neither the others nor the connection. */
    hear(caller: Caller, event: unknown, data: unknown): void {
        for (const listener of this.#listeners.get(String(event)) ?? []) {
            try {
                listener(caller, data);
            } catch (error) {
                console.error(`Hearing "${event}" failed:`, error);
            }
        }
    }
}
