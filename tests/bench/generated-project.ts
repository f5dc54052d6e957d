import { type ClassInfo, type JsonObject, makeClassInfo } from '../../src/project/common/model/class-info.ts';
import { findClass, registerClass } from '../../src/project/common/model/class-registry.ts';
import { PropertyType } from '../../src/project/common/model/property-type.ts';
import { QelObject } from '../../src/project/common/model/qel-object.ts';

const TEXTS = ['data', 'text', 'style', 'description', 'tooltip'] as const;
const NUMBERS = ['left', 'top', 'width', 'height', 'angle', 'opacity'] as const;

/** An object with 15 properties, as widgets have them. */
export class GeneratedWidget extends QelObject {
    declare type: string;
    declare name: string;
    declare left: number;
    declare top: number;
    declare width: number;
    declare height: number;
    declare angle: number;
    declare opacity: number;
    declare data: string;
    declare text: string;
    declare style: string;
    declare description: string;
    declare tooltip: string;
    declare isVisible: boolean;
    declare outputs: GeneratedWidget[];

    static override classInfo: ClassInfo<GeneratedWidget> = makeClassInfo({
        properties: [
            { name: 'type', type: PropertyType.String },
            { name: 'name', type: PropertyType.String },
            ...NUMBERS.map(name => ({ name, type: PropertyType.Number })),
            ...TEXTS.map(name => ({ name, type: PropertyType.String })),
            { name: 'isVisible', type: PropertyType.Boolean },
            { name: 'outputs', type: PropertyType.Array, typeClass: GeneratedWidget }
        ],
        check: (widget, messages) => void (widget.name || messages.push())
    });
}

class GeneratedPage extends QelObject {
    declare name: string;
    declare components: GeneratedWidget[];

    static override classInfo: ClassInfo<GeneratedPage> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'components', type: PropertyType.Array, typeClass: GeneratedWidget }
        ]
    });
}

/** The text of a project of that many widgets on a hundred pages, about 600 characters each. */
export function generateProject(count: number): string {
    if (!findClass('Page')) registerClass('Page', GeneratedPage);
    registerClass('GeneratedWidget', GeneratedWidget);
    const userPages = Array.from({ length: 100 }, (_, page) => ({
        objID: crypto.randomUUID(),
        name: `Page ${page}`,
        components: Array.from({ length: count / 100 }, (_, i) => generateWidget(page * 1000 + i))
    }));
    const general = { objID: crypto.randomUUID(), projectType: 'dashboard', projectVersion: 'v3' };
    return JSON.stringify({ settings: { general }, userPages }, undefined, 2);
}

function generateWidget(number: number): JsonObject {
    return {
        objID: crypto.randomUUID(),
        type: 'TextWidget',
        name: `widget_${number}`,
        ...Object.fromEntries(NUMBERS.map((name, i) => [name, number * i])),
        ...Object.fromEntries(TEXTS.map(name => [name, `${name} of the widget with the number ${number}`])),
        isVisible: true,
        outputs: []
    };
}
