/*
 * Turns a colour's text into channels and back into text of the same notation. Reading tries hex
 * digits, then functions, then theme names, then HTML names; what fits none stays unknown and
 * black. The public channels hold the colour as shown, while rgba also keeps the channels as
 * written, and darken and lighten keep an inner colour from which theirs are derived. A change to
 * a wrapper therefore goes to the inner colour first and is then computed outwards again. The
 * formats, separators and letter case noted while reading serve only to write the text back.
 */
import { type Hsv, hsvToRgb, type Rgb, rgbToHsv } from '../../../base/common/color-models.ts';
import { HTML_COLOR_NAMES } from '../../../base/common/color-names.ts';
import { parseColorString, rgbToHexString } from '../../../base/common/colors.ts';
import { clamp } from '../../../base/common/numbers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { hasSeparatingComma, type NumberFormat, readNumber, splitArguments, type WrittenNumber, writeByte, writeOpacity } from './color-arguments.ts';
import { getThemedColor } from './themed-color.ts';

/** The notation of a colour's text. */
export enum ColorFormatType {
    HEX_HASH = 'hex_hash',
    HEX_0X = 'hex_0x',
    THEME_NAME = 'theme_name',
    HTML_NAME = 'html_name',
    /**
     * The values from here to RGBA are also the function names in the text: readFunction casts the
     * lower-cased name to this type, and toString writes the value before the bracket.
     */
    DARKEN = 'darken',
    LIGHTEN = 'lighten',
    RGB = 'rgb',
    RGBA = 'rgba',
    UNKNOWN = 'unknown'
}

/** Answers the text of a named colour in the theme that the caller shows. */
export type ColorResolver = (name: string) => string | undefined;

/**
 * The # is optional, so a bare word of three, four or six hex digits, such as fade, is a number
 * here and isn't looked up as a name.
 */
const HASH = /^#?([0-9a-f]{3,4}|[0-9a-f]{6})$/i;
const HEX_NUMBER = /^0x([0-9a-f]{6})$/i;
/**
 * The greedy middle runs to the last bracket, so a function nested inside stays whole.
 */
const FUNCTION = /^(rgba?|darken|lighten)\s*\(([\s\S]*)\)$/i;

const { round } = Math;
const toByte = (value: number): number => round(clamp(value, 0, 255));

/** A colour as a project's text names it. It can be changed and written back in the notation in which it was written. */
export class ColorFormat implements Rgb {
    formatType = ColorFormatType.UNKNOWN;
    /** As shown and built: over black, where the text has an opacity. */
    r = 0;
    g = 0;
    b = 0;
    a = 1;
    hexUpperCase = true;
    rgbSeparator = ', ';
    rFormat: NumberFormat = 'decimal';
    gFormat: NumberFormat = 'decimal';
    bFormat: NumberFormat = 'decimal';
    aFormat: NumberFormat = 'decimal';
    name = '';
    innerColor: ColorFormat | undefined;
    /**
     * Kept as written, in the unit of levelFormat and possibly out of range; whatever uses it
     * clamps it.
     */
    level = 0;
    levelFormat: NumberFormat = 'decimal';
    darkenLightenSeparator = ', ';
    /** The channels as written, without the opacity. */
    private written: Rgb | undefined;

    static parse(text: unknown, project: Project, resolver?: ColorResolver): ColorFormat {
        const color = new ColorFormat();
        if (typeof text === 'string') color.read(text.trim(), project, resolver);
        return color;
    }

    static isValid(text: unknown, project: Project, resolver?: ColorResolver): boolean {
        return ColorFormat.parse(text, project, resolver).isValid();
    }

    isValid(): boolean {
        return this.formatType !== ColorFormatType.UNKNOWN;
    }

    getRgb(): Rgb {
        const { r, g, b } = this;
        return { r, g, b };
    }

    getHexString(): string {
        return rgbToHexString(this.r, this.g, this.b);
    }

    getHexNumString(): string {
        return `0x${this.getHexString().slice(1)}`;
    }

    /** As written: an opacity doesn't darken it. */
    getHsv(): Hsv {
        const { r, g, b } = this.written ?? this;
        return rgbToHsv(r, g, b);
    }

    get isUsingThemeColor(): boolean {
        return this.formatType === ColorFormatType.THEME_NAME || Boolean(this.innerColor?.isUsingThemeColor);
    }

