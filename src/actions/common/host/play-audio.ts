/*
 * Loads the bytes of a sound through the main process and hands them to the page to play. The step
 * checks its property, starts the loading and lets the sequence go on in the same call. Loading
 * and playing then run beside the flow, and a failure there reaches the console instead of the
 * flow.
 */
import { getFileName } from '../../../base/common/file-names.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { flowFilesService } from '../files/flow-files-service.ts';
import { httpService } from '../network/http-service.ts';
import { mainProcess } from '../outside/main-process.ts';
import { pageAccess } from '../outside/page-access.ts';
import { readWhole } from '../outside/whole-content.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Plays a sound from a file or an address, and goes on at once. */
export class PlayAudioActionComponent extends StepActionComponent {
    declare audioFile: string;

    override getBody(): string | undefined {
        // Works on the text of the expression, which isn't evaluated here; an empty one is
        // returned as it is.
        return this.audioFile && getFileName(this.audioFile);
    }

    static override classInfo: ClassInfo<PlayAudioActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        properties: [makeExpressionProperty({ name: 'audioFile', propertyGridGroup: 'specific' }, 'string')],
        icon: 'material:volume_up',
        componentHeaderColor: '#C9E9D2',
        enabledInComponentPalette: projectType => projectType === 'dashboard'
    });
}
registerClass('PlayAudioActionComponent', PlayAudioActionComponent);

/**
 * A place that begins with `http:` or `https:`, in capitals or not, is requested over the network;
 * anything else, such as `sounds/beep.wav`, is read as a file.
 */
async function readSound(place: string): Promise<Uint8Array> {
    const stream = mainProcess().openStream();
    const read = /^https?:/i.test(place)
        ? mainProcess().client(httpService).request({ method: 'GET', url: place, headers: [] }, stream.id)
        : mainProcess().client(flowFilesService).read(place, 'binary', stream.id);
    // Waiting for both together lets a failed request reject at once, even if the stream were
    // never to end.
    const [bytes] = await Promise.all([readWhole(stream), read]);
    return bytes;
}

registerExecution(PlayAudioActionComponent, context => {
    const place: unknown = context.evalProperty('audioFile');
    if (!place) throw new Error('Invalid Audio file property');
    // `playSound` is passed on without its object, so it has to work without `this`.
    readSound(String(place))
        .then(pageAccess().playSound)
        .catch(error => console.error('Error loading audio:', error));
    context.propagateValueThroughSeqout();
});
