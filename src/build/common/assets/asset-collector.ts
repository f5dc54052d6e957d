import { getComponentProperties } from '../../../flow/common/flow-properties.ts';
import { compileExpression, compileTarget, type Expression } from '../../../flow/common/expression/expression.ts';
import { findExpressionDepth } from '../../../flow/common/expression/device-limits.ts';
import { type ExpressionAssets, makeEndInstruction } from '../../../flow/common/expression/instructions.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { ComponentTypeIds } from '../../../flow/common/component-type-ids.ts';
import type { TypesStore } from '../../../flow/common/types/types-store.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Style } from '../../../pages/common/styles/style.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findAction, findBitmap, findFont, findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { needsFlowEngine } from '../lvgl/needs-flow-engine.ts';
import { writeWidget } from '../image/widget-records.ts';
import { AssetLists, type BuildOption } from './asset-lists.ts';
import { AssetReferences, findActionHandler } from './asset-references.ts';
import { BuildMessages } from './build-messages.ts';
import { ColorIndexes } from './color-indexes.ts';
import { type ComponentPlan, planComponent } from './component-plan.ts';
import { Constants } from './constants.ts';
import { append, type ComponentNumbers, FlowNumbers, SharedWords } from './flow-numbers.ts';
import { StyleIndexes } from './style-indexes.ts';
import { UsedParts } from './used-parts.ts';
import { Variables } from './variables.ts';

/**
 * Keeps the array prefixes and drops the name of the enumeration: "array:enum:Color" becomes
 * "array:integer" and "enum:Color" becomes "integer", while "array:string" does not match and
 * stays as it is.
 */
const ENUMERATION = /^((?:array:)*)enum:.*/;

/**
 * Decides what goes into one build of a project, and knows the number of everything that the image refers to. Numbers are given out
 * when they are first asked for, so all records are written twice: first into nothing, then with every list complete.
 */
export class Assets extends BuildMessages implements BuildAssets, ExpressionAssets {
    readonly lists: AssetLists;
    readonly constants = new Constants();
    readonly typesStore: TypesStore;
    readonly componentTypeIds: ComponentTypeIds;
    readonly colors: ColorIndexes;
    readonly colorIndexes: readonly number[] | undefined;
    readonly usedParts = new UsedParts();
    /** How many values an expression can hold at once where it will run. */
    private readonly greatestDepth: number;
    /**
     * Field initializers run before the body of the constructor, so "lists" is still undefined
     * when this object is handed over here and in the next line. The two constructors may keep it,
     * but must not read the lists yet.
     */
    readonly references = new AssetReferences(this);
    readonly variables = new Variables(this);

    private readonly styles: StyleIndexes;
    private readonly flowNumbers = new Map<Flow, FlowNumbers>();
    /**
     * Flows of one project get the same object, so a text compiled in one flow is found again from
     * another. An imported project has its own.
     */
    private readonly sharedWords = new Map<Project, SharedWords>();
    private lastNumbers: ComponentNumbers | undefined;
    private readonly textResources: ReadonlyMap<string, number>;

    constructor(
        project: Project,
        readonly option: BuildOption,
        readonly configuration?: string
    ) {
        super(project);
        this.lists = new AssetLists({ project, option, configuration, warn: (text, object) => this.report(new Message(MessageType.WARNING, text, object)) });
        // The first project is the one being built, because collectProjects adds it before its
        // imports; the slice leaves only the imported ones.
        this.typesStore = getProjectScope(project).makeTypesStore(this.lists.projects.slice(1));
        this.componentTypeIds = new ComponentTypeIds(project.projectTypeTraits);
        this.colors = new ColorIndexes(project);
        this.colorIndexes = this.colors.projectColorIndexes;
        this.styles = new StyleIndexes(this);
        this.textResources = new Map(getProjectScope(project).textResources.map(({ resourceID }, index) => [resourceID, index]));
        // Gaps are passed over but keep their place: with a page missing between two others, those
        // get the indexes 0 and 2. Numbering has to follow the filling of the lists, since a
        // flow's index is its position there.
        for (const [index, flow] of this.lists.flows.entries()) if (flow) this.numberFlow(flow, index);
        // Infinity switches the check of the depth off, for the simulator and for projects that
        // need no flow engine.
        this.greatestDepth = option !== 'buildAssets' && needsFlowEngine(project) ? project.settings.build.expressionEvaluatorStackSize : Infinity;
    }

