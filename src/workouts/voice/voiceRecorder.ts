/**
 * Records microphone audio into a single clip and reports phases, results and errors through
 * callbacks. `start` obtains the stream and sets up a recorder, `stop` asks it to finish, and its
 * stop event leads to delivery of the clip. Delivery, failure and cleanup all go through one
 * release step that ends the stream and frees the recorder for another start. Browser features are
 * passed in as a platform object, so the class does not touch them directly.
 */
const RECORDING_MIME_TYPES = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4', 'audio/webm;codecs=opus', 'audio/webm'];

export type RecorderPhase = 'requesting' | 'recording' | 'stopping' | 'ready' | 'error';

export interface RecordingResult {
  readonly audio: Blob;
  readonly mimeType: string;
  readonly sizeBytes: number;
  readonly durationMs: number;
  /** Plays the clip until the next one is delivered or the recorder is cleaned up. */
  readonly url: string;
}

/** The recorder reaches the platform through this alone. */
interface RecorderPlatform {
  readonly requestMicrophone: (() => Promise<MediaStream>) | undefined;
  readonly canRecordType: (mimeType: string) => boolean;
  readonly makePlaybackAddress: (audio: Blob) => string;
  readonly releasePlaybackAddress: (url: string) => void;
  readonly RecorderType: (new (stream: MediaStream, options?: MediaRecorderOptions) => MediaRecorder) | undefined;
}

interface RecorderCallbacks {
  readonly onPhase: (phase: RecorderPhase) => void;
  readonly onResult: (result: RecordingResult) => void;
  readonly onError: (text: string) => void;
}

export function browserRecorderPlatform(): RecorderPlatform {
  // `typeof` is needed because naming an undeclared global directly would throw.
  const RecorderType = typeof MediaRecorder === 'undefined' ? undefined : MediaRecorder;
  // A page that is not served securely has no `mediaDevices` at all.
  const hasMicrophone = typeof navigator.mediaDevices?.getUserMedia === 'function';
  return {
    requestMicrophone: hasMicrophone ? () => navigator.mediaDevices.getUserMedia({ audio: true }) : undefined,
    canRecordType: (mimeType) => RecorderType?.isTypeSupported(mimeType) ?? false,
    makePlaybackAddress: (audio) => URL.createObjectURL(audio),
    releasePlaybackAddress: (url) => URL.revokeObjectURL(url),
    RecorderType,
  };
}

/**
 * Checks only that both features exist; permission for the microphone is not asked until `start`.
 */
export function canRecordVoice(platform = browserRecorderPlatform()): boolean {
  return Boolean(platform.requestMicrophone && platform.RecorderType);
}

function pickRecordingMimeType(canRecordType: (mimeType: string) => boolean): string | undefined {
  // List order is preference order: the first supported type wins. If none is supported, the
  // undefined result leaves the choice to the platform.
  return RECORDING_MIME_TYPES.find((mimeType) => canRecordType(mimeType));
}

/** Records one clip at a time, and gives the microphone back after each. */
export class VoiceRecorder {
  readonly #platform: RecorderPlatform;
  readonly #callbacks: RecorderCallbacks;
  #recorder: MediaRecorder | null = null;
  #stream: MediaStream | null = null;
  /**
   * Address of the last delivered clip, owned by this class until it is revoked; without revoking,
   * the browser would keep the audio in memory.
   */
  #resultUrl: string | null = null;
  /**
   * True from the microphone request until release, so a second `start` is ignored even while the
   * permission prompt is open.
   */
  #active = false;
  #stopAsked = false;
  #destroyed = false;

  constructor(platform: RecorderPlatform, callbacks: RecorderCallbacks) {
    this.#platform = platform;
    this.#callbacks = callbacks;
  }

