import { makeDataPropertyInfo } from '../../pages/common/components/expression-properties.ts';
import { PropertyType } from '../../project/common/model/property-type.ts';

/** What the QR codes of dashboards and of devices show. */
export const qrProperties = [
    makeDataPropertyInfo('data', { displayName: 'Text' }),
    {
        name: 'errorCorrection',
        type: PropertyType.Enum,
        enumItems: ['low', 'medium', 'quartile', 'high'].map(id => ({ id })),
        propertyGridGroup: 'specific'
    }
] as const;
