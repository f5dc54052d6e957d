import { guid } from '../../../base/common/guid.ts';
import type { ExtensionDescriptor } from '../../common/extensions/extension-descriptor.ts';
import type { PreparedExtension } from '../../common/extensions/extensions-service.ts';
import type { PageConnection } from '../messages/pages.ts';
import type { Preparation } from './package-installer.ts';

/** What pages have prepared and not decided on yet. When a page goes, its preparations go too. */
export class Preparations {
    #waiting = new Map<string, Preparation & { disown(): void }>();

    /** The page may have gone while the extension was prepared. */
    add(page: PageConnection, preparation: Preparation): PreparedExtension {
        const word = guid();
        const waiting = { ...preparation, disown: () => {} };
        this.#waiting.set(word, waiting);
        waiting.disown = page.own(() => void dismiss(this.take(word)));
        return { preparation: word, extension: preparation.extension };
    }

    take(word: string): Preparation | undefined {
        const preparation = this.#waiting.get(word);
        preparation?.disown();
        this.#waiting.delete(word);
        return preparation;
    }

    async accept(word: string): Promise<ExtensionDescriptor> {
        const preparation = this.take(word);
        if (!preparation) throw new Error('The extension is not ready any more');
        try {
            return await preparation.accept();
        } catch (error) {
            await dismiss(preparation);
            throw error;
        }
    }
}

/** For whoever has nobody to tell, or something more important. */
async function dismiss(preparation: Preparation | undefined): Promise<void> {
    await preparation?.dismiss().catch(error => console.error('Taking back what a page had prepared failed:', error));
}
