import { autorun } from 'mobx';
import { useInsertionEffect } from 'react';
import type { FlowContext } from '../../common/drawing/flow-context.ts';
import type { Style } from '../../common/styles/style.ts';
import { getDynamicClassName, strongRule } from '../../common/styles/style-css.ts';

/* The styles of dashboards as rules of the page. A style that several views draw with has one rule. */

interface Installed {
    uses: number;
    /** Of two rules that say different things the later one counts: what a widget sets itself stands behind the project's styles. */
    place: number;
    /** Present once there is a rule: most styles of widgets have none. */
    sheet?: CSSStyleSheet;
    stop(): void;
}

const installed = new Map<Style | string, Installed>();

const [OF_PROJECT, OF_WIDGET, OF_MOMENT] = [0, 1, 2];

function install(key: Style | string): Installed {
    const entry: Installed = { uses: 0, place: OF_MOMENT, stop: () => {} };
    const show = (rule: string) => {
        if (!rule && !entry.sheet) return;
        if (!entry.sheet) {
            entry.sheet = new CSSStyleSheet();
            adoptSoon();
        }
        entry.sheet.replaceSync(rule);
    };
    if (typeof key === 'string') show(strongRule(getDynamicClassName(key), 5, key));
    else {
        entry.place = key.name ? OF_PROJECT : OF_WIDGET;
        entry.stop = autorun(() => show(key.cssDeclarations && strongRule(key.globalClassName, 4, key.cssDeclarations)));
    }
    return entry;
}

let isDue = false;
let adopted = new Set<CSSStyleSheet>();

/** All sheets of one turn together: with each change the browser works out the look of the whole page again. */
function adoptSoon(): void {
    if (isDue) return;
    isDue = true;
    queueMicrotask(() => {
        isDue = false;
        const others = document.adoptedStyleSheets.filter(sheet => !adopted.has(sheet));
        const entries = [...installed.values()].sort((a, b) => a.place - b.place);
        adopted = new Set(entries.flatMap(({ sheet }) => sheet ?? []));
        document.adoptedStyleSheets = [...others, ...adopted];
    });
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
                if (entry.sheet) adoptSoon();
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
