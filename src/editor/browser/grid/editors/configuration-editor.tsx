/*
 * Edits a choice of build configurations with two radio buttons and, once there is a list, a
 * checkbox for each configuration in the project's build settings. `ConfigurationChoice` holds no
 * state: it draws what it is given and hands a whole new value to `onChange`. The property editor
 * below adds the project of the first object and passes the rest on.
 */
import { observer } from 'mobx-react-lite';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { Checkbox, Radio } from '../../../../ui/browser/property/check-controls.tsx';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';

interface ConfigurationChoiceProps extends Pick<PropertyEditorProps, 'id' | 'readOnly' | 'mixed'> {
    project: Project;
    /** Absent: all. */
    chosen: readonly string[] | undefined;
    /**
     * Gets undefined or a new array; the array in `chosen` is not changed in place.
     */
    onChange: (chosen: string[] | undefined) => void;
}

/** The build configurations in which something is used: all of them, or those on a list. */
export const ConfigurationChoice = observer(function ConfigurationChoice({ project, chosen, mixed, readOnly, onChange, id }: ConfigurationChoiceProps) {
    // An empty list differs from undefined: it means a selection with nothing in it yet, and as
    // arrays are truthy the checkboxes appear. From ['A'], ticking B gives ['A', 'B'] and
    // unticking A then gives ['B'], so names stand in the order of ticking. With mixed values
    // neither radio is on.
    return (
        <div className="property-grid-choices">
            <Radio name={id} checked={!mixed && !chosen} disabled={readOnly} onChange={() => onChange(undefined)}>
                All build configurations
            </Radio>
            <Radio name={id} checked={!mixed && chosen !== undefined} disabled={readOnly} onChange={() => onChange([])}>
                Selected build configurations
            </Radio>
            {chosen &&
                project.settings.build.configurations.map(({ name }) => (
                    <Checkbox
                        key={name}
                        checked={chosen.includes(name)}
                        readOnly={readOnly}
                        onChange={isUsed => onChange(isUsed ? [...chosen, name] : chosen.filter(other => other !== name))}
                    >
                        {name}
                    </Checkbox>
                ))}
        </div>
    );
});

/**
 * A value that is no array is passed as undefined and thus shown as all configurations.
 */
const ConfigurationEditor = ({ objects, value, ...props }: PropertyEditorProps) => (
    <ConfigurationChoice {...props} project={getProject(objects[0]!)} chosen={Array.isArray(value) ? value : undefined} />
);
registerPropertyEditor(PropertyType.ConfigurationReference, ConfigurationEditor);
