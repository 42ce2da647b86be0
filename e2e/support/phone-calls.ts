/*
 * Fakes two native plugins: a tone player that is strict about what has been loaded, and for iOS a
 * video plugin whose progress reaches the app as events through `Phone.fire`. The tones live in
 * one map per `phoneCalls` call, so they outlast a page reload.
 */
import type { Phone } from './phone';
import type { PhonePlatform } from './phone-bridge';
import type { PhonePlugins } from './phone-plugins';

/** The iOS video plugin reports something. */
export function conferenceEvent(phone: Phone, type: string, reason = ''): Promise<void> {
  return phone.fire('VidyoPlatform', 'VidyoEventCallback', { type, reason });
}

/** The player of call tones, and on iOS a video plugin that always gets through. */
export function phoneCalls(platform: PhonePlatform): PhonePlugins {
  /** Whether each loaded tone plays. */
  const tones = new Map<string, boolean>();
  // Wraps a method so that it throws for an id that was not preloaded or has been unloaded since;
  // a second `unload` therefore fails.
  const ofLoaded =
    (use: (id: string) => unknown) =>
    ({ assetId }: { assetId: string }) => {
      if (!tones.has(assetId)) throw new Error(`${assetId} is not loaded`);
      return use(assetId);
    };
  const nothing = () => undefined;
  return {
    NativeAudio: {
      preload: ({ assetId }: { assetId: string }) => {
        if (tones.has(assetId)) throw new Error(`${assetId} is loaded already`);
        // `loop` alone turns this to true. `play` leaves it as it is, so a tone played once is not
        // reported as playing.
        tones.set(assetId, false);
      },
      isPlaying: ofLoaded((id) => ({ isPlaying: tones.get(id) })),
      play: ofLoaded(nothing),
      loop: ofLoaded((id) => void tones.set(id, true)),
      stop: ofLoaded((id) => void tones.set(id, false)),
      unload: ofLoaded((id) => void tones.delete(id)),
    },
    ...(platform === 'ios' && {
      VidyoPlatform: {
        openConference: (_, phone) => conferenceEvent(phone, 'init'),
        connect: (_, phone) => conferenceEvent(phone, 'connected'),
        disconnect: nothing,
        closeConference: nothing,
        setPrivacy: nothing,
        cycleCamera: nothing,
      },
    }),
  };
}