    /** Names stay: whoever wants the new colour written changes the notation first. */
    setRgb(r: number, g: number, b: number): void {
        const wanted = { r: toByte(r), g: toByte(g), b: toByte(b) };
        if (this.isWrapper) {
            if (!this.innerColor) return;
            const inner = (channel: number) => this.unwrapChannel(channel);
            // The inner colour may be unable to give what is wanted: for 200 behind darken by 50%
            // it would need 400, is held at 255, and 128 is shown. That is why the channels are
            // computed again from it instead of taking the wanted ones.
            this.innerColor.setRgb(inner(wanted.r), inner(wanted.g), inner(wanted.b));
            this.followInnerColor();
        } else if (this.formatType === ColorFormatType.RGBA) {
            this.setWritten(wanted);
        } else {
            Object.assign(this, wanted);
        }
    }

    setFromHsv(h: number, s: number, v: number): void {
        const { r, g, b } = hsvToRgb(h, s, v);
        this.setRgb(r, g, b);
    }

    toString(): string {
        const { formatType, innerColor, darkenLightenSeparator } = this;
        // A wrapper notation without an inner colour falls through to hex digits with a #.
        if (this.isWrapper && innerColor) return `${formatType}(${innerColor}${darkenLightenSeparator}${this.formatLevel()})`;
        if (formatType === ColorFormatType.THEME_NAME || formatType === ColorFormatType.HTML_NAME) return this.name;
        if (formatType === ColorFormatType.RGB || formatType === ColorFormatType.RGBA) return this.writeFunction();
        const digits = this.getHexString().slice(1);
        return (formatType === ColorFormatType.HEX_0X ? '0x' : '#') + (this.hexUpperCase ? digits.toUpperCase() : digits);
    }

    clone(): ColorFormat {
        const copy = Object.assign(new ColorFormat(), this);
        // Object.assign copies only the reference, and setRgb changes an inner colour in place, so
        // without its own clone the copy would change the original. The written channels can be
        // shared because they are replaced as a whole.
        copy.innerColor = this.innerColor?.clone();
        return copy;
    }

    private get isWrapper(): boolean {
        return this.formatType === ColorFormatType.DARKEN || this.formatType === ColorFormatType.LIGHTEN;
    }

    private read(text: string, project: Project, resolver?: ColorResolver): void {
        const digits = HASH.exec(text)?.[1];
        const number = HEX_NUMBER.exec(text)?.[1];
        if (digits) this.readHex(ColorFormatType.HEX_HASH, digits);
        else if (number) this.readHex(ColorFormatType.HEX_0X, number);
        else if (!this.readFunction(text, project, resolver) && !this.readThemeName(text, project, resolver)) this.readHtmlName(text);
    }

    private readHex(type: ColorFormatType, digits: string): void {
        this.formatType = type;
        // Digits without letters count as upper case, so #102030 gets capitals if a later change
        // brings letters in.
        this.hexUpperCase = !/[a-f]/.test(digits);
        // The fourth of four digits is an opacity, which a device doesn't have.
        this.take(parseColorString(`#${digits.length === 4 ? digits.slice(0, 3) : digits}`));
    }

    /** False when the text is no function that this project knows. */
    private readFunction(text: string, project: Project, resolver?: ColorResolver): boolean {
        const [, name = '', inside = ''] = FUNCTION.exec(text) ?? [];
        const type = name.toLowerCase() as ColorFormatType;
        const isRgb = type === ColorFormatType.RGB || type === ColorFormatType.RGBA;
        if (!name || (isRgb && !project.projectTypeTraits.isFirmware)) return false;
        if (isRgb) this.readRgb(type, inside.trim());
        else this.readWrapper(type, inside.trim(), project, resolver);
        // True even when the arguments couldn't be read: the type then stays unknown, and the text
        // isn't tried as a name.
        return true;
    }

    private readRgb(type: ColorFormatType, inside: string): void {
        const items = splitArguments(inside).map(readNumber);
        // Leaves before any field is set, so a wrong count or an unreadable number keeps the
        // colour unknown and black.
        if (items.length !== (type === ColorFormatType.RGB ? 3 : 4) || items.some(item => !item)) return;
        const [r, g, b, a] = items as WrittenNumber[];
        const channel = ({ value, format }: WrittenNumber) => clamp(format === 'percent' ? (value / 100) * 255 : value, 0, 255);
        this.formatType = type;
        this.rgbSeparator = hasSeparatingComma(inside) ? ', ' : ' ';
        [this.rFormat, this.gFormat, this.bFormat] = [r.format, g.format, b.format];
        if (a) {
            this.aFormat = a.format;
            this.a = clamp(a.format === 'percent' ? a.value / 100 : a.value, 0, 1);
        }
        // Has to follow the opacity, which setWritten multiplies in: 255 at 50% is shown as 127.5,
        // rounded to 128.
        this.setWritten({ r: channel(r), g: channel(g), b: channel(b) });
    }

