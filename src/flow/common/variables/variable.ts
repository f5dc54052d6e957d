/*
 * Models a named, typed value that is global to a project or local to a flow, and decides which of
 * its settings apply where. Almost every rule comes from two questions: whether the variable lies
 * in a flow, and what the traits of the project allow. Small predicates answer them, and the
 * property grid, the badges and the dialog for new variables share these. Hooks keep the stored
 * flags in line when a variable is added or changes its type, while finding mistakes is left to
 * the separate check.
 */
import { validators, type Values } from '../../../base/common/validators.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getAssetFullName } from '../../../project/common/project/asset-names.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectTypeTraits } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { updateObject } from '../../../project/common/undo/update-command.ts';
import { getFlow } from '../flow-of-object.ts';
import { getDefaultExpression, getObjectVariableTypeFromType } from '../types/project-value-types.ts';
import { isArrayType, isObjectType, migrateType } from '../types/value-type-names.ts';
import { variableTypeProperty } from '../types/value-type-property.ts';
import { checkVariable } from './check-variable.ts';
import { newNamedItem, typeField } from './new-item.ts';
import { amongVariablesAndUserProperties, leaveGlobalMeaning, newVariableOrUserPropertyName, uniqueForVariableAndUserProperty } from './unique-names.ts';

/**
 * An object type that is treated apart from the others throughout: a variable of this type is
 * never offered as persistent.
 */
const TCP_SOCKET = 'object:TCPSocket';

const traitsOf = (object: QelObject | QelObject[]): ProjectTypeTraits => getProject(object).projectTypeTraits;
/**
 * Takes a list as well as a variable, because the dialog has to know the answer before there is a
 * variable.
 */
const isLocal = (object: QelObject | QelObject[]): boolean => getFlow(object) !== undefined;
/** LVGL projects without flows have their values in their own code. */
const hasDefaultValue = ({ isLVGL, hasFlowSupport }: ProjectTypeTraits): boolean => !isLVGL || hasFlowSupport;

/** Whoever adds to a list needs one to begin with. */
const describeDefaultValue = ({ type }: { type?: string }): string | undefined => (type === 'json' ? 'A list begins as []' : undefined);

/** A named value: of a whole project, or of the flow in which it lies. */
export class Variable extends QelObject {
    declare id?: number;
    declare name: string;
    declare description?: string;
    declare type: string;
    /** Length of a string or an array, where the target has no memory to spare. */
    declare size?: number;
    /** An expression. */
    declare defaultValue?: string;
    /** The value lives in the device's own code. */
    declare native?: boolean;
    declare defaultValueList?: string;
    declare usedIn?: string[];
    /** The value survives between runs. */
    declare persistent?: boolean;
    /** Rows of their own in the property grid. */
    declare nativeImplementationInfo?: undefined;
    declare persistedValue?: undefined;

    /** The name by which the main project knows the variable. Outside its flow nobody knows a local one. */
    get fullName(): string {
        // Local variables keep the plain name, so a local and a global one can have the same
        // `fullName`.
        return isLocal(this) ? this.name : getAssetFullName(this);
    }

