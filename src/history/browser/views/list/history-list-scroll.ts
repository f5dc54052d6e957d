import { type IObservableValue, runInAction } from 'mobx';
import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import type { RowWindow } from '../../../../ui/browser/list/row-window.ts';
import type { History } from '../../model/history.ts';
import type { HistoryItem } from '../../model/history-item.ts';
import { distanceToMark } from '../search/use-found-marks.ts';
import type { MountedHistoryList } from './history-list.tsx';

/** More is read when the end of what is loaded comes so near, in heights of the view. */
const READ_AHEAD = 2;

/** After a scroll, the item in the middle is told when the list has rested so long. */
const REST = 100;

interface Parts {
    history: History;
    rows: RowWindow;
    scroller: RefObject<HTMLElement | null>;
    jumpToPresentCondition: IObservableValue<boolean>;
}

/** Where a list of history items stands: moves it, reads more when the reader comes near an end, and tells where he is. */
export class HistoryListScroll implements MountedHistoryList {
    /** Those that the list shows now. */
    items: readonly HistoryItem[] = [];
    private readonly parts: Parts;
    private resting: ReturnType<typeof setTimeout> | undefined;
    /** To be shown as soon as it's drawn: new rows come with a frame of their own, or later when there are many. */
    private awaited: string | undefined;
    /** How often the reader has moved by himself: what was to be shown before that is not shown any more. */
    private steps = 0;

    constructor(parts: Parts) {
        this.parts = parts;
    }

    moveToTop(): void {
        this.awaited = undefined;
        this.whenDrawn(() => this.parts.rows.scrollTo(0, 'start'));
    }

    moveToBottom(): void {
        this.awaited = undefined;
        this.whenDrawn(() => this.parts.rows.scrollToEnd());
    }

    /** An item that can be seen whole stays where it is. Of a high one, what a search has found there is shown. */
    showHistoryItem({ id }: { id: string }): void {
        this.whenDrawn(() => {
            const index = this.items.findIndex(item => item.id === id);
            this.awaited = index < 0 && this.parts.history.items.some(item => item.id === id) ? id : undefined;
            if (index < 0) return;
            this.parts.rows.scrollTo(index, this.isInView(id) ? 'nearest' : 'center');
            requestAnimationFrame(() => {
                const scroller = this.parts.scroller.current;
                const frame = scroller && this.frameOf(id);
                if (frame) scroller.scrollTop += distanceToMark(frame, scroller);
            });
        });
    }

    get isNearEnd(): boolean {
        return this.parts.rows.position >= this.items.length / 2;
    }

    get isFollowing(): boolean {
        return this.parts.rows.isFollowing;
    }

    /** How many items a page of the view holds. */
    get page(): number {
        return this.parts.rows.page;
    }

    bringIntoView(index: number): void {
        this.steps++;
        this.parts.rows.scrollTo(index);
    }

    /** Listens until the returned function is called. */
    follow(): () => void {
        const scroller = this.parts.scroller.current!;
        const onScroll = () => {
            this.look();
            clearTimeout(this.resting);
            this.resting = setTimeout(() => this.tellCenter(), REST);
        };
        scroller.addEventListener('scroll', onScroll, { passive: true });
        return () => {
            scroller.removeEventListener('scroll', onScroll);
            clearTimeout(this.resting);
        };
    }

    /** Called after every drawing and scrolling. */
    look(): void {
        const { awaited } = this;
        if (awaited !== undefined && this.items.some(({ id }) => id === awaited)) this.showHistoryItem({ id: awaited });
        const { history, scroller, jumpToPresentCondition } = this.parts;
        const { scrollTop, scrollHeight, clientHeight } = scroller.current!;
        if (clientHeight === 0) return;
        const below = scrollHeight - scrollTop - clientHeight;
        if (below > clientHeight !== jumpToPresentCondition.get()) runInAction(() => jumpToPresentCondition.set(below > clientHeight));
        const { navigator } = history;
        if (navigator.hasOlder && scrollTop < READ_AHEAD * clientHeight) void navigator.loadOlder();
        else if (navigator.hasNewer && below < READ_AHEAD * clientHeight) void navigator.loadNewer();
    }

    /** The items that can be seen, whole or in part. */
    get itemsInView(): HistoryItem[] {
        return this.frames.filter(frame => this.isFrameInView(frame)).flatMap(({ dataset }) => this.items.find(({ id }) => id === dataset.historyItem) ?? []);
    }

    /** What the model has changed is drawn with the next frame, before this. */
    private whenDrawn(move: () => void): void {
        const { steps } = this;
        requestAnimationFrame(() => this.parts.scroller.current && steps === this.steps && flushSync(move));
    }

    private get frames(): HTMLElement[] {
        return [...this.parts.scroller.current!.querySelectorAll<HTMLElement>('[data-history-item]')];
    }

    private frameOf(id: string): HTMLElement | undefined {
        return this.frames.find(({ dataset }) => dataset.historyItem === id);
    }

    private isInView(id: string): boolean {
        const frame = this.frameOf(id);
        return frame !== undefined && this.isFrameInView(frame);
    }

    private isFrameInView(frame: HTMLElement): boolean {
        const view = this.parts.scroller.current!.getBoundingClientRect();
        const { top, bottom } = frame.getBoundingClientRect();
        return bottom > view.top && top < view.bottom;
    }

    private tellCenter(): void {
        const { top, height } = this.parts.scroller.current!.getBoundingClientRect();
        const distance = (frame: HTMLElement) => {
            const box = frame.getBoundingClientRect();
            return Math.abs(box.top + box.height / 2 - top - height / 2);
        };
        const { frames } = this;
        const center = frames.reduce((nearest, frame) => (distance(frame) < distance(nearest) ? frame : nearest), frames[0]!);
        this.parts.history.setItemInTheCenterOfTheView(center?.dataset.historyItem);
    }
}
