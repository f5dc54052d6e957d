import { observer } from 'mobx-react-lite';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import { Checkbox, Radio } from '../../../../ui/browser/property/check-controls.tsx';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';

/** The build configurations in which an object is used: all of them, or those on a list. */
const ConfigurationEditor = observer(function ConfigurationEditor({ objects, value, mixed, readOnly, onChange, id }: PropertyEditorProps) {
    const chosen = Array.isArray(value) ? (value as string[]) : undefined;
    const { configurations } = getProject(objects[0]!).settings.build;
    return (
        <div className="property-grid-choices">
            <Radio name={id} checked={!mixed && !chosen} disabled={readOnly} onChange={() => onChange(undefined)}>
                All build configurations
            </Radio>
            <Radio name={id} checked={!mixed && chosen !== undefined} disabled={readOnly} onChange={() => onChange([])}>
                Selected build configurations
            </Radio>
            {chosen &&
                configurations.map(({ name }) => (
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
registerPropertyEditor(PropertyType.ConfigurationReference, ConfigurationEditor);
