/*
 * Searches a text or a stream with a regular expression and gives out one match at a time. The
 * sequence input runs `start`, which leaves a `Search` in the execution state of the component;
 * the inputs `next` and `stop` come as later executions and work on that object. A text that is
 * there already is searched by `searchText` in the same call, while `StreamSearch` runs on its own
 * beside the flow. Either way `done` tells that no more matches come.
 */
import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
import type { PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { type ComponentInput, dataOutput, optionalOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution, HostState } from '../../../pages/common/running/component-execution.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { readText } from '../outside/read-values.ts';

registerSystemStructure({
    name: '$RegExpResult',
    fields: [
        { name: 'index', type: 'integer' },
        { name: 'texts', type: 'array:string' },
        { name: 'indices', type: 'array:array:integer' }
    ]
});

/**
 * `indices` exists only with the flag `d`, which `start` sets. A group that took no part has no
 * range and gets an empty one: `(a)|(b)` on "b" gives [0, 1], [] and [0, 1].
 */
const toResult = (match: RegExpExecArray) => ({ index: match.index, texts: [...match], indices: Array.from(match.indices!, range => range ?? []) });

/** One search. Each match is given out when it is asked for. */
interface Search extends HostState {
    next(): void;
    stop(): void;
}

/** Finds the next match. One without a character doesn't come twice. */
function findNext(pattern: RegExp, text: string): RegExpExecArray | null {
    // With the flag `g` the pattern itself remembers in `lastIndex` where to go on. An empty match
    // doesn't move it, so the same one would be found without end. Moved by hand, `x*` on "ab"
    // matches at 0, 1 and 2, and then no more.
    const match = pattern.exec(text);
    if (match?.[0] === '' && pattern.global) pattern.lastIndex++;
    return match;
}

function searchText(context: ComponentExecution, pattern: RegExp, text: string): Search {
    // Without the flag `g` each search begins at the start and would find the same match again, so
    // the first one is also the last.
    let isOver = false;
    const end = () => {
        context.propagateValue('done', null);
        context.setComponentExecutionState(undefined);
    };
    return {
        next: () => {
            const match = isOver ? null : findNext(pattern, text);
            if (!match) return end();
            isOver = !pattern.global;
            context.propagateValue('match', toResult(match));
        },
        stop: end
    };
}

/** In characters: how much text without a match is kept, in case that one has begun there. */
const MAX_KEPT = 1 << 20;

/**
 * After a search that took so many milliseconds or more, the next one waits for a multiple of that, and looks through all that has come
 * meanwhile: each looks through the whole text that is kept.
 */
const LONG_SEARCH = 1;
const REST = 10;

/** Looks for matches as the text comes. Those that nobody has asked for wait, and with them the stream. */
class StreamSearch implements Search {
    /**
     * Begun in the constructor and ended once, in `end`: the search outlives the execution that
     * started it.
     */
    private readonly later: ComponentExecution;
    private readonly stopReading: () => void;
    private text = '';
    private isOver = false;
    /** The first match is given out unasked. */
    private isAsked = true;
    /**
     * Searches that hold a match, or the end of the stream, until `next` is called.
     */
    private readonly waiting: (() => void)[] = [];
    /**
     * Set while a search runs. New text waits for it, so that the text doesn't change under the
     * search.
     */
    private searching: Promise<void> | undefined;
    /**
     * Set while a search is put off. Text that comes meanwhile is only added, and the stream isn't
     * held up.
     */
    private nextSearch: ReturnType<typeof setTimeout> | undefined;
    private restUntil = 0;

    constructor(
        context: ComponentExecution,
        private readonly pattern: RegExp,
        stream: FlowStream
    ) {
        this.later = context.startAsyncExecution();
        const { stop, finished } = stream.pipeText(text => this.read(text));
        this.stopReading = stop;
        // At the end of the stream a search that was put off is done at once, or the last text
        // would never be looked through. Then `done` waits for a request, like a match.
        void finished.then(async () => {
            await this.searching;
            if (this.nextSearch !== undefined) await this.search();
            await this.waitForRequest();
            this.end(true);
        });
    }

    /**
     * Lets one waiting match go. If none waits, the request is remembered for the next match;
     * several such requests count as one.
     */
    next(): void {
        const goOn = this.waiting.shift();
        if (goOn) goOn();
        else this.isAsked = true;
    }

    stop(): void {
        this.end(true);
    }

    /**
     * Here the component goes away, so nothing is sent to its outputs any more.
     */
    onDestroy(): void {
        this.end(false);
    }

    private async read(more: string): Promise<void> {
        await this.searching;
        this.text += more;
        if (this.isOver || this.nextSearch !== undefined) return;
        const rest = this.restUntil - performance.now();
        if (rest > 0) this.nextSearch = setTimeout(() => void this.search(), rest);
        else await this.search();
    }

    private async search(): Promise<void> {
        // The end of the stream can call this before the timer does, which must not start a second
        // search then.
        clearTimeout(this.nextSearch);
        this.nextSearch = undefined;
        await (this.searching = this.findMatches());
        this.searching = undefined;
    }

    private async findMatches(): Promise<void> {
        const { pattern } = this;
        // The text was cut after the last search, so places from that time no longer fit.
        pattern.lastIndex = 0;
        let end = 0;
        let start = performance.now();
        for (let match = findNext(pattern, this.text); match; match = pattern.global ? findNext(pattern, this.text) : null) {
            end = match.index + match[0].length;
            await this.waitForRequest();
            // The search may have been stopped during the wait; the match in hand is then dropped.
            if (this.isOver) return;
            await this.later.passOn('match', toResult(match));
            start = performance.now();
        }
        const now = performance.now();
        // `start` is set anew after each match, so the time spent waiting for requests doesn't
        // count. If the last stretch took 8 ms, the next search waits for 80 ms.
        this.restUntil = now - start < LONG_SEARCH ? 0 : now + REST * (now - start);
        // What lies before the end of the last match is done with, the rest may hold the beginning
        // of another. With `ab`, "xxabya" leaves "ya", and a "b" that follows completes a match.
        this.text = this.text.slice(end).slice(-MAX_KEPT);
    }

    /**
     * Uses up the request, so each one lets a single match through. Once the search is over it
     * doesn't wait, as nobody might ask again.
     */
    private async waitForRequest(): Promise<void> {
        if (!this.isAsked && !this.isOver) await new Promise<void>(resolve => this.waiting.push(resolve));
        this.isAsked = false;
    }

    private end(isTold: boolean): void {
        if (this.isOver) return;
        // Set before the waiting ones are let go, so that they see it and give up. The execution
        // is ended last, because `done` still goes out through it.
        this.isOver = true;
        clearTimeout(this.nextSearch);
        this.stopReading();
        for (const goOn of this.waiting.splice(0)) goOn();
        if (isTold) {
            this.later.propagateValue('done', null);
            this.later.setComponentExecutionState(undefined);
        }
        this.later.endAsyncExecution();
    }
}

function start(context: ComponentExecution): void {
    // If something below fails, no earlier search is left for `next` to go on with.
    context.setComponentExecutionState(undefined);
    const source = readText(context, 'pattern', 'pattern is not a string');
    // `m` lets `^` and `$` match at each line, `d` brings the ranges that `toResult` needs. With
    // both properties set the flags are "mdgi".
    const flags = `md${context.evalProperty('global') ? 'g' : ''}${context.evalProperty('caseInsensitive') ? 'i' : ''}`;
    let pattern: RegExp;
    try {
        pattern = new RegExp(source, flags);
    } catch (error) {
        throw new Error(`Invalid regular expression${(error as Error).message}`);
    }
    const text: unknown = context.evalProperty('text');
    if (text instanceof FlowStream) return context.setComponentExecutionState(new StreamSearch(context, pattern, text));
    if (typeof text !== 'string') throw new Error('text is not a string or readable stream');
    const search = searchText(context, pattern, text);
    search.next();
    // Where nothing was found, whoever asks for more hears so again.
    context.setComponentExecutionState(search);
}

const sequence = (name: string): ComponentInput => ({ name, type: 'any', isSequenceInput: true, isOptionalInput: true });
const expression = (name: string, valueType: string): PropertyDefinition => ({ name, type: 'expression', valueType });

registerActionComponents('Dashboard Specific', [
    {
        name: 'Regexp',
        icon: 'material:emergency',
        componentHeaderColor: '#E0BBE4',
        properties: [expression('pattern', 'string'), expression('text', 'string'), expression('global', 'boolean'), expression('caseInsensitive', 'boolean')],
        defaults: { global: 'true', caseInsensitive: 'false' },
        // Takes the text over from its former name `data`, unless there is one under the new name.
        migrateProperties: json => {
            if (!json.text && json.data) json.text = takeKey(json, 'data');
        },
        inputs: [sequence('next'), sequence('stop')],
        outputs: [dataOutput('match', 'struct:$RegExpResult'), optionalOutput('done', 'string')],
        bodyPropertyName: 'pattern',
        // A new start goes before everything else, and `stop` before `next`.
        execute: context => {
            if (context.getInputValue('@seqin') !== undefined) return start(context);
            const search = context.getComponentExecutionState<Search>();
            if (!search) throw new Error('Never started');
            if (context.getInputValue('stop') !== undefined) search.stop();
            else search.next();
        }
    }
]);
