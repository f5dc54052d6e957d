/*
 * Shows one status widget for each global variable whose type resolves to an object type, and
 * renders nothing when there is none. The value comes from the runtime's data context on each
 * render. A click opens the type's own parameter editor, and what the user enters becomes a new
 * object that goes back to the runtime under the variable's full name.
 */
import { observer } from 'mobx-react-lite';
import { constructorParamsOf } from '../../../flow/common/types/object-variable-types.ts';
import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { RuntimeBase } from '../../common/runtime-base.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { type ObjectValue, VariableStatus } from './variable-status.tsx';

interface VariableStatusesProps {
    store: ProjectStore;
    runtime: RuntimeBase & { setObjectVariableValue?(fullName: string, object: unknown): void };
}

/** The instruments and connections that a running project uses. */
export const VariableStatuses = observer(function VariableStatuses({ store, runtime }: VariableStatusesProps) {
    const variables = (store.project!.allGlobalVariables as readonly Variable[]).filter(({ type }) => getObjectVariableTypeFromType(store, type));
    if (!variables.length) return null;
    return (
        <div className="variable-statuses">
            {variables.map(variable => {
                const type = getObjectVariableTypeFromType(store, variable.type)!;
                const held = runtime.dataContext.get(variable.fullName) as ObjectValue | null | undefined;
                // What the type's getValue makes of the held object comes first. Without getValue,
                // or when it gives nothing, the held object itself is used, and null ends up as
                // undefined.
                const value = ((held && type.getValue?.(held)) as ObjectValue | undefined) ?? held ?? undefined;
                const edit = async () => {
                    // The editor starts from the parameters of the present value. A falsy result
                    // creates no object, so the variable keeps what it has.
                    const params = await type.editConstructorParams?.(variable, constructorParamsOf(type, value), true);
                    if (params) runtime.setObjectVariableValue?.(variable.fullName, type.createValue(params, true));
                };
                return <VariableStatus key={variable.fullName} variable={variable} value={value} onClick={() => void tellFailure(edit)} />;
            })}
        </div>
    );
});
