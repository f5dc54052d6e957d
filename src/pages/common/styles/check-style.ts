/*
 * Collects messages about the values of one style; it returns nothing and pushes onto the caller's
 * list in the order of the checks. LVGL projects are passed over entirely. Elsewhere colours, the
 * parent's name and the background image are looked at first. After that the ways part: dashboards
 * have their dynamic CSS expression tried, other projects get the asset check and the values that
 * a device draws with. Expressions that fail by throwing end up as messages too.
 */
import { isValid } from '../../../base/common/colors.ts';
import { checkExpression } from '../../../flow/common/expression/expression.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import {
    propertyInvalidValueMessage,
    propertyMessage,
    propertyNotFoundMessage,
    propertyNotSetMessage
} from '../../../project/common/messages/property-messages.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { findBitmap, findStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { getThemedColor } from '../../../assets/common/colors/themed-color.ts';
import { getComponent } from '../components/component-around.ts';
import { COLOR_ATTRIBUTES } from './style-properties.ts';
import { getRadiusSpec, getRect } from './style-values.ts';
import type { Style } from './style.ts';

export function checkStyle(style: Style, messages: Message[]): void {
    const project = getProject(style);
    const { isLVGL, isDashboard } = project.projectTypeTraits;
    if (isLVGL) return;
    checkColors(style, messages);
    // An unset `useStyle` counts as present; only a name that finds no style is missing. The
    // answer is kept because the device checks below read inherited values.
    const isParentMissing = Boolean(style.useStyle && !findStyle(project, style.useStyle));
    if (isParentMissing) messages.push(propertyNotFoundMessage(style, 'useStyle'));
    // What is drawn lacks a picture, and runs all the same.
    if (style.backgroundImage && !findBitmap(project, style.backgroundImage)) messages.push(propertyNotFoundMessage(style, 'backgroundImage', MessageType.WARNING));
    // Dashboards leave here, so a missing font or an unset colour is no error for them.
    if (isDashboard) return checkDynamicCss(style, messages);
    checkAssetId(style.store, 'allStyles', style, messages);
    // With the parent gone, whatever it would have supplied looks unset. A style with `useStyle:
    // 'missing'` and no font gets the one message about its parent, not another about the font.
    if (!isParentMissing) checkForDevice(style, messages);
}

/**
 * Looks at the values that the style sets itself, so a bad colour is reported where it is written
 * and not again at each heir.
 */
function checkColors(style: Style, messages: Message[]): void {
    for (const name of COLOR_ATTRIBUTES) {
        const color = style[name];
        if (!color) continue;
        const { colorValue } = getThemedColor(style.store, color);
        // One of the two tests is enough. They see the colour after themes are resolved, and
        // accept plain colours as well as functions such as `lighten(red, 10%)`.
        if (!isValid(colorValue) && !ColorFormat.isValid(colorValue, getProject(style))) messages.push(propertyMessage(style, name, 'invalid color'));
    }
}

function checkDynamicCss(style: Style, messages: Message[]): void {
    // An expression is checked against the component around the style. Where there is none,
    // nothing can be said about it and the check ends quietly.
    const component = style.dynamicCSS ? getComponent(style) : undefined;
    if (!component) return;
    try {
        checkExpression(component, style.dynamicCSS!);
    } catch (error) {
        messages.push(propertyMessage(style, 'dynamicCSS', `Invalid Dynamic CSS expression: ${(error as Error).message}`));
    }
}

/**
 * The keys are names of style attributes, and the lists repeat the choices given in
 * style-properties.ts. A choice added there but not here would be reported as invalid.
 */
const ALLOWED = {
    alignHorizontal: ['left', 'center', 'right'],
    alignVertical: ['top', 'center', 'bottom'],
    direction: ['ltr', 'rtl', 'initial', 'inherit']
} as const;

/** A device needs every value that it draws with. */
function checkForDevice(style: Style, messages: Message[]): void {
    const version = getProject(style).settings.general.projectVersion;
    // The name and the object fail separately: no name at all is "not set", a name without a font
    // behind it is "not found". Both may come from a parent, so an heir of a style with a lost
    // font gets the message as well.
    if (!style.fontName) messages.push(propertyNotSetMessage(style, 'font'));
    else if (!style.fontObject) messages.push(propertyMessage(style, 'font', `"Font": "${style.fontName}" not found.`));

    const checkText = (name: 'borderSize' | 'borderRadius' | 'padding' | 'margin', label: string, error: string | null) => {
        if (error) messages.push(propertyMessage(style, name, `"${label}": ${error}.`));
    };
    checkText('borderSize', 'Border size', getRect(style.borderSizeProperty).error);
    checkText('borderRadius', 'Border radius', getRadiusSpec(style.borderRadiusProperty).error);

    for (const [name, allowed] of Object.entries(ALLOWED)) {
        const value = style.getStyleProperty(name);
        // An unset value is reported too, since `undefined` is in none of the lists.
        if (!(allowed as readonly unknown[]).includes(value)) messages.push(propertyInvalidValueMessage(style, name));
    }
    for (const name of COLOR_ATTRIBUTES) {
        // In v1 projects the four colours whose names begin with "active" or "focus" may be
        // absent; the other three are needed in every version.
        const isNeeded = version !== 'v1' || !/^(active|focus)/.test(name);
        if (isNeeded && !style.getStyleProperty(name)) messages.push(propertyInvalidValueMessage(style, name));
    }
    checkText('padding', 'Padding', getRect(style.paddingProperty).error);
    if (version === 'v1' || version === 'v2') checkText('margin', 'Margin', getRect(style.marginProperty).error);
}