    static override classInfo: ClassInfo<Variable> = makeClassInfo({
        properties: [
            {
                name: 'id',
                type: PropertyType.Number,
                isOptional: true,
                unique: true,
                propertyGridGroup: 'general',
                // An id can be edited only for global variables of projects that are neither LVGL
                // nor QelGuiLite.
                disabled: variable => isLocal(variable) || traitsOf(variable).isLVGL || traitsOf(variable).isQelGuiLite
            },
            {
                name: 'name',
                type: PropertyType.String,
                uniqueIdentifier: true,
                uniqueValidator: uniqueForVariableAndUserProperty,
                uniqueAmong: amongVariablesAndUserProperties
            },
            { name: 'description', type: PropertyType.MultilineText },
            variableTypeProperty,
            {
                name: 'size',
                type: PropertyType.Number,
                displayName: ({ type }) => (type === 'string' ? 'String length' : isArrayType(type) ? 'Array size' : 'size'),
                // A size applies only to strings and arrays, and only in QelGuiLite projects; the
                // check of sizes has the same limits.
                disabled: variable => !traitsOf(variable).isQelGuiLite || !(variable.type === 'string' || isArrayType(variable.type))
            },
            {
                name: 'defaultValue',
                type: PropertyType.MultilineText,
                flowProperty: 'input',
                expressionType: 'any',
                // The expression itself may have any type; the variable's type is passed along as
                // the declared one.
                declaredType: ({ type }) => type,
                expressionIsConstant: true,
                formText: describeDefaultValue,
                monospaceFont: true,
                disableSpellcheck: true,
                disabled: variable => !hasDefaultValue(traitsOf(variable))
            },
            { name: 'native', type: PropertyType.Boolean, checkboxStyleSwitch: true, disabled: isNativeDisabled },
            {
                name: 'nativeImplementationInfo',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'native-variable-implementation-info',
                hideInPropertyGrid: hidesNativeInfo
            },
            {
                name: 'defaultValueList',
                type: PropertyType.MultilineText,
                monospaceFont: true,
                disableSpellcheck: true,
                // Left to projects that have neither LVGL nor flow support.
                disabled: variable => traitsOf(variable).isLVGL || traitsOf(variable).hasFlowSupport
            },
            {
                name: 'usedIn',
                type: PropertyType.ConfigurationReference,
                referencedObjectCollectionPath: 'settings/build/configurations',
                disabled: variable => traitsOf(variable).isDashboard || traitsOf(variable).isLVGL
            },
            { name: 'persistent', type: PropertyType.Boolean, checkboxStyleSwitch: true, disabled: isPersistentDisabled },
            {
                name: 'persistedValue',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'persisted-value',
                // The row needs a global variable that is marked persistent. A TCP socket is left
                // out even if the flag is set.
                hideInPropertyGrid: variable =>
                    traitsOf(variable).isLVGL || isLocal(variable) || !variable.persistent || variable.type === TCP_SOCKET
            }
        ],
        label: ({ name }) => name,
        listLabel: variable => [...getVariableBadges(variable), variable.name, variable.type].join(' '),
        propertiesPanelLabel: variable => `${isLocal(variable) ? 'Local' : 'Global'} variable: ${variable.name}`,
        beforeLoadHook: (_variable, json) => migrateType(json),
        // Corrects flags that don't fit the new place. A persistent native variable that is added
        // to a flow ends up with both flags false, and in a dashboard `native` is cleared for
        // global variables too.
        addObjectHook: variable => {
            if (traitsOf(variable).isDashboard) updateObject(variable, { native: false });
            // Those of a flow live in the flow alone.
            else if (variable.native && isLocal(variable)) updateObject(variable, { native: false });
            if (variable.persistent && isLocal(variable)) updateObject(variable, { persistent: false });
        },
        // Acts only when the type changes between kept and not kept. From an instrument type to
        // 'integer' the answer goes from true to false, so `persistent` becomes false; from
        // 'integer' to 'double' it stays false, and the flag is left alone. `variable.type` must
        // still be the old type here. A value for `persistent` in the same update wins, because
        // `??=` fills only a gap.
        updateObjectValueHook: (variable, values) => {
            const isKept = values.type ? isKeptAtFirst(variable, values.type) : undefined;
            // What was kept only as an instrument begins anew as a number.
            if (isKept !== undefined && isKept !== isKeptAtFirst(variable, variable.type ?? '')) values.persistent ??= isKept;
        },
        newItem: newVariable,
        beforePaste: leaveGlobalMeaning,
        referencedWithin: getFlow,
        check: checkVariable
    });
}
registerClass('Variable', Variable);
// The name depends on where the variable stands as well as on its own `name`, since a local one
// and a global one get it in different ways.
cacheGetters(Variable, ['fullName'], { isKept: true });

/**
 * This and the other functions that `classInfo` names directly have to stay function declarations.
 * The static field is evaluated while the class is being defined, and a `const` further down
 * couldn't be read yet.
 */
function isNativeDisabled(variable: Variable): boolean {
    return !canBeNative(variable, variable.type);
}

/**
 * Takes the type separately, so that the dialog can ask about a type that is only being chosen,
 * with the list as the place.
 */
function canBeNative(place: QelObject | QelObject[], type: string | undefined): boolean {
    const traits = traitsOf(place);
    const isSupported = traits.hasFlowSupport && traits.isVariableTypeSupportedAsNative(type ?? '');
    // Three conditions beside the type: the variable is global, the project supports flows, and it
    // has no `masterProject`.
    return !isLocal(place) && isSupported && !getProject(place).masterProject;
}

