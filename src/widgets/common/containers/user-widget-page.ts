/*
 * Holds what widgets that show a page share: the properties that name it, the connectors taken
 * from it, the data of the call in the built image, and the actions and checks of the editor. The
 * functions get the widget as an argument and read its page through shownPage, or take the page
 * from the caller, so they do not depend on one widget class. A missing page is a normal state:
 * the connectors are empty lists, the flow index is -1, and opening or fitting does nothing.
 */
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { getParameterInputs, getResultOutputs } from '../../../pages/common/flows/flow-connectors.ts';
import { userPropertyValuesProperty } from '../../../pages/common/flows/user-property-values.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { PageWidget } from '../../../pages/common/pages/page-widget.ts';

/* What the user widgets of LVGL and of all other projects have in common. */

/** Names a page, and has the parameters of that as its connectors. */
export interface UserWidget extends PageWidget {
    userWidgetPageName?: string;
    readonly isCycleDetected: boolean;
}

export const userWidgetProperties = [
    {
        name: 'userWidgetPageName',
        displayName: 'User widget',
        type: PropertyType.ObjectReference,
        referencedObjectCollectionPath: 'userWidgets',
        propertyGridGroup: 'specific'
    },
    userPropertyValuesProperty,
    {
        name: 'customUI',
        type: PropertyType.Any,
        computed: true,
        skipSearch: true,
        propertyGridGroup: 'specific',
        propertyGridRowComponent: 'user-widget',
        // Without a page there is nothing for the row to act on.
        hideInPropertyGrid: (widget: UserWidget) => !widget.shownPage
    }
] as const;

/**
 * The sequence input comes first and exists only if the page has a start component; the parameters
 * follow. The caller decides whether that first input may stay unconnected.
 */
export const getPageInputs = (widget: UserWidget, page: Page | undefined, isStartOptional: boolean): ComponentInput[] => [
    ...(page?.startComponent ? [{ ...sequenceInput, type: 'null', isOptionalInput: isStartOptional }] : []),
    ...(page ? getParameterInputs(page, widget) : [])
];

export const getPageOutputs = (widget: UserWidget, page: Page | undefined): ComponentOutput[] => [
    ...(page?.endComponent ? [{ ...sequenceOutput, type: 'any' }] : []),
    ...(page ? getResultOutputs(page, widget, false) : [])
];

/** Tells the engine which flow an instance has, and where its parameters begin. */
export function writePageCall(widget: UserWidget, page: Page | undefined, assets: BuildAssets, writer: ImageWriter): void {
    const [input] = page?.inputComponents ?? [];
    const [output] = page?.outputComponents ?? [];
    // Only the first parameter is looked up, by its objID among the built connectors. If it stands
    // at position 2 there, 2 is written. The index stays undefined when the page is missing or has
    // no input components.
    const inputIndex = input && widget.buildInputs.findIndex(({ name }) => name === input.objID);
    const outputIndex = output && widget.buildOutputs.findIndex(({ name }) => name === output.objID);
    writer.writeInt16(page ? assets.getFlowIndex(page) : -1);
    // A page without input components gives 1, and no page gives 0. The widths and the order of
    // these writes are part of the image format.
    writer.writeUint8(inputIndex ?? (page ? 1 : 0));
    writer.writeUint8(outputIndex ?? 0);
}

/** Shows the page in its editor. */
export function openPageOf(widget: UserWidget): void {
    const { shownPage: page } = widget;
    if (page) getProjectStore(widget).navigation?.showObjects([page]);
}

/**
 * Width and height go into one update, so the widget does not pass through a state with just one
 * of them changed.
 */
export function fitToPage(widget: UserWidget): void {
    const { shownPage: page } = widget;
    if (page) getProjectStore(widget).updateObject<UserWidget>(widget, { width: page.width, height: page.height });
}

export function checkPageOf(widget: UserWidget, messages: Message[], isRequired = false): void {
    const { userWidgetPageName: name, shownPage: page } = widget;
    // This error takes the place of the reference check, which handles the remaining cases, such
    // as a name without a page.
    if (name && page && !page.isUsedAsUserWidget) messages.push(new Message(MessageType.ERROR, `Page "${name}" is not an user widget page`, widget));
    else checkObjectReference(widget, 'userWidgetPageName', messages, isRequired);
    if (widget.isCycleDetected) messages.push(propertyMessage(widget, 'userWidgetPageName', 'Cycle detected in user widget page'));
}
