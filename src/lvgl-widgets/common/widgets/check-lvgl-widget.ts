import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findLvglStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { isVersion9, splitNames } from './flags.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

export function checkLvglWidget(widget: LVGLWidget, messages: Message[]): void {
    if ((getLvglIdentifiers(widget).getIdentifier(widget)?.widgets.length ?? 0) > 1) messages.push(propertyMessage(widget, 'identifier', 'Duplicate identifier'));
    const { useStyle } = widget;
    const style = findLvglStyle(getProject(widget), useStyle);
    if (style && style.forWidgetType !== widget.type) messages.push(propertyMessage(widget, 'useStyle', `Style "${useStyle}" is not for this widget type`));
    else checkObjectReference(widget, 'useStyle', messages);
    checkObjectReference(widget, 'group', messages);
    widget.localStyles.check(messages);
    checkBubbling(widget, messages);
}

/** Widgets that know in version 8 what a press, a key or the focus means for themselves. */
const REACTING = 'Arc ButtonMatrix Calendar Chart Colorwheel Dropdown Imgbutton Keyboard Roller Slider Spinbox Spinner Switch Table Textarea'.split(' ').map(name => `LVGL${name}Widget`);

/** What bubbles is taken by version 8 for an event of the widget around, whose data it then looks for in the object inside. */
function checkBubbling(widget: LVGLWidget, messages: Message[]): void {
    const bubbles = ({ widgetFlags }: LVGLWidget) => splitNames(widgetFlags).includes('EVENT_BUBBLE');
    if (!bubbles(widget) || isVersion9(getProject(widget))) return;
    let around = widget.parentWidget;
    while (around && !REACTING.includes(around.type) && bubbles(around)) around = around.parentWidget;
    if (!around || !REACTING.includes(around.type) || around.type === widget.type) return;
    const text = `"Event bubble" reaches the ${getComponentName(around.type)} around, and LVGL 8 then uses memory that isn't its own`;
    messages.push(propertyMessage(widget, 'widgetFlags', text));
}

/** Reports what LVGL would not take for a whole number, as long as no expression stands there. */
export function checkIntegers(object: QelObject, labels: { [property: string]: string }, messages: Message[]): void {
    for (const [name, label] of Object.entries(labels)) {
        const value = (object as unknown as Record<string, unknown>)[name];
        const isWhole = value !== undefined && value !== null && value !== '' && Number.isInteger(Number(value));
        if (!isExpression(object, name) && !isWhole) messages.push(propertyMessage(object, name, `${label} must be an integer`));
    }
}

/** Which ticks are major, LVGL finds by a division. What a division by 0 does is up to the processor: many stop. */
export function checkMajorTicks(object: QelObject, property: string, label: string, messages: Message[]): void {
    if ((object as unknown as Record<string, unknown>)[property] !== 0) return;
    messages.push(propertyMessage(object, property, `${label} should not be 0: that can stop the program on the device`, MessageType.WARNING));
}

/** Reports an image that the device can't show: version 8 draws images from files only as they are. */
export function checkTurnedImage(object: QelObject, property: string | undefined, messages: Message[]): void {
    const { build, general } = getProject(object).settings;
    if (build.imageExportMode !== 'binary' || !general.lvglVersion?.startsWith('8.')) return;
    const text = `LVGL ${general.lvglVersion} can't turn or scale images that it reads from files: choose "Source code" as "Image export mode"`;
    messages.push(property === undefined ? new Message(MessageType.ERROR, text, object) : propertyMessage(object, property, text));
}

/** Reports a widget that only other versions of LVGL have. */
export function checkWidgetTypeLvglVersion(widget: QelObject, messages: Message[], versionPrefix: string): void {
    const { lvglVersion = '' } = getProject(widget).settings.general;
    if (!lvglVersion.startsWith(versionPrefix)) messages.push(new Message(MessageType.ERROR, `This widget type is not supported in LVGL ${lvglVersion}`, widget));
}

/** For `enabledInComponentPalette` of a widget that only some versions of LVGL have. */
export const isOfferedInLvgl =
    (versionPrefix: string) =>
    (projectType: string, store?: ProjectStore): boolean =>
        projectType === 'lvgl' && (store?.project?.settings.general.lvglVersion ?? versionPrefix).startsWith(versionPrefix);
