/*
 * Builds, as text, the scripts and styles that the app puts into a form page; nothing runs until
 * the app executes a result there. Scripts that need no input are ready-made fields, one method
 * makes the set that dresses a page, and another makes a popup or call notice for a page that is
 * already dressed. The flag readers give null until the dressing has added its header, and scripts
 * that act on an element do nothing if the page lacks it. Dressing therefore comes first, then
 * polling and popups.
 */
import { environment } from '../../../../environments/environment';
import { AppIdentity } from '../../../core/config/app-identity';
import { AppConstants } from '../../../core/constants/app-constants';
import { getCssVariable } from '../../../core/config/css-variable';
import type { InAppFormScripts } from '../../../core/session/in-app-form';
import { sanitiseMarkup } from '../../../core/ui/sanitise-markup';
import { type InAppOptions, pageScript } from './page-script';
import { pageStyles } from './page-styles';
import {
  draftButton,
  formContainer,
  hidePopup,
  literal,
  readFlag,
  withElement,
  writeFlag,
} from './script-pieces';

const { inAppAddOnFromPath: kinds } = AppConstants;
const alias: string = AppIdentity.alias;
const webRoot = `${environment.apiServer}/webapp/www/`;
const draftFlag = 'saveAsDraftOnSessionTimeOut';

/**
 * The timer is kept on the page's window because each script is evaluated by itself: a later popup
 * could not reach a local variable to cancel it.
 */
const closeLater = (script: string, delayMs: number) =>
  `window.popupTimer = setTimeout(() => { ${script} }, ${delayMs});`;

/**
 * The scripts by which the app dresses a form page in the in-app browser and talks to it. That page
 * can't message the app, so it leaves flags in its local storage, which the app polls.
 */
export class InAppBrowserData implements InAppFormScripts {
  /**
   * Doesn't change the scripts. The host reads it to tell that a page can hold no unsaved answers.
   */
  constructor(readonly isReadOnly = false) {}

  /**
   * One alias keeps its images directly under the web root. Another, say `abc`, gets
   * `themes/abc/`. This field must stay above the image address that reads it, since fields are
   * set in order.
   */
  readonly refPath = alias === 'vorabel' ? '' : `themes/${alias}/`;
  readonly headerBottomBg = `${webRoot}${this.refPath}img/header-bottom-bg.png`;
  readonly videoCallPopCustomStyle = `${webRoot}css/video-style.css`;

  /**
   * The colours are read once, when the object is made, so later changes of the app's variables
   * don't reach it.
   */
  readonly headerColor = getCssVariable('--form-header');
  readonly submitColor = getCssVariable('--form-submit');
  readonly draftColor = getCssVariable('--form-draft');
  readonly backButtonColor = getCssVariable('--form-back-button');
  readonly logoutColor = getCssVariable('--socket-bg-disconnect');
  readonly continueSessionColor = getCssVariable('--de-york');

  readonly getSessionClear = readFlag('sessionClear');
  readonly getForceLogout = readFlag('forceLogout');
  readonly getClearForm = readFlag('clearForm');
  readonly getCloseButton = readFlag('closeButton');
  readonly getVideoCallButton = readFlag('videobtn');
  readonly getSaveAsDraftOnSessionTimeOut = readFlag(draftFlag);

