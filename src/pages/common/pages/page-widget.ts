import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Widget } from '../widgets/widget.ts';
import type { Page } from './page.ts';

/** A widget that shows another page inside itself. */
export interface PageWidget extends Widget {
    /** The page as the project alone says. */
    readonly shownPage: Page | undefined;
}

export const isPageWidget = (object: QelObject): object is PageWidget => 'shownPage' in object;
