/*
 * Records from a microphone or camera and publishes the state as MobX observables. `open` leads
 * through `followDevices` to `selectDevice`, which asks for a stream and wraps it in a
 * `MediaRecorder`; that recorder's events drive the clock and deliver the finished `blob`. The
 * same path is taken when devices come or go, and when a recording ends because its device was
 * lost. Whoever calls `open` must call `close`, which removes the listener and switches the device
 * off.
 */
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { readViewText, writeViewText } from '../../../ui/browser/view-state.ts';

export const MAX_AUDIO_DURATION = 3_600_000;
export const MAX_VIDEO_DURATION = 300_000;

const TICK = 10;

/** A recording with the microphone, or with a camera and the microphone. */
export class MediaRecording {
    readonly isVideo: boolean;
    /** The microphones or the cameras. */
    devices: readonly MediaDeviceInfo[] = [];
    selectedDeviceId = '';
    /** None until the chosen device may be used. */
    mediaRecorder: MediaRecorder | undefined = undefined;
    recording = false;
    paused = false;
    /** Milliseconds recorded so far, without pauses. */
    duration = 0;
    /** The finished recording; it stays until the next one begins. */
    blob: Blob | undefined = undefined;
    /** Why the chosen device can't be used. */
    error: string | undefined = undefined;
    private clock: ReturnType<typeof setInterval> | undefined;
    /**
     * The time up to which `duration` has been counted, by `performance.now()`.
     */
    private lastTick = 0;
    /** Changes with every choice of a device: what was asked for an earlier one comes too late. */
    private choice = 0;
    private isClosed = false;

    constructor(isVideo: boolean) {
        this.isVideo = isVideo;
        makeObservable(this, {
            devices: observableRef,
            selectedDeviceId: observable,
            mediaRecorder: observableRef,
            recording: observable,
            paused: observable,
            duration: observable,
            blob: observableRef,
            error: observable,
            start: action,
            stop: action,
            pause: action,
            resume: action
        });
    }

    /** Opens the device that was used last, or the first one. */
    async open(): Promise<void> {
        navigator.mediaDevices.addEventListener('devicechange', this.followDevices);
        await this.followDevices();
    }

    /** Gives the device back. A running recording is lost. */
    close(): void {
        // `open` may still be waiting for the list of devices; the flag keeps it from switching
        // one on afterwards.
        this.isClosed = true;
        navigator.mediaDevices.removeEventListener('devicechange', this.followDevices);
        this.releaseDevice();
    }

    async selectDevice(deviceId: string): Promise<void> {
        this.releaseDevice();
        // Taken after `releaseDevice` has raised the number, so it stands for this call. A later
        // choice or `close` raises it again.
        const { choice } = this;
        runInAction(() => (this.selectedDeviceId = deviceId));
        if (deviceId) writeViewText(this.deviceKey, deviceId);
        // `exact` makes the request fail rather than bring a different device. Before permission
        // is given browsers may report empty ids; then any device will do, and `useStream` takes
        // the id from the track.
        const device = deviceId ? { deviceId: { exact: deviceId } } : true;
        try {
            const stream = await navigator.mediaDevices.getUserMedia(this.isVideo ? { audio: true, video: device } : { audio: device });
            // The stream was granted too late and nobody else holds it, so its tracks are stopped
            // here, or the device would stay on.
            if (choice !== this.choice) return stopTracks(stream);
            this.useStream(stream);
            // Only now the browser tells the names of the devices and which one this is.
            if (!deviceId) await this.listDevices();
        } catch (error) {
            if (choice === this.choice) runInAction(() => (this.error = `The following error occurred: ${(error as Error).message || error}`));
        }
    }

    start(): void {
        // A `MediaRecorder` throws when it's started twice.
        if (!this.mediaRecorder || this.recording) return;
        this.mediaRecorder.start();
        this.blob = undefined;
        this.recording = true;
        this.paused = false;
    }

    stop(): void {
        // Further calls do nothing. They happen, because the clock ticks on past the limit until
        // `onstop` arrives.
        if (this.recording) this.mediaRecorder?.stop();
        this.recording = false;
    }

