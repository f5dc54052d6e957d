import { humanize } from '../../../base/common/text.ts';
import { getHumanReadableObjectPath } from '../model/labels.ts';
import { isObjectList, rawElements } from '../model/object-list.ts';
import { getClassInfo, setKey, setParent, setPropertyInfo } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { findPropertyByNameInObject } from '../model/value-object.ts';
import { isNode } from '../model/visit-objects.ts';
import { undoManagerFor } from './changed-store.ts';
import { isStanding, refuseSecondPlace } from './refusals.ts';
import type { UndoCommand } from './undo-manager.ts';

type Values = Record<string, unknown>;

/** Sets properties of one object. Updates of it that follow each other in a group become one. */
export class UpdateCommand implements UndoCommand {
    readonly oldValues: Values = {};
    readonly newValues: Values;

    constructor(
        readonly object: QelObject,
        /** What the last update has changed: it names the step. */
        public values: Values
    ) {
        this.newValues = { ...values };
        for (const name of Object.keys(values)) this.oldValues[name] = (object as unknown as Values)[name];
    }

    get description(): string {
        return `Changed (${Object.keys(this.values).map(humanize).join(', ')}): ${getHumanReadableObjectPath(this.object)}`;
    }

    execute(): void {
        setValues(this.object, this.newValues);
    }

    undo(): void {
        setValues(this.object, this.oldValues);
    }

    /** Numbers that the object has before and after it are to be larger by so much. */
    shift(differences: Readonly<Record<string, number>>): void {
        for (const values of [this.oldValues, this.newValues])
            for (const [name, difference] of Object.entries(differences)) if (name in values) values[name] = (values[name] as number) + difference;
    }

    mergeInto(previous: UndoCommand): boolean {
        if (!(previous instanceof UpdateCommand) || previous.object !== this.object) return false;
        for (const [name, value] of Object.entries(this.oldValues))
            if (!(name in previous.oldValues)) previous.oldValues[name] = value;
        Object.assign(previous.newValues, this.newValues);
        previous.values = this.values;
        return true;
    }
}

/** Names of no property are left out. */
export function updateObject(object: QelObject, values: Values): void {
    const undoManager = undoManagerFor(object);
    refuseValuesFromElsewhere(object, values);
    const execute = () => {
        const known = Object.entries(values).filter(([name]) => findPropertyByNameInObject(object, name));
        if (known.length) undoManager.executeCommand(new UpdateCommand(object, Object.fromEntries(known)));
    };
    const { updateObjectValueHook } = getClassInfo(object);
    if (!updateObjectValueHook) return execute();
    undoManager.inGroup(() => {
        updateObjectValueHook(object, values);
        execute();
    });
}

/** Objects may change their order or go into a new list of the same property. */
function refuseValuesFromElsewhere(object: QelObject, values: Values): void {
    for (const [name, value] of Object.entries(values)) {
        if (!isNode(value)) continue;
        const current = (object as unknown as Values)[name];
        const present = new Set<unknown>(isObjectList(current) ? rawElements(current) : [current]);
        refuseSecondPlace((Array.isArray(value) ? rawElements(value) : [value]).filter(node => !present.has(node) && isStanding(node)));
    }
}

/** Sets properties and tells the objects among the values where they are now. */
export function setValues(object: QelObject, values: Values): void {
    for (const [name, value] of Object.entries(values)) {
        if (!isNode(value)) continue;
        setParent(value, object);
        setKey(value, name);
        if (!Array.isArray(value)) continue;
        setPropertyInfo(value, findPropertyByNameInObject(object, name)!);
        // They may have been in another list of the same property.
        linkToList(rawElements(value), value);
    }
    Object.assign(object, values);
}

/** Tells objects that they are elements of the list. */
export function linkToList(objects: readonly QelObject[], list: QelObject[] | undefined): void {
    for (const object of objects) {
        setParent(object, list);
        setKey(object, undefined);
    }
}
