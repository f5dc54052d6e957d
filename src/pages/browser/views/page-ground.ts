import type { ComponentType } from 'react';
import type { FlowContext } from '../../common/drawing/flow-context.ts';
import type { Page } from '../../common/pages/page.ts';

export type PageGround = ComponentType<{ page: Page; flowContext: FlowContext }>;

let ground: PageGround | undefined;

/** Tells what lies under the widgets of a page, where something else than the page itself draws them. */
export const providePageGround = (view: PageGround): void => void (ground = view);

export const getPageGround = (): PageGround | undefined => ground;
