import type { InAppBrowserOptions } from '../device/in-app-browser';

/** The learning platform's pages are laid out for desktops, and play videos. */
export const learningViewOptions: InAppBrowserOptions = {
  enableViewportScale: true,
  mediaPlaybackRequiresUserAction: false,
  allowInlineMediaPlayback: true,
  presentationstyle: 'pagesheet',
  transitionstyle: 'fliphorizontal',
};
