export { CallOverlay } from './screens/call-overlay';
export { VideoCallService } from './video-call-service';