    private readWrapper(type: ColorFormatType, inside: string, project: Project, resolver?: ColorResolver): void {
        const items = splitArguments(inside);
        const level = items.length > 1 ? readNumber(items.pop()!) : undefined;
        // All items before the level go back together, since a blank before a bracket splits the
        // inner function: rgb (1, 2, 3), 10% gives rgb and (1, 2, 3), which FUNCTION accepts again
        // once joined.
        const inner = level && ColorFormat.parse(items.join(' '), project, resolver);
        if (!inner?.isValid()) return;
        this.formatType = type;
        this.darkenLightenSeparator = hasSeparatingComma(inside) ? ', ' : ' ';
        this.level = level!.value;
        this.levelFormat = level!.format;
        this.innerColor = inner;
        // Needs the type, level and inner colour set above.
        this.followInnerColor();
    }

    private readThemeName(text: string, project: Project, resolver?: ColorResolver): boolean {
        const isNamed = ({ colorToIndexMap }: Project) => colorToIndexMap.has(text);
        // Names match by exact case, and the project's own colours count as well as those of the
        // project whose themes apply.
        if (!text || (!isNamed(project) && !isNamed(project.projectWithThemes))) return false;
        this.formatType = ColorFormatType.THEME_NAME;
        this.name = text;
        const themed = resolver ? undefined : getThemedColor(getProjectStore(project), text);
        // A resolver replaces the project's themes altogether. If no colour comes out, take leaves
        // the channels black, yet the name remains valid and is written back.
        this.take(parseColorString(resolver ? resolver(text) : themed!.isFromTheme ? themed!.colorValue : undefined));
        return true;
    }

    private readHtmlName(text: string): void {
        // Only own keys count, so a text such as constructor doesn't find what every object
        // inherits.
        const channels = Object.hasOwn(HTML_COLOR_NAMES, text.toLowerCase()) ? HTML_COLOR_NAMES[text.toLowerCase()] : undefined;
        if (!channels) return;
        this.formatType = ColorFormatType.HTML_NAME;
        this.name = text;
        [this.r, this.g, this.b] = channels as [number, number, number];
    }

    private take(color: Rgb | null): void {
        if (color) Object.assign(this, { r: color.r, g: color.g, b: color.b });
    }

    private setWritten(channels: Rgb): void {
        this.written = channels;
        const shown = (channel: number) => round(channel * this.a);
        this.take({ r: shown(channels.r), g: shown(channels.g), b: shown(channels.b) });
    }

    /** By how much it is darker or lighter, as LVGL takes it: 0 to 255. */
    get levelByte(): number {
        return toByte(this.levelFormat === 'percent' ? (255 * this.level) / 100 : this.level);
    }

    /**
     * The share of the way to black or white: 0.5 for 50%, about 0.25 for a plain 64, which is
     * measured against 255.
     */
    private get levelFraction(): number {
        return clamp(this.level / (this.levelFormat === 'percent' ? 100 : 255), 0, 1);
    }

    private followInnerColor(): void {
        const fraction = this.levelFraction;
        const wrapped =
            this.formatType === ColorFormatType.DARKEN
                ? (channel: number) => round(channel * (1 - fraction))
                : (channel: number) => round(channel + (255 - channel) * fraction);
        const { r, g, b } = this.innerColor!;
        this.take({ r: wrapped(r), g: wrapped(g), b: wrapped(b) });
    }

    /** The inner channel from which this one would come. */
    private unwrapChannel(channel: number): number {
        const rest = 1 - this.levelFraction;
        // Darkening by 100% gives black whatever is inside, so nothing can be worked back and a
        // division by zero is avoided; black is taken, as white is for lighten below. At 50%, a
        // wanted 100 needs 200 inside.
        if (this.formatType === ColorFormatType.DARKEN) return rest <= 0 ? 0 : toByte(channel / rest);
        return rest <= 0 ? 255 : toByte((channel - 255 * this.levelFraction) / rest);
    }

    private formatLevel(): string {
        // A level written in hex comes back as decimal: 0x40 becomes 64.
        return this.levelFormat === 'percent' ? `${round(clamp(this.level, 0, 100))}%` : String(toByte(this.level));
    }

    private writeFunction(): string {
        // For rgba the shown channels already contain the opacity. Writing 128 instead of 255 for
        // red at 50% would show 64 at the next reading. For rgb the shown channels are the ones
        // that setRgb changes.
        const { r, g, b } = this.written && this.formatType === ColorFormatType.RGBA ? this.written : this;
        const items = [writeByte(r, this.rFormat), writeByte(g, this.gFormat), writeByte(b, this.bFormat)];
        if (this.formatType === ColorFormatType.RGBA) items.push(writeOpacity(this.a, this.aFormat));
        return `${this.formatType}(${items.join(this.rgbSeparator)})`;
    }
}