    /** Whether a flow of this build computes digests. @contract */
    get isUsingCrypyoSha256(): boolean {
        // This turns true once onOperationUsed has been told the name, so it can be relied on only
        // after the expressions have been compiled.
        return this.usedParts.operations.has('Crypto.sha256');
    }

    get utf8Support(): boolean {
        return this.project.projectTypeTraits.hasFlowSupport;
    }

    // What flows hold

    getFlowNumbers(flow: Flow): FlowNumbers {
        // Asking has an effect: a flow that has no numbers yet joins the end of the list. As push
        // returns the new length, a sixth flow gets 6 - 1 = 5. Use getFlowIndex to look without
        // adding.
        return this.flowNumbers.get(flow) ?? this.numberFlow(flow, this.lists.flows.push(flow as never) - 1);
    }

    private numberFlow(flow: Flow, index: number): FlowNumbers {
        const project = getProject(flow);
        let words = this.sharedWords.get(project);
        if (!words) this.sharedWords.set(project, (words = new SharedWords()));
        const numbers = new FlowNumbers(flow, index, words);
        this.flowNumbers.set(flow, numbers);
        return numbers;
    }

    flowOf(component: Component): FlowNumbers {
        return this.getFlowNumbers(getFlow(component)!);
    }

    private numbersOf(component: Component): ComponentNumbers | undefined {
        // A component is asked for many times while it is planned and written.
        if (this.lastNumbers?.component !== component) this.lastNumbers = this.flowOf(component).find(component);
        return this.lastNumbers;
    }

    /**
     * Only looks: a flow without numbers gives -1 and does not join the list.
     */
    getFlowIndex(flow: QelObject): number {
        return this.flowNumbers.get(flow as Flow)?.index ?? -1;
    }

    /**
     * In a build of files, actions in the device's own code are numbered after the flows: with 5
     * flows, the one at position 2 of deviceActions gets 5 + 2 + 1 = 8. Such a number grows when
     * flows join later, so it is final only when the list of flows is complete. An action left out
     * of the build is reported at the caller, but an index is still returned.
     */
    getCalledFlowIndex(action: QelObject, caller: QelObject): number {
        if (!this.lists.actions.includes(action as Action) && !this.references.isOfMaster(action as Action)) this.reportUnused(action as Action, caller, 'action');
        const position = this.option === 'buildFiles' ? this.deviceActions.indexOf(action as Action) : -1;
        return position >= 0 ? this.lists.flows.length + position + 1 : this.getFlowIndex(action);
    }

    /** Those that live in the device's own code, by their numbers there. */
    get deviceActions(): readonly Action[] {
        // In a build of files every native action counts. Otherwise one without an id is left out
        // here, in line with AssetLists, which lets the simulator run it as a flow.
        const isInDevice = ({ implementationType, id }: Action) => implementationType === 'native' && (this.option === 'buildFiles' || id !== undefined);
        return this.lists.actions.filter(isInDevice);
    }

    /** The flow of the action that the widget calls at the event; -1 when it does something else. */
    getFlowIndexFromEventHandler(component: Component, eventName: string): number {
        const handler = findActionHandler(component, eventName);
        const action = handler && findAction(getProject(component), handler.action);
        return action ? this.getFlowIndex(action) : -1;
    }

    getComponentIndex(component: Component): number {
        return this.numbersOf(component)?.index ?? -1;
    }

    getComponentInputIndex(component: object, inputName: string): number {
        return this.numbersOf(component as Component)?.getInputIndex(inputName) ?? -1;
    }

