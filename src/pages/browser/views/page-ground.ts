import type { ComponentType } from 'react';
import { provided } from '../../../base/common/provided.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import type { Page } from '../../common/pages/page.ts';

export type PageGround = ComponentType<{ page: Page; flowContext: FlowContext }>;

/** What lies under the widgets of a page, where something else than the page itself draws them. */
export const [getPageGround, providePageGround] = provided<PageGround | undefined>(undefined);