/**
 * The row is for global variables of LVGL projects. Without flow support it always shows there,
 * whatever `native` says; with flow support only for those marked native.
 */
function hidesNativeInfo(variable: Variable): boolean {
    const { isLVGL, hasFlowSupport } = traitsOf(variable);
    return !isLVGL || isLocal(variable) || (hasFlowSupport && !variable.native);
}

/**
 * The flag itself isn't changed here, so a variable can be marked persistent while the setting is
 * disabled. Whoever shows the flag has to ask both, as the badges do.
 */
function isPersistentDisabled(variable: Variable): boolean {
    const { isLVGL, isQelGuiLite } = traitsOf(variable);
    const { type, native } = variable;
    // Plain types pass at once. An object type passes only if its definition has
    // `editConstructorParams`; an object type without a definition gives undefined and so counts
    // as not persistent.
    const canBeMadeAgain = !isObjectType(type) || getObjectVariableTypeFromType(getProjectStore(variable), type)?.editConstructorParams;
    return isLocal(variable) || isLVGL || isQelGuiLite || Boolean(native) || type === TCP_SOCKET || !canBeMadeAgain;
}

/** The user chooses an instrument or a connection once. Where it isn't kept, nobody can choose it at all. */
const isKeptAtFirst = (place: QelObject | QelObject[], type: string): boolean => !isLocal(place) && isObjectType(type) && type !== TCP_SOCKET;

/** What lists show before the name. */
export function getVariableBadges(variable: Variable): ('NATIVE' | 'PERSISTENT')[] {
    // A flag that is set but doesn't apply gives no badge. If both apply, NATIVE comes first.
    return [
        ...(variable.native && !isNativeDisabled(variable) ? (['NATIVE'] as const) : []),
        ...(variable.persistent && !isPersistentDisabled(variable) ? (['PERSISTENT'] as const) : [])
    ];
}

/**
 * Builds the dialog for the list at hand. The predicates decide which fields are visible while the
 * user types, and `toJson` asks them again at the end, so both must go by the same rules.
 */
function newVariable(list: QelObject[]): Promise<Variable> {
    const { isQelGuiLite } = traitsOf(list);
    const isForNative = ({ type }: Values) => canBeNative(list, type);
    // A native variable needs no size, so ticking `native` hides both size fields again.
    const hasStringLength = ({ type, native }: Values) => isQelGuiLite && type === 'string' && !native;
    const hasArraySize = ({ type, native }: Values) => isQelGuiLite && isArrayType(type) && !native;
    const isRequired = [validators.required];
    // A number field that was left empty holds NaN, which is a value.
    const isWhole = [validators.required, validators.integer];
    // The list stands in for the variable that doesn't exist yet: title, name rule and traits all
    // follow from where it lies.
    return newNamedItem(list, {
        title: isLocal(list) ? 'New Local Variable' : 'New Global Variable',
        nameValidator: newVariableOrUserPropertyName(list),
        fields: [
            typeField(list),
            { name: 'stringLength', displayName: 'String length', type: 'number', validators: isWhole, visible: hasStringLength },
            { name: 'arraySize', displayName: 'Array size', type: 'number', validators: isWhole, visible: hasArraySize },
            {
                name: 'defaultValue',
                type: 'string',
                validators: isRequired,
                // Depends on the project alone, so the field doesn't come and go with the chosen
                // type.
                visible: () => hasDefaultValue(traitsOf(list)),
                formText: describeDefaultValue,
                ...(traitsOf(list).hasFlowSupport && { suggest: ({ type }) => (type ? getDefaultExpression(getProject(list), type) : '') })
            },
            { name: 'native', type: 'boolean', visible: isForNative }
        ],
        // The two size fields end in the one property `size`: type 'string' with a length of 20
        // gives 20. Asking the predicates again matters because a hidden field may still hold an
        // entry: after a change to 'integer' the 20 is dropped and `size` is undefined. In the
        // same way `native` is true only if it is still allowed for the final type.
        toJson: values => ({
            name: values.name,
            type: values.type,
            defaultValue: values.defaultValue,
            size: hasStringLength(values) ? values.stringLength : hasArraySize(values) ? values.arraySize : undefined,
            persistent: isKeptAtFirst(list, values.type),
            native: isForNative(values) && Boolean(values.native)
        }),
        objectClass: Variable
    });
}