  readonly resetClearForm = writeFlag('clearForm', '');
  readonly setCloseButton = writeFlag('closeButton', '');
  /** Leaves alone what the user has chosen since. */
  readonly forgetStaying = `if (localStorage.getItem('closeButton') === 'stay') ${writeFlag('closeButton', '')}`;
  readonly setVideoCallButton = writeFlag('videobtn', '');
  /**
   * The host takes only '1' for a saved draft, so both this '0' and the empty reset below let its
   * countdown go on.
   */
  readonly setSaveAsDraftOnSessionTimeOut = writeFlag(draftFlag, '0');
  readonly resetSaveAsDraftOnSessionTimeOut = writeFlag(draftFlag, '');
  /** Any tap leads here, and what it has set off, such as a saved draft, has yet to be read. */
  readonly setSessionClear = `
    ${writeFlag('sessionClear', 'false')}
    if (localStorage.getItem('isSessionTimeOutWarningShowing') === 'true') {
      ${writeFlag('isSessionTimeOutWarningShowing', 'false')}
      setTimeout(() => { ${hidePopup} }, 100);
    }`;
  /**
   * Undoes the dimming and the 'Saving...' caption that a click on the button brings.
   */
  readonly setSavAsDraftButtonValue = withElement(
    draftButton,
    `element.style.opacity = '1'; element.value = 'Save As Draft';`,
  );
  /**
   * A scripted click also reaches the page script's listener, so a draft that the app sets off is
   * dimmed, timed and marked as being saved just like one the user saves.
   */
  readonly triggerSaveAsDraft = withElement(draftButton, 'element.click();');
  readonly hideVideoCallNotice = withElement(
    'video-call-notify-cnt',
    `element.style.display = 'none';`,
  );
  readonly hasForm = `!!document.getElementById(${literal(formContainer)})`;
  /** Not what was put in since the draft was sent off. */
  readonly forgetSavedAnswers = withElement(
    formContainer,
    `if (element.dataset.answers === 'saving') delete element.dataset.answers;`,
  );
  /** As the page's own button does. False while the page has none. */
  readonly goBack = `(() => {
    const button = document.getElementById('back-div');
    button?.click();
    return !!button;
  })()`;

  inAppBrowserExec(given: Partial<InAppOptions> = {}): { cssData: string; executeScript: string } {
    // The order counts: defaults first, then what was given, and the two sanitised texts last, so
    // that they replace the raw ones which the spread has just copied in.
    const options: InAppOptions = {
      exitConfirm: true,
      clearButtonHide: false,
      isFormViewFrame: true,
      isAndroid: false,
      hasHeaderImage: true,
      labels: { logoutLabel: '', continueSessionLabel: '' },
      ...given,
      pageHeading: sanitiseMarkup(given.pageHeading),
      message: sanitiseMarkup(given.message),
    };
    return { cssData: pageStyles(this, options), executeScript: pageScript(options) };
  }

  /**
   * A call has a notice of its own and returns early. For the popup kinds, an empty message leaves
   * out the showing part but keeps the ending: a draft without a message still gets its button
   * back after 3000 ms.
   */
  addonScript({ message, from }: { message: string; from: string }): string {
    const markup = literal(sanitiseMarkup(message));
    const display = (id: string, value: string) =>
      withElement(id, `element.style.display = '${value}';`);
    if (from === kinds.videoCall) {
      return [
        display('video-call-notify-cnt', 'block'),
        display('video-call-notify', 'block'),
        withElement('video-notify-cntnt', `element.innerHTML = ${markup};`),
      ].join('');
    }
    // What follows the showing of each kind. The session's ending has to come after it, because
    // showing any popup first hides the row of buttons that this one needs.
    const endings = new Map<string, string>([
      [
        kinds.session,
        display('popup-buttons-div', 'flex') + writeFlag('isSessionTimeOutWarningShowing', 'true'),
      ],
      [kinds.draft, closeLater(hidePopup + this.setSavAsDraftButtonValue, 3000)],
      [kinds.toast, closeLater(hidePopup, 4000)],
      [kinds.message, ''],
    ]);
    // Asks for the key rather than for the text, since the ending of a plain message is empty and
    // yet valid.
    if (!endings.has(from)) return '';
    const showing = [
      // That of the popup before, such as of a draft that was saved a moment ago.
      `clearTimeout(window.popupTimer);`,
      withElement('popup-text-div', `element.innerHTML = ${markup};`),
      display('popup-buttons-div', 'none'),
      display('backdrop', 'flex'),
      display('popup-div', 'block'),
    ];
    return (message ? showing.join('') : '') + endings.get(from);
  }
}
