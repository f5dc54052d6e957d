import { type Notice, noticesMirror } from '../../common/notices.ts';
import type { MirrorSource } from './mirrors.ts';
import type { Pages } from './pages.ts';

/** Tells every window, also those that open later, what the user must know. */
export class Notices {
    #mirror: MirrorSource<{ notices: Readonly<Record<string, Notice>> }>;

    constructor(pages: Pages) {
        this.#mirror = pages.mirror(noticesMirror);
    }

    /** Takes the place of what was said on the same matter. */
    tell(matter: string, kind: Notice['kind'], text: string): void {
        this.#mirror.change({ notices: { ...this.#mirror.state.notices, [matter]: { kind, text } } });
    }

    /** The matter is settled. */
    settle(matter: string): void {
        const { [matter]: settled, ...notices } = this.#mirror.state.notices;
        if (settled) this.#mirror.change({ notices });
    }
}
