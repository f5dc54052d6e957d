import type { IJsonModel } from 'flexlayout-react';

export type LayoutChild = NonNullable<IJsonModel['layout']['children']>[number];

/** A tab that the user cannot close. */
export const tab = (name: string, id: string | undefined, component: string) => ({
    type: 'tab',
    enableClose: false,
    name,
    ...(id && { id }),
    component
});

export type Tab = ReturnType<typeof tab>;

/** A pane that stays as it is. */
export const fixedTabSet = (weight: number, child: Tab): LayoutChild => ({
    type: 'tabset',
    enableTabStrip: false,
    enableDrag: false,
    enableDrop: false,
    enableClose: false,
    weight,
    children: [child]
});
