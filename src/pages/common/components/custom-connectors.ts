import { variableTypeProperty } from '../../../flow/common/types/value-type-property.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ComponentInput, ComponentOutput } from './connectors.ts';

/** An input that the user has added to a component; it serves as its own connector record. */
export class CustomInput extends QelObject implements ComponentInput {
    declare name: string;
    declare type: string;

    get isSequenceInput(): boolean {
        return false;
    }

    get isOptionalInput(): boolean {
        return false;
    }

    static override classInfo: ClassInfo<CustomInput> = makeClassInfo({
        properties: [{ name: 'name', type: PropertyType.String }, variableTypeProperty]
    });
}
registerClass('CustomInput', CustomInput);

export class CustomOutput extends QelObject implements ComponentOutput {
    declare name: string;
    declare type: string;

    get isSequenceOutput(): boolean {
        return false;
    }

    get isOptionalOutput(): boolean {
        return false;
    }

    static override classInfo: ClassInfo<CustomOutput> = makeClassInfo({
        properties: [{ name: 'name', type: PropertyType.String }, variableTypeProperty]
    });
}
registerClass('CustomOutput', CustomOutput);
