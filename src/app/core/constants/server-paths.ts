import { environment } from '../../../environments/environment';

/** Path of the chat application on the main server, such as "/chat/vorabel". */
function appPath(): string {
  return new URL(environment.apiBasePath, 'http://localhost').pathname.replace(/\/+$/, '');
}

/**
 * Fixed paths on the main server (joined to `apiServer`), on outside servers and among the app's
 * own assets. The folders of uploads and avatars lie where the deployment put the chat
 * application, so they follow from its address.
 */
export const ServerPaths = {
  get writableFilePath(): string {
    return `/${appPath().split('/')[1]}/writable/filetransfer/uploads/`;
  },
  documentSignaturePath: '/document/signatureRequest/images/',
  signUp: 'wp-json/api/wp/v2/signup',
  get profilePicPath(): string {
    return `${appPath()}/avatars/`;
  },
  get avatarUrlThumbs(): string {
    return `${appPath()}/avatars/thumbs/`;
  },
  /** Empty where the deployment has no video service. */
  get vidyoMainSource(): string {
    const load = 'onload=onVidyoClientLoaded&webrtc=true&plugin=false&webrtcLogLevel=infol';
    return environment.videoScriptUrl && `${environment.videoScriptUrl}?${load}`;
  },
  generateVidyoTocken: 'generateVidyoTocken',
  noImage: 'assets/images/no-avatar.png',
  videocall: 'assets/audio/videocall.mp3',
  calltone: 'assets/audio/calltone.mp3',
  audioSrc: 'assets/audio/',
  createAWSPlatformUserEndpoint: 'createAWSPlatformUserEndpoint',
  cmisAPI: '/api/cmis/',
  https: 'https://',
  documentSignedpdfPath: '/document/signatureRequest/signedpdf/',
  imagePlaceholder: 'assets/images/placeholder-image.jpg',
} as const;
