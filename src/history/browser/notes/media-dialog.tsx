/*
 * Shows a dialog in which the user records sound or video, listens to the result and adds it. All
 * state lives in one `MediaRecording`, which the dialog opens when it's mounted and closes when it
 * goes; the components below it are observers that read this object and call its methods. A
 * finished recording becomes its `blob`, which enables the Add button, and `finish` turns that
 * into the JSON text and the bytes that `keep` receives.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { formatDurationWithParam } from '../../../base/common/durations.ts';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { useCloseQuestion } from '../../../ui/browser/dialog/use-close-question.ts';
import { LevelDisplay } from './level-display.tsx';
import { MediaPlayer } from './media-player.tsx';
import { MediaRecording } from './media-recording.ts';
import type { Keep } from './note-dialog.tsx';
import './media-dialog.css';

/** As it stands in the row of a recording. */
export interface RecordedMedia {
    /** JSON text with the `mimeType`. */
    message: string;
    data: Uint8Array;
}

export const showAddAudioDialog = (keep: Keep<RecordedMedia>): void => void showDialog(<MediaDialog isVideo={false} keep={keep} />);

export const showAddVideoDialog = (keep: Keep<RecordedMedia>): void => void showDialog(<MediaDialog isVideo keep={keep} />);

/**
 * The recording is made in the initializer of `useState`, so that later renderings go on with the
 * same object. The effect's cleanup must close it, or the microphone or camera would stay switched
 * on after the dialog has gone.
 */
const MediaDialog = observer(function MediaDialog({ isVideo, keep }: { isVideo: boolean; keep: Keep<RecordedMedia> }) {
    const [recording] = useState(() => new MediaRecording(isVideo));
    useEffect(() => {
        void recording.open();
        return () => recording.close();
    }, [recording]);
    // Something can be lost while a recording runs and also once it's finished but not added, so
    // both count.
    const mayDismiss = useCloseQuestion(() => recording.recording || recording.blob !== undefined, 'Discard the recording?');
    const finish = async () => {
        // It's there, since the button is enabled by the same `blob`. If `keep` fails, the error
        // passes through and `true` is not returned.
        const blob = recording.blob!;
        await keep({ message: JSON.stringify({ mimeType: blob.type }), data: new Uint8Array(await blob.arrayBuffer()) });
        return true;
    };
    return (
        <Dialog
            title={isVideo ? 'Record Video' : 'Record Audio'}
            backdrop="static"
            mayDismiss={mayDismiss}
            okButtonText="Add"
            okEnabled={() => recording.blob !== undefined}
            onOk={finish}
        >
            <div className="media-dialog">
                <DeviceList recording={recording} />
                {recording.error ? <AlertDanger>{recording.error}</AlertDanger> : <Recorder recording={recording} />}
            </div>
        </Dialog>
    );
});

/**
 * The list is locked during a recording, because choosing a device releases the current one and
 * would end it. Browsers leave the labels empty until the device may be used; the first camera is
 * then called "Camera 1".
 */
const DeviceList = observer(function DeviceList({ recording }: { recording: MediaRecording }) {
    const { isVideo, devices } = recording;
    const kind = isVideo ? 'Camera' : 'Microphone';
    return (
        <select
            aria-label={kind}
            value={recording.selectedDeviceId}
            disabled={recording.recording || devices.length === 0}
            onChange={event => void recording.selectDevice(event.target.value)}
        >
            {devices.length === 0 && <option value="">No {kind.toLowerCase()} found</option>}
            {devices.map(({ deviceId, label }, index) => (
                <option key={deviceId} value={deviceId}>
                    {label || `${kind} ${index + 1}`}
                </option>
            ))}
        </select>
    );
});

/**
 * The recorder and the finished recording are shown independently: after a stop the device stays
 * open, so the live picture and the level remain above the player, ready for another try. Without
 * a recorder the controls are still there, with Start disabled.
 */
const Recorder = observer(function Recorder({ recording }: { recording: MediaRecording }) {
    const { mediaRecorder, blob } = recording;
    return (
        <>
            {mediaRecorder && recording.isVideo && <LiveView stream={mediaRecorder.stream} />}
            {mediaRecorder && <LevelDisplay stream={mediaRecorder.stream} />}
            <Controls recording={recording} />
            {blob && <MediaPlayer mimeType={blob.type} source={blob} />}
        </>
    );
});

/** What the camera sees now. */
function LiveView({ stream }: { stream: MediaStream }) {
    const video = useRef<HTMLVideoElement>(null);
    // A stream can't be given as an address in `src`, so it is assigned to the element. `void`
    // keeps the effect from returning the stream as if it were a cleanup function.
    useEffect(() => void (video.current!.srcObject = stream), [stream]);
    // Muted, because the stream has the microphone's sound too, which the speakers would feed back
    // into the recording.
    return <video ref={video} className="media-player" muted autoPlay playsInline aria-label="Camera" />;
}

/**
 * `recording` stays true during a pause, so Stop remains within reach and only the button beside
 * it changes between Pause and Resume.
 */
const Controls = observer(function Controls({ recording }: { recording: MediaRecording }) {
    if (!recording.recording) {
        return (
            <div className="media-controls">
                <Control text="Start" icon="radio_button_checked" isRed enabled={!!recording.mediaRecorder} onClick={() => recording.start()} />
            </div>
        );
    }
    return (
        <div className="media-controls">
            <Control text="Stop" icon="stop" onClick={() => recording.stop()} />
            {recording.paused ? (
                <Control text="Resume" icon="play_circle_filled" isRed onClick={() => recording.resume()} />
            ) : (
                <Control text="Pause" icon="pause" onClick={() => recording.pause()} />
            )}
            <Elapsed recording={recording} />
        </div>
    );
});

/**
 * A control is enabled unless told otherwise, and `isRed` has no effect on a disabled one.
 */
interface ControlProps {
    text: string;
    icon: string;
    isRed?: boolean;
    enabled?: boolean;
    onClick: () => void;
}

/** Once it's pressed, another control takes its place, which the second press of a double click doesn't mean. */
const Control = ({ text, icon, isRed, enabled = true, onClick }: ControlProps) => (
    <ButtonAction
        text={text}
        title={`${text} recording`}
        icon={`material:${icon}`}
        iconStyle={isRed && enabled ? { color: 'var(--danger)' } : undefined}
        enabled={enabled}
        onClick={({ detail }) => detail < 2 && onClick()}
    />
);

/** By itself, since it changes all the time. */
const Elapsed = observer(function Elapsed({ recording }: { recording: MediaRecording }) {
    return <span className="media-elapsed">{formatDurationWithParam(recording.duration, 'mm:ss.SS')}</span>;
});
