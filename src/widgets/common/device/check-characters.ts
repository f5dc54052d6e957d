/*
 * Warns about characters that a widget shows but its font has no glyph for. The checks of widgets
 * call it with their list of messages; it reads one property, gathers the texts known before the
 * program runs and adds at most one warning for them.
 */
import type { Font } from '../../../assets/common/fonts/font.ts';
import { tellLackingCharacters } from '../../../assets/common/fonts/lacking-characters.ts';
import { findFixedTexts } from '../../../assets/common/texts/fixed-texts.ts';
import { decodeEscapes } from '../../../base/common/text.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import { findPropertyByNameInObject } from '../../../project/common/model/value-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';

/** What a font lacks isn't drawn, and nobody is told on the device. */
export function checkCharacters(widget: Widget, messages: Message[], name = hasFlowSupport(widget) ? 'data' : 'text', style = widget.style): void {
    const font = style.fontObject as Font | undefined;
    const text: unknown = getProperty(widget, name);
    if (!font || typeof text !== 'string' || !text) return;
    // The `!` relies on callers naming a property that the class of the widget declares.
    const isExpression = getFlowPropertyKind(widget, findPropertyByNameInObject(widget, name)!) !== undefined;
    const texts = isExpression ? findFixedTexts(getProject(widget), text) : [decodeEscapes(text)];
    const problem = tellLackingCharacters(font.name, texts, code => font.glyphsMap.has(code));
    if (problem) messages.push(propertyMessage(widget, name, problem, MessageType.WARNING));
}
