/*
 * Draws a stored note as React elements, without handing any of it to the page as markup. The note
 * is parsed into operations, these are grouped into lines, and numbers for ordered lists are
 * worked out over all lines in advance. Each line then becomes a block with its pieces inside,
 * except that neighbouring table lines are gathered into one table. Addresses pass safeLink or
 * safePicture before they become a link or a picture.
 */
import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import { type NoteLine, noteLines, type NoteOperation, parseNote, safeLink, safePicture, tableRows } from './note.ts';
import './rich-text.css';

/**
 * The order is the nesting: bold ends up innermost, code outermost.
 */
const TAGS = { bold: 'strong', italic: 'em', underline: 'u', strike: 's', code: 'code' } as const;
/**
 * Names that are missing here or among the sizes give undefined, and the text keeps the style
 * around it.
 */
const FONTS: Record<string, string> = { monospace: 'var(--font-mono)', serif: 'serif' };
const SIZES: Record<string, string> = { small: 'var(--text-xs)', large: 'var(--text-l)', huge: 'var(--text-xl)' };

/**
 * Attributes can hold any JSON value; what isn't a string is dropped.
 */
const text = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);

/** Only properties that cannot load anything take values from the note. */
const pieceStyle = ({ color, background, font, size }: Record<string, unknown>): CSSProperties => ({
    color: text(color),
    backgroundColor: text(background),
    fontFamily: FONTS[String(font)],
    fontSize: SIZES[String(size)]
});

function Piece({ piece: { insert, attributes = {} } }: { piece: NoteOperation }) {
    let content: ReactNode;
    if (typeof insert === 'string') content = insert;
    else if (safePicture(insert.image)) content = <img src={safePicture(insert.image)} alt="" width={Number(attributes.width) || undefined} />;
    else {
        // Reached by videos, formulas and pictures that safePicture refuses. An address is shown
        // as a link if safeLink accepts it, else as plain text; a formula shows its source.
        const address = insert.image ?? insert.video;
        const link = safeLink(address);
        content = link ? <Link to={link}>{link}</Link> : text(address ?? insert.formula);
    }
    for (const [name, Tag] of Object.entries(TAGS)) if (attributes[name]) content = <Tag>{content}</Tag>;
    if (attributes.script === 'sub') content = <sub>{content}</sub>;
    if (attributes.script === 'super') content = <sup>{content}</sup>;
    // Comes after the other tags, so that one link encloses the formatted content.
    const link = safeLink(attributes.link);
    if (link) content = <Link to={link}>{content}</Link>;
    return <span style={pieceStyle(attributes)}>{content}</span>;
}

const Link = ({ to, children }: { to: string; children: ReactNode }) => (
    <a href={to} target="_blank" rel="noopener noreferrer">
        {children}
    </a>
);

/** Counts the items of numbered lists, each level by itself; any other line begins anew. */
function itemNumbers(lines: readonly NoteLine[]): (number | undefined)[] {
    let counts: number[] = [];
    return lines.map(({ attributes }) => {
        const level = Number(attributes.indent) || 0;
        // A bulleted line between numbered ones keeps the counts, so the numbers run 1, bullet, 2.
        // A line outside of lists clears them.
        if (!attributes.list) counts = [];
        if (attributes.list !== 'ordered') return undefined;
        // Cuts off the counts of deeper levels, so that a later sublist starts at 1. Levels 0, 1,
        // 1, 0, 1 get the numbers 1, 1, 2, 2, 1.
        counts.length = level + 1;
        return (counts[level] = (counts[level] ?? 0) + 1);
    });
}

const MARKS: Record<string, string> = { bullet: '•', checked: '☑', unchecked: '☐' };

/**
 * The line break gives an empty line its height.
 */
const Pieces = ({ line: { pieces } }: { line: NoteLine }) =>
    pieces.length === 0 ? <br /> : pieces.map((piece, index) => <Piece key={index} piece={piece} />);

const alignmentOf = ({ attributes }: NoteLine) => text(attributes.align) as CSSProperties['textAlign'];

const HEADINGS = ['h1', 'h2', 'h3', 'h4', 'h5', 'h6'] as const;

/** What the line is also for who copies it. */
function tagOf({ header, blockquote, 'code-block': isCode }: NoteLine['attributes']) {
    // Code wins over a heading, and a heading over a quote. A header outside 1 to 6, or none,
    // finds no entry in the list.
    if (isCode) return 'pre';
    return HEADINGS[Number(header) - 1] ?? (blockquote ? 'blockquote' : 'div');
}

function Line({ line, number }: { line: NoteLine; number: number | undefined }) {
    const { direction, indent, list } = line.attributes;
    const Tag = tagOf(line.attributes);
    // The limit bounds the margin and also the depth to which ListItem nests. Level 2 gives a
    // margin of 3em.
    const level = Math.min(Number(indent) || 0, 10);
    const content = (
        <Tag
            style={{
                textAlign: alignmentOf(line),
                direction: direction === 'rtl' ? 'rtl' : undefined,
                marginInlineStart: level > 0 ? `${level * 1.5}em` : undefined
            }}
        >
            {list !== undefined && <span className="rich-text-mark">{number ? `${number}.` : MARKS[String(list)]}</span>}
            <Pieces line={line} />
        </Tag>
    );
    // Numbers and marks are drawn as text within the line; the list elements around it carry the
    // structure along when it is copied.
    return list === undefined ? content : <ListItem List={number ? 'ol' : 'ul'} level={level} content={content} />;
}

/**
 * Calls itself once per level: level 1 gives a list within a list, and the innermost holds the
 * item.
 */
const ListItem = ({ List, level, content }: { List: 'ol' | 'ul'; level: number; content: ReactNode }): ReactNode => (
    <List>{level > 0 ? <ListItem List={List} level={level - 1} content={content} /> : <li>{content}</li>}</List>
);

const Table = ({ rows }: { rows: NoteLine[][] }) => (
    <table>
        <tbody>
            {rows.map((cells, row) => (
                <tr key={row}>
                    {cells.map((line, column) => (
                        <td key={column} style={{ textAlign: alignmentOf(line) }}>
                            <Pieces line={line} />
                        </td>
                    ))}
                </tr>
            ))}
        </tbody>
    </table>
);

/** A stored note, to be read and copied. It is drawn from its parts, so that nothing in it can act in the page. */
export function RichTextView({ value, className }: { value: string; className?: string | undefined }) {
    const lines = noteLines(parseNote(value));
    // Runs parallel to the lines: the number at an index belongs to the line at that index.
    const numbers = itemNumbers(lines);
    return (
        <div className={classNames('rich-text', 'selectable', className)}>
            {lines.map((line, index) => {
                if (!line.attributes.table) return <Line key={index} line={line} number={numbers[index]} />;
                // The first line of a run draws the whole table, and the others draw nothing.
                // Before index 0 there is no line, which counts as a line outside a table.
                return !lines[index - 1]?.attributes.table && <Table key={index} rows={tableRows(lines, index)} />;
            })}
        </div>
    );
}
