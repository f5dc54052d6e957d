import { type JsonObject, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';

type Own = Partial<Omit<PropertyInfo, 'name'>>;

/** A style that belongs to the widget itself. The property grid shows all of them in one place. */
export function makeStylePropertyInfo<Name extends string>(name: Name, displayName: string, own: Own = {}) {
    return { name, displayName, type: PropertyType.Object, typeClass: 'Style', propertyGridGroup: 'style', hideInPropertyGrid: true, enumerable: false, ...own };
}

/** A plain text that the widget shows as it is. */
export function makeTextPropertyInfo<Name extends string>(name: Name, own: Own = {}) {
    return { name, type: PropertyType.String, propertyGridGroup: 'specific', disableSpellcheck: false, ...own };
}

/** Older files hold the name of a style where there is now a style of the widget's own. */
export function migrateStyleProperty(json: JsonObject, name: string): void {
    if (typeof json[name] === 'string') json[name] = { useStyle: json[name] };
}
