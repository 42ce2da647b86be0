// Runs in the browser, in place of the video service's script: WebRTC between each pair in a room.
// It is served with its types stripped and nothing else done to it, so it may import only types.
import type { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type {
  ConnectorOptions,
  GuestConnection,
  ParticipantListener,
  VideoClient,
  VideoConnector,
  VideoParticipant,
  VideoSdkPage,
} from '../../../src/app/core/device/video-sdk-types';
import type { MediaMessage, Signal } from './media-server';

/**
 * Spelled out because a value import would not work in the served script. `satisfies` ties the
 * keys to those of the app's own constants.
 */
const reasons = {
  miscLocalError: 'VIDYO_CONNECTORFAILREASON_MiscLocalError',
  connectionFailed: 'VIDYO_CONNECTORFAILREASON_ConnectionFailed',
  connectionLost: 'VIDYO_CONNECTORDISCONNECTREASON_ConnectionLost',
  terminated: 'VIDYO_CONNECTORDISCONNECTREASON_Terminated',
} satisfies Partial<typeof VideoConstants.vidyoFailure>;

/** Small, so that a busy machine carries several calls. */
const picture = { width: 320, height: 240, frameRate: 15 };

/**
 * `document.currentScript` is set only while the script first runs, so this can't wait until a
 * call starts. `post` needs it because the host in the options comes without a protocol.
 */
const { protocol } = new URL((document.currentScript as HTMLScriptElement).src);

/**
 * The user's own tile fills the grid while it is alone and shrinks into the corner once another
 * tile is beside it. It is mirrored for her only; the others receive the picture as it is.
 */
const styles = `
  .video-tiles { display: grid; grid-auto-rows: minmax(0, 1fr); gap: 8px; height: 100%; padding: 8px;
    box-sizing: border-box; grid-template-columns: repeat(auto-fit, minmax(min(100%, 420px), 1fr)); }
  .video-tile { position: relative; margin: 0; overflow: hidden; border-radius: 12px; background: #000; }
  .video-tile video { position: absolute; width: 100%; height: 100%; object-fit: contain; }
  .video-tile figcaption { position: absolute; left: 8px; bottom: 8px; max-width: calc(100% - 16px);
    box-sizing: border-box; padding: 2px 8px; overflow: hidden; border-radius: 8px; background: #000;
    color: #fff; font-size: 0.875rem; text-overflow: ellipsis; white-space: nowrap; }
  .video-tile.own video { transform: scaleX(-1); }
  .video-tile.own:not(:only-child) { position: absolute; z-index: 1; top: 16px; right: 16px;
    width: clamp(128px, 18vw, 240px); aspect-ratio: 4 / 3; outline: 1px solid #fff6; }
`;

/** What the app is told of an attempt that failed. */
class Failure extends Error {}

interface Peer extends VideoParticipant {
  connection: RTCPeerConnection;
  tile: HTMLElement;
}

/** One attempt to connect, and the call that follows it. */
class Visit {
  /**
   * Exists from construction, so the connector can put it into the page before any device is open.
   */
  readonly tiles = Object.assign(document.createElement('div'), { className: 'video-tiles' });
  /**
   * One signal for the whole visit: it cancels the open `join` answer and the pending posts, and
   * stops messages that were already received from being taken.
   */
  private readonly aborter = new AbortController();
  /**
   * The same stream object throughout. Tracks are swapped inside it, so the own tile needs no
   * update when the camera changes.
   */
  private readonly own = new MediaStream();
  private readonly peers = new Map<string, Peer>();
  /**
   * Also tells whether the visit got into the room: it stays empty until the welcome, and `run`
   * picks its callback and its reason by that.
   */
  private secret = '';
  private lastSignal: Promise<unknown> = Promise.resolve();

  private readonly options: GuestConnection;
  private readonly connector: Connector;

  constructor(options: GuestConnection, connector: Connector) {
    this.options = options;
    this.connector = connector;
  }

  /**
   * Opens the devices, joins, and then lives as long as the stream of messages does. It ends with
   * exactly one of `onDisconnected` and `onFailure`, depending on whether a welcome had come.
   */
  async run(): Promise<void> {
    // Stands when the loop ends without an error, which means that the server closed the stream,
    // as it does for a deleted room.
    let reason: string = reasons.terminated;
    try {
      await this.openDevices({ audio: true, video: picture });
      this.addTile(this.options.displayName, this.own, true);
      // One after the other: a candidate is worth nothing before its description.
      for await (const message of this.join()) await this.take(message);
    } catch (error) {
      // A `Failure` brings its own reason, such as the server's refusal of a token. Anything else,
      // an abort included, counts as a lost connection after the welcome and as a failed one
      // before it.
      const otherwise = this.secret ? reasons.connectionLost : reasons.connectionFailed;
      reason = error instanceof Failure ? error.message : otherwise;
    }
    this.leave();
    if (this.secret) this.options.onDisconnected(reason);
    else this.options.onFailure(reason);
  }

  /**
   * Can run twice, once from a hang-up and again at the end of `run`; every step is harmless when
   * repeated.
   */
  leave(): void {
    this.aborter.abort();
    this.own.getTracks().forEach((track) => track.stop());
    this.peers.forEach(({ connection }) => connection.close());
    this.tiles.remove();
  }

  applyPrivacy(): void {
    for (const track of this.own.getTracks()) {
      // Privacy on means track off. A disabled track stays in its connections and sends silence or
      // black frames, so nothing has to be negotiated again when it returns.
      track.enabled = !this.connector.privacy[track.kind as 'audio' | 'video'];
    }
  }

  async cycleCamera(): Promise<void> {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const cameras = devices.filter(({ kind }) => kind === 'videoinput');
    const [before] = this.own.getVideoTracks();
    if (!before || cameras.length < 2) return;
    // Steps to the next camera and wraps around: of three, index 2 leads to (2 + 1) % 3 = 0. If
    // the current one isn't found, -1 leads to 0 as well.
    const at = cameras.findIndex(({ deviceId }) => deviceId === before.getSettings().deviceId);
    const { deviceId } = cameras[(at + 1) % cameras.length];
    // The new camera is opened before the old one is let go. If that fails, the error leaves this
    // method with the old track still in place and running.
    const [next] = await this.openDevices({ video: { ...picture, deviceId: { exact: deviceId } } });
    for (const track of this.own.getVideoTracks().filter((one) => one !== next)) {
      this.own.removeTrack(track);
      track.stop();
    }
    // `replaceTrack` changes the picture within the existing connections, without a new offer.
    // Peers who join later get the new track from `own`.
    const senders = [...this.peers.values()].flatMap(({ connection }) => connection.getSenders());
    await Promise.all(
      senders.filter(({ track }) => track?.kind === 'video').map((one) => one.replaceTrack(next)),
    );
  }

  /**
   * Adds what it opens to `own` and returns the new tracks alone. A refused permission and a
   * missing device both become the same `Failure`.
   */
  private async openDevices(wanted: MediaStreamConstraints): Promise<MediaStreamTrack[]> {
    const stream = await navigator.mediaDevices.getUserMedia(wanted).catch(() => {
      throw new Failure(reasons.miscLocalError);
    });
    stream.getTracks().forEach((track) => this.own.addTrack(track));
    // A camera opened during a call starts out enabled, so the user's privacy choice has to be put
    // on it here.
    this.applyPrivacy();
    // The user may have hung up while the browser asked.
    if (this.aborter.signal.aborted) this.leave();
    // `leave` has just stopped the tracks that came too late; throwing keeps the caller from going
    // on to join or to swap cameras.
    this.aborter.signal.throwIfAborted();
    return stream.getTracks();
  }

  /**
   * The answer to this request doesn't finish while the visit lasts. Its body is read piece by
   * piece, and each full line becomes a message.
   */
  private async *join(): AsyncGenerator<MediaMessage> {
    const { token, displayName, roomKey, roomPin } = this.options;
    const answer = await this.post('join', { token, displayName, roomKey, roomPin });
    if (!answer.ok) throw new Failure(((await answer.json()) as { message: string }).message);
    const reader = answer.body!.pipeThrough(new TextDecoderStream()).getReader();
    let rest = '';
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
      // A chunk may end in the middle of a line. From `{"a":1}\n{"b"` the first line is parsed and
      // `{"b"` waits in `rest` for the next chunk; a chunk that ends with a line break leaves
      // `rest` empty.
      const lines = (rest + chunk.value).split('\n');
      rest = lines.pop() ?? '';
      yield* lines.map((line) => JSON.parse(line) as MediaMessage);
    }
  }

  private async take(message: MediaMessage): Promise<void> {
    // Lines that arrived in one chunk are still handed over after a hang-up, and would build new
    // connections in a visit that has ended.
    this.aborter.signal.throwIfAborted();
    switch (message.type) {
      case 'welcome':
        // Set before any peer is described, because every signal carries it.
        this.secret = message.secret;
        this.options.onSuccess();
        // The newcomer offers, so two offers never cross.
        for (const other of message.peers) await this.describe(this.addPeer(other));
        break;
      case 'joined':
        // Only prepares the connection and then waits for the newcomer's offer.
        this.addPeer(message.peer);
        break;
      case 'left':
        this.removePeer(message.peer.id);
        break;
      case 'signal':
        // One pair's trouble does not end the call with the others.
        await this.takeSignal(message.from, message.signal).catch(console.warn);
    }
  }

  private async takeSignal(from: string, { description, candidate }: Signal): Promise<void> {
    const peer = this.peers.get(from);
    // A signal may still arrive from somebody who has already left.
    if (!peer) return;
    if (candidate) await peer.connection.addIceCandidate(candidate);
    if (description) await peer.connection.setRemoteDescription(description);
    // An offer is answered; an answer completes the exchange and needs no reply.
    if (description?.type === 'offer') await this.describe(peer);
  }

  private async describe({ id, connection }: Peer): Promise<void> {
    // Without an argument the browser creates whatever fits the connection's state, an offer at
    // first or an answer to an offer just received. So both sides can use this method.
    await connection.setLocalDescription();
    this.signal(id, { description: connection.localDescription! });
  }

  private addPeer({ id, name }: VideoParticipant): Peer {
    // With no ICE servers the browsers find only their direct addresses, so they must be able to
    // reach each other without a relay.
    const connection = new RTCPeerConnection({ iceServers: [] });
    const received = new MediaStream();
    // The tile shows this stream from the start, and tracks appear in it as they arrive.
    connection.ontrack = ({ track }) => received.addTrack(track);
    connection.onicecandidate = ({ candidate }) => {
      // A null candidate only marks the end of the search and isn't sent.
      if (candidate) this.signal(id, { candidate: candidate.toJSON() });
    };
    // Has to happen before the connection is described, or the description would offer none of the
    // user's sound or picture.
    this.own.getTracks().forEach((track) => connection.addTrack(track, this.own));
    const tile = Object.assign(this.addTile(name, received, false), { id: `renderer${id}` });
    const peer = { id, name, connection, tile };
    this.peers.set(id, peer);
    this.connector.listener?.onJoined({ id, name });
    this.connector.listener?.onDynamicChanged([...this.peers.values()]);
    return peer;
  }

  private removePeer(id: string): void {
    const peer = this.peers.get(id);
    if (!peer) return;
    // Taken out first, so that the list given to `onDynamicChanged` no longer holds the one who
    // left.
    this.peers.delete(id);
    peer.connection.close();
    peer.tile.remove();
    this.connector.listener?.onLeft(peer);
    this.connector.listener?.onDynamicChanged([...this.peers.values()]);
  }

  private addTile(name: string, srcObject: MediaStream, isOwn: boolean): HTMLElement {
    const tile = document.createElement('figure');
    tile.className = isOwn ? 'video-tile own' : 'video-tile';
    // The own tile is muted, or the user would hear herself.
    const playing = { srcObject, autoplay: true, playsInline: true, muted: isOwn };
    tile.append(
      Object.assign(document.createElement('video'), playing),
      Object.assign(document.createElement('figcaption'), { textContent: name }),
    );
    return this.tiles.appendChild(tile);
  }

  /** Each waits for the one before, or it could overtake it. */
  private signal(to: string, signal: Signal): void {
    // The final `catch` turns a failed post into a settled one; without it a single failure would
    // block every later signal of this visit.
    this.lastSignal = this.lastSignal
      .then(() => this.post('signal', { secret: this.secret, to, signal }))
      .catch(() => undefined);
  }

  private post(path: string, body: object): Promise<Response> {
    return fetch(`${protocol}//${this.options.host}/${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: this.aborter.signal,
    });
  }
}

/**
 * Stands in for calls that have nothing to do here, and reports success at once.
 */
const ignored = () => Promise.resolve(true);

class Connector implements VideoConnector {
  /**
   * Belongs to the connector and not to a visit, so a microphone muted before connecting, or in an
   * earlier call, is muted in the next one too.
   */
  readonly privacy = { audio: false, video: false };
  listener?: ParticipantListener;
  private visit?: Visit;
  private readonly view: HTMLElement;

  // This service has no regions, limits or device events.
  readonly SetLocation = ignored;
  readonly SetAdvancedConfiguration = ignored;
  readonly RegisterLocalCameraEventListener = ignored;
  readonly RegisterLocalMicrophoneEventListener = ignored;
  readonly RegisterLocalSpeakerEventListener = ignored;
  readonly UnregisterLocalCameraEventListener = ignored;
  readonly UnregisterLocalMicrophoneEventListener = ignored;
  readonly UnregisterLocalSpeakerEventListener = ignored;
  readonly RegisterRemoteCameraEventListener = ignored;
  readonly RegisterRemoteMicrophoneEventListener = ignored;

  constructor(view: HTMLElement) {
    this.view = view;
  }

  async RegisterParticipantEventListener(listener: ParticipantListener): Promise<void> {
    this.listener = listener;
  }

  ConnectToRoomAsGuest(options: GuestConnection): void {
    // A connector has one visit at a time. The earlier one gives up its devices and tiles before
    // the next asks for them.
    this.visit?.leave();
    this.visit = new Visit(options, this);
    this.view.append(this.visit.tiles);
    void this.visit.run();
  }

  SetMicrophonePrivacy({ privacy }: { privacy: boolean }): void {
    this.privacy.audio = privacy;
    this.visit?.applyPrivacy();
  }

  SetCameraPrivacy({ privacy }: { privacy: boolean }): void {
    this.privacy.video = privacy;
    this.visit?.applyPrivacy();
  }

  CycleCamera(): void {
    // When the next camera can't be opened, this one stays.
    this.visit?.cycleCamera().catch(console.warn);
  }

  HideView({ viewId }: { viewId: string }): void {
    document.getElementById(viewId)?.remove();
  }

  Disconnect(): void {
    this.visit?.leave();
  }

  Disable(): void {
    this.Disconnect();
  }

  /**
   * Only silences the participant events; ending the visit is left to `Disconnect`.
   */
  Destruct(): void {
    this.listener = undefined;
  }
}

class VidyoClient implements VideoClient {
  constructor(_unused: string, onReady: () => void) {
    // Deferred, so that `new` has returned and the caller holds the client when `onReady` runs.
    setTimeout(onReady);
  }

  async CreateVidyoConnector({ viewId }: ConnectorOptions): Promise<VideoConnector> {
    const view = document.getElementById(viewId);
    if (!view) throw new Error(`The page has no element "${viewId}".`);
    return new Connector(view);
  }
}

document.head.append(Object.assign(document.createElement('style'), { textContent: styles }));
const page = window as VideoSdkPage;
// Set before the page is told, since its callback may use the library straight away. A page that
// has defined no callback is left alone.
page.VidyoClientLib = { VidyoClient };
page.onVidyoClientLoaded?.({ state: 'READY' });
