import { autorun } from 'mobx';
import { useEffect } from 'react';
import type { FlowContext } from '../../common/drawing/flow-context.ts';
import type { Style } from '../../common/styles/style.ts';
import { getDynamicClassName, strongRule } from '../../common/styles/style-css.ts';

/* The styles of dashboards as rules of the page. A style that several views draw with has one rule. */

interface Installed {
    uses: number;
    /** Of two rules that say different things the later one counts: what a widget sets itself stands behind the project's styles. */
    place: number;
    sheet: CSSStyleSheet;
    stop(): void;
}

const installed = new Map<Style | string, Installed>();

const [OF_PROJECT, OF_WIDGET, OF_MOMENT] = [0, 1, 2];

function install(key: Style | string): void {
    const sheet = new CSSStyleSheet();
    const isText = typeof key === 'string';
    const place = isText ? OF_MOMENT : key.name ? OF_PROJECT : OF_WIDGET;
    if (isText) sheet.replaceSync(strongRule(getDynamicClassName(key), 5, key));
    const showStyle = (style: Style) => () => {
        const css = style.cssDeclarations;
        sheet.replaceSync(css ? strongRule(style.globalClassName, 4, css) : '');
    };
    const next = [...installed.values()].find(other => other.place > place)?.sheet;
    const sheets = document.adoptedStyleSheets;
    const index = next ? sheets.indexOf(next) : sheets.length;
    document.adoptedStyleSheets = [...sheets.slice(0, index), sheet, ...sheets.slice(index)];
    installed.set(key, { uses: 0, place, sheet, stop: isText ? () => {} : autorun(showStyle(key)) });
}

function useRules(keys: readonly (Style | string)[]): void {
    useEffect(() => {
        for (const key of keys) {
            if (!installed.has(key)) install(key);
            installed.get(key)!.uses++;
        }
        return () => {
            for (const key of keys) {
                const entry = installed.get(key)!;
                if (--entry.uses > 0) continue;
                entry.stop();
                document.adoptedStyleSheets = document.adoptedStyleSheets.filter(sheet => sheet !== entry.sheet);
                installed.delete(key);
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
