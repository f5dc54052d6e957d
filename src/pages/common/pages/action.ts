/*
 * Defines an action as a flow with a name and with the choice between a drawn flow and native
 * code. Its class info says which properties a project type offers, converts old JSON before
 * loading, and checks and creates items. The class is registered as a side effect of the import.
 * The helpers below the class read the traits of the project, so the property grid and the dialog
 * for new actions follow the same rule about the choice.
 */
import { validators } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, type JsonObject, makeDerivedClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { getName, NamingConvention } from '../../../project/common/project/asset-names.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport, isNotLVGLProject, isNotV1Project } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Flow } from '../flows/flow.ts';

/**
 * All actions hand out this same object as their rectangle, so changing it for one would change it
 * for all.
 */
const NOWHERE: ObjectRect = { left: 0, top: 0, width: 0, height: 0 };

const IMPLEMENTATION_TYPES = [
    { id: 'flow', label: 'Flow' },
    { id: 'native', label: 'Native' }
];

/**
 * Concerns types alone: "actions" becomes a collection name whose items are of this class, and
 * nothing is added at run time.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        actions: Action;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        actions: Action[];
    }
}

/** A program that widgets and flows call by its name; "native" ones live in the code of the device. */
export class Action extends Flow {
    /**
     * With "declare" no field is emitted. A plain field could be set to undefined in each new
     * object, over a value that the base class had put there.
     */
    declare id?: number;
    declare name: string;
    declare description?: string;
    declare implementationType?: 'flow' | 'native';
    declare implementation?: string;
    declare usedIn?: string[];
    /** The property grid's row about the code that the device needs. */
    declare readonly nativeImplementationInfo?: never;

    get rect(): ObjectRect {
        return NOWHERE;
    }

    get pageRect(): ObjectRect {
        return NOWHERE;
    }

    /**
     * Without flow support the stored type doesn't count: an action saved as "flow" is native all
     * the same. With flow support a missing type means a flow.
     */
    get isNative(): boolean {
        return !hasFlowSupport(this) || this.implementationType === 'native';
    }

    static override classInfo: ClassInfo<Action> = makeDerivedClassInfo(Flow.classInfo, {
        icon: 'material:code',
        label: ({ name }) => name,
        properties: [
            {
                name: 'id',
                type: PropertyType.Number,
                isOptional: true,
                unique: true,
                propertyGridGroup: 'general',
                disabled: action => traitsOf(action).isLVGL || traitsOf(action).isQelGuiLite
            },
            { name: 'name', type: PropertyType.String, unique: true, propertyGridGroup: 'general' },
            { name: 'description', type: PropertyType.MultilineText, propertyGridGroup: 'general' },
            {
                name: 'implementationType',
                type: PropertyType.Enum,
                enumItems: IMPLEMENTATION_TYPES,
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific',
                // In v1 projects this is never disabled; in the others it depends on whether the
                // project leaves a choice.
                disabled: action => isNotV1Project(action) && !canChooseImplementation(action)
            },
            {
                name: 'nativeImplementationInfo',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'native-action-implementation-info',
                disabled: action => isNotLVGLProject(action) || !action.isNative
            },
            { name: 'implementation', type: PropertyType.CPP, propertyGridGroup: 'specific', disabled: isNotV1Project },
            {
                name: 'usedIn',
                type: PropertyType.ConfigurationReference,
                referencedObjectCollectionPath: 'settings/build/configurations',
                propertyGridGroup: 'general',
                disabled: action => traitsOf(action).isDashboard || traitsOf(action).isLVGL || traitsOf(action).isApplet
            }
        ],
        beforeLoadHook: (_action, json) => convertOldAction(json),
        newItem: newAction,
        check: (action, messages) => checkAssetId(getProjectStore(action), 'actions', action, messages)
    });
}
registerClass('Action', Action);

const traitsOf = (object: QelObject | QelObject[]) => getProject(object).projectTypeTraits;

/**
 * A dashboard, or a project with a master project, has no choice even when it supports flows.
 */
function canChooseImplementation(object: QelObject | QelObject[]): boolean {
    return traitsOf(object).hasFlowSupport && !traitsOf(object).isDashboard && !getProject(object).masterProject;
}

/** Actions once held a page of their own. */
function convertOldAction(json: JsonObject): void {
    // Only the components and lines are carried over from the page. An action that had one is a
    // flow, whatever type the JSON names.
    const page: JsonObject | undefined = takeKey(json, 'page');
    if (!page) return;
    json.components = page.components;
    json.connectionLines = page.connectionLines;
    json.implementationType = 'flow';
}

async function newAction(list: QelObject[]): Promise<Action> {
    const { values } = await showGenericDialog(getProjectStore(list), {
        dialogDefinition: {
            title: 'New Action',
            fields: [
                { name: 'name', type: 'string', validators: [validators.required, validators.invalidCharacters('.'), validators.unique({}, list)] },
                { name: 'implementationType', type: 'enum', enumItems: IMPLEMENTATION_TYPES, visible: () => canChooseImplementation(list) }
            ]
        },
        values: { implementationType: 'flow' },
        modal: true,
        backdrop: 'static'
    });
    const { name, implementationType } = values;
    // The values of the dialog start with "flow" even where the field isn't visible, so the type
    // is passed on only in projects with flow support.
    return newObject(getProjectStore(list), Action, traitsOf(list).hasFlowSupport ? { name, implementationType } : { name });
}

/** What the developer of a device writes for a native action. */
export function getNativeActionStub({ name }: Action, language: 'C' | 'C++'): string {
    const functionName = `action_${getName('', name, NamingConvention.UnderscoreLowerCase)}`;
    // C++ compilers mangle the names of functions; extern "C" keeps the plain one, so that C code
    // can link to it.
    const start = language === 'C++' ? 'extern "C" ' : '';
    // The function has the converted name, while the comment in its body shows the name as the
    // action has it.
    return ['#include "actions.h"', '', `${start}void ${functionName}(lv_event_t *e) {`, `    // TODO: Implement action ${name} here`, '}'].join('\n');
}
