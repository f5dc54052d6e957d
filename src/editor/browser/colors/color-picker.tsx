/*
 * Lets a colour be chosen from a square, a hue bar, the screen, number fields or names, and
 * adjusted in lightness. The colour is held in parts, as a base, its HSV values and an adjustment,
 * which are taken apart when a colour comes in and joined again for the caller at each change.
 * Picked numbers go through pick and names through pickName; both end in emit, as do changes of
 * the adjustment.
 */
import { useState } from 'react';
import { type Hsv, hsvToRgb, rgbToHsv } from '../../../base/common/color-models.ts';
import { parseColorString, rgbToHexString } from '../../../base/common/colors.ts';
import { clamp } from '../../../base/common/numbers.ts';
import { readNumber } from '../../../base/common/number-filters.ts';
import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { ColorFields, type InputMode, type ThemeColor } from './color-fields.tsx';
import { DragArea } from './drag-area.tsx';
import { type Adjustment, adjust, adjustmentOf, baseOf, switchFormat, withHsv } from './picked-color.ts';
import './color-picker.css';

declare global {
    interface Window {
        /**
         * Optional because not all browsers offer it; the button for it is rendered only where it
         * exists.
         */
        EyeDropper?: new () => { open(): Promise<{ sRGBHex: string }> };
    }
}

interface Props {
    /** With which the picker starts; afterwards it knows the colour itself, until it gets another one. */
    color: ColorFormat;
    project: Project;
    themeColors: readonly ThemeColor[];
    onChange: (color: ColorFormat) => void;
}

/**
 * Expects a base colour: one that is still wrapped in lighten or darken would come out as hex even
 * if a name is inside.
 */
function modeOf({ formatType }: ColorFormat): InputMode {
    if (formatType === ColorFormatType.HTML_NAME) return 'name';
    return formatType === ColorFormatType.THEME_NAME ? 'theme' : 'hex';
}

/**
 * The order in which the button goes through the modes. With no theme colours it goes from name
 * straight to hex, as the theme list would be empty.
 */
const NEXT_MODE: Record<InputMode, InputMode> = { hex: 'rgb', rgb: 'hsl', hsl: 'name', name: 'theme', theme: 'hex' };

