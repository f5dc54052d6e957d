/*
 * Collects messages about one page: as an asset among others, its overrides, its style and its
 * size. Each check appends to the list that the caller hands in, and a message from one doesn't
 * stop the next. The size comes last because several kinds of pages leave before it.
 */
import { resolveNames } from '../../../flow/common/expression/resolve-names.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyInvalidValueMessage, propertyMessage, propertyNotFoundMessage } from '../../../project/common/messages/property-messages.ts';
import { humanizePropertyName } from '../../../project/common/model/labels.ts';
import { findPropertyByNameInObject } from '../../../project/common/model/value-object.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { FLOW_FRAGMENT_PAGE_NAME } from './flow-fragment-page.ts';
import type { Page } from './page.ts';

/**
 * Both ends of the range belong to it: 1 and 4096 pass, 0 and 4097 are reported.
 */
const LARGEST = 4096;

export function checkPage(page: Page, messages: Message[]): void {
    const project = getProject(page);
    checkAssetId(getProjectStore(page), 'pages', page, messages);
    checkOverrides(page, messages);
    if (page.style && !findStyle(project, page.style)) messages.push(propertyNotFoundMessage(page, 'style'));
    const { hasDisplaySizeProperty, isFirmware } = project.projectTypeTraits;
    // User widgets, the page of flow fragments and pages of firmware projects get neither the
    // comparison with the display nor the range check.
    if (!hasDisplaySizeProperty || isFirmware || page.isUsedAsUserWidget || page.name === FLOW_FRAGMENT_PAGE_NAME) return;
    const { displayWidth, displayHeight } = project.settings.general;
    checkSize(page, 'width', displayWidth, messages);
    checkSize(page, 'height', displayHeight, messages);
}

/** They matter to the editor alone: a name that leads nowhere stops no build. */
function checkOverrides(page: Page, messages: Message[]): void {
    const { dataContextOverrides: text, dataContextOverridesObject } = page;
    if (!text) return;
    const name = 'dataContextOverrides';
    // There is text but no object made from it, so its names aren't looked up either.
    if (!dataContextOverridesObject) return void messages.push(propertyInvalidValueMessage(page, name));
    for (const { object, start, end } of resolveNames(page, findPropertyByNameInObject(page, name)!, text))
        if (!object) messages.push(propertyMessage(page, name, `"${humanizePropertyName(page, name)}": "${text.slice(start, end)}" not found.`, MessageType.WARNING));
}

function checkSize(page: Page, name: 'width' | 'height', displaySize: number | undefined, messages: Message[]): void {
    const [size, label] = [page[name], name === 'width' ? 'Width' : 'Height'];
    // A page used in the simulator alone may differ from the display; with a second configuration
    // in the list it is compared again.
    const isForSimulator = page.usedIn?.length === 1 && page.usedIn[0]!.toLowerCase() === 'simulator';
    // A warning, and independent of the range check: a width of 5000 on a display of 480 gives
    // both messages. Without a display size there is nothing to compare.
    if (!isForSimulator && displaySize && size !== displaySize && !page.scaleToFit)
        messages.push(propertyMessage(page, name, `${label} (${size}) is different from display ${name} (${displaySize})`, MessageType.WARNING));
    if (size < 1 || size > LARGEST) messages.push(propertyMessage(page, name, `${label} must be between 1 and ${LARGEST}`));
}
