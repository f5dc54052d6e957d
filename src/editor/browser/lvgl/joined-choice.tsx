/*
 * Registers a menu button for style properties whose value is a text of several joined names. The
 * text is split for the check marks, and a click sends the current names and the clicked one
 * through toggleChoice, which makes the new value.
 */
import { type StylePropertyInfo, toggleChoice } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { splitNames } from '../../../lvgl-widgets/common/widgets/flags.ts';
import { DropdownButtonAction } from '../../../ui/browser/action/dropdown-actions.tsx';
import { MenuItem } from '../../../ui/browser/menu/menu.tsx';
import { MIXED } from '../../../ui/browser/property/property-list.tsx';
import { getEnumItems } from '../grid/common-value.ts';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './lvgl-editors.css';

/** A choice of several that a style can have at once, such as the sides of a border. */
registerNamedPropertyEditor('lvgl-joined-choice', ({ label, objects, propertyInfo, value, mixed, readOnly, onChange }) => {
    // A property without joinable names gets an empty list, and then no item keeps the menu open.
    const { joinable = [] } = (propertyInfo as StylePropertyInfo).lvglStyleProp;
    // With differing values nothing is checked, and the next click starts from no names instead of
    // those of one object.
    const chosen = mixed ? [] : splitNames(value);
    const text = mixed ? MIXED : chosen.join(', ');
    return (
        <DropdownButtonAction text={text} title={`${label}: ${text}`} enabled={!readOnly} className="lvgl-joined-choice">
            {getEnumItems(objects, propertyInfo).map(({ id, label }) => (
                <MenuItem
                    key={id}
                    text={label}
                    checked={chosen.includes(String(id))}
                    staysOpen={joinable.includes(String(id))}
                    onClick={() => onChange(toggleChoice(propertyInfo as StylePropertyInfo, chosen, String(id)))}
                />
            ))}
        </DropdownButtonAction>
    );
});
