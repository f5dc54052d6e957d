import { toStringLiteral } from '../../../flow/common/expression/template-literal.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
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

/** Older files hold a plain text where there is an expression now. */
export function migrateStaticText(json: JsonObject): void {
    const text: unknown = takeKey(json, 'text');
    if (text !== undefined && text !== null) json.data ||= staticTextToExpression(String(text));
}

/** Such a text may have characters such as "\\n" written as JSON does. */
export const staticTextToExpression = (text: string): string => (isJsonText(`"${text}"`) ? `"${text}"` : toStringLiteral(text));

function isJsonText(text: string): boolean {
    try {
        return typeof JSON.parse(text) === 'string';
    } catch {
        return false;
    }
}
