import { PropertyType } from '../../project/common/model/property-type.ts';

/** The picture that a widget shows, and a button that gives the widget the picture's size. */
export const bitmapProperties = [
    { name: 'bitmap', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'bitmaps', propertyGridGroup: 'specific' },
    { name: 'customUI', displayName: 'Resize to fit bitmap', type: PropertyType.Any, computed: true, skipSearch: true, propertyGridGroup: 'specific', propertyGridRowComponent: 'fit-bitmap-widget' }
] as const;