    pause(): void {
        this.mediaRecorder?.pause();
        this.paused = true;
    }

    resume(): void {
        this.mediaRecorder?.resume();
        this.paused = false;
    }

    private get deviceKey(): string {
        return this.isVideo ? 'selected_video_device' : 'selected_audio_device';
    }

    private readonly followDevices = async (): Promise<void> => {
        await this.listDevices();
        // Choosing a device would release the one that is recording. If that one was lost,
        // `onstop` comes back here.
        if (this.isClosed || this.recording) return;
        const isPresent = this.devices.some(({ deviceId }) => deviceId === this.selectedDeviceId);
        // The event tells of other devices too; a stream that still works is left alone.
        if (isPresent && this.mediaRecorder?.stream.active) return;
        const last = readViewText(this.deviceKey);
        const device = this.devices.find(({ deviceId }) => deviceId === last) ?? this.devices[0];
        if (device) await this.selectDevice(device.deviceId);
        else this.releaseDevice();
    };

    private async listDevices(): Promise<void> {
        const kind = this.isVideo ? 'videoinput' : 'audioinput';
        const devices = await navigator.mediaDevices.enumerateDevices();
        runInAction(() => (this.devices = devices.filter(device => device.kind === kind)));
    }

    private useStream(stream: MediaStream): void {
        const recorder = new MediaRecorder(stream, { mimeType: this.isVideo ? 'video/webm;codecs=vp8,opus' : 'audio/webm;codecs=opus' });
        let chunks: Blob[] = [];
        // `duration` begins anew when the recorder really starts, not when it's asked to.
        recorder.onstart = action(() => {
            chunks = [];
            this.duration = 0;
            this.startClock();
        });
        recorder.onpause = this.stopClock;
        recorder.onresume = this.startClock;
        recorder.ondataavailable = ({ data }) => void chunks.push(data);
        // This also comes when the device is unplugged, and soon after it was given back.
        recorder.onstop = action(() => {
            this.blob = new Blob(chunks, { type: recorder.mimeType });
            // A recorder that was released or replaced must not touch the clock and the flags of
            // its successor.
            if (recorder !== this.mediaRecorder) return;
            this.stopClock();
            this.recording = false;
            if (!stream.active) void this.followDevices();
        });
        runInAction(() => {
            this.mediaRecorder = recorder;
            this.selectedDeviceId ||= (this.isVideo ? stream.getVideoTracks() : stream.getAudioTracks())[0]?.getSettings().deviceId ?? '';
        });
    }

    private readonly startClock = (): void => {
        this.lastTick = performance.now();
        this.clock = setInterval(this.tick, TICK);
    };

    private readonly stopClock = (): void => {
        // In a pause the clock is stopped already. Another tick would count the time since then,
        // which is the pause itself.
        if (this.clock === undefined) return;
        clearInterval(this.clock);
        // Cleared before the last tick, which adds the time since the previous one and may itself
        // call `stop`.
        this.clock = undefined;
        this.tick();
    };

    private readonly tick = action((): void => {
        const now = performance.now();
        // Adds the time that has really passed, since intervals can be late: a tick after 35 ms
        // adds 35, not 10.
        this.duration += now - this.lastTick;
        this.lastTick = now;
        if (this.duration >= (this.isVideo ? MAX_VIDEO_DURATION : MAX_AUDIO_DURATION)) this.stop();
    });

    private releaseDevice(): void {
        // Makes requests still under way outdated, so that their streams are stopped on arrival
        // and their errors are not shown.
        this.choice++;
        // Must come before `mediaRecorder` is cleared, as the stream is reached through it.
        if (this.mediaRecorder) stopTracks(this.mediaRecorder.stream);
        this.stopClock();
        runInAction(() => Object.assign(this, { mediaRecorder: undefined, recording: false, paused: false, error: undefined }));
    }
}

const stopTracks = (stream: MediaStream): void => stream.getTracks().forEach(track => track.stop());