    getComponentOutputIndex(component: object, outputName: string): number {
        return (component as Component).buildOutputs.findIndex(({ name }) => name === outputName);
    }

    getComponentPropertyIndex(component: Component, propertyName: string): number {
        return getComponentProperties(component).findIndex(({ name }) => name === propertyName);
    }

    /** Whether the engine stops before the component when a debugger is there. Files don't depend on who looks for mistakes. */
    hasBreakpoint(component: Component): boolean {
        // The comparison with true also covers a project store without a state of the user
        // interface, which gives undefined.
        return this.option !== 'buildFiles' && getProjectStore(this.project).uiStateStore?.isBreakpointEnabledForComponent(component) === true;
    }

    /**
     * The numbers are remembered first, so that questions about this component during planning
     * need no search. The plan is made once and kept with them, and later calls return the same
     * one.
     */
    getPlan(numbers: ComponentNumbers): ComponentPlan {
        this.lastNumbers = numbers;
        numbers.plan ??= planComponent(this, numbers);
        this.usedParts.components.add(numbers.plan.typeId);
        return numbers.plan;
    }

    // What expressions name

    getConstantIndex(value: unknown, valueType: string): number {
        return this.constants.getConstantIndex(value, valueType);
    }

    getJSONDocumentId(text: string): number {
        return this.constants.getJSONDocumentId(text);
    }

    registerJSONValue(value: unknown): number {
        return this.constants.registerJSONValue(value);
    }

    getTypeIndex(valueType: string): number {
        // Devices of LVGL projects know types by what their numbers say, which of an enumeration is nothing. New components may lack a type.
        const known = this.project.projectTypeTraits.isLVGL && valueType ? valueType.replace(ENUMERATION, '$1integer') : valueType;
        return this.typesStore.getValueTypeIndex(known) ?? -1;
    }

    getGlobalVariableIndex(variable: object): number {
        return this.variables.getIndex(variable);
    }

    getTextResourceIndex(id: string): number {
        return this.textResources.get(id) ?? -1;
    }

    onOperationUsed(name: string): void {
        this.usedParts.operations.add(name);
    }

    onLvglActionUsed(id: number): void {
        this.usedParts.lvglActions.add(id);
    }

    writeExpression(writer: ImageWriter, component: Component, expression: Expression, propertyName?: string): void {
        this.writeWords(writer, component, expression, false, propertyName);
    }

    /**
     * No property name is passed on, so a mistake in a target is reported at the component as a
     * whole.
     */
    writeAssignableExpression(writer: ImageWriter, component: Component, expression: Expression): void {
        this.writeWords(writer, component, expression, true);
    }

    private writeWords(writer: ImageWriter, component: Component, expression: Expression, isTarget: boolean, propertyName?: string): void {
        // All words exist before the first is written, so an expression that fails leaves no
        // half-written words in the image.
        const words = this.compile(component, expression, isTarget, propertyName);
        for (const word of words) writer.writeUint16NonAligned(word);
    }

    /**
     * The words of an expression. Nothing but an end stands for what can't be compiled, so that everything else keeps its place; the
     * mistake is reported at the property, if it is one of the component's own.
     */
    compile(component: Component, expression: Expression, isTarget: boolean, propertyName?: string): readonly number[] {
        const words = this.findWords(component, expression, isTarget, propertyName);
        // Each word adds one value at most.
        const depth = words.length > this.greatestDepth ? findExpressionDepth(words, index => this.constants.constants[index]!.value) : 0;
        // The depth is counted only when there are more words than the limit: with a limit of 20,
        // an expression of 20 words needs no count. One that is too deep is reported, but its
        // words are returned unchanged.
        if (depth > this.greatestDepth)
            this.reportAt(component, propertyName, `The expression is too deep for the device: it holds ${depth} values at once, and the setting "Expression evaluator stack size" allows ${this.greatestDepth}`);
        return words;
    }

