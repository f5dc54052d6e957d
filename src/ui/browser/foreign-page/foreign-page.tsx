import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { FOCUS_RULE, GATE_PATH, SANDBOX } from '../../../platform/common/foreign-pages.ts';
import { EmptyState } from '../empty-state/empty-state.tsx';
import { countMessages } from './count-messages.ts';
import { guardFocus, isFocusRuleKnown } from './guard-focus.ts';
import './foreign-page.css';

/** How often a page may do what it shouldn't, within so many milliseconds. */
const MOST = {
    /** What a window hears from a page comes through the gate, as fast as the window reads it. Others call past that, for nothing. */
    messages: { count: 1000, within: 1000, reason: 'This page was stopped: it has sent more messages than the window can read.' },
    /** As long as a browser lets a page take the focus after a click. */
    thefts: { count: 3, within: 5000, reason: 'This page was stopped: it has taken the focus again and again, and with it what is typed elsewhere.' }
};

/** Texts, numbers and bytes by their names. */
export type ForeignMessage = Readonly<Record<string, unknown>>;

/** What a view makes of a page that speaks with it. */
export interface Conversation {
    hear(message: ForeignMessage): void;
    /** Says why, when the page was stopped. */
    end?(reason?: string): void;
}

interface ForeignPageProps {
    /** On the content host. */
    address: string;
    title: string;
    style?: CSSProperties;
    /** For pages that speak with the application. It begins when the page does; others are never heard. */
    converse?: (tell: (message: object) => void) => Conversation;
}

/**
 * The one way to show a page that others have written. It comes from an origin of its own, can reach nothing of the application, and does
 * nothing to the window around it: it gets the focus by the user's click, and is heard as fast as the window reads.
 */
export function ForeignPage(props: ForeignPageProps) {
    const [reason, stop] = useState('');
    if (!reason) return <Frame key={props.address} {...props} stop={stop} />;
    return <EmptyState text={reason} buttons={[{ text: 'Load Again', onClick: () => stop('') }]} />;
}

function Frame({ address, title, style, converse, stop }: ForeignPageProps & { stop: (reason: string) => void }) {
    const frame = useRef<HTMLIFrameElement>(null);
    useEffect(() => {
        const element = frame.current!;
        const isFromGate = ({ source }: MessageEvent) => converse !== undefined && source === element.contentWindow;
        const stopPage = (reason: string) => {
            endConversation?.(reason);
            stop(reason);
        };
        const endConversation = converse && hearThroughGate(element, converse, () => stopPage(MOST.messages.reason));
        const endings = [
            guardFocus(element, limit(MOST.thefts, stopPage)),
            countMessages(element, isFromGate, limit(MOST.messages, stopPage))
        ];
        return () => {
            endings.forEach(end => end());
            endConversation?.();
        };
    }, []);
    const { origin, pathname, search, hash } = new URL(address);
    return (
        <div className="foreign-page" style={style}>
            <iframe
                ref={frame}
                title={title}
                src={converse ? `${origin}${GATE_PATH}#${pathname}${search}${hash}` : address}
                // The gate is our own page, which only lets in pages of its host.
                sandbox={converse ? `${SANDBOX} allow-same-origin` : SANDBOX}
                allow={isFocusRuleKnown() ? `${FOCUS_RULE} 'none'` : undefined}
            />
        </div>
    );
}

function limit({ count, within, reason }: (typeof MOST)[keyof typeof MOST], stop: (reason: string) => void): () => void {
    const times: number[] = [];
    return () => {
        if (times.push(performance.now()) < count) return;
        if (times.at(-1)! - times.shift()! < within) stop(reason);
    };
}

function hearThroughGate(frame: HTMLIFrameElement, converse: NonNullable<ForeignPageProps['converse']>, onFlood: () => void): (reason?: string) => void {
    const send = (message: object) => frame.contentWindow?.postMessage(message, '*');
    const { hear, end } = converse(said => send({ said }));
    const listen = (event: MessageEvent<ForeignMessage[] | undefined>) => {
        // What others send isn't even unpacked.
        if (event.source !== frame.contentWindow) return;
        if (!event.data) return onFlood();
        try {
            event.data.forEach(hear);
        } finally {
            send({});
        }
    };
    addEventListener('message', listen);
    return reason => {
        removeEventListener('message', listen);
        end?.(reason);
    };
}