/** Picks a colour by sight, by numbers or by a name, and makes it lighter or darker. It writes the notation that the colour has. */
export function ColorPicker({ color, project, themeColors, onChange }: Props) {
    const [base, setBase] = useState(() => baseOf(color));
    /** Kept beside the colour, whose numbers know no hue for greys. */
    const [hsv, setHsv] = useState(() => base.getHsv());
    const [adjustment, setAdjustment] = useState(() => adjustmentOf(color));
    const [mode, setMode] = useState(() => modeOf(base));
    const [given, setGiven] = useState(color);
    // Setting state while rendering makes React render again at once, before the old colour is
    // shown. The colour has to be remembered in the same step, or this would repeat without end.
    // Comparison is by reference, so a caller that builds a new object for the same colour also
    // resets the parts. The input mode is left as it is.
    if (given !== color) {
        setGiven(color);
        setBase(baseOf(color));
        setHsv(baseOf(color).getHsv());
        setAdjustment(adjustmentOf(color));
    }

    // The new parts are passed as arguments because the state variables keep their old values
    // until the next render. What the caller gets is the adjusted colour, not the base.
    const emit = (newBase: ColorFormat, newAdjustment: Adjustment) => {
        setBase(newBase);
        setAdjustment(newAdjustment);
        onChange(adjust(newBase, newAdjustment, project));
    };
    const pick = (picked: Hsv) => {
        // A colour picked by its numbers has no name any more, so the name lists give way to the
        // hex field.
        if (mode === 'name' || mode === 'theme') setMode('hex');
        // The values are stored as picked instead of being read back from the new base. At
        // saturation 0 the colour is a grey without a hue, and the hue marker would otherwise
        // jump.
        setHsv(picked);
        emit(withHsv(base, picked), adjustment);
    };
    const pickName = (name: string) => {
        const named = ColorFormat.parse(name, project);
        setHsv(named.getHsv());
        // The adjustment outlives the change of the base: picking red while darkening by 20
        // percent gives darken(red, 20%).
        emit(named, adjustment);
    };
    const pickFromScreen = async () => {
        // The promise is rejected when the user cancels. That becomes undefined, no colour is read
        // from it, and the picker stays as it was.
        const picked = parseColorString((await new window.EyeDropper!().open().catch(() => undefined))?.sRGBHex);
        if (picked) pick(rgbToHsv(picked.r, picked.g, picked.b));
    };

    // The square's ground shows the hue at full strength, whatever the saturation and brightness
    // of the present colour are.
    const pureHue = `hsl(${hsv.h} 100% 50%)`;
    const { r, g, b } = hsvToRgb(hsv.h, hsv.s, hsv.v);
    // Brightness grows upwards while y grows downwards, hence the 1 - y: a press at a quarter of
    // the height gives v 0.75, and the marker is drawn at 25% from the top again. The marker shows
    // the base colour, the swatch the adjusted one. A name is passed on only if the base is
    // written in the mode shown, so a theme name isn't looked up among the HTML names.
    return (
        <div className="color-picker">
            <DragArea label="Saturation and brightness" className="color-square" style={{ backgroundColor: pureHue }} onPick={(x, y) => pick({ ...hsv, s: x, v: 1 - y })}>
                <span style={{ left: `${hsv.s * 100}%`, top: `${(1 - hsv.v) * 100}%`, background: rgbToHexString(r, g, b) }} />
            </DragArea>
            <div className="color-row">
                {window.EyeDropper && <IconAction icon="material:colorize" iconSize={16} title="Pick color from screen" onClick={() => void pickFromScreen()} />}
                <span className="color-swatch" style={{ background: adjust(base, adjustment, project).getHexString() }} />
                <DragArea label="Hue" className="color-hues" onPick={x => pick({ ...hsv, h: x * 360 })}>
                    <span style={{ left: `${(hsv.h / 360) * 100}%`, background: pureHue }} />
                </DragArea>
            </div>
            <div className="color-row color-fields">
                <ColorFields mode={mode} hsv={hsv} name={modeOf(base) === mode ? base.name : undefined} themeColors={themeColors} onPick={pick} onPickName={pickName} />
                <IconAction
                    icon="material:unfold_more"
                    iconSize={16}
                    title="Switch input mode"
                    onClick={() => setMode(mode === 'name' && !themeColors.length ? 'hex' : NEXT_MODE[mode])}
                />
            </div>
            <AdjustmentFields adjustment={adjustment} onChange={changed => emit(base, changed)} />
        </div>
    );
}

function AdjustmentFields({ adjustment, onChange }: { adjustment: Adjustment; onChange: (adjustment: Adjustment) => void }) {
    const { mode, level, format } = adjustment;
    // The level's range depends on its format, so the limit has to be derived anew after a switch
    // between them.
    const max = format === 'percent' ? 100 : 255;
    const change = (text: string) => {
        const number = readNumber(text);
        if (!Number.isNaN(number)) onChange({ ...adjustment, level: clamp(number, 0, max) });
    };
    // Pressing the chosen button again sets the mode to none but keeps level and format, so the
    // next press brings back the same strength. Switching the format rounds, which can lose small
    // levels: 1 of 255 becomes 0%.
    return (
        <div className="color-adjustment">
            <div className="color-row">
                {(['lighten', 'darken'] as const).map(each => (
                    <button
                        key={each}
                        type="button"
                        title={each === 'lighten' ? 'Lighten color' : 'Darken color'}
                        aria-pressed={mode === each}
                        className={classNames('button', mode === each && 'color-adjustment-chosen')}
                        onClick={() => onChange({ ...adjustment, mode: mode === each ? 'none' : each })}
                    >
                        {each === 'lighten' ? 'Lighten' : 'Darken'}
                    </button>
                ))}
            </div>
            {mode !== 'none' && (
                <div className="color-row">
                    <input type="range" aria-label="Level" min={0} max={max} value={level} onChange={event => change(event.currentTarget.value)} />
                    <input type="number" aria-label="Level" min={0} max={max} value={level} onChange={event => change(event.currentTarget.value)} />
                    <button
                        type="button"
                        className="button"
                        title={format === 'percent' ? 'Switch to 0-255 value' : 'Switch to percentage'}
                        onClick={() => onChange(switchFormat(adjustment))}
                    >
                        {format === 'percent' ? '%' : '#'}
                    </button>
                </div>
            )}
        </div>
    );
}
