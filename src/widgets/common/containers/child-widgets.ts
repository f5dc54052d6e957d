import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { getAncestors, getId, getKey } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';

export const CONTAINERS_GROUP = '!1Containers';

/** The widgets that a widget holds. */
export const childWidgetsProperty = { name: 'widgets' as const, type: PropertyType.Array, typeClass: Widget, hideInPropertyGrid: true, defaultValue: [] };

/** What a list or a grid repeats. */
export const itemWidgetProperty = {
    name: 'itemWidget' as const,
    type: PropertyType.Object,
    typeClass: Widget,
    isOptional: true,
    hideInPropertyGrid: true
};

/** How many lists and grids repeat a widget. */
export const countListsAround = (component: Component): number =>
    getAncestors(component).filter(node => getKey(node) === itemWidgetProperty.name).length;

export const notForLVGL = { enabledInComponentPalette: (projectType: string) => projectType !== 'lvgl', componentPaletteGroupName: CONTAINERS_GROUP };
export const neitherForLVGLNorLite = {
    ...notForLVGL,
    enabledInComponentPalette: (projectType: string) => projectType !== 'lvgl' && projectType !== 'qel-gui-lite'
};

/** The place of the child that is selected in the editor, or in which something is; -1: none. */
export const findSelectedChild = (widgets: readonly Widget[], { viewState }: FlowContext): number =>
    widgets.findIndex(child => [...visitObjects(child)].some(object => viewState.isObjectIdSelected(getId(object))));
