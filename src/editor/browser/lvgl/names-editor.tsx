/*
 * Edits properties that hold several names in one text, such as the flags and states of widgets,
 * with a checkbox for each name. The boxes offer the names that at least one of the objects can
 * have. A change is worked out for each object on its own, so names in which the objects differ
 * stay as they are.
 */
import { observer } from 'mobx-react-lite';
import { humanize } from '../../../base/common/text.ts';
import { LVGL_REACTIVE_FLAGS, LVGL_REACTIVE_STATES, LVGL_STATES } from '../../../lvgl/common/constants/object-codes.ts';
import { getLvglFlagCodes } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { joinNames, splitNames } from '../../../lvgl-widgets/common/widgets/flags.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Checkbox } from '../../../ui/browser/property/check-controls.tsx';
import { type PropertyEditor, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './lvgl-editors.css';

const namesOf = (object: QelObject, name: string) => splitNames((object as unknown as Record<string, string>)[name]);

/** A box for each name that the widgets can have. */
const namesEditor = (getNames: (object: QelObject) => string[]): PropertyEditor =>
    observer(({ objects, propertyInfo: { name: property }, readOnly }) => {
        const set = (name: string, isOn: boolean) => {
            for (const object of objects) {
                const names = namesOf(object, property);
                // Skips objects that are already as wanted, which avoids needless updates and
                // doubled names, and those of a kind that doesn't know the name.
                if (names.includes(name) === isOn || !getNames(object).includes(name)) continue;
                // Works on all names in the text, also those without a box, so they survive the
                // change. A new name goes to the end.
                const changed = isOn ? [...names, name] : names.filter(other => other !== name);
                getProjectStore(object).updateObject(object, { [property]: joinNames(changed) } as NewValues<QelObject>);
            }
        };
        return (
            <div className="lvgl-names">
                {[...new Set(objects.flatMap(getNames))].map(name => {
                    // With three widgets, a name found in two gives a count of 2 and a mixed box;
                    // found in all three, it is plainly checked.
                    const count = objects.filter(object => namesOf(object, property).includes(name)).length;
                    const mixed = count > 0 && count < objects.length;
                    return (
                        <Checkbox key={name} checked={count > 0} mixed={mixed} readOnly={readOnly} onChange={isOn => set(name, isOn)}>
                            {humanize(name)}
                        </Checkbox>
                    );
                })}
            </div>
        );
    });

/**
 * Names listed as reactive get no box in this editor.
 */
const isNotReactive = (reactive: readonly string[]) => (name: string) => !reactive.includes(name);

// The codes are asked for each widget, so the boxes can differ between widgets; the states below
// are the same for all.
registerNamedPropertyEditor('lvgl-flags', namesEditor(widget => Object.keys(getLvglFlagCodes(widget)).filter(isNotReactive(LVGL_REACTIVE_FLAGS))));
registerNamedPropertyEditor('lvgl-states', namesEditor(() => LVGL_STATES.filter(isNotReactive(LVGL_REACTIVE_STATES))));
