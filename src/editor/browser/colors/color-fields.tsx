/*
 * Shows the base colour as editable hex, RGB or HSL numbers, or as a list of HTML or theme names.
 * The colour comes in as HSV and is converted for the chosen mode; an edited number goes back up
 * as HSV, a chosen entry as its name. Apart from the text being typed into the hex field no state
 * is kept here, so the fields follow what the caller passes.
 */
import { useState } from 'react';
import { hslToRgb, hsvToRgb, type Hsv, type Rgb, rgbToHsl, rgbToHsv } from '../../../base/common/color-models.ts';
import { HTML_COLOR_NAMES } from '../../../base/common/color-names.ts';
import { parseColorString, rgbToHexString } from '../../../base/common/colors.ts';
import { clamp } from '../../../base/common/numbers.ts';
import { readNumber } from '../../../base/common/number-filters.ts';

export type InputMode = 'hex' | 'rgb' | 'hsl' | 'name' | 'theme';

export interface ThemeColor {
    name: string;
    colorValue: string;
}

interface Props {
    mode: InputMode;
    hsv: Hsv;
    /** The name under which the colour is written now, if it is one of the mode's. */
    name: string | undefined;
    themeColors: readonly ThemeColor[];
    onPick: (hsv: Hsv) => void;
    onPickName: (name: string) => void;
}

const toHsv = ({ r, g, b }: Rgb) => rgbToHsv(r, g, b);

/** The base colour in numbers or by its name. */
export function ColorFields({ mode, hsv, name, themeColors, onPick, onPickName }: Props) {
    const { r, g, b } = hsvToRgb(hsv.h, hsv.s, hsv.v);
    if (mode === 'hex') return <HexField color={rgbToHexString(r, g, b)} onPick={color => onPick(toHsv(color))} />;
    if (mode === 'rgb') {
        // The computed key comes last and so replaces one of the three present channels. Rounding
        // keeps a typed fraction out of the colour.
        const pick = (channel: keyof Rgb) => (value: number) => onPick(toHsv({ r, g, b, [channel]: Math.round(value) }));
        return (
            <>
                <Channel label="R" value={r} max={255} onChange={pick('r')} />
                <Channel label="G" value={g} max={255} onChange={pick('g')} />
                <Channel label="B" value={b} max={255} onChange={pick('b')} />
            </>
        );
    }
    if (mode === 'hsl') {
        const hsl = rgbToHsl(r, g, b);
        // The change is merged into the unrounded values, not into those displayed, so editing one
        // channel doesn't round the other two. Saturation and lightness are shown as percentages
        // but kept as parts of one: 50 in the field becomes 0.5.
        const pick = (change: Partial<typeof hsl>) => {
            const { h, s, l } = { ...hsl, ...change };
            onPick(toHsv(hslToRgb(h, s, l)));
        };
        return (
            <>
                <Channel label="H" value={Math.round(hsl.h)} max={360} onChange={h => pick({ h })} />
                <Channel label="S" value={Math.round(hsl.s * 100)} max={100} onChange={s => pick({ s: s / 100 })} />
                <Channel label="L" value={Math.round(hsl.l * 100)} max={100} onChange={l => pick({ l: l / 100 })} />
            </>
        );
    }
    const isTheme = mode === 'theme';
    const colors: readonly ThemeColor[] = isTheme
        ? themeColors
        : Object.entries(HTML_COLOR_NAMES).map(([name, channels]) => ({ name, colorValue: `rgb(${channels.join()})` }));
    // A name that isn't in the list selects the empty entry, which is disabled so that it can't be
    // chosen and handed on as a name.
    return (
        <label>
            <select value={name ?? ''} onChange={event => onPickName(event.currentTarget.value)}>
                {!colors.some(color => color.name === name) && (
                    <option value="" disabled>
                        {isTheme ? 'Select theme color...' : 'Select color name...'}
                    </option>
                )}
                {colors.map(({ name, colorValue }) => (
                    <option key={name} style={paint(colorValue)}>
                        {name}
                    </option>
                ))}
            </select>
            {isTheme ? 'THEME COLOR' : 'COLOR BY NAME'}
        </label>
    );
}

/** What was typed stays while the field has the focus, also where it is no colour yet, and goes when the colour changes in another way. */
function HexField({ color, onPick }: { color: string; onPick: (color: Rgb) => void }) {
    const [typed, setTyped] = useState<{ text: string; color: string }>();
    const change = (text: string) => {
        const read = parseColorString(text);
        // The text is stored with the colour it leads to, and is shown as long as the caller's
        // colour equals that one. Unreadable text is tied to the present colour and therefore
        // stays as well. For readable text this relies on the picked colour giving the same hex
        // string after its way through HSV and back.
        setTyped({ text, color: read ? rgbToHexString(read.r, read.g, read.b) : color });
        if (read) onPick(read);
    };
    return (
        <label>
            <input value={typed?.color === color ? typed.text : color} spellCheck={false} onChange={event => change(event.currentTarget.value)} onBlur={() => setTyped(undefined)} />
            HEX
        </label>
    );
}

function Channel({ label, value, max, onChange }: { label: string; value: number; max: number; onChange: (value: number) => void }) {
    const change = (text: string) => {
        const number = readNumber(text);
        // Text that gives no number leaves the colour alone. Numbers beyond the range are pulled
        // to its ends, so 300 in a channel up to 255 becomes 255.
        if (!Number.isNaN(number)) onChange(clamp(number, 0, max));
    };
    return (
        <label>
            <input type="number" min={0} max={max} value={value} onChange={event => change(event.currentTarget.value)} />
            {label}
        </label>
    );
}

/** A ground in the colour, with a text that can be read on it. */
export function paint(color: string | undefined): { background?: string; color?: string } {
    // A missing or unreadable colour gives an empty style, which leaves the element's own colours
    // in force.
    const read = parseColorString(color);
    if (!read) return {};
    const { r, g, b } = read;
    // Green weighs most in the brightness and blue least. Pure red gives 299 * 255 / 1000, about
    // 76, and gets white text; pure green gives about 150 and gets black.
    return { background: rgbToHexString(r, g, b), color: (299 * r + 587 * g + 114 * b) / 1000 < 128 ? '#ffffff' : '#000000' };
}
