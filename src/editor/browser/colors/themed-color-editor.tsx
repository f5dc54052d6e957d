/*
 * Edits a colour that is kept as text, in three ways: typed into the field, picked in a dropdown,
 * or dropped from elsewhere. All three hand a text to `onChange`, and the result comes back
 * through `props.value`. While the dropdown is open, `opened` holds the colour the picker started
 * from and the text last written, so that a render can tell the picker's own writes from changes
 * made elsewhere.
 */
import { observer } from 'mobx-react-lite';
import { type DragEvent, useRef, useState } from 'react';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { getProjectWithThemes, getThemedColor } from '../../../assets/common/colors/themed-color.ts';
import { Color } from '../../../assets/common/colors/theme.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Dropdown } from '../../../ui/browser/popover/dropdown.tsx';
import { InputField } from '../../../ui/browser/property/fields.tsx';
import { fieldOf } from '../grid/editors/field-props.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../grid/property-editors.ts';
import { getDragObject } from '../trees/drag-and-drop.ts';
import { paint } from './color-fields.tsx';
import { ColorPicker } from './color-picker.tsx';

/** A colour as a text, painted in that colour; picked by sight, or dropped from the list of the theme's colours. */
const ThemedColorEditor = observer(function ThemedColorEditor(props: PropertyEditorProps) {
    const { objects, onChange, readOnly, mixed, step, label } = props;
    const project = getProject(objects[0]!);
    const store = getProjectStore(objects[0]!);
    // A mixed value shows as empty text, and so does a missing one.
    const value = mixed ? '' : String(props.value ?? '');
    /** What the open picker has got, and the text that it has written since. */
    const [opened, setOpened] = useState<{ color: ColorFormat; text: string }>();
    const group = useRef<HTMLSpanElement>(null);

    const color = ColorFormat.parse(value, project);
    // Changed in another way, as by an undo.
    if (opened && opened.text !== value) setOpened({ color, text: value });
    // What is picked in one opening is one undo step.
    const open = (isOpen: boolean) => {
        // Renewed on opening and on closing alike, so what is typed before or after stays apart
        // from what is picked.
        step.renew();
        setOpened(isOpen ? { color, text: value } : undefined);
    };
    const close = () => open(false);
    const pick = (picked: ColorFormat) => {
        // Noted in place, without a render, and before `onChange`: the render that follows has to
        // find `opened.text` equal to the value. Otherwise each pick would look like an outside
        // change and give the picker a new start colour.
        opened!.text = picked.toString();
        onChange(opened!.text);
    };
    const revert = () => {
        // Goes before `close`, which renews the step: after that, the picks would no longer be in
        // the step to revert.
        step.revert();
        close();
    };
    // Serves both dragover and drop. The browser allows a drop only where dragover was prevented,
    // so leaving early here also refuses the object and lets the event go on to the elements
    // around.
    const drop = (event: DragEvent) => {
        const dragged = getDragObject();
        if (readOnly || !(dragged instanceof Color)) return;
        event.preventDefault();
        event.stopPropagation();
        // Writes the name of the colour, not its value, so the text refers to the theme.
        if (event.type === 'drop') onChange(dragged.name);
        else event.dataTransfer.dropEffect = 'copy';
    };
    const themeColors = () => (getProjectWithThemes(store).colors ?? []).map(({ name }) => ({ name, colorValue: getThemedColor(store, name).colorValue }));
    return (
        <span ref={group} className={classNames('input-group themed-color', color.isValid() && 'themed-color-known')} style={color.isValid() ? paint(color.getHexString()) : undefined} onDragOver={drop} onDrop={drop}>
            <InputField {...fieldOf(props)} onChange={onChange} />
            {!readOnly && <IconAction icon="material:expand_more" iconSize={16} title="Pick a color" onClick={() => open(!opened)} />}
            {opened && (
                <Dropdown anchor={group} label={label} onClose={close} onEscape={revert} onEnter={close} keepsPress>
                    <ColorPicker color={opened.color} project={project} themeColors={themeColors()} onChange={pick} />
                </Dropdown>
            )}
        </span>
    );
});
registerPropertyEditor(PropertyType.ThemedColor, ThemedColorEditor);
