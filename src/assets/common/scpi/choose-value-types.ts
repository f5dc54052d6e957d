/*
 * Lets the user pick the value types of a SCPI parameter or response in a dialog with checkboxes.
 * readTypes turns the stored list into dialog values, the fields show or hide themselves by these
 * values, and writeTypes turns the answer back into a list. Both translate through the same table
 * of field names and types, so they have to be given the same one.
 */
import type { Values } from '../../../base/common/validators.ts';
import { type GenericDialogField, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { findScpiEnum, getScpiEnumsAsDialogEnumItems } from './scpi-enum.ts';
import type { ValueType } from './value-types.ts';

const NUMERIC_TYPES = [
    { id: 'nr1', label: 'Integer (NR1)' },
    { id: 'nr2', label: 'Decimal (NR2)' },
    { id: 'nr3', label: 'Real (NR3)' }
];

const NO_ENUMERATION = { id: '', label: 'None' };

/** The other types by the names of their fields, in the order in which they are shown and stored. */
const PARAMETER_TYPES = { boolean: 'boolean', string: 'quoted-string', dataBlock: 'data-block', channelList: 'channel-list', discrete: 'discrete' };

const RESPONSE_TYPES = {
    boolean: 'boolean',
    string: 'quoted-string',
    arbitraryAscii: 'arbitrary-ascii',
    listOfQuotedString: 'list-of-quoted-string',
    dataBlock: 'data-block',
    nonStandardDataBlock: 'non-standard-data-block',
    discrete: 'discrete'
};

/** Lets the user choose what a parameter or a response can be. Rejects when he cancels. */
export async function chooseValueTypes(store: ProjectStore, types: readonly ValueType[], of: 'parameter' | 'response'): Promise<ValueType[]> {
    const others: Record<string, string> = of === 'parameter' ? PARAMETER_TYPES : RESPONSE_TYPES;
    // Ticking "any" hides all the other fields, since it covers them.
    const isSpecific = ({ any }: Values) => !any;
    const checkbox = (name: string): GenericDialogField => ({ name, type: 'boolean', visible: isSpecific });
    const initial = readTypes(types, others);
    const { enumeration } = initial;
    // One that is gone stays chosen until the user takes another.
    const missing = enumeration && !findScpiEnum(store, enumeration) ? [{ id: enumeration, label: `${enumeration} (not found)` }] : [];
    const fields: GenericDialogField[] = [
        checkbox('numeric'),
        { name: 'numericType', displayName: '', type: 'enum', enumItems: NUMERIC_TYPES, visible: values => isSpecific(values) && values.numeric },
        ...Object.keys(others).map(checkbox),
        { name: 'enumeration', type: 'enum', enumItems: [NO_ENUMERATION, ...missing, ...getScpiEnumsAsDialogEnumItems(store)], visible: values => isSpecific(values) && values.discrete },
        { name: 'any', type: 'boolean' }
    ];
    const { values } = await showGenericDialog(store, {
        dialogDefinition: { title: 'Select one or more type', size: 'medium', fields },
        values: initial
    });
    return writeTypes(values, others);
}

/**
 * A box is ticked when its type occurs in the list: 'quoted-string' ticks the field string.
 */
function readTypes(types: readonly ValueType[], others: Record<string, string>): Values {
    const has = (...wanted: string[]) => types.some(({ type }) => wanted.includes(type));
    return {
        numeric: has('nr1', 'nr2', 'nr3', 'numeric'),
        numericType: has('nr2') ? 'nr2' : has('nr3', 'numeric') ? 'nr3' : 'nr1',
        ...Object.fromEntries(Object.entries(others).map(([field, type]) => [field, has(type)])),
        enumeration: types.find(({ type }) => type === 'discrete')?.enumeration ?? NO_ENUMERATION.id,
        any: has('any')
    };
}

function writeTypes(values: Values, others: Record<string, string>): ValueType[] {
    // Choices made before "any" was ticked may still be in the values; they are dropped here.
    if (values.any) return [{ type: 'any' }];
    const chosen = Object.entries(others).filter(([field]) => values[field]);
    // The numeric type comes first and the others follow in the order of the table, whatever the
    // order was before.
    const types = [...(values.numeric ? [values.numericType as string] : []), ...chosen.map(([, type]) => type)];
    // An enumeration goes along only with 'discrete', and only when one is chosen; otherwise the
    // key is left out.
    return types.map(type => (type === 'discrete' && values.enumeration ? { type, enumeration: values.enumeration } : { type }));
}
