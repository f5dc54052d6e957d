/*
 * Lets flows read and write values under a key in the `runtimeSettings` of the project store. Both
 * steps run through `withKey`, which checks and trims the key, does the work and then lets the
 * sequence go on. A store without `runtimeSettings` is no error: reading gives null and writing
 * does nothing.
 */
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { type ComponentOutput, dataOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { ReachedStepActionComponent, StepActionComponent } from '../step-action-component.ts';

/** What flows keep from one run to the next, as `runtimeSettings` of the store. */
interface KeptSettings {
    readSettings(key: string): unknown;
    writeSettings(key: string, value: unknown): void;
}

/**
 * Spread into both class infos, so the two steps keep the same palette group and color.
 */
const look = { componentPaletteGroupName: 'Dashboard Specific', componentHeaderColor: '#C0DEED' } as const;
const keyProperty = makeExpressionProperty({ name: 'key', propertyGridGroup: 'specific' }, 'string');

/** Gives out what an earlier run has kept. */
export class ReadSettingActionComponent extends ReachedStepActionComponent {
    declare key: string;

    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, dataOutput('value', 'any'), ...others];
    }

    /** While the project runs, the key that it has now. */
    override getBody(flowContext: FlowContext): string | undefined {
        // Without a flow state, or when the key comes out empty or isn't a string, the text of the
        // expression is shown instead.
        const key = flowContext.flowState?.evalProperty(flowContext, this, 'key')?.value;
        return typeof key === 'string' && key ? key : this.key;
    }

    static override classInfo: ClassInfo<ReadSettingActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...look,
        properties: [keyProperty],
        icon: 'material:settings'
    });
}
registerClass('ReadSettingActionComponent', ReadSettingActionComponent);

/** Keeps a value for later runs. */
export class WriteSettingsActionComponent extends StepActionComponent {
    declare key: string;
    declare value: string;

    static override classInfo: ClassInfo<WriteSettingsActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...look,
        properties: [keyProperty, makeExpressionProperty({ name: 'value', propertyGridGroup: 'specific' }, 'any')],
        componentPaletteLabel: 'WriteSetting',
        icon: 'material:settings'
    });
}
registerClass('WriteSettingsActionComponent', WriteSettingsActionComponent);

/**
 * A key that isn't a string, or is blank, raises an error and returns before `work` and the
 * sequence output. Spaces around it don't count: " volume " and "volume" are the same setting. The
 * sequence goes on only after `work` has returned, so a value that was read is sent out first.
 */
function withKey(context: ComponentExecution, work: (settings: KeptSettings | undefined, key: string) => void): void {
    const key = context.evalProperty('key', 'string');
    if (typeof key !== 'string' || !key.trim()) return context.throwError('Invalid key property');
    work((context.projectStore as ProjectStore & { runtimeSettings?: KeptSettings }).runtimeSettings, key.trim());
    context.propagateValueThroughSeqout();
}

registerExecution(ReadSettingActionComponent, context =>
    withKey(context, (settings, key) => context.propagateValue('value', settings?.readSettings(key) || null))
);

// Without settings the optional call skips its arguments too, so the `value` expression isn't even
// evaluated.
registerExecution(WriteSettingsActionComponent, context =>
    withKey(context, (settings, key) => settings?.writeSettings(key, context.evalProperty('value')))
);
