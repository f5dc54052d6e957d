/*
 * Makes the callbacks through which an engine reaches the application: to run components, read and
 * release objects, send to instruments and look up constants. They keep no state of their own, but
 * ask the store, the build's map or the engine when called. The engine comes as a function because
 * the host must exist before the engine that is created with it, so getEngine may be called only
 * inside the callbacks.
 */
import { sendToInstrument } from '../../../actions/common/instruments/instrument-value.ts';
import type { AssetMap } from '../../../build/common/assets/asset-map.ts';
import { ComponentHost } from '../../../engine/common/host/component-host.ts';
import type { EngineHost } from '../../../engine/common/run/engine-host.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import { getClassFromType } from '../../../pages/common/components/component-class.ts';
import { getExecution, type HostState } from '../../../pages/common/running/component-execution.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** Does for an engine what lies outside of flows: it runs the components of the application, and knows its objects. */
export function makeEngineHost(store: ProjectStore, map: AssetMap, getEngine: () => Engine): EngineHost {
    return {
        projectStore: store,
        executeComponent: (state, component, className) => {
            // A given class name wins over the one in the map. Failing both, the type itself as
            // text names the component in the error below.
            const name = className ?? map.dashboardComponentTypeToNameMap[component.data.type] ?? String(component.data.type);
            const execute = getExecution(getClassFromType(store, name));
            const context = new ComponentHost(getEngine(), map, state, component);
            if (execute) execute(context);
            else context.throwError(`Unknown component ${name}`);
        },
        getObjectField: (object, valueType, field) => {
            const fields = valueType ? getObjectVariableTypeFromType(store, valueType)?.valueFieldDescriptions : undefined;
            // A number is the position among the descriptions, other fields are found by name. An
            // unknown type or field gives undefined.
            const description = typeof field === 'number' ? fields?.[field] : fields?.find(({ name }) => name === field);
            return description?.getFieldValue(object);
        },
        sendToInstrument: (instrument, line, options) => {
            const engine = getEngine();
            // These two come after the options and so replace any of the same name. Whether the
            // engine is leaving is looked up with each call, as that changes during a run.
            return sendToInstrument(store, instrument, line, { ...options, isLast: engine.isLeaving, own: release => engine.own(release) });
        },
        getSystemConstant: name => getProjectScope(store.project!).constants[name]?.value,
        releaseComponentState: state => (state as HostState).onDestroy?.(),
        releaseObject: (object, valueType) => getObjectVariableTypeFromType(store, valueType)?.destroyValue(object)
    };
}
