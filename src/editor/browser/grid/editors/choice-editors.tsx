/*
 * Registers the editors of Boolean and Enum properties. A Boolean is drawn as a checkbox or a
 * switch, and both write through `writeSwitch`, which asks the user first in one case. An Enum is
 * a menu of icons when all its items have one, and otherwise a select with grouped options.
 * Options carry only text, so ids are compared as strings and turned back into the item's own id
 * before they are written.
 */
import { humanize } from '../../../../base/common/text.ts';
import { confirm } from '../../../../project/common/dialogs/project-dialogs.ts';
import type { EnumItem } from '../../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { General } from '../../../../project/common/project/settings/general.ts';
import { MenuToggle } from '../../../../ui/browser/action/dropdown-actions.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { MenuItem } from '../../../../ui/browser/menu/menu.tsx';
import { CheckField, Checkbox } from '../../../../ui/browser/property/check-controls.tsx';
import { SelectField } from '../../../../ui/browser/property/fields.tsx';
import { getEnumItems } from '../common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';

const FLOW_SUPPORT_DETAIL =
    'If flow support is turned off then all your flow specific parts will be removed from the project and after saving the project it will irreversibly lost.';

function writeSwitch({ objects, propertyInfo, onChange }: PropertyEditorProps, isOn: boolean): void {
    // The name alone doesn't settle it, as an object of another class could have a property called
    // the same. Turning the support on, or any other switch, is written at once.
    const removesFlows = !isOn && propertyInfo.name === 'flowSupport' && objects[0] instanceof General;
    // The write sits in the callback, so the value stays as it is until the user has confirmed.
    if (removesFlows) confirm('Are you sure?', FLOW_SUPPORT_DETAIL, () => onChange(false));
    else onChange(isOn);
}

registerPropertyEditor(PropertyType.Boolean, props => {
    const { id, label, value, mixed, readOnly, title, propertyInfo } = props;
    const box = { mixed, readOnly, title, onChange: (isOn: boolean) => writeSwitch(props, isOn) };
    if (propertyInfo.checkboxStyleSwitch) return <CheckField {...box} id={id} value={Boolean(value)} isSwitch />;
    return (
        <Checkbox {...box} checked={Boolean(value)}>
            {label}
        </Checkbox>
    );
});

registerPropertyEditor(PropertyType.Enum, props => {
    const { id, value, mixed, readOnly, invalid, title, onChange, objects, propertyInfo } = props;
    const items = getEnumItems(objects, propertyInfo);
    // An absent value counts as empty text, so it is known only if an item has an empty id.
    const isKnown = items.some(item => String(item.id) === String(value ?? ''));
    // `every` is true for an empty list. Without the check of the length, an enum with no items
    // would become a menu with nothing in it.
    if (items.length > 0 && items.every(({ icon }) => icon)) return <IconChoice {...props} items={items} />;
    // With the numeric ids 1 and 2, choosing the second gives the text '2', and the search gives
    // back the number 2. Text that matches no item, as that of the empty option normally does,
    // writes undefined.
    const choose = (text: string) => onChange(items.find(item => String(item.id) === text)?.id);
    // The empty option is there when undefined is allowed, or when the value matches no item and
    // the select needs something to stand for it. In the second case it is hidden from the opened
    // list if undefined is disallowed.
    return (
        <SelectField {...{ id, mixed, readOnly, invalid, title }} value={String(value ?? '')} onChange={choose}>
            {(!propertyInfo.enumDisallowUndefined || !isKnown) && <option value="" hidden={propertyInfo.enumDisallowUndefined} />}
            {byGroup(items).map(([group, members]) => {
                const options = members.map(({ id, label }) => (
                    <option key={id} value={id}>
                        {label ?? humanize(String(id))}
                    </option>
                ));
                return group === undefined ? options : <optgroup key={group} label={group} children={options} />;
            })}
        </SelectField>
    );
});

/**
 * Joins only neighbours of the same group and keeps the order of the items: groups A, A, B give
 * two entries, with two items and one. Items without a group are gathered under undefined, and
 * their options then stand in the select without a heading.
 */
function byGroup(items: readonly EnumItem[]): [group: string | undefined, members: EnumItem[]][] {
    const groups: [group: string | undefined, members: EnumItem[]][] = [];
    for (const item of items) {
        const last = groups.at(-1);
        if (last && last[0] === item.group) last[1].push(item);
        else groups.push([item.group, [item]]);
    }
    return groups;
}

/** A button with the icon of what is chosen. */
function IconChoice({ items, value, readOnly, onChange }: PropertyEditorProps & { items: readonly EnumItem[] }) {
    const labelOf = ({ id, label }: EnumItem) => label ?? humanize(String(id));
    // If no item has the value, nothing is chosen: the button shows just its arrow and has an
    // empty title.
    const chosen = items.find(({ id }) => String(id) === String(value));
    const content = (
        <>
            {chosen && <Icon icon={chosen.icon!} size={16} />}
            <Icon icon="material:expand_more" size={16} />
        </>
    );
    return (
        <MenuToggle title={chosen ? labelOf(chosen) : ''} enabled={!readOnly} className="action" content={content}>
            {items.map(item => (
                <MenuItem key={item.id} text={labelOf(item)} icon={item.icon} onClick={() => onChange(item.id)} />
            ))}
        </MenuToggle>
    );
}
