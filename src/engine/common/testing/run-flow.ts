import '../../../pages/common/register-pages.ts';
import '../../../actions/common/register-actions.ts';
import { buildAssets } from '../../../build/common/build-assets.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import type { ExecuteComponent } from '../../../pages/common/running/component-execution.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { ComponentHost } from '../host/component-host.ts';
import { createEngine } from '../host/create-engine.ts';
import type { Engine } from '../run/engine.ts';
import { ManualClock } from './manual-clock.ts';
import { RunRecorder } from './run-recorder.ts';

/** What happened in a run, so that another engine can do the same. */
export interface RecordedRun {
    /** "start", "run", or the milliseconds that passed. */
    calls: string[];
    run: TestRun;
}

/** Where runs are noted, while somebody wants to repeat them. */
export const recordedRuns: { list?: RecordedRun[] } = {};

/** A project from its JSON through a real image to what came out. */
export class TestRun {
    private readonly calls: string[] = [];
    readonly clock = new ManualClock();
    readonly engine: Engine;
    readonly recorder = new RunRecorder();
    readonly released: unknown[] = [];
    readonly built: ReturnType<typeof build>;

    /** `executions` are the components that the host runs, by the names of their classes. */
    constructor(project: Parameters<typeof openProject>[0] | Project, executions: Record<string, ExecuteComponent> = {}) {
        this.built = build(project instanceof Project ? project : openProject(project));
        recordedRuns.list?.push({ calls: this.calls, run: this });
        const { map } = this.built;
        this.engine = createEngine(
            this.built,
            {
                projectStore: this.built.store,
                executeComponent: (state, component) => {
                    const name = map.dashboardComponentTypeToNameMap[component.data.type]!;
                    executions[name]!(new ComponentHost(this.engine, map, state, component));
                },
                getObjectField: (object, _type, field) => (object as Record<string | number, unknown>)[field],
                getSystemConstant: name => name,
                releaseComponentState: state => this.released.push(state),
                releaseObject: object => this.released.push(object)
            },
            this.clock
        );
        this.engine.observer = this.recorder;
    }

    /** Shows the first page and runs it until it has nothing to do but wait. */
    start(): this {
        this.engine.flows.runStarters(this.engine.flows.start(0, { isCall: false }));
        return this.go('start');
    }

    /** The same, but as one page of a display. */
    show(): this {
        this.engine.pages.show(0);
        return this.go('start');
    }

    go(call = 'run'): this {
        this.calls.push(call);
        this.engine.run(Infinity);
        return this;
    }

    /** Lets time pass, and whatever is due in it. */
    wait(milliseconds: number): this {
        this.clock.advance(milliseconds);
        return this.go(String(milliseconds));
    }

    getGlobal(name: string): unknown {
        return this.engine.globals.get(this.built.map.globalVariables.find(variable => variable.name === name)!.index);
    }

    /** The values of all global variables. */
    get globals(): unknown[] {
        const { globals } = this.engine;
        return globals.values.map((_, index) => globals.peek(index));
    }

    get logs(): string[] {
        return this.recorder.logs;
    }
}

export function build(project: Project) {
    const { GUI_ASSETS_DATA: image, GUI_ASSETS_DATA_MAP_JS: map } = buildAssets(project);
    const errors = getOutput(project).filter(({ type }) => type === MessageType.ERROR);
    if (errors.length > 0) throw new Error(errors.map(({ text }) => text).join('\n'));
    return { image, map, store: getProjectStore(project) };
}
