import { environment } from '../../../environments/environment';
import { documentConstants } from './document-constants';
import { enrolmentConstants } from './enrolment-constants';
import { formConstants } from './form-constants';
import { linkConstants } from './link-constants';
import { messageConstants } from './message-constants';
import { repeatConstants } from './repeat-constants';
import { StartConstants } from './start-constants';
import { visitConstants } from './visit-constants';
import { storageKeys } from './storage-keys';

export * from './chat-enumerations';
export * from './enumerations';
export * from './search-bar';

const usernameDelimiters = /[\s,.\-_#@]+/;

/**
 * The words, numbers and formats that requests, stored data and screens agree on. Servers and
 * other clients know many of them, misspelled ones included, so the spelling stays.
 */
export const AppConstants = {
  ...StartConstants,
  ...visitConstants,
  ...messageConstants,
  ...formConstants,
  ...documentConstants,
  ...repeatConstants,
  ...linkConstants,
  ...enrolmentConstants,
  storageKeys,
  enableSupportWidgetBrandingValue: '1',
  production: 'Production',
  deviceOrientation: { portrait: 'portrait', landscapePrimary: 'landscape-primary' },
  pushDefaultForeground: 'PushDefaultForeground',
  userWarning:
    '<div class="user-warning"><img src="assets/images/warning-sign.png" alt=""><div>{{userWarning}}</div></div>',
  userWarningReplaceWith: '{{userWarning}}',
  numericPattern: /^[0-9]+$/,
  numericPatternText: '[0-9]*',
  BackspaceKeyCode: 8,
  ArrowLeftKeyCode: 37,
  ArrowRightKeyCode: 39,
  KeyA: 'KeyA',
  KeyC: 'KeyC',
  KeyV: 'KeyV',
  KeyX: 'KeyX',
  app: 'App',
  pwa: 'pwa',
  platform: { web: 'web', mobile: 'mobile', desktop: 'desktop' },
  platformUser: 'platformUser',
  appType: 'appType',
  /** The help centre's account; empty leaves the help centre away. */
  elevioKey: environment.elevioKey,
  /** Many countries share this prefix, so it alone never picks one. */
  defaultCountryId: '+1',
  enterKeyCode: 13,
  whiteColor: '#ffffff',
  hidden: 'hidden',
  flex: 'flex',
  inlineFlex: 'inline-flex',
  wrap: 'wrap',
  wrapReverse: 'wrap-reverse',
  usernameDelimitersPattern: usernameDelimiters,
  validationPattern: {
    emailPattern: /^[^\s@,;<>()"]+@(?:[^\s@.,;<>()"]+\.)+[^\s@.,;<>()"]{2,}$/,
    phoneNumberPattern: /^[0-9]+$/,
    dateOfBirthPattern: /^(?:0[1-9]|1[0-2])\/(?:0[1-9]|[12][0-9]|3[01])\/[0-9]{4}$/,
    /** A lower-case letter, a capital, a digit and a symbol; the length is checked apart. */
    oktaPasswordPattern: /^(?=.*[a-z])(?=.*[A-Z])(?=.*[0-9])(?=.*[^A-Za-z0-9\s])/,
    isHTMLTag: /<\/?[a-z][^>]*>/i,
    usernameDelimiters,
  },
} as const;
