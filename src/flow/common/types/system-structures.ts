import type { TypedName } from '../expression/expression-scope.ts';

/** A record type that every project has. Its name begins with "$", which names of users can't. */
export interface SystemStructure {
    name: string;
    fields: TypedName[];
}

/** In the order in which they are registered, which is also that of their numbers in the flow engine. */
export const SYSTEM_STRUCTURES: SystemStructure[] = [];

/** Called once by the module that uses the structure, while it loads. */
export function registerSystemStructure(structure: SystemStructure): void {
    SYSTEM_STRUCTURES.push(structure);
}

/** Where the event came from: the index of the list or grid item, and those of the items around it. */
const ORIGIN_FIELDS = [
    { name: 'index', type: 'integer' },
    { name: 'indexes', type: 'array:integer' }
];

interface EventSource {
    dataContext: { get(name: string): unknown };
}

/** Registers the structure of a widget's event, and answers what makes its values. */
function registerEvent<Value>(name: string, field?: TypedName): (source: EventSource, value: Value) => Record<string, unknown> {
    registerSystemStructure({ name, fields: field ? [...ORIGIN_FIELDS, field] : ORIGIN_FIELDS });
    return ({ dataContext }, value) => ({
        index: dataContext.get('$index') ?? 0,
        indexes: dataContext.get('$indexes') ?? [],
        ...(field && { [field.name]: value })
    });
}

export const CLICK_EVENT_STRUCT_NAME = '$ClickEvent';
export const CHECKBOX_CHANGE_EVENT_STRUCT_NAME = '$CheckboxChangeEvent';
export const TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME = '$TextInputChangeEvent';
export const DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME = '$DropDownListChangeEvent';
export const SLIDER_CHANGE_EVENT_STRUCT_NAME = '$SliderChangeEvent';
export const RADIO_CHANGE_EVENT_STRUCT_NAME = '$RadioChangeEvent';
export const SWITCH_CHANGE_EVENT_STRUCT_NAME = '$SwitchChangeEvent';

export const makeActionParamsValue = registerEvent<void>(CLICK_EVENT_STRUCT_NAME);
export const makeCheckboxActionParamsValue = registerEvent<boolean>(CHECKBOX_CHANGE_EVENT_STRUCT_NAME, { name: 'value', type: 'boolean' });
export const makeTextInputActionParamsValue = registerEvent<string>(TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME, { name: 'value', type: 'string' });
export const makeDropDownListActionParamsValue = registerEvent<number>(DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME, {
    name: 'selectedIndex',
    type: 'integer'
});
export const makeSliderActionParamsValue = registerEvent<number>(SLIDER_CHANGE_EVENT_STRUCT_NAME, { name: 'value', type: 'double' });
export const makeRadioActionParamsValue = registerEvent<boolean>(RADIO_CHANGE_EVENT_STRUCT_NAME, { name: 'value', type: 'boolean' });
export const makeSwitchActionParamsValue = registerEvent<boolean>(SWITCH_CHANGE_EVENT_STRUCT_NAME, { name: 'value', type: 'boolean' });