    private findWords(component: Component, expression: Expression, isTarget: boolean, propertyName?: string): readonly number[] {
        // The component must belong to its flow; without numbers for it, the next line would
        // throw.
        const numbers = this.numbersOf(component)!;
        const { compiled = [] } = numbers;
        // A text that uses a name known only to this component or its flow must not be shared, as
        // it can mean something else elsewhere. Values and targets are kept apart, because reading
        // "x" and assigning to it are compiled by different functions.
        const shared = numbers.isNamedIn(expression, isTarget) ? undefined : numbers.flow.sharedWords[isTarget ? 'targets' : 'values'];
        // The component's own list is searched even when the text can be shared, because failures
        // are kept only there.
        const known = shared?.get(expression) ?? compiled.find(known => known.expression === expression && known.isTarget === isTarget)?.words;
        if (known) return known;
        try {
            const words = (isTarget ? compileTarget : compileExpression)(this, numbers, expression);
            if (shared) shared.set(expression, words);
            else numbers.compiled = append(numbers.compiled, { expression, isTarget, words });
            return words;
        } catch (error) {
            this.reportAt(component, propertyName, isTarget && !expression ? 'There is no variable to assign to' : (error as Error).message);
            const words = [makeEndInstruction()];
            // The failure is remembered for this component alone. Asked again, it gets the same
            // end instruction without a second report, while another component with the same
            // faulty text misses it in the shared words, compiles for itself and gets a report of
            // its own.
            numbers.compiled = append(numbers.compiled, { expression, isTarget, words });
            return words;
        }
    }

    // What the records of pages and widgets name

    getPageIndex(object: QelObject, propertyName: string): number {
        // The index counts from 1 and its sign does not matter for finding the page: 3 and -3 both
        // lead to position 2. With 0 the position is -1, where no page is found and nothing is
        // reported.
        const index = this.references.getIndex(this.lists.pages, findPage, object, propertyName);
        // It has joined the pages, but flows have their numbers already.
        const page = this.lists.pages[Math.abs(index) - 1];
        // A page without numbers was not among the flows when the build began. That is a mistake
        // to report, but the index is returned all the same.
        if (page && !this.flowNumbers.has(page)) this.reportUnused(page, object, propertyName);
        return index;
    }

    private reportUnused({ name }: Page | Action, object: QelObject, propertyName: string): void {
        this.reportPropertyError(object, propertyName, `"${name}" is not used in the configuration "${this.configuration}"`);
    }

    getWidgetDataItemIndex(widget: Component, propertyName: string): number {
        return this.references.getDataItemIndex(widget, propertyName);
    }

    getWidgetActionIndex(widget: Component, name: string): number {
        return this.references.getActionIndex(widget, name);
    }

    getStyleIndex(object: QelObject, propertyName: string): number {
        return this.styles.getIndex(object, propertyName);
    }

    getFontIndex(object: QelObject, propertyName: string): number {
        return this.references.getResourceIndex(this.lists.fonts, findFont, 'font', object, propertyName);
    }

    getBitmapIndex(object: QelObject, propertyName: string): number {
        return this.references.getResourceIndex(this.lists.bitmaps, findBitmap, 'bitmap', object, propertyName);
    }

    getColorIndex(object: QelObject, propertyName: string): number {
        // Names of project colours stay: themes change what they mean.
        const color = object instanceof Style ? object.getStyleProperty(propertyName, false) : getProperty(object, propertyName);
        // A colour that is not set counts as "transparent", so the table is asked for a text in
        // any case.
        return this.colors.getIndex(String(color ?? 'transparent'));
    }

    writeWidget(writer: ImageWriter, widget: QelObject): void {
        // Without "this" the name means the imported function, not this method, so the call does
        // not repeat itself.
        writeWidget(this, writer, widget);
    }

    // Messages

    private reportAt(component: Component, propertyName: string | undefined, text: string): void {
        // Only undefined leads to the component as a whole; an empty property name would still be
        // reported as a property.
        if (propertyName === undefined) this.reportError(component, text);
        else this.reportPropertyError(component, propertyName, text);
    }
}
