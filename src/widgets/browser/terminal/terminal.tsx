import type { Terminal } from '@xterm/xterm';
import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { readFigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { makeOnDataParamsValue, ON_DATA_PARAMS_STRUCT_NAME, type TerminalExecutionState, TerminalWidget } from '../../common/terminal/terminal.ts';
import './terminal.css';

const PROMPT = '$ ';

/** What the user sees of his own keys: Enter begins a line, and Backspace takes a character back. */
const echo = (typed: string): string => typed.replaceAll('\r', '\r\n').replaceAll('\x7f', '\b \b');

/** The library is large: it comes with the first terminal. */
async function openTerminal(element: HTMLElement): Promise<{ terminal: Terminal; close(): void }> {
    const [{ Terminal }, { FitAddon }] = await Promise.all([import('@xterm/xterm'), import('@xterm/addon-fit'), import('@xterm/xterm/css/xterm.css')]);
    const fontFamily = getComputedStyle(element).getPropertyValue('--font-mono');
    const terminal = new Terminal({ convertEol: true, fontSize: 13, lineHeight: 1.35, fontFamily, allowTransparency: true });
    const fit = new FitAddon();
    terminal.loadAddon(fit);
    terminal.open(element);
    terminal.write(PROMPT);
    const stopColors = autorun(() => {
        const { text, fill, series, ground, muted } = readFigureColors(element);
        const style = getComputedStyle(element);
        const [red, green, yellow, blue] = ['danger', 'success', 'warning', 'accent'].map(name => style.getPropertyValue(`--${name}`));
        // What programs colour is as easy to read as the rest, in both themes.
        const colors = { red, green, yellow, blue, brightBlack: muted, brightRed: red, brightGreen: green, brightYellow: yellow, brightBlue: blue };
        terminal.options.theme = { ...colors, background: 'rgba(0,0,0,0)', foreground: text, cursor: fill ?? series[0]!, cursorAccent: ground };
    });
    const observer = new ResizeObserver(() => element.clientWidth > 0 && fit.fit());
    observer.observe(element);
    const close = () => {
        observer.disconnect();
        stopColors();
        terminal.dispose();
    };
    return { terminal, close };
}

const TerminalView = observer(({ component: widget, flowContext, children }: ComponentViewProps<TerminalWidget>) => {
    const element = useRef<HTMLDivElement>(null);
    const [terminal, setTerminal] = useState<Terminal>();
    const { flowState } = flowContext;
    const state = flowState?.getComponentState(widget)?.executionState as TerminalExecutionState | undefined;

    useEffect(() => {
        let isWanted = true;
        let close = () => {};
        const open = async () => {
            const opened = await openTerminal(element.current!);
            if (!isWanted) return opened.close();
            close = opened.close;
            setTerminal(opened.terminal);
        };
        open().catch(showFailure);
        return () => {
            isWanted = false;
            close();
        };
    }, []);

    useEffect(() => {
        const typing = terminal?.onData(text => {
            terminal.write(echo(text));
            if (!flowState?.isRunning) return;
            const value = makeOnDataParamsValue(flowContext, text);
            flowState.executeWidgetAction(flowContext, widget, 'onData', value, `struct:${ON_DATA_PARAMS_STRUCT_NAME}`);
        });
        return () => typing?.dispose();
    }, [terminal, widget, flowContext, flowState]);

    useEffect(() => {
        if (terminal) return state?.attach({ write: text => terminal.write(text), clear: () => terminal.clear() });
    }, [terminal, state]);

    return (
        <>
            <div ref={element} className="terminal-widget" />
            {children}
        </>
    );
});
registerView(TerminalWidget, TerminalView);
