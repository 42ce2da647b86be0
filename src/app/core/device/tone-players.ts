import type { Sounds } from './sounds';

export interface Tone {
  /** By which the phone's player knows it. */
  id: string;
  file: string;
  loops: boolean;
}

/** A tone that can't load or play is passed over: no operation ever rejects. */
export interface TonePlayer {
  preload(): Promise<void>;
  play(tone: Tone): void;
  /** A browser has one player, and so stops whichever tone it plays. */
  stop(tone: Tone): void;
  stopAll(): void;
}

export class BrowserTonePlayer implements TonePlayer {
  private end = () => {};

  constructor(private readonly sounds: Sounds) {}

  preload(): Promise<void> {
    return Promise.resolve();
  }

  play({ file, loops }: Tone): void {
    this.stopAll();
    this.end = this.sounds.play(`assets/audio/${file}`, { loops });
  }

  stop(): void {
    this.stopAll();
  }

  stopAll(): void {
    this.end();
  }
}

type Plugin = (typeof import('@capacitor-community/native-audio'))['NativeAudio'];

export class PhoneTonePlayer implements TonePlayer {
  private audioAssetPreloaded = false;
  /** One step after the other, or a stop could overtake the play that it is meant for. */
  private lastStep = Promise.resolve();

  constructor(private readonly tones: readonly Tone[]) {}

  preload(): Promise<void> {
    return this.inTurn((plugin) => this.load(plugin));
  }

  play({ id: assetId, loops }: Tone): void {
    void this.inTurn(async (plugin) => {
      await this.load(plugin);
      if ((await plugin.isPlaying({ assetId })).isPlaying) return;
      await (loops ? plugin.loop({ assetId }) : plugin.play({ assetId, time: 0 }));
    });
  }

  stop(tone: Tone): void {
    void this.inTurn((plugin) => this.silence(plugin, tone));
  }

  stopAll(): void {
    this.tones.forEach((tone) => this.stop(tone));
    void this.inTurn(async (plugin) => {
      if (!this.audioAssetPreloaded) return;
      this.audioAssetPreloaded = false;
      await Promise.allSettled(this.tones.map(({ id }) => plugin.unload({ assetId: id })));
    });
  }

  private async load(plugin: Plugin): Promise<void> {
    if (this.audioAssetPreloaded) return;
    for (const { id, file } of this.tones) {
      // It also refuses an id that it still holds from before a reload of the page.
      await plugin
        .preload({ assetId: id, assetPath: file, audioChannelNum: 1, isUrl: false })
        .catch(() => undefined);
    }
    this.audioAssetPreloaded = true;
  }

  private async silence(plugin: Plugin, { id: assetId }: Tone): Promise<void> {
    if (!this.audioAssetPreloaded) return;
    if ((await plugin.isPlaying({ assetId })).isPlaying) await plugin.stop({ assetId });
  }

  private inTurn(step: (plugin: Plugin) => Promise<void>): Promise<void> {
    this.lastStep = this.lastStep
      .then(() => import('@capacitor-community/native-audio'))
      .then(({ NativeAudio }) => step(NativeAudio))
      .catch(() => undefined);
    return this.lastStep;
  }
}
