import { COMPONENT_TYPE_MQTT_EVENT } from '../../../flow/common/component-type-ids.ts';
import { getValueType, FLOW_VALUE_TYPE_INT32 } from '../../../flow/common/types/flow-value-codes.ts';
import { getStructTypeNameFromType, hasOwnForm, isStructType } from '../../../flow/common/types/value-type-names.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { FlowNumbers } from '../assets/flow-numbers.ts';
import type { RecordWriter } from './data-buffer.ts';

/*
 * What a computer reads in the map of an image. Devices of LVGL projects have only the image, so it stands there too, behind everything
 * that other readers know.
 */

/** The engine in C++ takes only images with the same number as its own: to be counted up when it needs something new. */
export const DEVICE_RECORDS_VERSION = 2;

export const hasDeviceRecords = ({ project: { projectTypeTraits } }: Assets): boolean => projectTypeTraits.isLVGL && projectTypeTraits.hasFlowSupport;

/** At the end of the root: the structures of the project with the names of their fields, and the texts of JSON values. */
export function writeDeviceTypes(assets: Assets, writer: RecordWriter): void {
    if (!hasDeviceRecords(assets)) return;
    const { constants, typesStore, usedParts } = assets;
    // Of the structures that every project has, devices only make messages. Which components there are is known when the flows are written.
    const isKnown = (type: string) => (type === 'struct:$MQTTMessage' ? usedParts.components.has(COMPONENT_TYPE_MQTT_EVENT) : isStructType(type) && !type.startsWith('struct:$'));
    writer.writeFutureArray(() => {
        const structures = Object.values(typesStore.types).flatMap(type => (type.kind === 'object' && isKnown(type.valueType) ? type : []));
        writer.writeArray(structures, ({ valueType, fields }) => {
            writer.writeUint32(assets.getTypeIndex(valueType));
            writer.writeObjectOffset(() => writer.writeString(getStructTypeNameFromType(valueType)));
            writer.writeNumberArray(fields, ({ name, valueType: fieldType }) => {
                writer.writeObjectOffset(() => writer.writeString(name));
                writer.writeUint32(Math.max(assets.getTypeIndex(fieldType), 0));
                writer.writeInt32(getValueType(fieldType) === FLOW_VALUE_TYPE_INT32 ? Number(typesStore.values.getDefaultValue(fieldType)) | 0 : 0);
            });
        });
    });
    // Variables that are written later may have further ones.
    writer.writeFutureArray(() => writer.writeArray(constants.jsonValues, value => writer.writeString(JSON.stringify(value ?? null))));
}

/** The inputs that bring what arrives into the form of their type. */
export function findTypedInputs(assets: Assets, { componentInputs, project }: FlowNumbers): { index: number; typeIndex: number }[] {
    const inputs = componentInputs.flatMap(({ input: { type } }, index) => (hasOwnForm(type) ? { index, typeIndex: assets.getTypeIndex(project.toMainType(type)) } : []));
    return inputs.filter(({ typeIndex }) => typeIndex >= 0);
}

/** At the end of a flow: the types of such inputs, and the component that takes errors. */
export function writeFlowForDevices(assets: Assets, writer: RecordWriter, numbers: FlowNumbers, errorCatcher = -1): void {
    writer.writeFutureArray(() =>
        writer.writeNumberArray(findTypedInputs(assets, numbers), ({ index, typeIndex }) => {
            writer.writeUint16(index);
            writer.writeUint16(0);
            writer.writeUint32(typeIndex);
        })
    );
    writer.writeInt32(errorCatcher);
}
