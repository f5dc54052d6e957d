/*
 * Turns the text of a SCPI component into parts for a built flow, checks that text in the editor,
 * and fits older JSON to the present form on loading. Building, checking and loading each run
 * parseScpi anew and go by the tag of a part: plain text, an expression to send, or a query whose
 * answer is assigned. The three agree on tags and braces, so a change to how one of them reads a
 * part has to reach the others. The class info ties them together through its hooks and must be
 * registered under the class name.
 */
import {
    parseScpi,
    SCPI_PART_EXPR,
    SCPI_PART_QUERY_WITH_ASSIGNMENT,
    SCPI_PART_STRING,
    type ScpiPart
} from '../../../base/common/scpi-parser.ts';
import { COMPONENT_TYPE_SCPI_ACTION } from '../../../flow/common/component-type-ids.ts';
import { checkAssignableExpression, checkExpression, type OnWarning } from '../../../flow/common/expression/expression.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, type JsonObject, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isDashboardProject, isNotDashboardProject } from '../../../project/common/project/project-types.ts';
import { StepActionComponent } from '../step-action-component.ts';

/**
 * Looks at the first character alone and then cuts both ends, so a text that opens with a brace
 * must also close with one: `{voltage}` becomes `voltage`, while a bare `voltage` stays as it is.
 */
const withoutBraces = (text: string) => (text.startsWith('{') ? text.slice(1, -1) : text);

const SCPI_HELP = 'Braces send a value: VOLT {voltage}. An equals sign takes an answer: voltage = MEAS:VOLT?';

/** Sends commands to an instrument, and assigns its answers. */
export class SCPIActionComponent extends StepActionComponent {
    declare instrument?: string;
    declare scpi?: string;
    declare timeout?: string;
    declare delay?: string;

    override getBody(): string | undefined {
        return this.scpi;
    }

    /**
     * Writes a tag byte for each part, followed by what that tag calls for: length and characters,
     * a compiled expression, or an assignable expression. Parts with other tags consist of the tag
     * byte alone. A reader can tell where a part ends only from its tag, so the order of these
     * writes is part of the format.
     */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        let parts: ScpiPart[] = [];
        try {
            parts = parseScpi(this.scpi ?? '');
        } catch (error) {
            // The list of parts is still empty here, so a text that can't be parsed is reported
            // and adds no bytes.
            assets.reportError(this, (error as Error).message);
        }
        for (const { tag, value = '' } of parts) {
            writer.writeUint8(tag);
            if (tag === SCPI_PART_STRING) {
                // Parts have varying lengths, so the 16-bit length can fall on an odd offset and
                // is written without alignment. It counts UTF-16 units, as the loop below does;
                // for `VOLT ` that is 5, followed by 5 bytes.
                writer.writeUint16NonAligned(value.length);
                for (let i = 0; i < value.length; i++) writer.writeUint8(value.charCodeAt(i));
            } else if (tag === SCPI_PART_EXPR) assets.writeExpression(writer, this, withoutBraces(value));
            else if (tag === SCPI_PART_QUERY_WITH_ASSIGNMENT) assets.writeAssignableExpression(writer, this, withoutBraces(value));
        }
    }

    static override classInfo: ClassInfo<SCPIActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_SCPI_ACTION,
        properties: [
            makeExpressionProperty({ name: 'instrument', propertyGridGroup: 'specific', hideInPropertyGrid: isNotDashboardProject }, 'object:Instrument'),
            {
                ...makeExpressionProperty({ name: 'scpi', propertyGridGroup: 'specific', flowProperty: 'scpi-template-literal', formText: SCPI_HELP }, 'any'),
                type: PropertyType.MultilineText,
                getInstrumentId
            },
            makeExpressionProperty({ name: 'timeout', displayName: 'Timeout (ms)', propertyGridGroup: 'specific' }, 'integer'),
            makeExpressionProperty(
                { name: 'delay', displayName: 'Delay (ms)', formText: 'Minimum delay between commands.', propertyGridGroup: 'specific' },
                'integer'
            )
        ],
        defaultValue: { timeout: 'null', delay: 'null' },
        // The instrument is named only in dashboard projects, since its property is hidden in the
        // others and a value left there would mislead.
        label: component => (isDashboardProject(component) && component.instrument ? `SCPI ${component.instrument}` : 'SCPI'),
        icon: 'material:settings_input_component',
        componentPaletteGroupName: 'Instrument',
        componentPaletteLabel: 'SCPI',
        componentHeaderColor: '#FDD0A2',
        enabledInComponentPalette: projectType => projectType !== 'lvgl' && projectType !== 'qel-gui-lite',
        // Runs on the raw JSON before the component exists. Connectors are derived only if neither
        // list is present, so lists that were saved are not overwritten. The defaults are the
        // expression text `null`, not the value, and replace only what is null or undefined.
        beforeLoadHook: (_component, json) => {
            if (json.scpi && !json.customInputs && !json.customOutputs) addConnectors(json);
            json.timeout ??= 'null';
            json.delay ??= 'null';
        },
        check: (component, messages) => checkScpi(component, messages)
    });
}
registerClass('SCPIActionComponent', SCPIActionComponent);

