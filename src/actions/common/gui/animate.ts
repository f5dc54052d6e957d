/*
 * Defines the step that moves the page's timeline, with from, to and speed kept as expression
 * texts of type float. The class info describes the properties and their defaults, getBody sums
 * them up on the canvas, and the load hook fills in what a stored step leaves out.
 */
import { COMPONENT_TYPE_ANIMATE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { guiLook } from './gui-look.ts';

/**
 * An expression that flows evaluate, and also a marker: getBody compares it letter for letter.
 */
const CURRENT_POSITION = 'Flow.pageTimelinePosition()';

/** Plays the timeline of the page from one position to another. */
export class AnimateActionComponent extends StepActionComponent {
    /** In seconds. */
    declare from: string;
    declare to: string;
    declare speed: string;

    override getBody(): string {
        // The defaults stay hidden. From 0 to 2 at speed 0.5 reads "From: 0 s, To: 2 s, Speed:
        // 0.5", while the current position and speed 1 leave just "To: 2 s".
        const from = this.from === CURRENT_POSITION ? '' : `From: ${this.from ?? ''} s, `;
        return `${from}To: ${this.to ?? ''} s${this.speed === '1' ? '' : `, Speed: ${this.speed ?? ''}`}`;
    }

    static override classInfo: ClassInfo<AnimateActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_ANIMATE_ACTION,
        properties: (['from', 'to', 'speed'] as const).map(name => makeExpressionProperty({ name, propertyGridGroup: 'specific' }, 'float')),
        defaultValue: { from: CURRENT_POSITION, speed: '1' },
        icon: 'material:animation',
        enabledInComponentPalette: isNotForLiteProjects,
        beforeLoadHook: (_component, json) => {
            // A stored time takes the place of to, even where both are given.
            const time = takeKey(json, 'time');
            if (time !== undefined) json.to = time;
            json.from ??= CURRENT_POSITION;
            json.speed ??= '1';
        }
    });
}
registerClass('AnimateActionComponent', AnimateActionComponent);
