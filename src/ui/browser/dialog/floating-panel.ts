import { Draggable } from '../drag/draggable.ts';
import { blockWindow, cycleFocus, focusFirst, returnFocus } from '../popover/modality.ts';
import type { Size } from '../popover/place.ts';
import { placePanel, savePlacement, stepAside, type PanelPlacement } from './panel-placement.ts';
import './floating-panel.css';

export type PanelControl = 'fold' | 'maximize' | 'close';

export interface FloatingPanelOptions {
    /** The placement is remembered under this id. */
    id: string;
    title: string;
    width: number;
    /** Absent: 90 % of the window's height. */
    height?: number | undefined;
    /** The content keeps the proportions of this size when the panel is resized, and gets no larger. */
    contentSize?: Size | undefined;
    /** True: the rest of the window stays usable. */
    modeless?: boolean | undefined;
    /** The panel is shown with this element, and closed when it goes; absent: it belongs to the whole window. */
    owner?: HTMLElement | undefined;
    /** A small picture before the title. */
    headerLogo?: Node | undefined;
    /** Close and maximize unless said otherwise. */
    controls?: readonly PanelControl[] | undefined;
    /** What the control that closes it says, where closing does more than that. */
    closeTitle?: string | undefined;
    onclosed?: (() => void) | undefined;
}

const CONTROLS: Readonly<Record<PanelControl, { glyph: string; title: string }>> = {
    fold: { glyph: 'remove', title: 'Put aside' },
    maximize: { glyph: 'crop_square', title: 'Maximize' },
    close: { glyph: 'close', title: 'Close' }
};

const SMALLEST = { width: 160, height: 100 };
const EDGES = ['n', 'e', 's', 'w', 'ne', 'se', 'sw', 'nw'];

const openPanels = new Set<FloatingPanel>();
let front = 0;

/** An offset of the pointer, as far as the pointer is still in the window. */
const withinWindow = (offset: number, position: number, end: number) => offset - position + Math.max(0, Math.min(position, end));

/** The title bars of folded panels stand side by side below all that the window shows, which gives them the room. */
function arrangeFolded(): void {
    const folded = [...openPanels].filter(panel => panel.isFolded);
    document.body.classList.toggle('has-folded-panels', folded.length > 0);
    for (const [index, { element }] of folded.entries()) {
        element.style.setProperty('--folded-place', String(index));
        element.style.setProperty('--folded-count', String(folded.length));
    }
}

const create = (className: string, ...children: Node[]) => {
    const element = document.createElement('div');
    element.className = className;
    element.append(...children);
    return element;
};

/** A panel over the window's content that the user moves and resizes. It opens at once and lives until `close`. */
export class FloatingPanel {
    readonly element = create('floating-panel');
    private readonly host: HTMLElement;
    private readonly release: () => void;
    private placement: PanelPlacement;

    constructor(
        private readonly options: FloatingPanelOptions,
        private readonly content: HTMLElement
    ) {
        const placement = placePanel(options.id, options, { width: innerWidth, height: innerHeight });
        this.placement = options.modeless ? stepAside(placement, [...openPanels].map(panel => panel.placement)) : placement;
        const { element } = this;
        element.id = options.id;
        element.tabIndex = -1;
        element.setAttribute('role', 'dialog');
        element.setAttribute('aria-label', options.title);
        element.append(this.createHeader(), create('floating-panel-content', content), ...EDGES.map(edge => this.createHandle(edge)));
        this.host = options.modeless ? element : create('floating-panel-blocker', element);
        (options.owner ?? document.body).append(this.host);
        this.apply();
        openPanels.add(this);
        element.addEventListener('pointerdown', () => this.toFront(), true);
        this.toFront();
        setTimeout(() => this.focusContent());
        if (options.modeless) {
            this.release = returnFocus(element);
            return;
        }
        element.setAttribute('aria-modal', 'true');
        this.release = blockWindow(this.host);
        element.addEventListener('keydown', event => {
            if (!event.defaultPrevented) cycleFocus(element, event);
            // Keys of the window below are out of reach as well.
            event.stopPropagation();
        });
    }

    /** Remembers the placement, takes the panel off the page and tells `onclosed`. */
    close(): void {
        if (!openPanels.has(this)) return;
        this.remember();
        openPanels.delete(this);
        this.release();
        this.host.remove();
        arrangeFolded();
        this.options.onclosed?.();
    }

    /** For whoever asks for it once more: it may be folded, or behind others. */
    comeBack(): void {
        if (this.isFolded) this.toggle('fold');
        this.toFront();
        this.element.focus();
    }

    private remember(): void {
        savePlacement(this.options.id, this.placement);
    }

    /** While closing would interrupt something, its control is disabled. */
    enableClosing(isEnabled: boolean): void {
        this.element.querySelector<HTMLButtonElement>(':scope > .floating-panel-header [data-control="close"]')!.disabled = !isEnabled;
    }

    /** The content may be drawn a little later. */
    focusContent(): void {
        if (this.content.childElementCount > 0) focusFirst(this.content, this.element);
        else if (this.element.isConnected) requestAnimationFrame(() => this.focusContent());
    }

