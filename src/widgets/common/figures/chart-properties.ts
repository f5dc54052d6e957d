import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { RectObject } from '../../../project/common/model/rect-object.ts';

/* What the line charts of dashboards and of devices have in common. */

/** What a chart records each time it runs: one value of X, and one for each line. */
export const makeSampleProperties = (lineClass: QelObjectClass) =>
    [
        makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
        makeExpressionProperty({ name: 'xValue', displayName: 'X value', propertyGridGroup: 'specific' }, 'any'),
        {
            name: 'lines',
            type: PropertyType.Array,
            typeClass: lineClass,
            propertyGridGroup: 'specific',
            partOfNavigation: false,
            enumerable: false,
            hasExpressionProperties: true,
            defaultValue: []
        }
    ] as const;

/** Many write the name of a line as it is to be read, and that is the name of a variable. */
const explainQuotes = ({ label }: { label?: string }): string | undefined => (/["'`]/.test(label ?? '') ? undefined : 'A text stands in quotes: "Voltage"');

export const lineLabelProperty = makeExpressionProperty({ name: 'label', formText: explainQuotes }, 'string');

/** What messages call a line: its label as it is written, or its place. */
export const labelOfLine = (line: QelObject & { label?: string }) => line.label || `Line ${(getParent(line) as QelObject[]).indexOf(line) + 1}`;

export const makeRangeOption = <Name extends string>(name: Name) =>
    ({ name, type: PropertyType.Enum, enumItems: ['floating', 'fixed'].map(id => ({ id })), enumDisallowUndefined: true, propertyGridGroup: 'specific' }) as const;

export const marginProperty = { name: 'margin', type: PropertyType.Object, typeClass: RectObject, propertyGridGroup: 'specific', enumerable: false } as const;

export const newChart = {
    left: 0,
    top: 0,
    width: 320,
    height: 160,
    xValue: 'Date.now()',
    lines: [],
    title: '',
    yAxisRangeOption: 'floating',
    margin: { top: 50, right: 0, bottom: 50, left: 50 },
    customInputs: [{ name: 'value', type: 'any' }]
} as const;
