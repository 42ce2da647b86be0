import { Service } from '@angular/core';

/** Asks the phone for its camera and microphone. A browser asks by itself when they are opened. */
@Service()
export class VideoCallPermissionService {
  async checkCameraPermission(): Promise<boolean> {
    const { Camera } = await import('@capacitor/camera');
    if ((await Camera.checkPermissions()).camera === 'granted') return true;
    return (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted';
  }

  /** Only a refusal for good, given just now, is a no: one can still watch and listen without it. */
  async checkMicroPhoneAuthorizationStatus(): Promise<boolean> {
    const { CapacitorAudioRecorder } = await import('@capgo/capacitor-audio-recorder');
    if ((await CapacitorAudioRecorder.checkPermissions()).recordAudio !== 'prompt') return true;
    return (await CapacitorAudioRecorder.requestPermissions()).recordAudio !== 'denied';
  }
}