  /** Resolves when the recording runs or has failed. */
  async start(): Promise<void> {
    if (this.#destroyed || this.#active) return;
    const { RecorderType, requestMicrophone, canRecordType } = this.#platform;
    if (!RecorderType) return this.#fail('MediaRecorder недоступен на этом устройстве');
    if (!requestMicrophone) return this.#fail('getUserMedia недоступен на этом устройстве');
    this.#active = true;
    this.#stopAsked = false;
    this.#callbacks.onPhase('requesting');
    try {
      this.#stream = await requestMicrophone();
      // Cleanup may have run during the wait, when there was no stream to end yet. The one that
      // has just arrived must be ended here, or the microphone would stay on.
      if (this.#destroyed) return this.#release();
      // The stream is already stored in the field, so if making or starting the recorder throws,
      // `#fail` can still end it.
      this.#record(makeRecorder(RecorderType, this.#stream, pickRecordingMimeType(canRecordType)));
    } catch (error) {
      return this.#fail(error instanceof Error ? error.message : String(error));
    }
    this.#callbacks.onPhase('recording');
  }

  /**
   * Only asks for the end; the clip arrives later through the stop event. While the microphone is
   * still being requested there is no recorder, so the call does nothing.
   */
  stop(): void {
    const recorder = this.#recorder;
    if (this.#stopAsked || !recorder || recorder.state === 'inactive') return;
    this.#stopAsked = true;
    this.#callbacks.onPhase('stopping');
    recorder.stop();
  }

  /** For good: nothing is reported afterwards. */
  cleanup(): void {
    // Set first, so that a `start` still waiting for the microphone sees it and reports nothing.
    this.#destroyed = true;
    // Kept in a local because `#release` clears the field. That clearing also makes the recorder
    // no longer current, so its stop event delivers no clip.
    const recorder = this.#recorder;
    this.#release();
    this.revokeResult();
    try {
      if (recorder && recorder.state !== 'inactive') recorder.stop();
    } catch {
      // Its stream has ended already, which stops it too.
    }
  }

  revokeResult(): void {
    if (this.#resultUrl) this.#platform.releasePlaybackAddress(this.#resultUrl);
    this.#resultUrl = null;
  }

  #record(recorder: MediaRecorder): void {
    const pieces: Blob[] = [];
    const startedAt = Date.now();
    // A recorder that has failed still sends its stop event.
    const isCurrent = () => this.#recorder === recorder;
    this.#recorder = recorder;
    // Empty chunks are skipped, so a recording without any sound data ends with no pieces and is
    // reported as an error.
    recorder.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data);
    recorder.onstop = () => isCurrent() && this.#deliver(pieces, recorder.mimeType || 'audio/mp4', startedAt);
    recorder.onerror = () => isCurrent() && this.#fail('Ошибка MediaRecorder при записи');
    recorder.start();
  }

  #deliver(pieces: Blob[], mimeType: string, startedAt: number): void {
    if (pieces.length === 0) {
      this.#fail('Записано 0 байт — пустой Blob');
      return;
    }
    // Ends the stream before the clip is handed over, so a new recording can start from the
    // callbacks. The previous clip's address is revoked before the new one replaces it.
    this.#release();
    this.revokeResult();
    const audio = new Blob(pieces, { type: mimeType });
    const url = this.#platform.makePlaybackAddress(audio);
    this.#resultUrl = url;
    // The result goes out before the `ready` phase, so a listener that reacts to the phase already
    // has the clip. The duration runs from just before the recorder starts until delivery.
    this.#callbacks.onResult({ audio, mimeType, sizeBytes: audio.size, durationMs: Date.now() - startedAt, url });
    this.#callbacks.onPhase('ready');
  }

  #fail(text: string): void {
    // Release comes before the check, so the microphone is given back even when the recorder is
    // destroyed and the error stays unreported.
    this.#release();
    if (this.#destroyed) return;
    this.#callbacks.onError(text);
    this.#callbacks.onPhase('error');
  }

  #release(): void {
    // Safe to repeat: with no stream the loop has nothing to stop, and the fields are simply
    // cleared again.
    for (const track of this.#stream?.getTracks() ?? []) track.stop();
    this.#stream = null;
    this.#recorder = null;
    this.#active = false;
  }
}

/** Some platforms claim a format that they then refuse; they are left to choose their own. */
function makeRecorder(
  RecorderType: NonNullable<RecorderPlatform['RecorderType']>,
  stream: MediaStream,
  mimeType: string | undefined,
): MediaRecorder {
  try {
    // If the constructor rejects the chosen type, the second attempt passes none. An error from
    // that attempt reaches `start`, which reports it.
    return new RecorderType(stream, mimeType ? { mimeType } : undefined);
  } catch {
    return new RecorderType(stream);
  }
}
