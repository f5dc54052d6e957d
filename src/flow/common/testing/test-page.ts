/*
 * Gives tests a minimal page and component whose class information describes their properties.
 * Both classes are registered as a side effect of importing the module, the page under the name
 * "Page". The page's class information refers to the component class while it is evaluated, so the
 * component has to be declared first.
 */
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { NumberedNames } from '../expression/expression-scope.ts';
import { Variable } from '../variables/variable.ts';

/** A component with connectors and a property of every kind that holds expressions. */
export class TestComponent extends QelObject {
    /**
     * `declare` gives only a type. An ordinary field could be initialised to undefined after the
     * base constructor has run, and so wipe out a value set there.
     */
    declare value?: string;
    declare target?: string;
    declare label?: string;
    declare scpi?: string;

    /**
     * Connectors are fixed fields outside the class information, so they are the same for each
     * component whatever its JSON holds.
     */
    readonly inputs = [
        { name: '@seqin', type: 'any' },
        { name: 'voltage', type: 'double' }
    ];
    readonly outputs = [{ name: 'result', type: 'integer' }];

    /**
     * Each property has another `flowProperty`, so one component covers four ways of treating a
     * text; `scpi` alone names no expression type.
     */
    static override classInfo: ClassInfo<TestComponent> = makeClassInfo({
        properties: [
            { name: 'value', type: PropertyType.MultilineText, flowProperty: 'input', expressionType: 'any' },
            { name: 'target', type: PropertyType.MultilineText, flowProperty: 'assignable', expressionType: 'any' },
            { name: 'label', type: PropertyType.MultilineText, flowProperty: 'template-literal', expressionType: 'string' },
            { name: 'scpi', type: PropertyType.MultilineText, flowProperty: 'scpi-template-literal' }
        ]
    });
}
registerClass('TestComponent', TestComponent);

/** Stands for a page in tests of what lies inside flows. */
export class TestPage extends QelObject {
    declare name: string;
    declare components: TestComponent[];
    declare localVariables: Variable[];

    /**
     * A copy, so that callers can change the list without changing the page. It holds local
     * variables only, as this page declares no user properties.
     */
    get userPropertiesAndLocalVariables(): Variable[] {
        return [...this.localVariables];
    }

    /**
     * Made anew at each reading, from the local variables of that moment.
     */
    get variableNames(): NumberedNames {
        return new NumberedNames(this.localVariables);
    }

    static override classInfo: ClassInfo<TestPage> = makeClassInfo({
        isFlow: true,
        properties: [
            { name: 'name', type: PropertyType.String },
            { name: 'components', type: PropertyType.Array, typeClass: TestComponent },
            { name: 'localVariables', type: PropertyType.Array, typeClass: Variable }
        ]
    });
}
registerClass('Page', TestPage);

/**
 * The assertions check nothing at run time: without a page this throws, and with an empty first
 * page it returns undefined.
 */
export function firstComponent(project: object): TestComponent {
    return (project as { userPages: TestPage[] }).userPages[0]!.components[0]!;
}
