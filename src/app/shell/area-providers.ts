import { InjectionToken, Provider } from '@angular/core';
import { AreaLoader } from '../core/areas/lazy-area';
import { SESSION_FEATURES, SessionFeature } from '../core/areas/session-feature';
import { NEW_CHAT_FLOW } from '../core/inbox/new-chat';
import { ADMISSION_CHOOSER } from '../core/people/admission-chooser';
import { SESSION_COUNTDOWN } from '../core/session/session-countdown';
import { VIDEO_CALL_AREA } from '../core/video/video-call-link';

const videoCalls = () => import('../video-call').then((m) => m.VideoCallService);

/** What is loaded and started when a session begins, in this order. None of it may load a page. */
const sessionFeatures: AreaLoader<SessionFeature>[] = [
  () => import('../message-center/store/inbox-sync').then((m) => m.InboxSync),
  () => import('../message-center/sending/message-sender').then((m) => m.MessageSender),
  () => import('../message-center/sending/message-uploads').then((m) => m.MessageUploads),
  videoCalls,
  () => import('../core/session/sign-out-question').then((m) => m.SignOutQuestion),
];

/** Every way from core into an area: a token, and where its code is. */
export const areaProviders: Provider[] = [
  { provide: SESSION_FEATURES, useValue: sessionFeatures },
  provideArea(ADMISSION_CHOOSER, () =>
    import('../patients/admissions/admission-component').then((m) => m.AdmissionComponent),
  ),
  provideArea(NEW_CHAT_FLOW, () =>
    import('../message-center/new-chat/start-new-chat-flow').then((m) => m.StartNewChatFlow),
  ),
  provideArea(SESSION_COUNTDOWN, () =>
    import('../auth/countdown/countdown-popover').then((m) => m.CountdownPopover),
  ),
  provideArea(VIDEO_CALL_AREA, videoCalls),
];

function provideArea<T>(token: InjectionToken<AreaLoader<T>>, loader: AreaLoader<T>): Provider {
  return { provide: token, useValue: loader };
}
