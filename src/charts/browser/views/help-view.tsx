/*
 * Lists the mouse gestures of a chart, each as a picture, an arrow and its effect. The pictures
 * are composed from small SVG components, and the view walks through one table of pairs, so a new
 * gesture needs only a new row.
 */
import { Fragment, type ReactNode } from 'react';
import { showKeys } from '../../../ui/browser/keys-and-buttons.ts';

const MIDDLE_BUTTON = 'M20 15h6v13h-6z';
/**
 * Follows the outline of the mouse drawn below, from its middle at x 23 to its right edge at 38
 * and down to the line at 32. It has to change along with that outline.
 */
const RIGHT_BUTTON = 'M23 8h3a12 12 0 0 1 12 12v12H23z';

/** A mouse with a part that is marked; without one, its wheel turns. */
const Mouse = ({ marked }: { marked?: string }) => (
    <svg width={46} height={64}>
        {marked && <path className="chart-help-marked" d={marked} />}
        <rect x={8} y={8} width={30} height={48} rx={14} />
        <path d="M8 32h30M23 8v7M23 28v4" />
        <rect x={20} y={15} width={6} height={13} rx={3} />
        {!marked && <path className="chart-help-turn" d="M23 18v7M43 14v14M40.5 16.5L43 14l2.5 2.5M40.5 25.5L43 28l2.5-2.5" />}
    </svg>
);

const Arrow = () => (
    <svg width={24} height={24}>
        <path d="M5 12H19M15 16L19 12L15 8" />
    </svg>
);

/**
 * A plus follows each key, even the last, because the mouse comes after it. An empty list leaves
 * just the mouse with its turning wheel.
 */
const Keys = ({ keys }: { keys: string[] }) => (
    <>
        {keys.map(key => (
            <Fragment key={key}>
                <kbd>{showKeys(key).toUpperCase()}</kbd>+
            </Fragment>
        ))}
        <Mouse />
    </>
);

/**
 * The effect also serves as the React key of its row, so no two rows may have the same text.
 */
const GESTURES: [gesture: ReactNode, effect: string][] = [
    [
        <>
            <Mouse marked={MIDDLE_BUTTON} />
            or
            <Mouse marked={RIGHT_BUTTON} />
        </>,
        'Drag chart'
    ],
    [<Keys keys={[]} />, 'X-Axis Offset'],
    [<Keys keys={['CmdOrCtrl']} />, 'X-Axis Zoom'],
    [<Keys keys={['Shift']} />, 'Y-Axis Offset'],
    [<Keys keys={['Shift', 'CmdOrCtrl']} />, 'Y-Axis Zoom']
];

/** What the mouse does in a chart. */
export const HelpView = () => (
    <div className="chart-panel chart-help">
        {GESTURES.map(([gesture, effect]) => (
            <Fragment key={effect}>
                <div>{gesture}</div>
                <Arrow />
                <span>{effect}</span>
            </Fragment>
        ))}
    </div>
);
