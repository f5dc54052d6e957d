/*
 * Lets the user choose or type the name of a value type, in the property grid and in project
 * dialogs. Both use the same flat list made from the project's type choices. The grid finds the
 * project through the edited object, the dialog through the React context.
 */
import { useContext, useId } from 'react';
import { getTypeChoices } from '../../../../flow/common/types/type-choices.ts';
import { VALUE_TYPE_FIELD } from '../../../../flow/common/types/value-type-property.ts';
import { registerDialogField } from '../../../../project/browser/connect-project-dialogs.tsx';
import { ProjectContext } from '../../../../project/browser/project-context.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { registerNamedPropertyEditor } from '../property-editors.ts';
import { ChoosableField } from './choosable-field.tsx';
import { fieldOf } from './field-props.ts';

/**
 * Each type takes the caption of its group along: a group "Basic" with two types gives two
 * entries, both with the caption "Basic".
 */
const typesOf = (project: Project) => getTypeChoices(project).flatMap(({ caption, types }) => types.map(name => ({ name, caption })));

/** The type of a variable, an input and the like. */
registerNamedPropertyEditor('value-type', props => (
    <ChoosableField {...fieldOf(props)} code onChange={props.onChange} getNames={() => typesOf(getProject(props.objects[0]!))} />
));

registerDialogField(VALUE_TYPE_FIELD, ({ fieldProperties: { name }, values, onChange }) => {
    // A dialog field has no object yet, so it must be drawn where the context holds a store with
    // an open project.
    const store = useContext(ProjectContext);
    // Ties the field to its datalist by an id that no other field on the page has.
    const id = useId();
    const types = typesOf(store.project!);
    return (
        <>
            <ChoosableField value={String(values[name] ?? '')} code label="Type" list={id} onChange={onChange} getNames={() => types} />
            <datalist id={id}>
                {types.map(({ name }) => (
                    <option key={name} value={name} />
                ))}
            </datalist>
        </>
    );
});
