import { autorun } from 'mobx';
import { useEffect } from 'react';
import type { Style } from '../../common/styles/style.ts';
import { strongRule } from '../../common/styles/style-css.ts';

/* The styles of dashboards as rules of the page. A style that several views draw with has one rule. */

interface Installed {
    uses: number;
    remove(): void;
}

const installed = new Map<Style, Installed>();

function install(style: Style): Installed {
    const sheet = new CSSStyleSheet();
    document.adoptedStyleSheets.push(sheet);
    const stop = autorun(() => {
        const css = style.cssDeclarations;
        sheet.replaceSync(css ? strongRule(style.globalClassName, 4, css) : '');
    });
    const remove = () => {
        stop();
        document.adoptedStyleSheets = document.adoptedStyleSheets.filter(other => other !== sheet);
    };
    return { uses: 0, remove };
}

/** Keeps the rules of the styles in the page while the view is there. Projects of other kinds have none. */
export function useStyleSheets(styles: readonly Style[]): void {
    useEffect(() => {
        const used = styles.filter(({ isForDashboard }) => isForDashboard);
        for (const style of used) {
            if (!installed.has(style)) installed.set(style, install(style));
            installed.get(style)!.uses++;
        }
        return () => {
            for (const style of used) {
                const entry = installed.get(style)!;
                if (--entry.uses > 0) continue;
                entry.remove();
                installed.delete(style);
            }
        };
    }, [...styles]);
}
