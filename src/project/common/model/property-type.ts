/** What kind of value a property holds. The codes stand in class records only; files hold the values. */
export enum PropertyType {
    Array,
    Object,
    Boolean,
    Number,
    Enum,
    String,
    MultilineText,
    Image,
    Color,
    ThemedColor,
    RelativeFolder,
    RelativeFile,
    ObjectReference,
    JSON,
    JavaScript,
    CSS,
    Python,
    CPP,
    GUID,
    NumberArrayAsString,
    StringArray,
    ConfigurationReference,
    Any,
    LVGLWidget,
    Null
}

/** The name of each code, as the components documentation shows it. */
export const TYPE_NAMES: Record<PropertyType, string> = Object.fromEntries(
    Object.entries(PropertyType)
        .filter(([, code]) => typeof code === 'number')
        .map(([name, code]) => [code, name])
) as Record<PropertyType, string>;
