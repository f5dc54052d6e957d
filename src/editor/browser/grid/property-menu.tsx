/*
 * Draws the small button beside a property's value and builds the context menu that it opens. The
 * source of the value is not worked out in the component: the caller gets it from getSource and
 * hands it in as valueSource, so it can style its own cell by the same answer. Both the source and
 * the record's own entries are read through readTogether for the whole selection.
 */
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { humanize } from '../../../base/common/text.ts';
import { getPropertySourceInfo, type PropertySource } from '../../../project/common/model/common-properties.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { readTogether } from './common-value.ts';
import type { PropertyEditorProps } from './property-editors.ts';

interface Props extends Pick<PropertyEditorProps, 'objects' | 'propertyInfo' | 'updateObject'> {
    valueSource: PropertySource;
}

/** Where the value of a property that has a menu comes from. */
export const getSource = ({ objects, propertyInfo }: Pick<Props, 'objects' | 'propertyInfo'>): PropertySource =>
    readTogether(objects, () => getPropertySourceInfo({ objects: objects as QelObject[], propertyInfo }));

/** A square, filled when the value is the object's own. Its menu gives the inherited value back, and has what else the record offers. */
export const PropertyMenu = observer(function PropertyMenu({ objects, propertyInfo, updateObject, valueSource }: Props) {
    const selection = objects as QelObject[];
    const own = readTogether(objects, () => propertyInfo.propertyMenu?.(selection, propertyInfo) ?? []);
    // A property that can't be inherited and whose record offers no entries gets no button.
    if (!propertyInfo.inheritable && own.length === 0) return null;
    const { source, inheritedFrom } = valueSource;
    const title = source ? humanize(source) + (inheritedFrom ? ` from ${objectToString(inheritedFrom)}` : '') : 'More';
    const open = (event: MouseEvent) => {
        // Writing undefined under the property's name is how an own value is given up. That makes
        // sense only for 'modified'; for other sources the reset is left out.
        const reset: ContextMenuEntry[] =
            source === 'modified' ? [{ text: 'Reset', onClick: () => updateObject({ [propertyInfo.name]: undefined }) }] : [];
        // The separator needs entries on both sides: a reset and two own entries make four items,
        // two own entries alone stay two.
        showContextMenu(event, [...reset, ...(reset.length && own.length ? (['separator'] as const) : []), ...own]);
    };
    return <button type="button" className={classNames('property-menu', `property-menu-${source || 'other'}`)} title={title} aria-haspopup="menu" onClick={open} />;
});