/** In older files the text alone tells which inputs and outputs there are. */
function addConnectors(json: JsonObject): void {
    // If parsing fails, both lists are still set, as empty arrays. These are truthy, so JSON that
    // has them once is not sent through here again by the load hook.
    let parts: ScpiPart[] = [];
    try {
        parts = parseScpi(json.scpi);
    } catch {
        // It has none, then.
    }
    // A name used several times must give a single connector: parts `{a}`, `{b}`, `{a}` give `a`
    // and `b`, in the order in which they first appear. The assertion on the value relies on parts
    // of these two kinds having one.
    const namesOf = (kind: ScpiPart['tag']) => [...new Set(parts.filter(({ tag }) => tag === kind).map(({ value }) => withoutBraces(value!)))];
    json.customInputs = namesOf(SCPI_PART_EXPR).map(name => ({ name, type: 'string' }));
    json.customOutputs = namesOf(SCPI_PART_QUERY_WITH_ASSIGNMENT).map(name => ({ name, type: 'any' }));
}

function checkScpi(component: SCPIActionComponent, messages: Message[]): void {
    const report = (what: string, reason: string) => void messages.push(propertyMessage(component, 'scpi', `Invalid ${what}: ${reason}`));
    const warn: OnWarning = ({ message }) => void messages.push(propertyMessage(component, 'scpi', message, MessageType.WARNING));
    // Turns a thrown error into a message. The calls are nested: the inner ones catch a bad
    // expression, so the loop goes on to the parts after it, while the outer one catches a failure
    // of the parser itself, which ends the check.
    const check = (what: string, work: () => void) => {
        try {
            work();
        } catch (error) {
            report(what, (error as Error).message);
        }
    };
    check('SCPI', () => {
        for (const { tag, value = '' } of parseScpi(component.scpi ?? '')) {
            if (tag === SCPI_PART_EXPR) check('expression', () => checkExpression(component, withoutBraces(value), warn));
            else if (tag === SCPI_PART_QUERY_WITH_ASSIGNMENT)
                check('assignable expression', () => checkAssignableExpression(component, withoutBraces(value)));
            // Commands have one byte for each character.
            const wide = tag === SCPI_PART_STRING && /[^\0-\u00FF]/u.exec(value);
            // Names the first such character of a part. With the `u` flag a surrogate pair matches
            // as one character, so the message shows it whole. `µ` (U+00B5) still fits into a
            // byte, `Ω` (U+03A9) doesn't.
            if (wide) report('SCPI', `the character "${wide[0]}" can not be sent`);
        }
    });
}

/** That of the variable which the component names, as the last run has left it. */
function getInstrumentId(component: SCPIActionComponent): string | undefined {
    const project = getProject(component);
    // The text of the property is handed over as a name and isn't evaluated.
    const variable = component.instrument ? findVariable(project, component.instrument) : undefined;
    const { runtimeSettings } = project._store as { runtimeSettings?: { getVariableValue(variable: unknown): unknown } };
    if (!variable || (variable as unknown as { type: string }).type !== 'object:Instrument') return undefined;
    // Settings that are absent, a variable without a value and an id that is no string all end as
    // undefined, so callers have one case to handle.
    const id = (runtimeSettings?.getVariableValue(variable) as { id?: unknown } | undefined)?.id;
    return typeof id === 'string' ? id : undefined;
}
