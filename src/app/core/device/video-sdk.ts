import { DOCUMENT, Service, inject } from '@angular/core';
import { ServerPaths } from '../constants/server-paths';
import { VideoConstants } from '../constants/video-constants';
import { loadOutsideScript } from './outside-script';
import type { VideoClient, VideoSdkPage } from './video-sdk-types';

const { sdkLoadConfirmed, vidyoClient } = VideoConstants;

/** Brings the video service's script into the page, shortly before the first call. */
@Service()
export class VideoSdk {
  private readonly document = inject(DOCUMENT);
  private readonly page = this.document.defaultView as VideoSdkPage;
  private script?: Promise<void>;
  private failClient?: (error: Error) => void;

  /** Rejects when the script has no address or does not come; the next call asks for it again. */
  load(): Promise<void> {
    return (this.script ??= this.loadScript().catch((error: unknown) => {
      this.script = undefined;
      throw error;
    }));
  }

  async createClient(): Promise<VideoClient> {
    await this.load();
    const client = await this.whenReady();
    this.dispatch(vidyoClient.ready, client);
    return client;
  }

  private async loadScript(): Promise<void> {
    const address = ServerPaths.vidyoMainSource;
    if (!address) throw new Error('The video script has no address.');
    // The address names this function to the script.
    this.page.onVidyoClientLoaded = (status) => this.onVideoClientLoaded(status);
    await loadOutsideScript(this.document, address);
    if (!this.page.VidyoClientLib) {
      throw new Error('VidyoClient is not available. Cannot initialize VC.');
    }
  }

  private whenReady(): Promise<VideoClient> {
    return new Promise((resolve, reject) => {
      const library = this.page.VidyoClientLib!;
      this.failClient = reject;
      // It may call back before its constructor has returned.
      const client = new library.VidyoClient('', () => queueMicrotask(() => resolve(client)));
    });
  }

  private onVideoClientLoaded(status: { state: string }): boolean {
    if (status.state === sdkLoadConfirmed.ready) return true;
    const hasFailed = status.state === sdkLoadConfirmed.failed;
    this.dispatch(hasFailed ? vidyoClient.fail : vidyoClient.error, status);
    if (status.state !== sdkLoadConfirmed.retrying) this.failClient?.(new Error(status.state));
    return true;
  }

  private dispatch(name: string, detail: unknown): void {
    this.document.dispatchEvent(new CustomEvent(name, { detail }));
  }
}
