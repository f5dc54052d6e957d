/*
 * Draws a comparison as foldable parts with the differences below them. Rows, selection and folded
 * keys live in the comparison: a selected row goes to its onSelectProjectChange, a toggle changes
 * closedParts, and shownRows is then computed again without the rows of a closed part. The text
 * comes from getRowText, both for drawing a row and for the plain text handed to LevelRows.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { LevelRows } from '../../ui/browser/tree/level-rows.tsx';
import { type ChangeRow, getRowText, type RowText } from './change-rows.ts';
import type { Comparison } from './comparison.ts';
import './changes-tree.css';

/** Pixels of a level. What lies in a part of the project begins below its name. */
const INDENT = 20;

/** A text of a project can be a whole picture. */
const LONGEST_TEXT = 300;
const LONGEST_TOOLTIP = 5000;
/**
 * The ellipsis comes on top of the length: with 300, a text of 301 characters becomes 300 and "…",
 * while one of exactly 300 stays whole.
 */
const cut = (text: string, length: number) => (text.length > length ? `${text.slice(0, length)}…` : text);

/** All that differs, part by part. */
export const ChangesTree = observer(function ChangesTree({ comparison }: { comparison: Comparison }) {
    const { selectedProjectChange, closedParts } = comparison;
    // Undefined stands for a row that can't be folded: one below level 0, or a part without
    // children. As the set holds the closed keys, a part that was never touched is open.
    const isOpen = ({ key, level, hasChildren }: ChangeRow) => (level === 0 && hasChildren ? !closedParts.has(key) : undefined);
    return (
        <LevelRows<ChangeRow>
            label="Changes"
            className="changes-tree"
            rows={comparison.shownRows}
            empty="No changes"
            keyOf={({ key }) => key}
            levelOf={({ level }) => level}
            isOpen={isOpen}
            isSelected={({ change }) => change === selectedProjectChange}
            textOf={({ change }) => Object.values(getRowText(change)).join(' ')}
            renderRow={({ change }) => <Change change={getRowText(change)} />}
            attributesOf={({ level }) => (level === 0 ? { className: 'changes-part' } : { style: { paddingLeft: (level - 1) * INDENT + 12 } })}
            select={({ change }) => comparison.onSelectProjectChange(change)}
            toggle={({ key }) => runInAction(() => void (closedParts.delete(key) || closedParts.add(key)))}
        />
    );
});

function Change({ change: { name, before, after } }: { change: RowText }) {
    // The colon is for a name that a value follows. An empty string counts as a value here, though
    // the tooltip leaves its line out.
    const hasValue = name !== undefined && (before ?? after) !== undefined;
    return (
        <span className="changes-row" title={cut([hasValue ? `${name}:` : name, before, after].filter(Boolean).join('\n'), LONGEST_TOOLTIP)}>
            {name !== undefined && <span className="changes-name">{hasValue ? `${name}:` : name}</span>}
            {before !== undefined && <del className={hasValue ? 'changes-value' : undefined}>{cut(before, LONGEST_TEXT)}</del>}
            {after !== undefined && <ins className={hasValue ? 'changes-value' : undefined}>{cut(after, LONGEST_TEXT)}</ins>}
        </span>
    );
}