    private toFront(): void {
        if (this.options.modeless) this.element.style.zIndex = `calc(var(--z-panel) + ${++front})`;
    }

    private apply(): void {
        const { left, top, width, height } = this.placement;
        // A window that becomes smaller leaves all of it within reach.
        const place = { left: `max(0px, min(${left}px, 100vw - ${width}px))`, top: `max(0px, min(${top}px, 100vh - ${height}px))` };
        Object.assign(this.element.style, { ...place, width: `${width}px`, height: `${height}px` });
    }

    private createHeader(): HTMLElement {
        const title = create('floating-panel-title', document.createTextNode(this.options.title));
        const { controls = ['maximize', 'close'] } = this.options;
        const header = create('floating-panel-header', ...(this.options.headerLogo ? [this.options.headerLogo] : []), title);
        header.append(...controls.map(control => this.createControl(control)));
        title.addEventListener('dblclick', () => controls.includes('maximize') && this.toggle('maximize'));
        title.addEventListener('click', () => this.isFolded && this.toggle('fold'));
        this.drag(title, (from, dx, dy) => ({
            ...from,
            left: Math.max(0, Math.min(from.left + dx, innerWidth - Math.min(from.width, innerWidth))),
            top: Math.max(0, Math.min(from.top + dy, innerHeight - Math.min(from.height, innerHeight)))
        }));
        return header;
    }

    private createControl(control: PanelControl): HTMLElement {
        const button = document.createElement('button');
        const { glyph, title } = CONTROLS[control];
        Object.assign(button, { type: 'button', title: (control === 'close' && this.options.closeTitle) || title, className: 'action' });
        button.dataset.control = control;
        button.innerHTML = `<span class="icon icon-glyph" aria-hidden="true" style="font-size: 18px">${glyph}</span>`;
        button.addEventListener('click', () => (control === 'close' ? this.close() : this.toggle(control)));
        return button;
    }

    /** Each of these looks is left by the same control that entered it. */
    private toggle(look: Exclude<PanelControl, 'close'>): void {
        const next = this.element.dataset.look === look ? '' : look;
        if (next) this.element.dataset.look = next;
        else delete this.element.dataset.look;
        this.showFolded();
    }

    get isFolded(): boolean {
        return this.element.dataset.look === 'fold';
    }

    private showFolded(): void {
        const button = this.element.querySelector<HTMLButtonElement>(':scope > .floating-panel-header [data-control="fold"]');
        if (!button) return;
        this.element.querySelector<HTMLElement>(':scope > .floating-panel-content')!.inert = this.isFolded;
        button.title = this.isFolded ? 'Show again' : CONTROLS.fold.title;
        button.firstElementChild!.textContent = this.isFolded ? 'expand_less' : CONTROLS.fold.glyph;
        arrangeFolded();
    }

    private createHandle(edge: string): HTMLElement {
        const handle = create(`floating-panel-handle floating-panel-handle-${edge}`);
        this.drag(handle, (from, dx, dy) => {
            const width = Math.max(SMALLEST.width, from.width + (edge.includes('e') ? dx : edge.includes('w') ? -dx : 0));
            const height = Math.max(SMALLEST.height, from.height + (edge.includes('s') ? dy : edge.includes('n') ? -dy : 0));
            const left = edge.includes('w') ? from.left + from.width - width : from.left;
            const top = edge.includes('n') ? from.top + from.height - height : from.top;
            return this.keepProportions({ left, top, width, height }, edge);
        });
        return handle;
    }

    /** What moves is the edge that the user holds. */
    private keepProportions(wanted: PanelPlacement, edge: string): PanelPlacement {
        const { contentSize } = this.options;
        if (!contentSize) return wanted;
        const proportion = contentSize.height / contentSize.width;
        const header = this.element.querySelector<HTMLElement>('.floating-panel-header')!.offsetHeight;
        const width = Math.min(edge === 'n' || edge === 's' ? (wanted.height - header) / proportion : wanted.width, contentSize.width);
        const height = width * proportion + header;
        const left = edge.includes('w') ? wanted.left + wanted.width - width : wanted.left;
        const top = edge.includes('n') ? wanted.top + wanted.height - height : wanted.top;
        return { left, top, width, height };
    }

    private drag(element: HTMLElement, move: (from: PanelPlacement, dx: number, dy: number) => PanelPlacement): void {
        const set = (placement: PanelPlacement) => {
            this.placement = placement;
            this.apply();
        };
        new Draggable<PanelPlacement>({
            // What was remembered from a larger window is drawn no larger than this one.
            onDragStart: () => ({ ...this.placement, width: Math.min(this.placement.width, innerWidth), height: Math.min(this.placement.height, innerHeight) }),
            onDragMove: ({ clientX, clientY }, dx, dy, from) => {
                if (!this.element.dataset.look) set(move(from, withinWindow(dx, clientX, innerWidth), withinWindow(dy, clientY, innerHeight)));
            },
            // The window may be closed before the panel.
            onDragEnd: (_event, cancelled, from) => (cancelled ? set(from) : this.remember())
        }).attach(element);
    }
}
