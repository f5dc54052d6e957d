import { makeDataPropertyInfo } from '../../pages/common/components/expression-properties.ts';
import type { Widget } from '../../pages/common/widgets/widget.ts';
import { propertySetButNotUsedMessage } from '../../project/common/messages/property-messages.ts';
import type { Message } from '../../project/common/model/message.ts';

/** Of a widget that draws no data: shown only where a file has some, so that the user can remove them. */
export const unusedData = makeDataPropertyInfo('data', { hideInPropertyGrid: ({ data }: Widget) => !data, hideInDocumentation: 'all' });

export function tellUnusedData(widget: Widget, messages: Message[]): void {
    if (widget.data) messages.push(propertySetButNotUsedMessage(widget, 'data'));
}
