import * as v from 'valibot';

/**
 * What travels between a page and the main process is declared here, once for both sides, in a `common/` file of the
 * area it belongs to. There are five forms:
 *
 * - a **call** of a service's method is awaited and answered (`defineService`);
 * - an **event** tells that something happened, nobody answers (`defineEvent`);
 * - a **mirror** is state of the main process that every page reads at once (`defineMirror`);
 * - a **stream** carries bytes in order, as fast as the reader takes them (a `ByteStream` given to or by a call);
 * - an **HTTP body** carries anything large (`HttpRoutes` of the main process, `mainProcess.fetch` in a page).
 *
 * Everything is plain data: records, lists, texts, numbers, flags and null. Calls may hold byte arrays too.
 */
export interface MethodContract<Arguments extends readonly unknown[] = any, Result = any> {
    readonly args: v.GenericSchema<unknown, unknown>;
    /** Never there at run time: it carries the types. Results are trusted by the asking side, which chose whom to ask. */
    readonly types?: { args: Arguments; result: Result };
}

export interface ServiceContract<Methods extends Record<string, MethodContract> = Record<string, MethodContract>> {
    readonly name: string;
    readonly methods: Methods;
}

export interface EventContract<Data> {
    readonly event: string;
    readonly data?: Data;
}

export interface MirrorContract<State extends object> {
    readonly mirror: string;
    readonly initial: State;
}

type ArgumentsOf<Method extends MethodContract> = NonNullable<Method['types']>['args'];
type ResultOf<Method extends MethodContract> = NonNullable<Method['types']>['result'];

/** The service as the asking side sees it. */
export type ServiceClient<Contract> =
    Contract extends ServiceContract<infer Methods>
        ? { [Name in keyof Methods]: (...args: ArgumentsOf<Methods[Name]>) => Promise<ResultOf<Methods[Name]>> }
        : never;

/** What the answering side writes: the same methods, each told first who asks. */
export type ServiceImplementation<Contract, Caller> =
    Contract extends ServiceContract<infer Methods>
        ? {
              [Name in keyof Methods]: (
                  caller: Caller,
                  ...args: ArgumentsOf<Methods[Name]>
              ) => ResultOf<Methods[Name]> | Promise<ResultOf<Methods[Name]>>;
          }
        : never;

type Schemas = readonly v.GenericSchema<any, any>[];
type Outputs<Items extends Schemas> = { -readonly [Index in keyof Items]: v.InferOutput<Items[Index]> };

/** One method: `method<Result>()(schema of each argument …)`. Arguments that don't fit are refused before the method runs. */
export function method<Result = void>() {
    return <const Items extends Schemas>(...items: Items): MethodContract<Outputs<Items>, Result> => ({
        args: v.tuple(items as never) as never
    });
}

export function defineService<const Methods extends Record<string, MethodContract>>(
    name: string,
    methods: Methods
): ServiceContract<Methods> {
    return { name, methods };
}

export function defineEvent<Data = null>(event: string): EventContract<Data> {
    return { event };
}

/** A mirror's state is a record; its fields change one by one, and each is observed by itself in the pages. */
export function defineMirror<State extends object>(mirror: string, initial: State): MirrorContract<State> {
    return { mirror, initial };
}
