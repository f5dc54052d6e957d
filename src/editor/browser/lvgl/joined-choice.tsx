import { joinNames, splitNames } from '../../../lvgl-widgets/common/widgets/flags.ts';
import type { StylePropertyInfo } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { DropdownButtonAction } from '../../../ui/browser/action/dropdown-actions.tsx';
import { MenuItem } from '../../../ui/browser/menu/menu.tsx';
import { MIXED } from '../../../ui/browser/property/property-list.tsx';
import { getEnumItems } from '../grid/common-value.ts';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './lvgl-editors.css';

/** What the value is after a choice is turned on or off: those that can't be joined take the place of all others. */
export function choose(value: string, name: string, joinable: readonly string[]): string {
    if (!joinable.includes(name)) return name;
    const chosen = splitNames(value);
    return joinNames(joinable.filter(other => chosen.includes(other) !== (other === name))) || 'NONE';
}

/** A choice of several that a style can have at once, such as the sides of a border. */
registerNamedPropertyEditor('lvgl-joined-choice', ({ label, objects, propertyInfo, value, mixed, readOnly, onChange }) => {
    const { joinable = [] } = (propertyInfo as StylePropertyInfo).lvglStyleProp;
    const text = mixed ? '' : String(value ?? '');
    const chosen = splitNames(text);
    return (
        <DropdownButtonAction text={mixed ? MIXED : chosen.join(', ')} title={label} enabled={!readOnly} className="lvgl-joined-choice">
            {getEnumItems(objects, propertyInfo).map(({ id, label }) => (
                <MenuItem
                    key={id}
                    text={label}
                    checked={chosen.includes(String(id))}
                    staysOpen={joinable.includes(String(id))}
                    onClick={() => onChange(choose(text, String(id), joinable))}
                />
            ))}
        </DropdownButtonAction>
    );
});
