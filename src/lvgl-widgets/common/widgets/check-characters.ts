import { type EncodingRange, isEncodingInAnyGroup } from '../../../assets/common/fonts/encodings.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { tellLackingCharacters } from '../../../assets/common/fonts/lacking-characters.ts';
import { getEncodings } from '../../../assets/common/fonts/lvgl/ranges-text.ts';
import { findFixedTexts } from '../../../assets/common/texts/fixed-texts.ts';
import { DEFAULT_FONT } from '../../../lvgl/common/text/built-in-fonts.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import { findFont } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { unescapeCString } from '../properties/c-strings.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** For `check` of a widget that draws these texts: LVGL shows an empty box for each character that a font lacks. */
export const checksCharacters =
    (...names: readonly string[]) =>
    (widget: LVGLWidget, messages: Message[]): void => {
        const fonts = findFonts(widget);
        for (const name of names) checkText(widget, name, fonts, messages);
    };

/** The same for a text of the widget or of one of its parts. */
export function checkText(object: QelObject, name: string, fonts: readonly string[], messages: Message[]): void {
    const text = (object as unknown as Record<string, unknown>)[name];
    if (typeof text !== 'string' || !text) return;
    const project = getProject(object);
    const texts = isExpression(object, name) ? findFixedTexts(project, text) : [unescapeCString(text)];
    const problem = tellLackingCharacters(fonts[0]!, texts, code => fonts.some(font => hasCharacter(project, font, code)));
    if (problem) messages.push(propertyMessage(object, name, problem, MessageType.WARNING));
}

/** The font of a widget, and those that its parts and states have beside it: which text each of them draws is up to LVGL. */
export function findFonts(widget: LVGLWidget): string[] {
    const definitions = [widget.localStyles.definition, widget.styleTemplate?.fullDefinition].flatMap(definition => Object.values(definition ?? {}));
    const others = definitions.flatMap(part => Object.values(part).map(state => state.text_font));
    return [findFontName(widget), ...others.filter(name => typeof name === 'string' && name !== '')] as string[];
}

/** Widgets have the font of what they lie in, unless they or their styles name another one. */
function findFontName(widget: LVGLWidget): string {
    for (let around: LVGLWidget | undefined = widget; around; around = around.parentWidget) {
        const name = around.getMainStyle('text_font');
        if (typeof name === 'string' && name) return name;
    }
    return DEFAULT_FONT;
}

/** Degrees, bullets, and symbols such as that of a battery. */
const isInMontserrat = (code: number): boolean => code < 0x7f || code === 0xb0 || code === 0x2022 || (code >= 0xe000 && code <= 0xf8ff);

interface Characters {
    lvglRanges?: string;
    lvglSymbols?: string;
}

/** The last ones that were read: thousands of texts may ask for the same. */
const ranges = new Map<string, readonly EncodingRange[]>();
const MOST_KEPT = 100;

function readRanges(text = ''): readonly EncodingRange[] {
    let known = ranges.get(text);
    if (!known) {
        if (ranges.size >= MOST_KEPT) ranges.clear();
        ranges.set(text, (known = getEncodings(text) ?? []));
    }
    return known;
}

/** Of fonts that nobody here knows, all is believed. */
function hasCharacter(project: Project, fontName: string, code: number, tried: readonly string[] = []): boolean {
    const font = findFont(project, fontName) as Font | undefined;
    if (!font) return !fontName.startsWith('MONTSERRAT') || isInMontserrat(code);
    if (font.lvglUseFreeType) return true;
    const character = String.fromCodePoint(code);
    const isIn = ({ lvglRanges, lvglSymbols }: Characters) => (lvglSymbols?.includes(character) ?? false) || isEncodingInAnyGroup(code, readRanges(lvglRanges));
    if (isIn(font) || font.lvglAdditionalSources.some(isIn)) return true;
    const { lvglFallbackFont: fallback } = font;
    if (!fallback || tried.includes(fontName)) return false;
    const next = findFontByVarName(project, fallback) as Font | undefined;
    return hasCharacter(project, next?.name ?? fallback.replace(/^lv_font_/, '').toUpperCase(), code, [...tried, fontName]);
}
