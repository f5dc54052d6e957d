/*
 * Tests `MediaRecording` without a browser: the recorder, the devices, the storage and the clock
 * are replaced by fakes. The fake recorder calls the handlers that the class has set on it, and
 * the tests move the time on by hand, so durations can be compared exactly. Most tests begin with
 * `open`, which resolves when a device has been chosen and asked for.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MAX_VIDEO_DURATION, MediaRecording } from './media-recording.ts';

/** Tells of each step as the browser's recorder does. */
class Recorder {
    mimeType = 'video/webm';
    constructor(readonly stream: unknown) {}
    start = () => this.tell('onstart');
    pause = () => this.tell('onpause');
    resume = () => this.tell('onresume');
    /**
     * The data comes before the stop, as in a browser, since the blob is put together in `onstop`.
     * Here both arrive within the call, while a browser sends them later.
     */
    stop = () => this.tell('ondataavailable', { data: new Blob(['abc']) }).tell('onstop');
    private tell(name: string, event = {}): this {
        (this as unknown as Record<string, (event: object) => void>)[name]!(event);
        return this;
    }
}

const camera = (deviceId: string) => ({ kind: 'videoinput', deviceId, label: deviceId });
const track = { stop: vi.fn(), getSettings: () => ({}) };
const mediaDevices = {
    addEventListener: vi.fn(),
    removeEventListener: vi.fn(),
    enumerateDevices: vi.fn(async () => [{ kind: 'audioinput', deviceId: 'microphone' }, camera('left'), camera('right')]),
    getUserMedia: vi.fn(async (_constraints: MediaStreamConstraints) => ({ active: true, getTracks: () => [track] }))
};
const stored = new Map<string, string>();

beforeEach(() => {
    // Durations are differences of `performance.now()`, so that clock has to move together with
    // the faked interval.
    vi.useFakeTimers();
    vi.stubGlobal('navigator', { mediaDevices });
    vi.stubGlobal('MediaRecorder', Recorder);
    vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem: (key: string, text: string) => stored.set(key, text) });
});

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    // Forgets the calls but keeps the implementations given to `vi.fn`.
    vi.clearAllMocks();
});

async function open(): Promise<MediaRecording> {
    const recording = new MediaRecording(true);
    await recording.open();
    return recording;
}

test('pauses are no part of the duration, also when it is stopped in one', async () => {
    const recording = await open();
    recording.start();
    vi.advanceTimersByTime(1000);
    recording.pause();
    vi.advanceTimersByTime(5000);
    recording.resume();
    vi.advanceTimersByTime(500);
    recording.pause();
    vi.advanceTimersByTime(5000);
    // The clock already stands still here. Were it read once more, the 5000 ms of the second pause
    // would be added to 1000 + 500.
    recording.stop();
    expect(recording.duration).toBe(1500);
    expect(await recording.blob!.text()).toBe('abc');
    recording.start();
    expect(recording).toMatchObject({ duration: 0, blob: undefined });
});

test('a video ends by itself after five minutes', async () => {
    const recording = await open();
    recording.start();
    // One tick of 10 ms is left, at 299,990 of 300,000 ms; the next one reaches the limit and
    // stops the recorder.
    vi.advanceTimersByTime(MAX_VIDEO_DURATION - 10);
    expect(recording.recording).toBe(true);
    vi.advanceTimersByTime(10);
    expect(recording).toMatchObject({ recording: false, duration: MAX_VIDEO_DURATION });
    expect(recording.blob!.type).toBe('video/webm');
});

test('the camera that was used last is used again while it is there', async () => {
    const first = await open();
    expect(first.selectedDeviceId).toBe('left');
    await first.selectDevice('right');
    // Opening the first camera had nothing to release, so the one call comes from the change to
    // the other.
    expect(track.stop).toHaveBeenCalledOnce();
    expect((await open()).selectedDeviceId).toBe('right');
    expect(mediaDevices.getUserMedia).toHaveBeenLastCalledWith({ audio: true, video: { deviceId: { exact: 'right' } } });
    // The stored camera is missing from this list, so the first one present is taken.
    mediaDevices.enumerateDevices.mockResolvedValueOnce([camera('left')]);
    expect((await open()).selectedDeviceId).toBe('left');
});

test('a camera that cannot be used says why, and another one can be chosen', async () => {
    mediaDevices.getUserMedia.mockRejectedValueOnce(new Error('Permission denied'));
    const recording = await open();
    expect(recording).toMatchObject({ error: 'The following error occurred: Permission denied', mediaRecorder: undefined });
    await recording.selectDevice('right');
    expect(recording.error).toBeUndefined();
    expect(recording.mediaRecorder).toBeDefined();
});

test('who leaves before the cameras are listed leaves none switched on', async () => {
    const recording = new MediaRecording(true);
    const opened = recording.open();
    // Closed while `open` still waits for the list; after that wait it finds the recording closed
    // and asks for no camera.
    recording.close();
    await opened;
    expect(mediaDevices.getUserMedia).not.toHaveBeenCalled();
});

test('a recording outlives its camera, and another camera takes over', async () => {
    const recording = await open();
    recording.start();
    const { mediaRecorder } = recording;
    // Imitates unplugging: the stream has ended, and the recorder stops without `stop` of the
    // recording being called.
    Object.assign(mediaRecorder!.stream, { active: false });
    mediaDevices.enumerateDevices.mockResolvedValueOnce([camera('right')]);
    mediaRecorder!.stop();
    // No time passes, but the promises get their turn: the list is read and the next camera
    // opened.
    await vi.advanceTimersByTimeAsync(0);
    expect(await recording.blob!.text()).toBe('abc');
    expect(recording).toMatchObject({ recording: false, selectedDeviceId: 'right' });
    expect(recording.mediaRecorder).not.toBe(mediaRecorder);
});
