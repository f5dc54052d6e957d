import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { humanize } from '../../../base/common/text.ts';
import { getPropertySourceInfo } from '../../../project/common/model/common-properties.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import type { PropertyEditorProps } from './property-editors.ts';

type Props = Pick<PropertyEditorProps, 'objects' | 'propertyInfo' | 'updateObject'>;

/** A square, filled when the value is the object's own. Its menu gives the inherited value back, and has what else the record offers. */
export const PropertyMenu = observer(function PropertyMenu({ objects, propertyInfo, updateObject }: Props) {
    const selection = objects as QelObject[];
    const own = propertyInfo.propertyMenu?.(selection, propertyInfo) ?? [];
    if (!propertyInfo.inheritable && own.length === 0) return null;
    const { source, inheritedFrom } = getPropertySourceInfo({ objects: selection, propertyInfo });
    const title = source ? humanize(source) + (inheritedFrom ? ` from ${objectToString(inheritedFrom)}` : '') : 'More';
    const open = (event: MouseEvent) => {
        const reset: ContextMenuEntry[] =
            source === 'modified' ? [{ text: 'Reset', onClick: () => updateObject({ [propertyInfo.name]: undefined }) }] : [];
        showContextMenu(event, [...reset, ...(reset.length && own.length ? (['separator'] as const) : []), ...own]);
    };
    return <button type="button" className={classNames('property-menu', `property-menu-${source || 'other'}`)} title={title} aria-haspopup="menu" onClick={open} />;
});
