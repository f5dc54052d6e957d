import { autorun } from 'mobx';
import { useInsertionEffect } from 'react';
import type { FlowContext } from '../../common/components/flow-context.ts';
import type { Style } from '../../common/styles/style.ts';
import { getDynamicClassName, strongRule } from '../../common/styles/style-css.ts';

/* The styles of dashboards as rules of the page. A style that several views draw with has one rule. */

interface Installed {
    uses: number;
    place: number;
    /** Empty for most styles of widgets. */
    text: string;
    stop(): void;
}

const installed = new Map<Style | string, Installed>();

/** Of two rules that say different things the later one counts: what a widget sets itself stands behind the project's styles. */
const [OF_PROJECT, OF_WIDGET, OF_MOMENT] = [0, 1, 2];

let sheets: CSSStyleSheet[] | undefined;
let reader: CSSStyleSheet | undefined;

/** What stands around pages has this class. Outside of it the rules of projects don't count, whatever they select. */
export const STYLED = 'project-styled';

/**
 * The rule as the browser reads it. What users write may lack a bracket, which would take the rules behind it along, or have one too many:
 * what stands after that would be a rule of its own.
 */
function complete(text: string): string {
    reader ??= new CSSStyleSheet();
    reader.replaceSync(text);
    const [rule] = reader.cssRules;
    return rule ? `@scope (.${STYLED}) {\n${rule.cssText}\n}` : '';
}

function install(key: Style | string): Installed {
    const isOfMoment = typeof key === 'string';
    const entry: Installed = { uses: 0, place: isOfMoment ? OF_MOMENT : key.name ? OF_PROJECT : OF_WIDGET, text: '', stop: () => {} };
    const show = (rule: string) => {
        const text = rule && complete(rule);
        if (text === entry.text) return;
        const isNew = entry.uses === 0;
        entry.text = text;
        if (isNew) addRule(entry.place, text);
        else writeSoon(entry.place);
    };
    if (isOfMoment) show(strongRule(getDynamicClassName(key), 5, key));
    else entry.stop = autorun(() => show(key.cssDeclarations && strongRule(key.globalClassName, 4, key.cssDeclarations)));
    return entry;
}

/** One for each place: the browser looks into every sheet for every element. */
function getSheets(): CSSStyleSheet[] {
    if (!sheets) {
        sheets = [OF_PROJECT, OF_WIDGET, OF_MOMENT].map(() => new CSSStyleSheet());
        document.adoptedStyleSheets = [...document.adoptedStyleSheets, ...sheets];
    }
    return sheets;
}

const changed = new Set<number>();

/** Behind all others, before the browser works out how the new views look. */
function addRule(place: number, text: string): void {
    const sheet = getSheets()[place]!;
    if (!changed.has(place)) sheet.insertRule(text, sheet.cssRules.length);
}

/** All changes of one turn together: with each the browser works out the look of the whole page again. */
function writeSoon(place: number): void {
    if (changed.size === 0) queueMicrotask(writeSheets);
    changed.add(place);
}

function writeSheets(): void {
    const sheets = getSheets();
    const texts: string[][] = sheets.map(() => []);
    for (const { place, text } of installed.values()) if (text) texts[place]!.push(text);
    for (const place of changed) sheets[place]!.replaceSync(texts[place]!.join('\n'));
    changed.clear();
}

function useRules(keys: readonly (Style | string)[]): void {
    // Before anything is measured.
    useInsertionEffect(() => {
        for (const key of keys) {
            const entry = installed.get(key) ?? install(key);
            installed.set(key, entry);
            entry.uses++;
        }
        return () => {
            for (const key of keys) {
                const entry = installed.get(key)!;
                if (--entry.uses > 0) continue;
                entry.stop();
                installed.delete(key);
                if (entry.text) writeSoon(entry.place);
            }
        };
    }, [keys.map(key => (typeof key === 'string' ? key : key._transientId)).join()]);
}

/** Keeps the rules of the styles in the page while the view is there. Projects of other kinds have none. */
export function useStyleSheets(styles: readonly Style[]): void {
    useRules(styles.filter(({ isForDashboard }) => isForDashboard).flatMap(({ stylesInUse }) => stylesInUse));
}

/** The same for the rules that the styles' expressions give now. */
export function useDynamicStyleSheets(styles: readonly Style[], flowContext: FlowContext): void {
    useRules(styles.flatMap(style => (style.isForDashboard && style.getDynamicCss(flowContext)) || []));
}
